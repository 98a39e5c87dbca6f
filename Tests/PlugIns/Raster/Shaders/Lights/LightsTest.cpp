/*
 * Shades a single point under one light at a time and compares the colour that arrives there. The
 * fixture is a test and a ShadingBench at once, so the tests use its batch and renderer directly,
 * and its constructor adds the tables that the directed and slide lights look up by name. Light is
 * followed through three stages: its fall on a point, its move along with the state's transform,
 * and its loss to occluders.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

namespace {

struct Lights : testing::Test, ShadingBench {
    Lights()
    {
        const uint8_t profile[] = {64, 128};
        AddTable("profile", nullptr, NiDataType::Byte, 2, 0, profile);
        AddQuarters("image", nullptr);
    }

    static constexpr const char* kSlide = "slide position=0,0,-10 direction=0,0,1 up=0,1,0 name=image dist=1";
};

} // namespace

TEST_F(Lights, ArriveByPlaceAndDirection)
{
    // A point at distance 1 from the origin, turned away from the z axis by so many degrees.
    const auto atAngle = [](double degrees) {
        return NiVector{float(std::sin(NiRadians(degrees))), 0, float(std::cos(NiRadians(degrees)))};
    };
    // The angle that belongs to an entry of a table of 1024, spaced evenly by cosine from 1 at
    // entry 0 to -1 at entry 1023.
    const auto atEntry = [&](int entry) { return atAngle(std::acos(1 - 2.0 * entry / 1023) / NiRadians(1)); };
    constexpr const char* kSpot = "spot direction=0,0,5 inner=30 outer=60";
    // The spot's angles span the whole cone: inner=30 ends at 15 degrees, between entries 17
    // (14.8) and 18 (15.2), and outer=60 ends at 30, just before entry 69. Falloff never
    // brightens: at 0.5 the square law would give 4, but the colour stays white. Seen against its
    // direction, the directed light takes the profile's first value, 64 / 255, which falloff
    // halves to about 0.125. The slide's image reaches 10 to each side at z = 0, so 9.999 hits its
    // corner and 11 misses it.
    const struct {
        const char* light;
        NiVector point;
        NiColor expected;
    } cases[] = {
        {"ambient color=1,0.5,0", {}, {1, 0.5f, 0, 1}},
        {"infinite direction=0,0,1 color=1,0.5,0.25 intensity=9", {}, {1, 0.5f, 0.25f, 1}},
        {"infinite direction=0,0,1 flags=34", {}, kNiWhite}, // no shadows are offered
        {"local", {0, 0, 9}, kNiWhite},
        {"local falloff=0,0,1", {0, 0, 2}, kNiWhite * 0.25f},
        {"local falloff=0,0,1", {0, 0, 0.5f}, kNiWhite},
        {"local falloff=1,0.5,3", {0, 0, 2}, kNiWhite * 0.5f},
        {"sphere radius=9 color=0,1,0", {}, {0, 1, 0, 1}},
        {kSpot, atEntry(17), kNiWhite},
        {kSpot, atEntry(18), kNiWhite * (252.0f / 255)},
        {kSpot, atEntry(40), kNiWhite * (142.0f / 255)},
        {kSpot, atEntry(69), {}},
        {"spot direction=0,0,1 inner=200 outer=0", atAngle(79), kNiWhite},
        {"spot direction=0,0,1 inner=200 outer=0", atAngle(81), {}},
        {"spot direction=0,0,1 numEntries=0", atAngle(170), kNiWhite},
        {"directed direction=0,0,-1 tableName=profile", {0, 0, -1}, kNiWhite * 0.5f},
        {"directed direction=0,0,-1 tableName=profile falloff=0,2,0", {0, 0, 1}, kNiWhite * 0.125f},
        {kSlide, {0, 0, 0}, Grey(1, 0.2f)},
        {kSlide, {9.999f, 9.999f, 0}, kNiRed},
        {kSlide, {-5, 9.999f, 0}, {0, 1, 0, 1}},
        {kSlide, {11, 0, 0}, kNiBlack},
        {kSlide, {0, 0, -20}, kNiBlack},
    };
    for (const auto& c : cases) {
        batch.P[0] = c.point;
        EXPECT_TRUE(Near(Arriving(c.light), c.expected)) << c.light << " at " << c.point.x << ", " << c.point.z;
    }
}

TEST_F(Lights, MoveWithTheirStateHoweverOftenTheyAreSetUp)
{
    const NiVector point = {4, 5, 0};
    NiMatrix turn;
    ASSERT_EQ(NiMatLookAt(turn, {3, -2, 7}, {1, 0.3f, -0.2f}, {0, 0, 1}), NI_OK);
    const int64_t before = NiMemoryInUse().current;
    for (const char* light : {"infinite direction=1,2,3", "local position=1,2,3 falloff=0,1,0", "sphere position=1,2,3",
                              "spot position=0,0,-10 direction=0,0,1 inner=0 outer=90",
                              "directed direction=1,1,0 tableName=profile", kSlide}) {
        // Back to the identity, since the light before this one left its turn in the state.
        renderer->rootState->transform = renderer->rootState->normalMatrix = {};
        batch.P[0] = point;
        const NiColor color = Arriving(light);
        const NiVector direction = batch.lights[0].directions[0];

        renderer->rootState->transform = turn;
        renderer->rootState->normalMatrix = NiMatNormalXform(turn);
        batch.P[0] = NiXformPoint(turn, point);
        // The second set-up must start from the light's own description again. If it built on the
        // first, the turn would be applied twice and the directions below would be off.
        for (int setUp = 0; setUp < 2; ++setUp)
            ASSERT_EQ(NiRTLightsGlobal(*renderer), NI_OK);
        // The batch has to take the records of the last set-up before it is shaded.
        batch.lights = renderer->lights->records;
        ASSERT_EQ(NiShadeLights(batch, 0, 1), NI_OK);
        EXPECT_TRUE(Near(batch.lights[0].colors[0], color)) << light;
        EXPECT_TRUE(Near(batch.lights[0].directions[0], NiXformDir(turn, direction))) << light;
    }
    // Memory can only be back at its old level once both the batch's light and the state's
    // descriptors are gone.
    Light({});
    renderer->rootState->lightDescriptors = nullptr;
    EXPECT_EQ(NiMemoryInUse().current, before);
}

TEST_F(Lights, AreDarkenedByOccludersUntilTheyAreReset)
{
    for (const char* light : {"infinite flags=1", "local", "sphere", "spot direction=0,0,1 position=0,0,-1",
                              "directed tableName=profile", kSlide}) {
        const NiColor full = Arriving(light);
        NiProcInstance& instance = *batch.lights[0].instance;
        // Each call resets the light first, so the occluder of one check does not darken the next.
        // Alpha is set to 1, which leaves only red, green and blue to compare.
        const auto after = [&](const NiOccluderEntry& occluders) {
            instance.slots.ResetLight(instance);
            instance.slots.Attenuate(instance, occluders);
            NiShadeLights(batch, 0, 1);
            return NiWithAlpha(batch.lights[0].colors[0], 1);
        };
        EXPECT_TRUE(Near(after({kNiWhite, 0}), kNiBlack)) << light;
        // The light is multiplied by the occluder's colour and quartered: 1 / 4, 0.5 / 4 = 1 / 8,
        // and 0.
        EXPECT_TRUE(Near(after({{1, 0.5f, 0, 0.5f}, uint16_t(-2)}), {full.r / 4, full.g / 8, 0, 1})) << light;
    }
}
