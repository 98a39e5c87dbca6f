/*
 * Checks which texels the samplers read and how they blend them, for points, bilinear blends,
 * pyramids, rows and cube faces. The tables hold their own coordinates or level numbers as
 * colours, so a sampled colour tells where it came from. A test sets the address flags and the
 * sample type on the table, then calls its sampler through At, or the vector sampler directly.
 * Choosing a sample type may replace the sampler, so At looks it up anew on every call.
 */
#include "PlugIns/Raster/Tables/Samplers/CubeSamplers.h"
#include "PlugIns/Raster/Tables/Samplers/LevelOfDetail.h"
#include "Tests/PlugIns/Raster/Tables/TableBench.h"

#include <random>

namespace {

using enum NiDataType;
using Color = std::array<float, 4>;

// With 0 no flag is set, and finite coordinates outside the table may then give black.
constexpr uint32_t kAddressModes[] = {0, NiTable::clamp, NiTable::wrap, NiTable::mirrorS, NiTable::mirrorT};

struct Samplers : TableBench {
    // Red is the column and green the row.
    NiTableRef Places(NiExtent extent, NiDataType type = RGBA8)
    {
        // Columns and rows are stored in bytes, so neither side may exceed 256.
        Pixels pixels;
        for (int32_t i = 0; i < extent.Area(); ++i)
            pixels.push_back({uint8_t(i % extent.width), uint8_t(i / extent.width), 9, 255});
        return Image(pixels, extent, type);
    }

    static Color At(const NiTableRef& table, float s, float t, const void* argument = nullptr)
    {
        const float st[] = {s, t};
        // No texel can hold -1, so a channel that the sampler leaves unwritten shows up in the
        // comparison.
        Color color{-1, -1, -1, -1};
        EXPECT_EQ(table->sampler(table.get(), st, argument, color.data()), NI_OK);
        return color;
    }

    static void Address(const NiTableRef& table, uint32_t mode)
    {
        // The same table serves many cases, so the flags of the case before have to go first.
        table->Set(NiTable::clamp | NiTable::wrap | NiTable::mirrorS | NiTable::mirrorT, false);
        table->Set(mode);
    }
};

TEST_F(Samplers, FindTheirTexelsUnderEveryAddressMode)
{
    constexpr float kOutside = -1;
    // On 4 x 4 texels the column is s * 4 and the row (1 - t) * 4, so t = 0.6 gives 1.6: row 1 for
    // the point sampler, a blend of 1.6 for the other. Without flags, t = 0 is inside and t = 1
    // outside. Wrapping -0.1 gives 3.6, which blends columns 3 and 0 into 3 * 0.4 = 1.2. Mirroring
    // 1.3 gives 5.2: texels 5 and 6 fold back to 2 and 1, hence 2 * 0.8 + 1 * 0.2 = 1.8. The
    // direction that is not mirrored wraps, and wrap wins over clamp.
    const struct {
        uint32_t mode;
        float s, t;
        float column, row; // of the point sampler
        float x, y;        // of the bilinear one
    } cases[] = {
        {0, 0.5f, 0.5f, 2, 2, 2, 2},
        {0, 0.3f, 0.6f, 1, 1, 1.2f, 1.6f},
        {0, 0.9f, 0.1f, 3, 3, 3, 3},
        {0, 0, 0, 0, 3, 0, 3},
        {0, 0, 1, kOutside, 0, 0, 0},
        {0, 1, 0.5f, kOutside, 0, 0, 0},
        {NiTable::clamp, -0.3f, 1.7f, 0, 0, 0, 0},
        {NiTable::clamp, 1.2f, -5, 3, 3, 3, 3},
        {NiTable::clamp, 0.5f, 1e-30f, 2, 3, 2, 3},
        {NiTable::wrap, -0.1f, 0.5f, 3, 2, 1.2f, 2},
        {NiTable::wrap, -1, 0.5f, 3, 2, 0, 2},
        {NiTable::wrap | NiTable::clamp, 2.3f, -0.9f, 1, 3, 1.2f, 1.2f},
        {NiTable::mirrorS, 1.3f, 1.5f, 2, 1, 1.8f, 2},
        {NiTable::mirrorS, 0.9f, 0.5f, 3, 2, 3, 2},
        {NiTable::mirrorS, -0.1f, 0.5f, 0, 2, 0, 2},
        {NiTable::mirrorT, 1.3f, -0.3f, 1, 2, 1.2f, 1.8f},
    };
    for (const NiDataType type : {RGBA8, RGB8}) {
        const NiTableRef table = Places({4, 4}, type);
        for (const auto& c : cases) {
            // The trace names the case by its index in the array.
            SCOPED_TRACE(&c - cases);
            Address(table, c.mode);
            NfTableSetSample(table.get(), NiSampleType::Point);
            EXPECT_EQ(At(table, c.s, c.t), (c.column == kOutside ? Color{} : Color{c.column, c.row, 9, 255}));
            NfTableSetSample(table.get(), NiSampleType::Table);
            const Color blend = At(table, c.s, c.t);
            EXPECT_NEAR(blend[0], c.x, 1e-4);
            EXPECT_NEAR(blend[1], c.y, 1e-4);
            EXPECT_EQ(blend[3], c.column == kOutside ? 0 : 255);
        }
    }
}

TEST_F(Samplers, MakeWhatIsNearlyOpaqueOpaque)
{
    // At s = 0.3 the blend lies at 0.3 * 2 = 0.6, and its alpha of 254.6 becomes 255. At s = 0.2
    // it is 254.4 and stays so.
    const NiTableRef table = Image({{0, 0, 0, 254}, {0, 0, 0, 255}}, {2, 1});
    EXPECT_EQ(At(table, 0.3f, 0.5f)[3], 255);
    EXPECT_NEAR(At(table, 0.2f, 0.5f)[3], 254.4f, 1e-3);
}

TEST_F(Samplers, StayInsideTheTableWhateverTheCoordinates)
{
    const float values[] = {0, -0.0f, 1e-30f, 1, -1, 0.99999994f, 3e9f, -3e9f, 3e38f, -3e38f, INFINITY, NAN};
    for (const NiExtent extent : {NiExtent{1, 1}, {1, 5}, {6, 3}}) {
        // Every texel is green, so a read beyond the texels would most likely show as another
        // colour.
        const NiTableRef pyramid = Pyramid(Image(Pixels(extent.Area(), kGreen), extent, RGB8).get());
        for (const NiSampleType type : {NiSampleType::Point, NiSampleType::Table, NiSampleType::Mip}) {
            ASSERT_EQ(NfTableSetSample(pyramid.get(), type), NI_OK);
            for (const uint32_t mode : kAddressModes) {
                Address(pyramid, mode);
                for (const float s : values) {
                    for (const float t : values) {
                        // The value of t also serves as the footprint, which puts the mip sampler
                        // through the same extremes.
                        const Color color = At(pyramid, s, t, &t);
                        // A coordinate that is not finite gives black in every mode, even when the
                        // other one is good.
                        if (!std::isfinite(s) || !std::isfinite(t))
                            EXPECT_EQ(color, Color{});
                        else if (mode != 0 || color != Color{}) {
                            EXPECT_NEAR(color[1], 255, 1e-3) << mode << ' ' << s << ' ' << t;
                        }
                    }
                }
            }
        }
    }
}

TEST_F(Samplers, ChooseLevelsByTheLogarithmOfTheFootprint)
{
    // The logarithm is linear between whole numbers: 2.5 lies midway between 2 and 3, so it gets
    // (1 + 1.58496) / 2 = 1.29248 rather than the true 1.32193. Results stay within 0 and 10.
    for (const auto& [x, logarithm] :
         {std::pair{0.5f, 0.0f}, {1, 0}, {2, 1}, {2.5f, 1.29248f}, {3, 1.584961f}, {1024, 10}, {5000, 10}})
        EXPECT_NEAR(NiFastLog2(x), logarithm, 2e-5) << x;

    // Each level is as red as its number.
    const NiTableRef pyramid = Pyramid(Places({256, 256}).get());
    for (int32_t level = 0; level < 9; ++level) {
        NfTableSetLevel(pyramid.get(), level);
        Write(pyramid.get(), {}, Pixels(NiTableLevelExtent(pyramid.get()).Area(), {uint8_t(level), 0, 0, 255}));
    }
    // The footprint is a fraction of the table, so 4 / 256 covers 4 texels and asks for level 2.
    // The bias is subtracted: 4 texels with a bias of 1 give level 1. A footprint of 3 blends
    // levels 1 and 2, and whatever lies beyond the pyramid ends at level 0 or 8.
    for (const auto& [texels, bias, level] :
         {std::array{1.0f, 0.0f, 0.0f}, {4, 0, 2}, {3, 0, 1.585f}, {900, 0, 8}, {1, 1, 0}, {4, 1, 1}, {4, -1e30f, 8}}) {
        NfTableSetMipBias(pyramid.get(), bias);
        const float footprint = texels / 256;
        EXPECT_NEAR(At(pyramid, 0.3f, 0.3f, &footprint)[0], level, 1e-3) << texels << ' ' << bias;
    }
    // Without a footprint the first level is used, even though the last case left a huge bias
    // behind.
    EXPECT_EQ(At(pyramid, 0.3f, 0.3f)[0], 0);
}

TEST_F(Samplers, GiveTheSameForManySamplesAsForOne)
{
    constexpr int kCount = 100;
    // The fixed seed repeats the same samples on every run.
    std::mt19937 random(1);
    float st[2 * kCount], footprints[kCount], out[4 * kCount];
    std::ranges::generate(st, [&] { return std::uniform_real_distribution(-3.0f, 3.0f)(random); });
    std::ranges::generate(footprints, [&] { return std::exp2(std::uniform_real_distribution(-6.0f, 1.0f)(random)); });
    // This is the s of sample 5. Its result has to be a number in both samplers, since EXPECT_NEAR
    // fails on NAN.
    st[10] = NAN;

    const NiTableRef image = Image(Pattern({19, 11}, true), {19, 11});
    const NiTableRef tables[] = {Pyramid(image.get()), Pyramid(Places({19, 11}).get()),
                                 Pyramid(Places({19, 11}, RGB8).get()), BumpMap(image.get())};
    for (const NiTableRef& table : tables) {
        ASSERT_TRUE(table->Has(NiTable::hasVectorSampler));
        // Many samples are refused until the table wraps, so the order of these calls matters.
        EXPECT_EQ(table->vectorSampler(table.get(), st, footprints, out, kCount), FAILURE);
        table->Set(NiTable::wrap);
        ASSERT_EQ(table->vectorSampler(table.get(), st, footprints, out, kCount), NI_OK);
        // Bump slopes are packed two to a sample and colours four, which the index into out relies
        // on.
        const int channels = table->dataType == Bump ? 2 : 4;
        for (int i = 0; i < kCount * channels; ++i) {
            const int sample = i / channels;
            EXPECT_NEAR(out[i], At(table, st[2 * sample], st[2 * sample + 1], footprints + sample)[i % channels], 0.01);
        }
    }
}

TEST_F(Samplers, OfARowReachBothEnds)
{
    const NiTableRef bytes = Make(Byte, {2}, NiOrganisation::Array1D), colors = Image({kRed, kBlue}, {2, 0}, RGB8);
    Write<uint8_t>(bytes.get(), {}, {0, 200});
    // A row spans its texels from end to end, so s = 0.5 lies midway between 0 and 200. Past the
    // ends, bytes hold the last value while colours turn black. The vector sampler of bytes
    // ignores wrap: at 1.25 the single one gives 0.25 * 200 = 50, the other stays at 200.
    const struct {
        uint32_t mode;
        float s;
        int byte;
        float many, blue;
    } cases[] = {
        {0, 0.5f, 100, 100, 127.5f},
        {0, 1, 200, 200, 255},
        {0, 1.5f, 200, 200, 0},
        {0, -1, 0, 0, 0},
        {NiTable::wrap, 1.25f, 50, 200, 63.75f},
        {NiTable::wrap, -0.25f, 150, 0, 191.25f},
        {NiTable::wrap, INFINITY, 0, 0, 0},
    };
    for (const auto& c : cases) {
        Address(bytes, c.mode);
        Address(colors, c.mode);
        uint8_t byte;
        float many;
        bytes->sampler(bytes.get(), &c.s, nullptr, &byte);
        bytes->vectorSampler(bytes.get(), &c.s, nullptr, &many, 1);
        EXPECT_EQ(std::tuple(byte, many, At(colors, c.s, 0)[2]), std::tuple(c.byte, c.many, c.blue)) << c.s;
    }
}

TEST_F(Samplers, OfACubeKeepToTheirFace)
{
    for (const NiDataType type : {RGBA8, RGB8}) {
        // Six faces share the 61 columns, 61 / 6 = 10 each, which leaves the last column unused.
        // Face 2 starts at column 20, so s = 0.25 gives 20 + 2.5.
        const NiTableRef cube = Places({61, 10}, type);
        cube->Set(NiTable::cubeEnv | NiTable::wrap);
        // The sampler is chosen again after cubeEnv is set, and it then takes the face number as
        // its argument. Coordinates clamp to the face in spite of wrap: s = 7 on face 5 stays at
        // column 59.
        NfTableSetSample(cube.get(), NiSampleType::Automatic);
        const int32_t third = 2, last = 5, none = 6;
        EXPECT_EQ(At(cube, 0.25f, 0.5f, &third), (Color{22.5f, 5, 9, 255}));
        EXPECT_EQ(At(cube, 1, 1e-30f, &third), (Color{29, 9, 9, 255}));
        EXPECT_EQ(At(cube, 7, 1.5f, &last), (Color{59, 0, 9, 255}));
        EXPECT_EQ(At(cube, 0.5f, 0.5f, &none), Color{});
    }
}

TEST_F(Samplers, AreRefusedWhereTheyDoNotFit)
{
    const NiTableRef table = Places({4, 4});
    EXPECT_EQ(NfTableSetSample(table.get(), NiSampleType::Mip), TABLE_ERROR | TABLE_NOT_MIPPED);
    EXPECT_EQ(NfTableSetSample(table.get(), NiSampleType::User), TABLE_ERROR | INVALID_ARGUMENT);
    EXPECT_EQ(NfTableSetSample(table.get(), NiSampleType(4)), TABLE_ERROR | SAMPLETYPE_NOT_SUPPORTED);
    // A refused type leaves the earlier one in place.
    EXPECT_EQ(table->sampleType, NiSampleType::Table);
    EXPECT_EQ(NfTableSetSample(Make(RGBA8, {4, 4}, NiOrganisation::PIX, "a").get(), NiSampleType::Point),
              TABLE_ERROR | NEEDS_MEM_RESIDENT);

    const NiTableRef depths = Make(Depth, {4, 4}, NiOrganisation::DepthMap);
    EXPECT_EQ(depths->sampler(depths.get(), nullptr, nullptr, nullptr), TABLE_ERROR | SAMPLETYPE_NOT_SUPPORTED);
    EXPECT_EQ(NfTableSetSample(Make(Depth, {0, 0}, NiOrganisation::DepthMap).get(), NiSampleType::Automatic), NI_OK);
}

} // namespace
