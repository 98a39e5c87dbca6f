/*
 * Checks how an image becomes a texture pyramid or a bump map: where the levels lie, what their
 * texels hold and which inputs are refused. Small images go through the fixture's Pyramid and
 * BumpMap, and the results are compared with layouts, means and slopes worked out by hand or by a
 * plain loop. Reads apply to the table's current level, so a test moves that level before it looks
 * at the next one. Conversions from and into files must give the same bytes as those in memory.
 */
#include "PlugIns/Raster/Tables/Pyramids.h"
#include "PlugIns/Raster/Tables/MipRecord.h"
#include "Tests/PlugIns/Raster/Tables/TableBench.h"

namespace {

using enum NiDataType;
using Pyramids = TableBench;

// Turns the mip record into one string, so that a single comparison covers sizes, offsets and the
// total. The table must have a mip record, as extra.mip is followed directly.
std::string LevelsOf(const NiTableRef& table)
{
    const NiMipRecord& mip = *table->extra.mip;
    std::ostringstream text;
    for (const NiMipLevel& level : std::span(mip.level, mip.levelCount))
        text << level.width << 'x' << level.height << '@' << level.offset << ' ';
    text << mip.byteSize;
    return text.str();
}

TEST_F(Pyramids, HalveDownToTheSmallerSide)
{
    // A texel takes 4 bytes in the texture and 8 in the bump map. For 8 x 2 the smaller side
    // halves once, which makes two levels: the texture ends in 1 x 1 at 8 * 2 * 4 = 64, the bump
    // map in 4 x 1 at 128. The option levels=2 means two levels beyond the first, and even a 1 x 1
    // image gets a second level.
    const struct {
        NiExtent extent;
        const char *options, *texture, *bump;
    } cases[] = {
        {{4, 4}, "", "4x4@0 2x2@64 1x1@80 84", "4x4@0 2x2@128 1x1@160 168"},
        {{8, 2}, "", "8x2@0 1x1@64 68", "8x2@0 4x1@128 160"},
        {{7, 5}, "", "7x5@0 3x2@140 1x1@164 168", "7x5@0 3x2@280 1x1@328 336"},
        {{16, 16}, "levels=2", "16x16@0 8x8@1024 1x1@1280 1284", "16x16@0 8x8@2048 4x4@2560 2688"},
        {{2, 2}, "levels=0", "2x2@0 16", "2x2@0 32"},
        {{1, 1}, "", "1x1@0 1x1@4 8", "1x1@0 1x1@8 16"},
        {{1, 6}, "", "1x6@0 1x1@24 28", "1x6@0 1x3@48 72"},
        {{6, 1}, "repeat=1", "6x1@0 1x1@24 28", "6x1@0 3x1@48 72"},
    };
    for (const auto& c : cases) {
        const NiTableRef image = Image(Pattern(c.extent, true), c.extent);
        EXPECT_EQ(LevelsOf(Pyramid(image.get(), c.options)), c.texture);
        EXPECT_EQ(LevelsOf(BumpMap(image.get(), c.options)), c.bump);
    }
}

TEST_F(Pyramids, HoldTruncatedMeans)
{
    for (const NiDataType type : {RGBA8, RGB8}) {
        Pixels finer = Pattern({13, 9}, type == RGBA8);
        const NiTableRef pyramid = Pyramid(Image(finer, {13, 9}, type).get());
        EXPECT_EQ(pyramid->Has(NiTable::opaque), type == RGB8);
        for (int32_t level = 1; level < 4; ++level) {
            // Read this before the level changes, while the finer level is still the current one.
            const int32_t finerWidth = NiTableLevelExtent(pyramid.get()).width;
            ASSERT_EQ(NfTableSetLevel(pyramid.get(), level), NI_OK);
            const int32_t width = NiTableLevelExtent(pyramid.get()).width;
            const Pixels coarser = PixelsOf(pyramid.get());
            const int32_t blockWidth = level == 3 ? finerWidth : 2; // the last level takes all of 3 x 2
            for (int32_t i = 0; i < std::ssize(coarser); ++i) {
                for (const auto channel : {&NiRGBA8::r, &NiRGBA8::g, &NiRGBA8::b, &NiRGBA8::a}) {
                    // The sizes go 13 x 9, 6 x 4, 3 x 2, 1 x 1, so an odd last column or row drops
                    // out. Here k % 2 picks the row of the block and k / 2 the column. Each level
                    // is the mean of the already truncated one before it, not of the image.
                    int sum = 0;
                    for (int k = 0; k < 2 * blockWidth; ++k)
                        sum += finer[(i / width * 2 + k % 2) * finerWidth + i % width * 2 + k / 2].*channel;
                    EXPECT_EQ(coarser[i].*channel, sum / (2 * blockWidth)) << level << ' ' << i;
                }
            }
            finer = coarser;
        }
        EXPECT_EQ(NfTableSetLevel(pyramid.get(), 4), TABLE_ERROR | INVALID_ARGUMENT);
    }
}

TEST_F(Pyramids, HaveTheSlopesOfTheBrightness)
{
    Pixels ramp;
    for (int i = 0; i < 256 * 3; ++i)
        ramp.push_back({uint8_t(i), uint8_t(i / 256 * 10), 0, 255});
    const NiTableRef image = Image(ramp, {256, 3}, RGB8);
    // Brightness is r + g + b, and a slope is a difference of neighbours times the table's size:
    // -1 * 256 along the row and 10 * 3 across the rows. The last column and row reuse the
    // difference before them, unless repeat=1 makes the first their neighbour: (255 - 0) * 256 and
    // (0 - 20) * 3.
    const struct {
        const char* options;
        NiPosition at;
        float u, v; // in 765ths
    } cases[] = {
        {"", {7, 0}, -256, 30},
        {"", {255, 2}, -256, 30},
        {"repeat=1", {255, 1}, 255 * 256, 30},
        {"repeat=1", {0, 2}, -256, -60},
    };
    for (const auto& c : cases) {
        const NiBumpTexel slope = Read<NiBumpTexel>(BumpMap(image.get(), c.options).get(), c.at, 1)[0];
        EXPECT_NEAR(slope.u, c.u / 765, 1e-4);
        EXPECT_NEAR(slope.v, c.v / 765, 1e-4);
    }

    // Red over black falls by 1/3 over a height of 2, so both rows slope by -2/3 and so does their
    // mean. A single column has no slope along u.
    const NiTableRef column = BumpMap(Image({kRed, {}}, {1, 2}).get());
    NfTableSetLevel(column.get(), 1);
    const NiBumpTexel mean = Read<NiBumpTexel>(column.get(), {}, 1)[0];
    EXPECT_EQ(mean.u, 0);
    EXPECT_NEAR(mean.v, -2 / 3.0, 1e-5);
}

TEST_F(Pyramids, ComeOutTheSameFromAndIntoFiles)
{
    for (const NiDataType type : {RGBA8, RGB8}) {
        const NiTableRef image = Image(Pattern({21, 12}, type == RGBA8), {21, 12}, type);
        Save(image.get(), NiOrganisation::TGA, "a.tga", "compress=1");
        const NiTableRef source = Open(type, "a.tga");
        const std::string path = folder.Real("levels");

        // The temporary table ends with this statement, before the file is read back.
        EXPECT_EQ(NfImageToTexture(source.get(), New(NiResidency::File).get(), path.c_str(), 0, "bias=0.5"), NI_OK);
        const NiTableRef loaded = Load(type, "levels");
        EXPECT_EQ(BytesOf(loaded.get()), BytesOf(Pyramid(image.get()).get()));
        EXPECT_EQ(loaded->extra.mip->bias, 0.5f);

        EXPECT_EQ(NfImageToBump(source.get(), New(NiResidency::File).get(), path.c_str(), 0, nullptr), NI_OK);
        EXPECT_EQ(BytesOf(Load(Bump, "levels").get()), BytesOf(BumpMap(image.get()).get()));
        // The file exists by now. The call above could replace it, but an exclusive one must fail.
        EXPECT_EQ(NfImageToBump(source.get(), New(NiResidency::File).get(), path.c_str(), kNiOpenExclusive, nullptr),
                  TABLE_ERROR | CREATE_ERROR);
    }
}

TEST_F(Pyramids, NeedAnImage)
{
    for (const auto convert : {NfImageToTexture, NfImageToBump}) {
        EXPECT_EQ(convert(Make(Byte, {4, 4}).get(), New().get(), "", 0, ""), TABLE_ERROR | NOT_SUPPORTED);
        EXPECT_EQ(convert(Make(RGBA8, {0, 4}).get(), New().get(), "", 0, ""), TABLE_ERROR | INVALID_ARGUMENT);
    }
}

} // namespace
