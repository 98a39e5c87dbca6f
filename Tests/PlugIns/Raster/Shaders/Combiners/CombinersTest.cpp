/*
 * Shades single batches through procedures that call other procedures, and compares the colour and
 * opacity that come out. In each list of descriptors the mixer or surface comes first, and a
 * number after @ is the place in that list of the procedure it calls, counted from 0. Red and blue
 * stand for the two inputs, so that a result shows the share of each.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

namespace {

constexpr const char* kRed = "flat color=1,0,0";
constexpr const char* kBlue = "flat color=0,0,1";
constexpr const char* kFails = "trueGouraudR"; // if it runs: the batch has no variables

// share is the part of blue, from 0 for pure red to 1 for pure blue.
constexpr NiColorSample RedToBlue(float share)
{
    return NiSampleOf({1 - share, 0, share, 1});
}

} // namespace

TEST(Combiners, MixTheirProceduresAndRunOnlyThoseThatShow)
{
    // kFails stands wherever a procedure has no share in the result and must not be run. The
    // fourth component of select does the choosing, so 0.25 mixes in a quarter of blue. A blend of
    // -1 acts like 0, and as no shader0 is given there, nothing is left.
    const std::pair<Descriptors, NiColorSample> cases[] = {
        {{"lirp shader0@1 shader1@2 blend=0.25", kRed, kBlue}, RedToBlue(0.25f)},
        {{"lirp shader0@1 shader1@2", kFails, kBlue}, RedToBlue(1)},
        {{"lirp shader1@1 blend=-1", kFails}, {}},
        {{"select shader0@1 shader1@2 select=0,0,0,0.25", kRed, kBlue}, RedToBlue(0.25f)},
        {{"select shader0@1 shader1@2", kFails, kBlue}, RedToBlue(1)},
        {{"select shader0@1 shader1@2 select@3", kRed, kFails, "flat color=1,1,1,0"}, RedToBlue(0)},
        {{"overlay background@1", kFails}, NiSampleOf(kNiRed)},
        {{"overlay background@1 foreground=1,0,0,0", kBlue}, RedToBlue(1)},
        {{"overlay foreground=1,0,0,0.5,1,1,0.5,1"}, {{1, 0.5f, 0.25f, 1}, {1, 1, 0.5f, 0}}},
    };
    ShadingBench bench;
    for (const auto& [descriptors, expected] : cases)
        EXPECT_TRUE(Near(bench.Shade(descriptors), expected)) << descriptors[0];
    // At a blend of 0.5 both inputs show, so kFails has to run. Its error comes back through the
    // mixer, which proves that it does fail once called.
    EXPECT_EQ(bench.ShadeBatch(*bench.Make({"lirp shader0@1 blend=0.5", kFails})), INSUFFICIENT_EXTRAS);
}

TEST(Combiners, LetEachProcedureBendTheNormalsAsTheyCame)
{
    // With u = 0.1 and an edge at 0.2, the point is halfway across the inset's border of 0.2, so
    // both mixers take half of each input. The grooves tilt the normal by 45 degrees, which gives
    // 0.5 * 0.7071 = 0.3536 in red and blue alike. If the second input started from normals that
    // the first had bent, blue would differ, and afterwards the batch must have its old normal
    // back.
    for (const char* mixer :
         {"lirp shader0@1 shader1@2 blend=0.5", "inset inside@1 outside@2 minUV=0.2,0 blendRegionSize=0.2"}) {
        ShadingBench bench;
        bench.Light({"infinite direction=0,0,-1"});
        bench.batch.uv[0] = {0.1f, 0.5f};
        const NiColorSample mixed =
            bench.Shade({mixer, "diffuse kd=1 before@3", "diffuse kd=1 color=0,0,1 before@3", "grooves"});
        EXPECT_TRUE(Near(mixed.color, {0.3536f, 0, 0.3536f, 1})) << mixer;
        EXPECT_TRUE(Near(bench.batch.N[0], {0, 0, -1})) << mixer;
    }
}

TEST(Inset, FadesOutAcrossItsBorder)
{
    constexpr const char* kSquare = "inset inside@1 outside@2 minUV=0.25,0.25 maxUV=0.75,0.75 blendRegionSize=0.1";
    constexpr const char* kTurned = "inset inside@1 outside@2 maxUV=0.5,0.25 degrees=90 origin=0.5,0.5";
    // In the square, v = 0.8 is 0.05 past the edge and thus half of the border of 0.1. Beyond a
    // corner the two shares combine as a distance, sqrt(0.5 * 0.5 + 0.5 * 0.5) = 0.7071. The turn
    // takes (0.9, 0.4) to (0.4, 0.1), which is inside, and (0.4, 0.1) to (0.1, 0.6), which is
    // above 0.25.
    const struct {
        const char* inset;
        NiVector2 uv;
        float outside;
    } cases[] = {
        {kSquare, {0.5f, 0.5f}, 0}, {kSquare, {0.5f, 0.8f}, 0.5f},    {kSquare, {0.225f, 0.5f}, 0.25f},
        {kSquare, {0.9f, 0.5f}, 1}, {kSquare, {0.8f, 0.8f}, 0.7071f}, {kTurned, {0.9f, 0.4f}, 0},
        {kTurned, {0.4f, 0.1f}, 1},
    };
    ShadingBench bench;
    for (const auto& c : cases) {
        bench.batch.uv[0] = c.uv;
        EXPECT_TRUE(Near(bench.Shade({c.inset, kRed, kBlue}), RedToBlue(c.outside))) << c.uv.u << ", " << c.uv.v;
    }
}

TEST(Fog, CoversWhatTheSurfaceGaveByItsDepth)
{
    constexpr const char* kBlueFog = "fog nearDist=10 farDist=20 color=0,0,1";
    // Depth 15 is halfway between 10 and 20, so alpha becomes 0.5 * 0.5 + 0.5 * 1 = 0.75. At 12
    // the fog's share is 0.2, and the surface's alpha of -1 counts as 0 in the mix, which leaves
    // 0.2.
    const struct {
        const char* surface;
        const char* fog;
        float depth;
        NiColorSample expected;
    } cases[] = {
        {"flat after@1", kBlueFog, 5, NiSampleOf(kNiRed)},
        {"flat after@1 color=1,0,1,0.5", kBlueFog, 15, {{0.5f, 0, 1, 0.75f}, {0, 0, 1, 0.5f}}},
        {"flat after@1 color=1,0,0,-1", kBlueFog, 12, {{0.8f, 0, 0.2f, 0.2f}, {0, 0, 0, -1}}},
        {"flat after@1", "fog", 40000, {Grey(0.7f), {0.7f, 0, 0, 1}}},
        {"flat after@1", "fog farDist=100 nearPct=0.9 farPct=0.5 color=0,0,0", 9, {{0.5f, 0, 0, 1}, kNiBlack}},
        {"flat after@1", "ambient", 9, NiSampleOf(kNiRed)}, // a light has nowhere to write there
    };
    ShadingBench bench;
    for (const auto& c : cases) {
        bench.batch.P[0].z = c.depth;
        EXPECT_TRUE(Near(bench.Shade({c.surface, c.fog}), c.expected)) << c.fog << " at " << c.depth;
    }
}
