/*
 * Shades two samples and looks at the second, so that a surface which uses per-sample data can be
 * told from one that takes the first sample's for all. All seven variables are filled in
 * beforehand, and extraCount alone decides how many of them count.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

TEST(VertexSurfaces, ShowTheVariablesThatThereAre)
{
    // No second value means INSUFFICIENT_EXTRAS. Flat shading takes sample 0's variables and puts
    // 1 for absent ones. The ramp turns 0.51 into 130 of 255, so 120,140 gives (130 - 120) / 20 =
    // 0.5; slots outside 0 to 6 are refused.
    const struct {
        const char* descriptor;
        int variables;
        std::optional<NiColorSample> second;
    } cases[] = {
        {"trueGouraudR", 2, {}},
        {"trueGouraudR", 7, {{{0.01f, 0.11f, 0.21f, 1}, kNiWhite}}},
        {"trueGouraudRT", 6, {}},
        {"trueGouraudRT", 7, {{{0.01f, 0.11f, 0.21f, 0.31f}, {0.41f, 0.51f, 0.61f, 1}}}},
        {"trueFlat", 0, {}},
        {"trueFlat", 2, {{{0, 0.1f, 1, 1}, kNiWhite}}},
        {"trueFlat", 7, {{{0, 0.1f, 0.2f, 0.3f}, {0.4f, 0.5f, 0.6f, 1}}}},
        {"ramp slot=7", 7, {}},
        {"ramp slot=-1", 7, {}},
        {"ramp slot=5", 7, NiSampleOf(kNiWhite * (130.0f / 255))},
        {"ramp slot=5 ramp=120,140", 7, NiSampleOf(kNiWhite * 0.5f)},
        {"ramp slot=5 ramp=130,130", 7, NiSampleOf(kNiWhite)},
        {"ramp slot=5 ramp=900,1000", 7, NiColorSample{}},
        {"ramp slot=5 ramp=-9,-5", 7, NiSampleOf(kNiWhite)},
        {"cinterp", 0, NiSampleOf({0.2f, 0.4f, 0.6f, 0.5f})},
        {"bvec xyz=1", 0, NiSampleOf({0.5f, 0, 0, 1})},
        {"bvec xyz=1 uOrV=1", 0, NiSampleOf({0, 1, 0, 1})},
    };
    ShadingBench bench;
    bench.batch.vertexColor[1] = {0.2f, 0.4f, 0.6f, 0.5f};
    bench.batch.dPdu[1] = {0, -0.5f, 0};
    for (int variable = 0; variable < 7; ++variable) {
        for (int sample = 0; sample < 2; ++sample)
            bench.batch.Extra(variable, sample) = float(variable) / 10 + float(sample) / 100;
    }
    for (const auto& c : cases) {
        bench.batch.extraCount = c.variables;
        EXPECT_EQ(bench.ShadeBatch(*bench.Make({c.descriptor}), 2), c.second ? NI_OK : INSUFFICIENT_EXTRAS)
            << c.descriptor;
        EXPECT_TRUE(!c.second || Near(bench.batch.results[1], *c.second)) << c.descriptor << " of " << c.variables;
    }
}
