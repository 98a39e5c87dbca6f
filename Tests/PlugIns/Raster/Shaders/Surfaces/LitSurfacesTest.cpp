/*
 * Shades samples by descriptor strings and compares the colours with values worked out by hand.
 * ExpectColors builds a fresh ShadingBench for every case and sets image, uv and NdotV, then the
 * lights, then shades, so no case sees another's lights. In a list of surface descriptors, @1
 * links an input to the second entry. Tests that need whole batches, given cosines, filters or
 * colour queries use a bench directly.
 */
#include "PlugIns/Raster/Shaders/Surfaces/Lighting.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

namespace {

constexpr const char* kHeadOn = "infinite direction=0,0,-1";
// Directions point towards the light and the sample's normal is 0,0,-1, so the cosine here is 0.5:
// phong's kd of 0.4 gives 0.2.
constexpr const char* kAt60Degrees = "infinite direction=0,0.8660254,-0.5";
constexpr const char* kFromBehind = "infinite direction=0,0,1";
constexpr float kFullHighlight = 255.0f / 256;

struct Case {
    const char* what;
    Descriptors lights, surface;
    NiColor expected;
};

void ExpectColors(std::initializer_list<Case> cases, float NdotV = 1)
{
    for (const Case& c : cases) {
        ShadingBench bench;
        bench.AddQuarters("image");
        bench.batch.uv[0] = {0.75f, 0.25f};
        bench.batch.NdotV[0] = NdotV;
        bench.Light(c.lights);
        EXPECT_TRUE(Near(bench.Shade(c.surface).color, c.expected)) << c.what;
    }
}

} // namespace

TEST(HiLiteTable, FallsWithTheTwelfthPower)
{
    // An entry is 255 * (1 - index / 4096)^12 with the fraction cut off: index 100 gives 189.55,
    // hence 189. The pairs 1361/1362 and 1514/1515 straddle 2 and 1, where rounding would change
    // the second of each pair.
    const std::pair<int, int> entries[] = {{0, 255},  {1, 254},  {10, 247}, {100, 189}, {400, 74},
                                           {1000, 8}, {1361, 2}, {1362, 1}, {1514, 1},  {1515, 0}};
    for (const auto& [index, strength] : entries)
        EXPECT_EQ(HiLiteTable[index], strength) << index;
}

TEST(Phong, SumsAmbientDiffuseAndHighlights)
{
    // The defaults are ka 0.3, kd 0.4, ks 0.3 and red. Ambient and diffuse light are limited to 1
    // before they are multiplied by the colour; 0.2 + 0.8 * 1.8 = 1.64 would otherwise shift the
    // hue of 1,0.7,0.2. Highlights are added without that tint, and a linked one needs no light in
    // front.
    ExpectColors({
        {"no light", {}, {"phong color=1,1,1,0.5"}, Grey(0, 0.5f)},
        {"ambient lights add up",
         {"ambient color=1,0.5,0", "ambient color=1,0,0"},
         {"phong color=1,1,1"},
         {0.6f, 0.15f, 0, 1}},
        {"more light than shows the whole colour",
         {"ambient", kHeadOn, "infinite direction=0,0,-1 color=0.8,0.8,0.8"},
         {"phong color=1,0.7,0.2 ka=0.2 kd=0.8 ks=0"},
         {1, 0.7f, 0.2f, 1}},
        {"head-on",
         {kHeadOn},
         {"phong"},
         {0.4f + 0.3f * kFullHighlight, 0.3f * kFullHighlight, 0.3f * kFullHighlight, 1}},
        {"beyond the highlight", {kAt60Degrees}, {"phong"}, {0.2f, 0, 0, 1}},
        {"in a wide one", {kAt60Degrees}, {"phong kd=0 ks=1 sp=0"}, Grey(HiLiteTable[512] / 256.0f)},
        {"from behind", {kFromBehind}, {"phong"}, kNiBlack},
        {"an environment", {"ambient"}, {"phong envColor@1", "flat color=0,1,0"}, {0.12f, 0.3f, 0, 1}},
        {"a linked highlight", {kFromBehind}, {"phong hilite@1 ks=0.5", "opacity name=image sampletype=1"}, Grey(0.5f)},
    });
}

TEST(Phong, ShadesEverySampleOfAnyBatchByItsOwnLight)
{
    ShadingBench bench;
    for (int i = 0; i < kNiBatch; ++i) {
        bench.batch.P[i] = {float(i), 0, 0};
        bench.batch.R[i] = NiVecUnit({-0.01f * float(i), 0, -1}) * 1.0001f; // rounding can leave it too long
    }
    bench.Light({"local position=0,0,-20 color=0.5,1,1 falloff=1,0.1,0", "infinite direction=0,0,-1 color=0,0.5,0"});
    const NiRef<NiProcInstance> phong = bench.Make({"phong color=1,1,1 kd=1 ks=1"});
    const auto highlight = [](float cosine) {
        return std::pow(1 - std::clamp((1 - cosine) * 2.1f, 0.0f, 1.0f) / 2, 12.0f);
    };
    for (const int count : {1, 3, 4, 5, 31, 32}) {
        // Cleared before every run, so results of an earlier count can't pass for new ones and
        // samples from count on must still be zero.
        std::fill_n(bench.batch.results, kNiBatch, NiColorSample{});
        ASSERT_EQ(bench.ShadeBatch(*phong, count), NI_OK);
        for (int i = 0; i < kNiBatch; ++i) {
            const NiVector way = NiVector{0, 0, -20} - bench.batch.P[i], unit = NiVecUnit(way);
            // Highlight plus diffuse cosine, weakened by distance. Sample 0 is 20 away: (1 + 1) /
            // 3 = 0.667, so red is 0.333 and green 0.667 + (1 + 1) / 2 = 1.667, as highlights may
            // take the sum past 1.
            const float near = (highlight(NiVecDot(unit, bench.batch.R[i])) - unit.z) / (1 + 0.1f * NiVecLength(way));
            const NiColor expected = {near / 2, near + (1 + highlight(-bench.batch.R[i].z)) / 2, near, 1};
            EXPECT_TRUE(Near(bench.batch.results[i].color, i < count ? expected : NiColor{}, 0.01f))
                << i << " of " << count;
        }
    }
}

TEST(Diffuse, TakesALightsOwnCosines)
{
    ExpectColors({{"by the normal", {kAt60Degrees, "ambient"}, {"diffuse"}, {0.5f, 0, 0, 1}}});
    ShadingBench bench;
    const float cosines[] = {0.25f};
    bench.Light({kHeadOn});
    // Has to follow Light, which fills the record. With the flag, the array's 0.25 replaces the
    // head-on cosine of 1.
    bench.batch.lights[0].flags |= RECORD_OWN_COSINES;
    bench.batch.lights[0].cosines = cosines;
    EXPECT_TRUE(Near(bench.Shade({"diffuse kd=1"}).color, {0.25f, 0, 0, 1}));
}

TEST(Metal, TintsItsHighlightsAndGrowsOpaqueFromTheSide)
{
    // There is no diffuse part, so with ks=0 the head-on light adds nothing. Light colours are
    // limited to 0..1 first: 2,0.5,-1 counts as 1,0.5,0. Highlights also add to the alpha: 0.5 +
    // 0.25 * 255 / 256 = 0.749.
    ExpectColors({
        {"head-on", {kHeadOn}, {"metal ks=1"}, {kFullHighlight, 0, 0, 1}},
        {"lights beyond 0 to 1",
         {"infinite direction=0,0,-1 color=2,0.5,-1"},
         {"metal ks=1 color=1,1,1"},
         {kFullHighlight, kFullHighlight / 2, 0, 1}},
        {"a linked tint", {kHeadOn}, {"metal ks=1 reflectance@1", "flat color=0,0,1"}, {0, 0, kFullHighlight, 1}},
        {"an environment", {}, {"metal envColor@1", "flat color=1,1,1"}, {0.6f, 0, 0, 1}},
        {"ambient only",
         {kHeadOn, "ambient"},
         {"metal ks=0 color=1,0,0,0.5 envColor@1", "flat color=1,1,1"},
         {0.4f, 0, 0, 0.5f}},
        {"highlights cover", {kHeadOn}, {"metal ks=0.25 color=0,0,0,0.5"}, Grey(0, 0.749f)},
    });
    ExpectColors({{"white from the side", {kHeadOn}, {"metal ks=1 color=1,0,0,0.5"}, Grey(kFullHighlight)}}, 0);
    // A negative NdotV isn't taken as 0: at -0.5 the alpha is 0.5 plus a quarter of the missing
    // half, 0.625.
    ExpectColors({{"half turned", {}, {"metal color=1,0,0,0.5"}, Grey(0, 0.625f)}}, -0.5f);
}

TEST(ADS, BlendsItsThreeColoursWithTextures)
{
    constexpr float kScale = 0.4818f;
    constexpr const char* kHalfGreen = "flat color=0,1,0,0.5";
    // The highlight falls with the eighth power: 0.5^8 is 1/256, which the specColor of 256
    // cancels. These blends count only for linked inputs. A plain texture's alpha doesn't weaken
    // its colour, while a decal keeps 1 - 0.5 of the red and adds the green whole. A negative
    // transparency passes its sign to the alpha: -0.3 gives -0.7.
    ExpectColors({
        {"head-on", {kHeadOn}, {"ADS"}, {1 + kScale, kScale, kScale, 1}},
        {"the eighth power", {kAt60Degrees}, {"ADS specColor=0,256,0"}, {0.5f, kScale, 0, 1}},
        {"dull", {kHeadOn, "ambient color=0.5,0.5,0.5"}, {"ADS shininess=0 ambColor=0,0,1"}, {1, 0, 0.5f, 1}},
        {"glowing", {kFromBehind}, {"ADS selfIllum=1"}, kNiRed},
        {"unlit", {kFromBehind}, {"ADS type=0 transparency=0.25"}, {1, 0, 0, 0.75f}},
        {"covering nothing", {}, {"ADS transparency=-0.3"}, Grey(0, -0.7f)},
        {"blends without links", {"ambient"}, {"ADS txtColor=0,1,0 txtBlend=1 opacBlend=0.5 envBlend=1"}, kNiRed},
        {"a texture", {"ambient"}, {"ADS txtColor@1 txtBlend=0.25", kHalfGreen}, {0.75f, 0.25f, 0, 1}},
        {"a decal", {"ambient"}, {"ADS txtColor@1 txtBlend=1 decal=1", kHalfGreen}, {0.5f, 1, 0, 1}},
        {"its opacity", {}, {"ADS txtColor@1 opacBlend=0.5", kHalfGreen}, Grey(0, 0.25f)},
        {"an opacity map", {}, {"ADS opacValue@1 opacBlend=0.5", "opacity name=image sampletype=1"}, Grey(0, 0.5f)},
        {"an environment", {}, {"ADS envColor@1 envBlend=0.5", kHalfGreen}, {0, 0.16f, 0, 1}},
        {"highlights cover",
         {kHeadOn},
         {"ADS transparency=0.9 specularOpacity=1"},
         {1 + kScale, kScale, kScale, 0.1f + kScale}},
        {"none to cover", {kHeadOn}, {"ADS transparency=0.9 specularOpacity=1 shininess=0"}, {1, 0, 0, 0.1f}},
    });
    EXPECT_TRUE(Near(ShadingBench().Shade({"ADS transparency=0.75"}).filter, {1, 0.75f, 0.75f, 1}));
}

TEST(Surfaces, TellTheirShadowLineAndIntrinsicColours)
{
    using enum NiSurfaceColor;
    // No surface here yields a grey of 7, so it shows whether GetColor wrote to its argument;
    // without an intrinsic colour it must not.
    constexpr NiColorSample kGreen = NiSampleOf({0, 1, 0, 1}), kUntouched = NiSampleOf(Grey(7));
    const struct {
        const char* descriptor;
        NiSurfaceColor which;
        NiColorSample expected;
    } cases[] = {
        {"phong color=0,1,0", Intrinsic, kGreen},
        {"phong color=0,1,0", Shadow, kGreen},
        {"metal lineColor=0,1,0", Line, kGreen},
        {"flat lineColor=0,1,0", Shadow, NiSampleOf(kNiRed)},
        {"diffuse color@1", Shadow, NiSampleOf(kNiWhite)},
        {"diffuse color@1", Intrinsic, kUntouched},
        {"wood shadowColor=0,1,0", Shadow, kGreen},
        {"wood", Intrinsic, kUntouched},
        {"shadow color=0,1,0", NiSurfaceColor(9), kGreen},
        {"ADS transparency=0.75", Intrinsic, {{1, 0, 0, 0.25f}, kNiRed}},
        {"ADS transparency=0.75", Shadow, {{1, 0, 0, 0.25f}, {1, 0.75f, 0.75f, 1}}},
    };
    ShadingBench bench;
    for (const auto& c : cases) {
        const NiRef<NiProcInstance> surface = bench.Make({c.descriptor, "flat"});
        NiColorSample told = kUntouched;
        EXPECT_EQ(surface->slots.GetColor(*surface, told, c.which),
                  c.expected == kUntouched ? NO_INTRINSIC_COLOR : NI_OK)
            << c.descriptor;
        EXPECT_TRUE(Near(told, c.expected)) << c.descriptor;
    }
}
