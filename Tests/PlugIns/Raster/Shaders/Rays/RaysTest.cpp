/*
 * Traces reflected, refracted and shadow rays through a small scene and compares the colours with
 * values worked out by hand. PaneScene makes itself the scene root of the bench's environment: a
 * ray that enters at the root is logged in `sceneRays` and tried against each pane, and the
 * nearest hit wins. The samples lie at z = 0 and reflect towards negative z, so panes there show
 * up in mirrors and cast shadows, while panes at positive z are met by refracted rays.
 */
#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Shaders/Rays/SecondaryRays.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

#include <deque>

namespace {

// A scene of panes across the z axis, each from its left edge on to the right.
struct PaneScene : testing::Test, ShadingBench {
    struct Pane : NiPrimitive {
        float z, left;
    };

    PaneScene() : ShadingBench(OPTION_RAY_TRACING | OPTION_RAY_SHADOWS)
    {
        // An id past those of the built-in classes, so that the panes are handled through the
        // functions set here.
        paneClass.id = rootClass.id = kNiBuiltinClassCount;
        paneClass.Intersect = MeetPane;
        paneClass.HitInfo = [](NiPrimitive&, const NiHitRecord&, const NiRay& ray, NiShadeContext& context) {
            // The normal is turned against the ray, so a pane faces whoever looks at it from
            // either side.
            context.N[0] = {0, 0, ray.direction.z > 0 ? -1.0f : 1.0f};
            return NI_OK;
        };
        rootClass.Intersect = [](NiShadeEnv& environment, NiPrimitive& root, const NiRayQuery& query, NiHit& hit) {
            PaneScene& scene = root.DataAs<PaneScene>();
            scene.sceneRays.push_back(query.ray);
            for (Pane& pane : scene.panes)
                MeetPane(environment, pane, query, hit);
            return NI_OK;
        };
        Place(root, rootClass);
        root.data = this;
        Environment().sceneRoot = &root;
    }

    // `root` is a member and goes before the ShadingBench base with its renderer, so the
    // environment must not keep pointing at it.
    ~PaneScene() { Environment().sceneRoot = nullptr; }

    // Replaces `hit` only by a nearer one, so the order in which panes are tried does not matter.
    // A distance up to 0.01 is ignored, which keeps a ray from meeting the pane it starts on, and
    // a maxDistance of 0 means no limit.
    static NiStatus MeetPane(NiShadeEnv&, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit)
    {
        const Pane& pane = static_cast<Pane&>(primitive);
        const NiRay& ray = query.ray;
        const float t = (pane.z - ray.origin.z) / ray.direction.z;
        if (t > 0.01f && ray.At(t).x >= pane.left && (ray.maxDistance == 0 || t < ray.maxDistance) &&
            (!hit || t < hit->t))
            hit = {ray.At(t), &primitive, t};
        return NI_OK;
    }

    void Place(NiPrimitive& primitive, NiPrimClass& primClass)
    {
        // This reference is never given back. The primitives are members of the scene, not blocks
        // of their own that a last release could free.
        NiRetain(&primitive);
        primitive.primClass = &primClass;
        primitive.flags = PRIM_ACTIVE;
        primitive.state = renderer->rootState;
    }

    NiProcInstance& AddPane(float z, const Descriptors& surface, float left = -1e9f)
    {
        Pane& pane = panes.emplace_back();
        Place(pane, paneClass);
        pane.z = z;
        pane.left = left;
        pane.surface = Make(surface);
        return *pane.surface;
    }

    NiPrimClass paneClass, rootClass;
    NiPrimitive root;
    // A deque, because hits and remembered occluders point to panes and adding another one must
    // not move them.
    std::deque<Pane> panes;
    std::vector<NiRay> sceneRays;
};

using SecondaryRays = PaneScene;
using ShadowRays = PaneScene;

// Has no colour or highlight of its own, so its result is exactly half of what the reflected ray
// brings.
constexpr const char* kMirror = "phong color=0,0,0 ks=0 kr=0.5";

} // namespace

TEST_F(SecondaryRays, SeeThroughWhatTheyHitAndEndInTheEnvironment)
{
    EXPECT_TRUE(Near(Shade({kMirror}).color, kNiBlack));
    Environment().environmentList = NiProcListBuild(Descriptors{"flat color=0,0,1"});
    EXPECT_TRUE(Near(Shade({kMirror}).color, {0, 0, 0.5f, 1}));
    AddPane(-5, {"flat color=1,0,0,0.4,1,1,0.5,1"});
    // The pane is 0.4 opaque, so red is 0.5 * 0.4 = 0.2. The blue behind it keeps 0.6, is filtered
    // by the 0.5 in the second colour and halved by the mirror: 0.6 * 0.5 * 0.5 = 0.15.
    EXPECT_TRUE(Near(Shade({kMirror}).color, {0.2f, 0, 0.15f, 1}));
    AddPane(-2, {"texture name=missing"});
    // The nearer pane has a surface that failed. The ray then ends in the environment, and the red
    // pane behind it does not show either.
    EXPECT_TRUE(Near(Shade({kMirror}).color, {0, 0, 0.5f, 1}));
    Environment().sceneRoot = nullptr;
    EXPECT_TRUE(Near(Shade({"metal kr=1"}).color, {0, 0, 1, 1}));
}

TEST_F(SecondaryRays, DoWithoutAnEnvironmentThatNeedsMoreThanADirection)
{
    Environment().environmentList = NiProcListBuild(Descriptors{"wood"});
    for (int time = 0; time < 2; ++time)
        EXPECT_TRUE(Near(Shade({kMirror}).color, kNiBlack));
    // `wood` needs an object point, which a ray that leaves the scene cannot supply. Two shadings
    // report this once, not once per ray.
    EXPECT_EQ(reported, std::vector{INVALID_GLOBAL_ENVIRONMENT});
}

TEST_F(SecondaryRays, EndByDepthOrByWeight)
{
    constexpr const char* kGlowingMirror = "ADS selfIllum=1 shininess=0 reflBlend=0.5";
    AddPane(-5, {kGlowingMirror});
    AddPane(0, {kGlowingMirror});
    Environment().maxRayDepth = 2;
    // The sample and the two panes act as facing mirrors that each add 1 and halve the rest: 1 +
    // 0.5 + 0.25 = 1.75 at a depth of 2.
    EXPECT_NEAR(Shade({kGlowingMirror}).color.r, 1.75f, 1e-3f);
    Environment().pruningWeight = 0.3f;
    // The second ray would count for 0.5 * 0.5 = 0.25, which is below 0.3, so it is dropped and 1
    // + 0.5 remains.
    EXPECT_NEAR(Shade({kGlowingMirror}).color.r, 1.5f, 1e-3f);
}

TEST_F(SecondaryRays, BendByTheIndexOfRefraction)
{
    // The sine of 0.6 is multiplied by the index on the way in and divided by it on the way out:
    // 0.6 * 0.5 = 0.3, and 0.6 / 0.75 = 0.8. In the last case 0.6 / 0.5 = 1.2 is no sine, so the
    // ray is reflected totally.
    const struct {
        float ior;
        bool inside;
        NiVector bent;
    } cases[] = {
        {1, false, {0.6f, 0, 0.8f}},
        {0.5f, false, {0.3f, 0, 0.9539f}},
        {0.75f, true, {0.8f, 0, 0.6f}},
        {0.5f, true, {0.6f, 0, -0.8f}},
    };
    rays[0].direction = {0.6f, 0, 0.8f};
    for (const auto& c : cases) {
        NiTraced traced;
        batch.inside[0] = c.inside;
        ASSERT_EQ(NiTraceRefraction(batch, 0, 1, c.ior, traced), NI_OK);
        EXPECT_TRUE(Near(sceneRays.back().direction, c.bent)) << c.ior;
    }

    Light({"ambient"});
    AddPane(5, {"flat color=0,0,1"});
    // An opacity of 0.25 leaves 0.75 * 0.5 = 0.375 of the blue pane. With -0.25 the surface's own
    // part stays 0.25, but the refracted part is not reduced and gives the full 0.5.
    EXPECT_TRUE(Near(Shade({"phong ka=1 kt=0.5 color=1,0,0,0.25,1,1,1,1"}).color, {0.25f, 0, 0.375f, 1}));
    EXPECT_TRUE(Near(Shade({"phong ka=1 kt=0.5 color=1,0,0,-0.25,1,1,1,1"}).color, {0.25f, 0, 0.5f, 1}));
}

TEST_F(SecondaryRays, LeaveTheFirstSampleOfTheBatchAsItWas)
{
    // The mirror runs first, and its rays meet the same procedures under the same light.
    Light({"local position=0,0,-1 falloff=0,1,0"});
    NiProcInstance& surface = AddPane(-5, {"lirp shader0@1 shader1@2 blend=0.5", kMirror, "diffuse kd=1"});
    Environment().maxRayDepth = 1;
    ASSERT_EQ(ShadeBatch(surface, 3), NI_OK);
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(Near(batch.results[i].color, {0.5f + 0.25f * 0.125f, 0, 0, 1})) << i;
}

TEST_F(ShadowRays, AreFilteredByWhatLiesBeforeTheLight)
{
    const char* const lights[] = {"infinite direction=0,0,-1 flags=32", "local position=0,0,-10 flags=32",
                                  "spot position=0,0,-10 direction=0,0,1 flags=32",
                                  "sphere position=0,0,-10 radius=0.1 flags=32"};
    // The alpha is set to 1 before comparing, as filtering lowers it along with the colour; the
    // check of lights[1] below shows it at 0.25.
    const auto expectAll = [&](const NiColor& expected) {
        for (const char* light : lights)
            EXPECT_TRUE(Near(NiWithAlpha(Arriving(light), 1), expected)) << light << " through " << panes.size();
    };
    AddPane(5, {"flat"});
    expectAll(kNiWhite);
    AddPane(-2, {"flat color=1,1,1,0.5"});
    AddPane(-4, {"phong kr=1 color@1", "flat color=1,0.5,0,0.5"});
    // The first pane lets 0.5 through and the second 0.5 of its own colour, so red is 0.25, green
    // 0.125 and blue 0. The pane at 5 lies behind the samples and takes nothing.
    expectAll({0.25f, 0.125f, 0, 1});
    // Beyond the lights at z = -10, so it stops only the infinite one.
    AddPane(-12, {"flat"});
    EXPECT_TRUE(Near(Arriving(lights[0]), kNiBlack));
    EXPECT_TRUE(Near(Arriving(lights[1]), {0.25f, 0.125f, 0, 0.25f}));
    AddPane(-6, {"flat"});
    expectAll(kNiBlack);
}

TEST_F(ShadowRays, TryTheLastOccluderFirstButCountItOnce)
{
    const NiRGBA8 texel = {255, 255, 255, 255};
    AddTable("dot", "", NiDataType::RGBA8, 1, 1, &texel);
    paneClass.HitInfo = [](NiPrimitive&, const NiHitRecord& hit, const NiRay&, NiShadeContext& context) {
        // The one texel covers u from 0 to 1, so the pane is opaque at x = 0.5 and half
        // transparent at x = 2.
        context.uv[0] = {hit.point.x, 0.5f};
        return NI_OK;
    };
    AddPane(-5, {"texture name=dot color=1,1,1,0.5"});
    batch.P[0].x = batch.P[1].x = 0.5f;
    batch.P[2].x = 2;
    Light({"infinite direction=0,0,-1 flags=32"});
    ASSERT_EQ(NiShadeLights(batch, 0, 2), NI_OK);
    // The second sample is stopped by the pane that stopped the first. That pane is asked
    // directly, so the root logs a single ray.
    EXPECT_EQ(sceneRays.size(), 1u);
    ASSERT_EQ(NiShadeLights(batch, 0, 3), NI_OK);
    EXPECT_TRUE(Near(batch.lights[0].colors[0], kNiBlack));
    // The remembered pane lets half through here and is met again on the way through the scene.
    // Counting it twice would give 0.25.
    EXPECT_TRUE(Near(batch.lights[0].colors[2], Grey(0.5f, 0.5f)));
}

TEST_F(ShadowRays, OfASphereGoToAllItsPointsOnlyInTheHalfShade)
{
    // The pane covers x >= 0 halfway to the sphere. From x = 0 about half of the rays meet it and
    // lose everything to its black filter; from x = -100 they cross z = -50 near x = -50 and miss
    // it.
    AddPane(-50, {"flat color=0,0,0,0.5"}, 0);
    const struct {
        const char* counts;
        float x;
        int rays;
        float lit;
    } cases[] = {
        {"", -100, 5, 1},
        {"minsamples=20 maxsamples=200", 0, 200, 0.5f},
        {"minsamples=9 maxsamples=4", -100, 4, 1},
        {"minsamples=-1 maxsamples=0", -100, 1, 1},
    };
    for (const auto& c : cases) {
        sceneRays.clear();
        batch.P[0].x = c.x;
        EXPECT_NEAR(Arriving((std::string("sphere position=0,0,-100 radius=10 flags=32 ") + c.counts).c_str()).r, c.lit,
                    0.1f)
            << c.counts;
        EXPECT_EQ(std::ranges::count(sceneRays, nullptr, &NiRay::source), c.rays) << c.counts;
    }
}
