/*
 * Exports pictures as TIFF and checks the bytes directly, then by way of libtiff's tiffcp and this
 * plug-in's own reader. Cancelled and oversized exports must end with their errors.
 */
#include "PlugIns/Tiff/TiffPlugIn.h"
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

struct TiffWriting : testing::Test, FormatBench {
    TiffWriting() : FormatBench(kTiffPlugIn) {}
};

TEST_F(TiffWriting, OneStripFollowsTheDirectory)
{
    const std::string rgb = MixedBytes(15000);
    SetSource(100, 50, rgb);
    ASSERT_EQ(Export("a.tif"), 0);
    const std::string file = folder.Read("a.tif");
    // The header has 8 bytes and the directory 2 + 15 * 12 + 4, so the values outside it start at
    // 194. Their 38 bytes end at 232, where the pixels begin.
    EXPECT_EQ(file.substr(0, 10), "MM\0*\0\0\0\x08\0\x0F"s);
    EXPECT_EQ(file.substr(194, 38), "\0\x08\0\x08\0\x08\0\0\0H\0\0\0\1\0\0\0H\0\0\0\1\0\0H\0\1\0\1\0\0\0H\0\1\0\1\0"s);
    EXPECT_TRUE(file.substr(232) == rgb);
}

TEST_F(TiffWriting, TheWitnessReadsAWidePictureWithoutAWarning)
{
    const std::string rgb = MixedBytes(40000 * 41 * 3);
    SetSource(40000, 41, rgb);
    source.resolution = 288;
    ASSERT_EQ(Export("a.tif"), 0);
    const std::string copy = "cd '" + folder.Real("") + "' && tiffcp -c lzw a.tif b.tif > said 2>&1";
    ASSERT_EQ(std::system(copy.c_str()), 0);
    // tiffcp's warnings land in this file too, so it must be empty.
    EXPECT_EQ(folder.Read("said"), "");
    ASSERT_EQ(ImportFile("b.tif"), 0);
    EXPECT_TRUE(placed->rows == rgb);
    EXPECT_EQ(placed->matrix.a, 0x4000);
}

TEST_F(TiffWriting, ACancelAndAPictureTooLargeAreTold)
{
    SetSource(2, 100, MixedBytes(600));
    cancelFrom = 32;
    EXPECT_EQ(Export("a.tif"), kLMStopped);
    EXPECT_EQ(progressValues, (std::vector{0, 0, 32}));
    for (const auto& [width, height] : {std::pair{65536, 1}, {40000, 40000}}) {
        // Three bytes suffice, as the size is refused before any pixels are needed.
        SetSource(width, height, "rgb");
        EXPECT_EQ(Export("a.tif"), kLMTooLarge);
    }
}

} // namespace
