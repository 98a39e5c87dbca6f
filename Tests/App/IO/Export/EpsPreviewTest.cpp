/*
 * Writes small drawings as EPS files with a preview and reads the embedded TIFF back with libtiff,
 * so that the preview is judged by an independent reader. The fixture replaces the global factory
 * for raster ports with one that makes an InkPort, which turns painted pixels into a known ink.
 * OpenTiff cuts the TIFF out of the file, and DescribeImage sums it up in one line of text. The
 * last test checks the packing of rows by itself.
 */
#include "App/IO/Export/EpsPreview.h"
#include "App/Art/Picture/ColorCube.h"
#include "App/Art/Picture/RasterData.h"
#include "App/IO/Export/PackBits.h"
#include "App/IO/Export/WriteArtwork.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/FileFixtures.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <tiffio.h>

#include <cstring>
#include <numeric>
#include <sstream>

namespace {

// Stands in for a port on pixels of 1 or 8 bits: what is painted on it gets one ink.
class InkPort : public RasterPort {
public:
    InkPort(RasterData& wide, RasterData& narrow) : RasterPort(wide), wide(wide), narrow(narrow) {}
    // The painting happens on the wide raster and reaches the narrow one here, so the narrow
    // pixels are complete only after the port is deleted. The narrow raster has to live until
    // then.
    ~InkPort() override
    {
        for (int32_t y = 0; y < narrow.Height(); ++y)
            for (int32_t x = 0; x < narrow.Width(); ++x) {
                uint8_t* const row = narrow.pixels + y * narrow.rowBytes;
                // A pixel takes four bytes in the wide raster, and a second byte other than zero
                // counts as painted. Unpainted pixels keep what the narrow raster held before.
                if (wide.pixels[y * wide.rowBytes + 4 * x + 1] == 0)
                    continue;
                if (narrow.bitsPerPixel == 1)
                    row[x / 8] |= 0x80 >> x % 8;
                else
                    row[x] = kInk;
            }
        wide.Release();
    }

    static constexpr uint8_t kInk = 7;

private:
    RasterData& wide;
    RasterData& narrow;
};

class EpsPreview : public testing::Test {
protected:
    EpsPreview()
    {
        // The hook is global. Each fixture object sets it anew, so the null that one test stores
        // doesn't reach the next test of this fixture.
        NewGfxPortForRaster = [](RasterData& narrow) -> GfxPort* {
            // Made on the heap because it must outlast this call; the port releases it in its
            // destructor.
            RasterData* const wide = new RasterData;
            wide->AllocateRGB(narrow.Width(), narrow.Height());
            return new InkPort(*wide, narrow);
        };
        const int32_t gray = drawing.attributes.AddForColor(ColorValue::Gray(0.5f));
        // The squares are four units wide and start 17 apart across and 6 apart upwards, so
        // together they cover 21 by 10, the size expected of the previews at one pixel per unit.
        drawing.Add(NewSquare(100, 100, 4), gray);
        drawing.Add(NewSquare(117, 106, 4), gray);
    }

    // The TIFF as the header finds it.
    std::unique_ptr<TIFF, void (*)(TIFF*)> OpenTiff(const std::string& file)
    {
        // The fields of the DOS EPS header are little-endian, and copying them straight into
        // integers relies on a machine of the same order. Fields 1 and 2 give the start and length
        // of the PostScript, 5 and 6 those of the TIFF.
        uint32_t header[7];
        std::memcpy(header, file.data(), sizeof header);
        EXPECT_EQ(header[0], 0xC6D3D0C5);
        EXPECT_EQ(file.substr(header[1], 23), "%!PS-Zentu-3.0 EPSF-3.0");
        // The eight characters span the seam: the PostScript's last six and the first two of the
        // TIFF, which must follow without a gap.
        EXPECT_EQ(file.substr(header[1] + header[2] - 6, 8), "%%EOF\nII");
        EXPECT_EQ(header[5] + header[6], file.size());
        // TIFFOpen wants a path, so the bytes go through a file in the temporary folder.
        folder.Write("preview.tif", file.substr(header[5], header[6]));
        return {TIFFOpen(folder.Real("preview.tif").c_str(), "r"), TIFFClose};
    }

    // Its form, and the first and the last byte of a row near its top and of one near its bottom.
    static std::string DescribeImage(TIFF* tiff)
    {
        uint32_t width = 0, height = 0, subfile = 0;
        uint16_t bits = 0, photometric = 0;
        TIFFGetField(tiff, TIFFTAG_IMAGEWIDTH, &width);
        TIFFGetField(tiff, TIFFTAG_IMAGELENGTH, &height);
        TIFFGetField(tiff, TIFFTAG_SUBFILETYPE, &subfile);
        TIFFGetField(tiff, TIFFTAG_BITSPERSAMPLE, &bits);
        TIFFGetField(tiff, TIFFTAG_PHOTOMETRIC, &photometric);
        std::ostringstream text;
        // The sizes are printed before the switch to hexadecimal, which then holds for the bytes
        // of the rows.
        text << width << 'x' << height << 'x' << bits << ' ' << subfile << ' ' << photometric << std::hex;
        std::vector<uint8_t> row(TIFFScanlineSize(tiff));
        // Reads the rows in order, as compressed strips require, although only two of them are
        // described.
        for (uint32_t y = 0; y < height; ++y) {
            EXPECT_EQ(TIFFReadScanline(tiff, row.data(), y), 1);
            if (y == 1 || y == height - 2)
                text << ' ' << +row.front() << ',' << +row.back();
        }
        return text.str();
    }

    FileSurroundings surroundings;
    TemporaryFolder folder;
    Drawing2D drawing;
};

TEST_F(EpsPreview, HasAPictureOfTheCubesColoursAndAMask)
{
    const auto tiff = OpenTiff(drawing.Write(kWriteLM6, kColorPreview));
    ASSERT_TRUE(tiff);
    // White is ff and the ink is 7. The upper square touches the right edge and the lower one the
    // left, so the two rows mirror each other.
    EXPECT_EQ(DescribeImage(tiff.get()), "21x10x8 0 3 ff,7 7,ff");
    uint16_t *red, *green, *blue;
    ASSERT_TRUE(TIFFGetField(tiff.get(), TIFFTAG_COLORMAP, &red, &green, &blue));
    // TIFF colour maps hold 16 bits, so a byte is multiplied by 257 to fill them: 255 becomes
    // 65535. The map belongs to the current directory and has to be read before the next one.
    const auto colorAt = [&](int index) { return std::array<int, 3>{red[index], green[index], blue[index]}; };
    EXPECT_EQ(colorAt(0), (std::array{0, 0, 51 * 257}));
    EXPECT_EQ(colorAt(209), (std::array{0, 17 * 257, 0}));
    EXPECT_EQ(colorAt(252), (std::array{65535, 0, 0}));
    EXPECT_EQ(colorAt(kCubeWhite), (std::array{65535, 65535, 65535}));

    ASSERT_TRUE(TIFFReadDirectory(tiff.get()));
    // The 21 pixels of a row take three bytes. Pixels 17 to 20 are bits 0x40 to 0x08 of the last
    // one, which makes 78; pixels 0 to 3 make f0 in the first.
    EXPECT_EQ(DescribeImage(tiff.get()), "21x10x1 4 4 0,78 f0,0");
    EXPECT_FALSE(TIFFReadDirectory(tiff.get()));
}

TEST_F(EpsPreview, ABitmapIsItsOwnMask)
{
    const auto tiff = OpenTiff(drawing.Write(kWriteLM3, kBitmapPreview));
    ASSERT_TRUE(tiff);
    // Photometric 0 means that zero is white, so painted pixels are set bits, just as in the mask
    // that follows.
    EXPECT_EQ(DescribeImage(tiff.get()), "21x10x1 0 0 0,78 f0,0");
    ASSERT_TRUE(TIFFReadDirectory(tiff.get()));
    EXPECT_EQ(DescribeImage(tiff.get()), "21x10x1 4 4 0,78 f0,0");
}

TEST_F(EpsPreview, FailsWithoutAPortUnlessThereIsNothingToDraw)
{
    NewGfxPortForRaster = nullptr;
    std::ostringstream stream;
    PsOutput output;
    output.previewKind = kColorPreview;
    const auto write = [&] { WriteArtworkFile(stream, output, *drawing.art, drawing.attributes); };
    EXPECT_EQ(FailureTrap::Run(write), kFailOutOfMemory);
    // Empty artwork needs no port, so the same call now succeeds with the factory still null. The
    // lambda holds its variables by reference and sees the emptied list.
    drawing.art->DeleteAll();
    EXPECT_EQ(FailureTrap::Run(write), kFailNone);
}

TEST(PackBits, RepeatsFromThreeBytesOnAndCutsRunsAt128)
{
    std::string counting(130, 0);
    std::iota(counting.begin(), counting.end(), 0);
    // A first byte n up to 0x7F announces n + 1 plain bytes; from 0x81 on it repeats the next byte
    // 257 - n times. So 200 equal bytes become 128 (0x81) and 72 (0xB9), and a pair stays among
    // the plain bytes. The literals are split because an "a" right after \x81 would be read as
    // another hex digit.
    const std::pair<std::string, std::string> cases[] = {
        {std::string(200, 'a'), "\x81"
                                "a\xB9"
                                "a"},
        {"aabccc", "\x02"
                   "aab\xFE"
                   "c"},
        {"aaabb", "\xFE"
                  "a\x01"
                  "bb"},
        {counting, "\x7F" + counting.substr(0, 128) + "\x01" + counting.substr(128)},
    };
    for (const auto& [row, expected] : cases) {
        std::string packed;
        PackBitsEncode({reinterpret_cast<const uint8_t*>(row.data()), row.size()}, packed);
        EXPECT_EQ(packed, expected);
    }
}

} // namespace
