/*
 * Drives the host's suites for raster art, fixed-point numbers, file formats and streams through
 * their function tables. The fixture makes one raster art in an artwork; its tests give it a size
 * with SetSize, write pixels with Set and read them back with Row, in that order, since the size
 * decides what the tiles can land in. The last two tests need no fixture.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "Tests/App/Framework/FrameworkFixture.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

using Bytes = std::vector<uint8_t>;

class LMSuites : public FrameworkFixture {
protected:
    LMSuites() { kLMArt.NewRasterArt(kLMRasterArt, 0, ToFace(&artwork), &art); }

    KVErr SetSize(int32_t width, int32_t height, int16_t depth) const
    {
        const LMRasterRecord record = {
            .right = width, .bottom = height, .colorSpace = kZVRGBPixels, .bitsPerPixel = depth};
        return kLMRaster.SetRasterInfo(art, &record);
    }

    void Set(const LMSlice& slice, Bytes bytes, int32_t rowBytes) const
    {
        const LMTile tile = {bytes.data(), {}, rowBytes};
        EXPECT_EQ(kLMRaster.SetRasterTile(art, &slice, &tile, nullptr), 0);
    }

    // Reads one row as four bytes a pixel. The buffer starts out as sevens, so a 7 in the answer
    // marks a byte that the suite did not write.
    Bytes Row(int32_t row, int32_t width) const
    {
        Bytes bytes(width * 4, 7);
        const LMSlice slice = {row, 0, row + 1, width, 0, 4};
        const LMTile tile = {bytes.data(), {}, width * 4};
        kLMRaster.GetRasterTile(art, &slice, &tile);
        return bytes;
    }

    Artwork artwork;
    ZVObject* art = nullptr;
};

TEST_F(LMSuites, TilesOfEveryDepthLandInTheirRow)
{
    // Below depth 32 the expected pixels begin with a 0 byte. In depth 1 the first two bits of
    // 0x80 are 1 and 0, a black pixel and a white one; a depth 8 byte is repeated in three
    // channels, so 5 becomes 0, 5, 5, 5.
    const std::tuple<int16_t, Bytes, Bytes> cases[] = {
        {1, {0x80}, {0, 0, 0, 0, 0, 255, 255, 255}},
        {8, {5, 6}, {0, 5, 5, 5, 0, 6, 6, 6}},
        {24, {1, 2, 3, 4, 5, 6}, {0, 1, 2, 3, 0, 4, 5, 6}},
        {32, {1, 2, 3, 4, 5, 6, 7, 8}, {1, 2, 3, 4, 5, 6, 7, 8}},
    };
    for (const auto& [depth, source, expected] : cases) {
        ASSERT_EQ(SetSize(2, 3, depth), 0);
        Set({2, 0, 3, 2, 0, 4}, source, source.size());
        EXPECT_EQ(Row(2, 2), expected) << depth;
        EXPECT_EQ(Row(1, 2), Bytes(8, 255)) << depth;
    }
}

TEST_F(LMSuites, NumbersFromFilesAreNotBelieved)
{
    // 70000 times 70000 is 4.9 billion, more than 32 bits can count, so a wrapped product could
    // pass for a smaller size.
    EXPECT_EQ(SetSize(70000, 70000, 24), kLMOutOfMemory);
    EXPECT_EQ(SetSize(-5, 5, 24), kLMOutOfMemory);
    ASSERT_EQ(SetSize(1, 1, 8), 0);
    // The raster has one pixel. The first slice reaches beyond it and is cut down to it, which
    // stores the 3; the second starts at -4 and changes nothing, or a 9 would show. Reading is cut
    // as well, so pixels outside keep their 7.
    Set({0, 0, 9, 9, 0, 1}, Bytes(81, 3), 9);
    Set({-4, -4, 1, 1, 0, 1}, Bytes(25, 9), 5);
    EXPECT_EQ(Row(0, 2), (Bytes{0, 3, 3, 3, 7, 7, 7, 7}));
    EXPECT_EQ(Row(1, 1), Bytes(4, 7));

    ASSERT_EQ(SetSize(300, 300, 8), 0); // the one pixel goes
    Set({299, 0, 300, 300, 0, 1}, Bytes(300, 1), 300);
    EXPECT_EQ(Row(299, 300).back(), 1);
}

TEST_F(LMSuites, APictureIsDescribedPlacedAndTakenBack)
{
    ASSERT_EQ(SetSize(100, 50, 24), 0);
    // 0x8000 is one half in 16.16 fixed point. The 100 by 50 pixels then cover 50 by 25 units,
    // which makes 72 / 0.5 = 144 pixels an inch. The record tells of 4 bytes a pixel, 400 a row,
    // though depth 24 was set.
    const LMFixedMatrix half = {.a = 0x8000, .d = 0x8000};
    kLMRaster.SetRasterMatrix(art, &half);
    LMRasterRecord record;
    kLMRaster.GetRasterInfo(art, &record);
    EXPECT_EQ(std::tuple(record.top, record.bottom, record.byteWidth, record.bitsPerPixel), std::tuple(50, 0, 400, 32));
    EXPECT_EQ(FromFace<RasterArt>(art)->resolution, 144);
    EXPECT_EQ(FromFace<RasterArt>(art)->path.GetBounds(), Rect2D(0, -25, 50, 0));

    ZVObject* other = nullptr;
    EXPECT_EQ(kLMArt.NewRasterArt(1, 0, ToFace(&artwork), &other), kLMUnknownArt);
    EXPECT_EQ(kLMArt.DisposeArt(nullptr), kLMBadParameter);
    EXPECT_EQ(kLMArt.DisposeArt(art), 0);
    EXPECT_TRUE(artwork.children.IsEmpty());
}

TEST_F(LMSuites, FixedNumbersAreCutTowardZero)
{
    EXPECT_EQ(kLMFixedMath.FixedMultiply(0x20000, 0x30000), 0x60000);
    EXPECT_EQ(kLMFixedMath.FixedMultiply(-1, 1), 0);
    // A third of 65536 is 21845.33, cut to 21845. The Fract quotient below is that same number
    // shifted by 14 bits, 357908480, and not 2^30 / 3, which would be 357913941.
    EXPECT_EQ(kLMFixedMath.FixedDivide(1, 3), 21845);
    EXPECT_EQ(kLMFixedMath.FixedDivide(1, 0), INT32_MAX);
    EXPECT_EQ(kLMFixedMath.FractMultiply(1 << 30, 1 << 30), 1 << 30);
    EXPECT_EQ(kLMFixedMath.FractDivide(1, 3), 21845 << 14);
}

TEST(FormatRegistry, AFormatIsFiledByItsOptions)
{
    FileFormatRegistry registry;
    registry.Add({FourCC("TIFF"), 391, "Picture", "tif"});
    registry.Add({FourCC("3DMF"), kLMWrite, "Scene", "3dm"});
    EXPECT_EQ(registry.Formats(registry.kImportable).size(), 1u);
    EXPECT_EQ(registry.FindFormat(registry.kOpenable, FourCC("3DMF")), nullptr);
    EXPECT_EQ(registry.GetFormat(registry.kExportable, 2), nullptr);
    const FileFormat& format = *registry.GetFormat(registry.kExportable, 1);
    EXPECT_EQ(format.GetName() + format.GetExtension(), "Scene (*.3dm)|*.3dm|");
}

TEST(StreamSuite, ReadsToTheEndAndGoesBack)
{
    std::istringstream input("0123456789");
    ZVStream* const stream = ToFace(static_cast<std::ios*>(&input));
    char bytes[11] = "";
    kZVStream.Read(stream, bytes, 10);
    EXPECT_EQ(kZVStream.Tell(stream), 10);
    EXPECT_TRUE(kZVStream.IsGood(stream));
    // Nothing is left to read, yet the first byte is expected to become 0xFF while the others
    // stay. The literal below is split because its digits would otherwise be taken into the hex
    // escape.
    kZVStream.Read(stream, bytes, 1);
    EXPECT_STREQ(bytes, "\xFF"
                        "123456789");
    EXPECT_FALSE(kZVStream.IsGood(stream));
    // Seek must also end the failed state, or the read after it would fetch nothing.
    EXPECT_EQ(kZVStream.Seek(stream, 4), 4);
    kZVStream.Read2(stream, bytes, 1);
    EXPECT_EQ(bytes[0], '4');
}

} // namespace
