/*
 * Checks noise at lattice points and between them, then the wood, marble and granite built on it.
 * Variation and turbulence are turned off where a pattern is to be worked out by hand. With noise
 * left in, whole batches are compared with each other instead, to see which options change the
 * pattern.
 */
#include "PlugIns/Raster/Shaders/Textures/Noise.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

#include <random>

TEST(Noise, BlendsTheLatticeAndStaysWithinItOnBothSidesOfZero)
{
    const NiNoiseTable table = NiNoiseTableNew(1);
    EXPECT_FLOAT_EQ(table[0], float(0xfffeu * 397 % 65537 & 0x7fff) / 32767);
    const float next = table[106 & 726]; // 0.618 of 173
    EXPECT_FLOAT_EQ(NiNoise(table, {0, 0, 0}), table[0]);
    EXPECT_FLOAT_EQ(NiNoise(table, {0, 1, 1}), table[(162 + 208) & 726]);
    // The step between lattice points is eased: a quarter of the way, the next point weighs 2 *
    // 0.25^2 = 0.125.
    EXPECT_FLOAT_EQ(NiNoise(table, {0.25f, 0, 0}), table[0] * 0.875f + next * 0.125f);
    EXPECT_FLOAT_EQ(NiNoise(table, {-0.9f, 0, 0}), NiNoise(table, {0.9f, 0, 0}));

    std::mt19937 random(1);
    const auto any = [&] { return std::uniform_real_distribution(-9.0f, 9.0f)(random); };
    // Entries lie between 0 and 1 and a blend can't leave that range except by rounding, which the
    // extra 0.00001 allows for.
    for (int i = 0; i < 1000; ++i)
        ASSERT_NEAR(NiNoise(table, {any(), any(), any()}), 0.5f, 0.50001f);
}

TEST(SolidTextures, HaveTheirPatternsWhereNoiseIsLeftOut)
{
    constexpr const char* kRings =
        "wood darkColor=0,0,0 lightColor=1,1,1 ringShapeVariation=0 ringWidthVariation=0 ringDensity=1 ";
    // Rings depend on the distance from the axis: 1.1 is early in a ring and light, 1.8 late and
    // dark. Marble follows a sine, and 0.5236 is a sixth of pi, where it is 0.5; the offset of 1
    // brings -0.4764 there too. In the last case amount1 outweighs the rest, so the linked 0.25 is
    // left.
    const struct {
        std::string descriptor;
        NiVector point;
        float grey;
    } cases[] = {
        {kRings, {1.1f, 9, 0}, 1},
        {kRings, {0, 9, 1.8f}, 0},
        {kRings + std::string("lightDarkRatio=0.3"), {1.9f, 0, 0}, 0.5f},
        {kRings + std::string("grain=0 center=0,1,0 scale=1,2,1"), {9, 1.4f, 0}, 0},
        {"marble turbulence=0 sharpness=0.7", {0.5236f, 1, 1}, 0.5f},
        {"marble turbulence=0 sharpness=-5 grain=2 offset=0,0,1", {1, 1, -0.4764f}, 0.1166f},
        {"marble turbulence=0 sharpness=0.7 grain=0 useXYZ=1", {0, 104.72f, 0}, 0.5f},
        {"granite sharpness=0", {1, 2, 3}, 0.55f},
        {"granite sharpness=0 amount1=0 amount2=0 amount3=0 amount4=0", {1, 2, 3}, 0.55f},
        {"granite amount1=0 amount3=0 amount4=0", {1, 2, 3}, 0.5f},
        {"granite amount1=0 amount2=0 amount3=0 amount4=0", {1, 2, 3}, 0.7f},
        {"granite sharpness=0.4 amount1=900 amount2=0 amount3=0 amount4=0.001 color1@1", {1, 2, 3}, 0.25f},
    };
    ShadingBench bench;
    // Seeding a pattern must not disturb the random state that the context's other users share.
    const uint16_t randomState = bench.context->randomState;
    for (const auto& c : cases) {
        bench.batch.P[0] = bench.batch.Pobj[0] = c.point;
        EXPECT_TRUE(Near(bench.Shade({c.descriptor.c_str(), "flat color=0.25,0.25,0.25"}), NiSampleOf(Grey(c.grey))))
            << c.descriptor;
    }
    EXPECT_EQ(bench.context->randomState, randomState);
}

TEST(SolidTextures, FollowTheirSeed)
{
    ShadingBench bench;
    for (int i = 0; i < kNiBatch; ++i)
        bench.batch.Pobj[i] = NiVector{0.13f, 0.07f, 0.05f} * float(i);
    const auto pattern = [&](const std::string& descriptor) {
        EXPECT_EQ(bench.ShadeBatch(*bench.Make({descriptor.c_str()}), kNiBatch), NI_OK);
        // Copied, because the next pattern overwrites the batch's results.
        return std::vector(bench.batch.results, bench.batch.results + kNiBatch);
    };
    for (const std::string name : {"wood", "marble", "granite"}) {
        EXPECT_EQ(pattern(name), pattern(name + " seed=1")) << name;
        EXPECT_NE(pattern(name), pattern(name + " seed=2")) << name;
    }
    // Turbulence beyond 10 has no further effect.
    EXPECT_EQ(pattern("marble turbulence=25"), pattern("marble turbulence=10"));
    EXPECT_NE(pattern("granite sharpness=0.5"), pattern("granite"));
}
