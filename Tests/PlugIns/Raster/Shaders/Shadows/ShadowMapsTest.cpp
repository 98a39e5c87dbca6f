/*
 * Tests both halves of shadow mapping: how lights read a stored depth map, and which views they
 * ask for when maps are to be rendered. The first half writes small maps into the cache and
 * measures the light that arrives at chosen points. The second prepares a light, calls
 * BeginShadowViews and then fetches views one by one until kNiNoShadowView, with the results in
 * the fixture's members.
 */
#include "PlugIns/Raster/Shaders/Shadows/ShadowView.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

namespace {

struct ShadowMaps : testing::Test, ShadingBench {
    ShadowMaps() : ShadingBench(OPTION_SHADOW_MAPS) {}

    // Seen from (0, 0, -50), 8 units wide. Only the window's columns 2 to 5 are stored; 2 and 3 show something at 20.
    void AddMap(const char* name, int16_t slope = 0)
    {
        std::vector<NiDepthTexel> texels;
        // A depth of 0 stands for nothing seen. One texel is one unit wide for a parallel light,
        // so the columns 2 and 3 cover x from -2 to 0, and their depth of 20 lies at z = -30.
        for (int i = 0; i < 4 * 8; ++i)
            texels.push_back({i % 4 < 2 ? 20.0f : 0, slope, 0});
        NiDepthRecord& view = *AddTable(name, nullptr, NiDataType::Depth, 4, 8, texels.data())->extra.depth;
        view = {};
        view.hither = 1;
        view.yon = 100;
        view.x0 = 2;
        view.width = view.height = 8;
        view.planeSize = 8;
        view.eye[2] = -50;
    }

    NiStatus NextView(NiProcInstance& light)
    {
        // Each call overwrites `view`, `picture` and `name`, so after a series they describe the
        // last view.
        return light.slots.NextShadowView(light, view, picture, name, renderer->camera, &output);
    }

    RasterOutputDesc output = {.width = 100, .height = 100};
    NiCamera view;
    RasterOutputDesc picture;
    char name[kNiShadowMapNameSize] = {};
};

} // namespace

TEST_F(ShadowMaps, KeepTheLightFromWhatLiesBehindTheirTexels)
{
    // Cases append words to these texts, and a later word replaces an earlier one of the same
    // name, as with sMapName=steep.
    const std::string sun = "infinite direction=0,0,-1 flags=2 noise=0 sMapName=map ";
    const std::string spot = "spot position=0,0,-50 direction=0,0,1 inner=89.5 flags=2 noise=0 sMapName=map ";
    const std::string bulb = "local position=0,0,-50 flags=2 noise=0 sMapName4=map ";
    // By default neighbouring columns are averaged: x = 0.5 lies in column 4, and of the columns 3
    // to 5 one is dark, which leaves 2/3. At x = -1.5 column 1 is not stored and counts as lit for
    // the sun, so 1/3 remains. For the spot and the bulb texels widen with the distance, to about
    // 12.5 and 15 units at z = 0, hence the larger x.
    const struct {
        std::string light;
        NiVector point;
        float lit;
    } cases[] = {
        {sun + "numSamples=1", {-1, 0, 0}, 0},
        {sun + "numSamples=1", {1, 0, 0}, 1},
        {sun + "numSamples=1", {-3, 0, 0}, 1},
        {sun + "numSamples=1", {-1, 0, -28.5f}, 1}, // within the bias
        {sun + "numSamples=1 sMapName=steep", {-1, 0, -20}, 1},
        {sun, {0.5f, 0, 0}, 2.0f / 3},
        {sun, {-1.5f, 0, 0}, 1.0f / 3},
        {sun + "resFactor=1", {-1.5f, 0, 0}, 0},
        {sun + "sMapName=empty", {-1, 0, 0}, 1},
        {sun + "direction=0,0,1", {1, 0, 0}, 0},
        {spot + "numSamples=1", {-12, 0, 0}, 0},
        {spot + "numSamples=1", {12, 0, 0}, 1},
        {spot, {-19, 0, 0}, 1.0f / 3},
        {bulb, {-22, 0, 0}, 0}, // what falls beside the map is not counted
        {bulb, {7, 0, 0}, 2.0f / 3},
    };
    AddMap("map");
    AddMap("steep", 9);
    AddTable("empty", nullptr, NiDataType::Depth, 0, 0, nullptr);
    for (const auto& c : cases) {
        batch.P[0] = c.point;
        EXPECT_NEAR(Arriving(c.light.c_str()).r, c.lit, 1e-3f) << c.light << " at " << c.point.x;
    }

    batch.P[0] = {0.5f, 0, 0};
    const float noisy = Arriving((sun + "noise=0.2").c_str()).r;
    // The same light at the same point gives another value, as the noise moves on between calls,
    // yet stays near the 2/3 without noise.
    EXPECT_NE(noisy, Arriving((sun + "noise=0.2").c_str()).r);
    EXPECT_NEAR(noisy, 2.0f / 3, 0.1f);
    // A missing map shows as a status when the light is shaded.
    Light({"local flags=2 position=0,0,-50 sMapName4=missing"});
    EXPECT_EQ(NiStatusCode(NiShadeLights(batch, 0, 1)), OPEN_ERROR);
}

TEST_F(ShadowMaps, AreRenderedFromViewsThatFitTheScene)
{
    renderer->camera.hither = 1;
    renderer->camera.yon = 1000;
    renderer->rootState->bound = NiBound::OfBox({{-10, -20, 100}, {10, 20, 200}});
    // The planes follow from the box. The spot at z = 20 sees it from 100 - 20 = 80 to 200 - 20 =
    // 180. The infinite light is as wide as the box's longer side, 40, and its far plane is at
    // -48.75 + 248.75 = 200. The local light reaches 200 - 120 = 80 and starts at a hundredth of
    // that. Values given in the descriptor take precedence.
    const struct {
        const char* light;
        int views;
        NiVector eye, aim;
        float angle, size, hither, yon;
    } cases[] = {
        {"infinite direction=0,0,-1 sMapName=last", 1, {0, 0, -48.75f}, {0, 0, 1}, 0, 40, 49.75f, 248.75f},
        {"infinite direction=0,1,0 sMapName=last camOrigin=1,2,3 hither=4 yon=5 projPlaneSize=6",
         1,
         {1, 2, 3},
         {0, -1, 0},
         0,
         6,
         4,
         5},
        {"spot direction=0,0,1 position=0,0,20 sMapName=last", 1, {0, 0, 20}, {0, 0, 1}, 45.5f, 0, 80, 180},
        {"spot direction=0,0,1 position=0,0,150 sMapName=last yon=70", 1, {0, 0, 150}, {0, 0, 1}, 45.5f, 0, 5, 70},
        {"local position=0,0,120 sMapName5=last", 6, {0, 0, 120}, {0, 0, -1}, 100, 0, 0.8f, 80},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.light);
        const NiRef<NiProcInstance> light = Make({(c.light + std::string(" xRes=64")).c_str()});
        ASSERT_EQ(light->slots.BeginShadowViews(*light), NI_OK);
        for (int i = 0; i < c.views; ++i)
            ASSERT_EQ(NextView(*light), NI_OK);
        // The call that finds no further view leaves the members alone, so the checks below still
        // see the last one. For the local light that is the sixth, which takes its name from
        // sMapName5.
        EXPECT_EQ(NextView(*light), kNiNoShadowView);
        EXPECT_STREQ(name, "last");
        // The width is the given xRes; the height is the light's own default and not the 100 of
        // the output.
        EXPECT_EQ(std::pair(int(picture.width), int(picture.height)), std::pair(64, 256));
        EXPECT_EQ(view.IsPerspective(), c.angle != 0);
        EXPECT_TRUE(Near(view.eye, c.eye));
        EXPECT_TRUE(Near(view.aim, c.aim));
        // NiColor merely carries four floats here, so that Near can compare them at once.
        EXPECT_TRUE(
            Near(NiColor{view.viewAngle, view.viewSize, view.hither, view.yon}, {c.angle, c.size, c.hither, c.yon}));
    }
}

TEST_F(ShadowMaps, CannotBeFittedToASceneWithoutBounds)
{
    // No bound is set on the root state here, and these lights give no planes of their own to do
    // without it.
    for (const char* descriptor : {"infinite", "spot direction=0,0,1", "local"}) {
        const NiRef<NiProcInstance> light = Make({descriptor});
        light->slots.BeginShadowViews(*light);
        EXPECT_EQ(NextView(*light), ROOT_EXTENT_REQUIRED) << descriptor;
    }
}
