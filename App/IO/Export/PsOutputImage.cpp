/*
 * Puts a rectangular part of a picture into the output as a raster object: a line with the matrix
 * and sizes, the samples as hexadecimal digits behind "%", and the closing words. WriteImage
 * writes the frame and walks the rows from the top down. PutPixel brings each stored pixel to
 * eight-bit samples, and HexLines collects these into lines of a fixed length, whatever the width
 * of the rows. The last line has to be flushed before the closing words follow.
 */
#include "App/Art/Picture/ColorCube.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Matrix4.h"
#include "App/IO/Export/PsOutput.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"

#include <span>

namespace {

constexpr int32_t kUsualResolution = 72; // pixels per inch
constexpr int kBytesOfLine = 32;
constexpr int kBytesOfPaddedLine = 24; // eight pixels without their unused bytes
constexpr int kLinesOfSpin = 5;        // of the busy cursor

// Samples as lines of hexadecimal digits, which are comments to whoever does not know the picture.
class HexLines {
public:
    // The number of bytes must not exceed kBytesOfLine, which sizes the buffer: 32 bytes fill 65
    // characters with the "%", 24 fill 49.
    HexLines(TextOutput output, int bytesOfLine) : output(output), fullLength(1 + 2 * bytesOfLine) {}

    void Put(std::span<const uint8_t> bytes)
    {
        constexpr char kDigits[] = "0123456789ABCDEF";
        for (const uint8_t byte : bytes) {
            line[length++] = kDigits[byte >> 4];
            line[length++] = kDigits[byte & 0xF];
            if (length == fullLength)
                EndLine();
        }
    }

    void EndLine()
    {
        // A length of 1 is the "%" alone, so samples that fill their last line exactly leave no
        // empty comment behind.
        if (length > 1)
            (output << std::string_view(line, length)).EndLine();
        length = 1;
        if (++lines % kLinesOfSpin == 0)
            userInterface->SpinBusyCursor();
    }

private:
    TextOutput output;
    const int fullLength;
    char line[1 + 2 * kBytesOfLine] = "%";
    int length = 1;
    uint32_t lines = 0;
};

int32_t ChannelsOf(const RasterData& image)
{
    return image.colourMode == kRasterCMYK ? 4 : image.colourMode == kRasterRGB ? 3 : 1;
}

// The file has eight bits to a sample and nothing between the rows, however the picture is kept.
void PutPixel(HexLines& lines, const RasterData& image, const uint8_t* row, std::size_t x)
{
    const std::size_t channels = ChannelsOf(image);
    const std::size_t size = image.bitsPerPixel / 8;
    // Unused bytes come first in a pixel, so the last ones are taken: with 32 bits and three
    // channels, pixel 2 starts at byte 8 and its samples at byte 9.
    if (size >= channels)
        return lines.Put({row + (x + 1) * size - channels, channels});
    // Below eight bits a pixel is one bit, the leftmost being the highest: pixel 10 is in byte 1,
    // shifted left by 2. A set bit means white.
    const bool isWhite = size == 0 && (row[x / 8] << x % 8 & 0x80);
    const CubeColor color = size > 0 ? kColorCube[row[x]] : isWhite ? kColorCube[kCubeWhite] : CubeColor{};
    const uint8_t samples[] = {color.red, color.green, color.blue, 0};
    lines.Put({samples, channels});
}

} // namespace

void PsOutput::WriteImage(const RasterData& image, const IntRect& part, const Matrix4& matrix, int32_t resolution,
                          const char* name)
{
    if (!image.pixels || part.IsEmpty())
        return;
    WriteLine("%LM5_File:\n%LM5_BeginRaster");
    WriteArtName(name);
    if (resolution != kUsualResolution) // as a comment, which other readers pass over
        (Text() << "%Vsc_Resolution: " << resolution).EndLine();

    const float* const m = matrix.m;
    const int32_t columns = image.Width(), rows = image.Height();
    // The matrix places a unit square whose y runs from 0 down to -1, so a part that starts at
    // column 50 of 200 has its corner at x = 0.25. Dividing the factors by columns and rows below
    // gives the step of one pixel.
    const Point2D corner =
        TransformPoint2({static_cast<float>(part.left) / columns, -static_cast<float>(part.top) / rows}, matrix);
    TextOutput text = Text();
    text << '[';
    for (const float perPixel : {m[0] / columns, m[1] / columns, m[4] / rows, m[5] / rows})
        text.WriteFactor(perPixel) << ' ';
    text << corner.x + origin.x << ' ' << corner.y + origin.y << "] 0 0 ";
    const int32_t width = part.right - part.left, height = part.bottom - part.top;
    text << width << ' ' << height << ' ' << width << ' ' << height << " 8 " << ChannelsOf(image);
    WriteLine(" 0 0 0 0 XI");

    const bool isPadded = image.colourMode == kRasterRGB && image.bitsPerPixel == 32;
    HexLines lines(text, isPadded ? kBytesOfPaddedLine : kBytesOfLine);
    for (int32_t y = part.top; y < part.bottom; ++y) {
        PollRenderCancel(); // one picture may be the whole page
        for (int32_t x = part.left; x < part.right; ++x)
            PutPixel(lines, image, image.Row(y), x);
    }
    lines.EndLine();
    WriteLine("%LM5_EndRaster\nF");
}

void PsOutput::MarkPictureStroke()
{
    WriteLine("%Vsc_PictureStroke");
}
