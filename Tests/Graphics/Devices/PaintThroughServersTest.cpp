/*
 * Paints through the whole paintProc with shapes, clips, soft clips, masks and images, and
 * compares the device's pixels with a slow, plain calculation. ServedImage owns an image and its
 * server, and can also find the pixel under a device pixel by itself. Paint gathers the arguments,
 * and RandomRuns makes shapes in each of three storage kinds. The random test multiplies the
 * coverages pixel by pixel; the tests after it pin down single cases such as copied indices, empty
 * paints, failures and kept alpha.
 */
#include "Graphics/Images/ImageServer.h"
#include "Tests/Graphics/Devices/DeviceImage.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <cmath>
#include <memory>
#include <random>

namespace {

using Bytes = std::vector<uint8_t>;

class PaintThroughServers : public DeviceTest {};

// An image with its server, and its pixels as a plain look-up finds them.
class ServedImage {
public:
    enum Place { kOutside, kInside, kOnAnEdge };

    ServedImage(int width, int height, uint32_t colorSpace, int bits, const PVXMatrix& matrix, uint32_t flags = 0)
        : pixels(size_t(width) * height * bits / 8),
          matrix(matrix)
    {
        record.bounds = {0, 0, int16_t(width), int16_t(height)};
        record.base = pixels.data();
        record.rowBytes = uint32_t(width * bits / 8);
        record.colorSpace = uint16_t(colorSpace);
        record.bitsPerPixel = int16_t(bits);
        // The server is made last because it needs the finished record. The tests fill the pixels
        // only afterwards, which works as long as the vector keeps the storage that record.base
        // points to.
        server = NewImageServer(memory, record, matrix, nullptr, flags);
    }
    ~ServedImage()
    {
        // The server has to go before the count, which then shows that it returned its blocks.
        server->Release(server);
        EXPECT_EQ(memory.blocks, 0);
    }

    // The first byte of the pixel under a device pixel's centre.
    Place Find(int x, int y, const uint8_t*& pixel) const
    {
        const double a = matrix.A(), b = matrix.B(), c = matrix.C(), d = matrix.D();
        // Solves x = a*u + c*v + tx and y = b*u + d*v + ty for the pixel's centre. With a plain
        // shift by 5 and 3, pixel (7, 4) gives u = 2.5 and v = 1.5, which is column 2 of row 1.
        const double dx = x + 0.5 - matrix.Tx(), dy = y + 0.5 - matrix.Ty(), determinant = a * d - b * c;
        const double u = (d * dx - c * dy) / determinant, v = (a * dy - b * dx) / determinant;
        // So close to a border between image pixels, the server's fixed-point steps and this
        // calculation may fall on different sides, so the caller leaves such a pixel out.
        if (std::fabs(u - std::round(u)) < 0.01 || std::fabs(v - std::round(v)) < 0.01)
            return kOnAnEdge;
        // The negative side must be tested before the conversion to int below, which would cut
        // -0.5 to 0 and find a pixel where there is none.
        if (u < 0 || v < 0 || u > record.bounds.x1 || v > record.bounds.y1)
            return kOutside;
        pixel = pixels.data() + int(v) * record.rowBytes + int(u) * record.bitsPerPixel / 8;
        return kInside;
    }

    TestMemory memory;
    Bytes pixels;
    PVXImageRecord record = {};
    PVXMatrix matrix;
    PVXServer* server;
};

// Everything that a paint takes, with what most paints have.
struct Paint {
    // In bytes this is 200, 100 and 50, the solid colour that the random test expects. Change both
    // together.
    PVXColor color = UncalibratedRGB(0xC8C8, 0x6464, 0x3232);
    Fixed clipAlpha = kFixedOne;
    const PVXClipAlphaNode* softClips = nullptr;
    PVXServer* alphaServer = nullptr;
    PVXServer* colorServer = nullptr;
    uint32_t flags = 0;

    bool On(DeviceImage& image, const PVXRunArray& shape, const PVXRunArray& clip) const
    {
        const PVXPoint16 origin = {0, 0};
        return image.device->paintProc(image.device, &shape, &clip, &clipAlpha, softClips, alphaServer, colorServer,
                                       &origin, &color, nullptr, flags, &kIdentity);
    }
    bool On(DeviceImage& image) const
    {
        // Shape and clip are the whole plane here, so only the device's own bounds limit the
        // paint.
        PVXRunArray all;
        all.SetRectangle(kWholePlane);
        return On(image, all, all);
    }
};

// Sets of device pixels: a rectangle, rows of up to five spans, or a bitmap.
class RandomRuns {
public:
    RandomRuns(std::mt19937& random, int kind)
    {
        // The remainders are unsigned, and 5 - 10 wraps round, but the conversion to 16 bits
        // brings back -5. Left edges from -10 to 19 let shapes reach over the image's sides.
        const int16_t x0 = int16_t(random() % 30 - 10), y0 = int16_t(random() % 10 - 2);
        const PVXRect16 bounds = {x0, y0, int16_t(x0 + 20 + random() % 40), int16_t(y0 + 8 + random() % 12)};
        runs().SetRectangle(bounds);
        if (kind == 0)
            return;
        if (kind == 1) {
            runs().kind = kBitmapRuns;
            // For a bitmap the extent is the bytes in a row, rounded up: 20 pixels take 3 bytes.
            // The spare bits are random as well, so a reader must not take them for pixels.
            runs().extent = (bounds.Width() + 7) / 8;
            runs().size = int32_t(sizeof(PVXRunArray) + bounds.Height() * runs().extent);
            for (int i = 0; i < bounds.Height() * runs().extent; ++i)
                runs().Bits()[i] = uint8_t(random());
            return;
        }
        // Each row is a count followed by pairs of start and end. At most 19 rows with five spans
        // take 19 * 22 = 418 bytes, far less than the block holds.
        int16_t* row = runs().SpanRows();
        runs().extent = 0;
        for (int y = bounds.y0; y < bounds.y1; ++y) {
            int16_t* end = row + 1;
            int x = bounds.x0 + random() % 4;
            // A row may have no span at all, and then holds just the count 0.
            for (int i = random() % 6; i > 0 && x + 1 < bounds.x1; --i) {
                *end++ = int16_t(x);
                *end++ = int16_t(std::min<int>(x + 1 + random() % 12, bounds.x1));
                // The next span begins at least one pixel behind the last end, so spans are sorted
                // and never touch.
                x = end[-1] + 1 + random() % 5;
            }
            // The count's own place makes the difference odd, and the division drops it: three
            // spans give 7 / 2 = 3.
            row[0] = int16_t((end - row) / 2);
            // For spans the extent is the largest count of any row.
            runs().extent = std::max<int32_t>(runs().extent, row[0]);
            row = end;
        }
        runs().size = int32_t(reinterpret_cast<char*>(row) - reinterpret_cast<char*>(&runs()));
    }
    operator const PVXRunArray&() const { return *reinterpret_cast<const PVXRunArray*>(block); }

private:
    PVXRunArray& runs() { return *reinterpret_cast<PVXRunArray*>(block); }

    // Holds the header and the rows or bits that follow it, hence the alignment and the raw bytes.
    alignas(8) uint8_t block[4096] = {};
};

int Scaled(int alpha, int coverage)
{
    // The product is close to alpha * coverage / 255 and rounded down: 200 at a coverage of 128
    // gives 100. Full coverage is a case of its own because the formula would turn 200 into 199.
    return coverage == 255 ? alpha : alpha * coverage * 257 >> 16;
}

} // namespace

// Random shapes, clips, masks and images against one look at each pixel.
TEST_F(PaintThroughServers, PaintsWhatAllOfThemHaveInCommon)
{
    // The fixed seed makes a failing round come again. Other compilers may see other rounds, as
    // the language leaves open in which order the arguments of a call draw their numbers.
    std::mt19937 random(11);
    std::uniform_real_distribution<double> turn(-3, 3), move(0, 30);
    // Two of three matrices are arbitrary; the others shift by whole pixels.
    const auto anyMatrix = [&] {
        return random() % 3
                   ? MatrixOf(turn(random), turn(random), turn(random), turn(random), move(random), move(random))
                   : MatrixOf(1, 0, 0, 1, random() % 20, random() % 8);
    };
    for (int round = 0; round < 2000; ++round) {
        const bool is32 = random() % 2;
        DeviceImage image(is32 ? kPVXRGB : kPVXRGB | kPVXLittleEndian, is32 ? 32 : 24, 41, 16);
        for (uint8_t& byte : image.pixels)
            byte = uint8_t(random());
        const Bytes before = image.pixels;

        const RandomRuns shape(random, random() % 3), clip(random, random() % 3);
        ServedImage colors(17, 9, kPVXRGB | (random() % 2 ? kPVXHasAlpha : 0), 32, anyMatrix());
        ServedImage mask(15, 12, kPVXGray, 8, anyMatrix()), softClip(20, 14, kPVXGray, 8, anyMatrix());
        // Full and empty values are made frequent, since products with 255 and 0 must come out
        // exact.
        for (Bytes* pixels : {&colors.pixels, &mask.pixels, &softClip.pixels})
            for (uint8_t& byte : *pixels)
                byte = random() % 4 == 0 ? 255 : random() % 4 == 0 ? 0 : uint8_t(random());
        const PVXClipAlphaNode node = {softClip.server, 1, nullptr};
        Paint paint;
        paint.color.alpha = random() % 2 ? kFixedOne : 0x9000;
        paint.clipAlpha = random() % 2 ? kFixedOne : 0xC000;
        paint.colorServer = random() % 2 ? colors.server : nullptr;
        paint.alphaServer = random() % 3 == 0 ? mask.server : nullptr;
        paint.softClips = random() % 3 == 0 ? &node : nullptr;
        ASSERT_TRUE(paint.On(image, shape, clip));

        // With a mask server the colour's own alpha does not count. Without one, 0x9000 times
        // 0xC000 gives 0x6C00, or 108 in eight bits.
        const Fixed alpha = paint.alphaServer ? paint.clipAlpha : PVXFixMul(paint.color.alpha, paint.clipAlpha);
        // One is 0x10000 and would become 256, so it is limited first and gives 255.
        const int alpha8 = std::min(alpha, 0xFFFF) >> 8;
        for (int i = 0; i < 41 * 16; ++i) {
            const int x = 3 + i % 41, y = 2 + i / 41;
            const uint8_t solid[] = {0, 200, 100, 50};
            const uint8_t *color = solid, *value = nullptr;
            int coverage = HasPixel(shape, x, y) && HasPixel(clip, x, y) ? 255 : 0;
            bool isSure = true;
            for (const ServedImage* masking :
                 {paint.softClips ? &softClip : nullptr, paint.alphaServer ? &mask : nullptr}) {
                // The order is soft clip, mask, then image. Each product is rounded down and the
                // result is compared exactly, so another order could differ by a level.
                if (masking && coverage) {
                    const ServedImage::Place place = masking->Find(x, y, value);
                    isSure = isSure && place != ServedImage::kOnAnEdge;
                    coverage = place == ServedImage::kInside ? Scaled(*value, coverage) : 0;
                }
            }
            if (paint.colorServer && coverage) {
                const ServedImage::Place place = colors.Find(x, y, color);
                isSure = isSure && place != ServedImage::kOnAnEdge;
                const bool hasAlpha = colors.record.colorSpace & kPVXHasAlpha;
                coverage = place != ServedImage::kInside ? 0 : hasAlpha ? Scaled(color[0], coverage) : coverage;
            }
            if (!isSure)
                continue;
            // Scaled treats only a full coverage as exact. With 255 as the alpha and a coverage of
            // 100 it would give 99, hence the test here.
            const int total = alpha8 == 255 ? coverage : Scaled(alpha8, coverage);
            for (int c = 0; c < 3; ++c) {
                // Pixels of 32 bits have an unused byte first, those of 24 bits begin with blue.
                // Counting by i alone works because rows of 41 pixels follow each other without
                // padding.
                const int at = is32 ? i * 4 + 1 + c : i * 3 + 2 - c;
                ASSERT_EQ(image.pixels[at], Mixed(before[at], color[1 + c], total))
                    << "round " << round << ", pixel " << x << ", " << y << ", component " << c;
            }
        }
    }
}

TEST_F(PaintThroughServers, TakesEveryImageToEveryDevice)
{
    // A quarter of each image is white, the rest is black.
    for (const FormatCase& format : kDeviceFormats) {
        for (const bool isBits : {false, true}) {
            // The background 0x5A would show through wherever the image failed to paint.
            DeviceImage image(format.colorSpace, format.bits, 33, 4, 0x5A, nullptr, kSixColors);
            ServedImage white(40, 8, kPVXGray, isBits ? 1 : 8, MatrixOf(1, 0, 0, 1, 3, 2));
            white.pixels.assign(white.pixels.size(), 0);
            // Two of eight rows are white. The image's corner is the device's corner (3, 2), so
            // device row 1 is the last white one and row 2 the first black one.
            std::fill_n(white.pixels.begin(), white.record.rowBytes * 2, 0xFF);
            Paint paint;
            paint.colorServer = white.server;
            ASSERT_TRUE(paint.On(image)) << format.name;
            DeviceImage solid(format.colorSpace, format.bits, 33, 4, 0x5A, nullptr, kSixColors);
            solid.Fill(UncalibratedGray(kFixedOne));
            // Kept now, because the next fill paints over it.
            const uint64_t whitePixel = solid.Pixel(0, 0);
            solid.Fill(UncalibratedGray(0));
            for (int x = 0; x < 33; ++x) {
                EXPECT_EQ(image.Pixel(x, 1), whitePixel) << format.name << ", " << x;
                EXPECT_EQ(image.Pixel(x, 2), solid.Pixel(x, 2)) << format.name << ", " << x;
            }
        }
    }
}

TEST_F(PaintThroughServers, CopiesAnImageThatIsStoredAlike)
{
    // Among these colours a conversion would not find the second again.
    const Bytes colors = {0, 10, 10, 10, 0, 12, 11, 10, 0, 250, 0, 0};
    for (const double fraction : {0.0, 0.25, 0.5, 0.75}) {
        DeviceImage image(kPVXRGB, 8, 12, 6, 0, nullptr, colors);
        ServedImage same(8, 4, kPVXRGB, 8, MatrixOf(1, 0, 0, 1, 5 + fraction, 3 + fraction));
        PVXImageRecord* record;
        PVXMatrix* matrix;
        bool translationOnly;
        // The server hands out its own record, so the table set below reaches the server itself.
        // The matrix is not needed, and both results go into one variable.
        same.server->GetImage(same.server->data, &record, &matrix, &matrix, &translationOnly);
        record->colorCount = 3;
        record->colorTable = colors.data();
        same.pixels.assign(same.pixels.size(), 1);
        same.pixels[0] = 2;
        Paint paint;
        paint.colorServer = same.server;
        ASSERT_TRUE(paint.On(image));
        // A pixel belongs to the image if its centre does. At 0.5 the centre of column 5 is just
        // on the left edge and still counts; at 0.75 it is outside, and everything moves by one.
        const int shift = fraction > 0.5 ? 1 : 0;
        EXPECT_EQ(image.Pixel(2 + shift, 1 + shift), 2u) << fraction;
        EXPECT_EQ(image.Pixel(3 + shift, 1 + shift), 1u) << fraction;
        EXPECT_EQ(image.Pixel(1 + shift, 1 + shift), 0u) << fraction;
        EXPECT_EQ(image.Pixel(9 + shift, 4 + shift), 1u) << fraction;
        EXPECT_EQ(image.Pixel(10 + shift, 4 + shift), 0u) << fraction;
    }
}

TEST_F(PaintThroughServers, AnswersWhenThereIsNothingToPaint)
{
    DeviceImage image(kPVXRGB, 32, 8, 8);
    const Bytes before = image.pixels;
    Paint paint;
    paint.clipAlpha = 0;
    EXPECT_TRUE(paint.On(image));
    paint.clipAlpha = kFixedOne;
    PVXRunArray left, right;
    // Right edges are exclusive: the two rectangles meet at x = 5 but have no pixel in common.
    left.SetRectangle({0, 0, 5, 9});
    right.SetRectangle({5, 0, 9, 9});
    // A call through the null pointer would crash, so an empty intersection has to be found before
    // the paint is set up.
    image.device->setPaintProc = nullptr; // not asked for
    EXPECT_TRUE(paint.On(image, left, right));
    EXPECT_EQ(image.pixels, before);
}

TEST_F(PaintThroughServers, FailsWithoutMemoryOrWhereADeviceCannotBlend)
{
    DeviceImage image(kPVXRGB, 24, 8, 8);
    const Bytes before = image.pixels;
    Paint paint;
    // At half strength the device has to blend with what is there, which both failures below
    // depend on.
    paint.clipAlpha = kFixedHalf;
    image.memory.allowed = 0;
    EXPECT_FALSE(paint.On(image));
    image.memory.allowed = 10;
    image.device->flags &= ~kPVXDeviceCanBlend;
    EXPECT_FALSE(paint.On(image));
    EXPECT_EQ(image.pixels, before);
    // The same paint succeeds once the flag is back, so the flag alone was the reason for the
    // refusal.
    image.device->flags |= kPVXDeviceCanBlend;
    EXPECT_TRUE(paint.On(image));
    EXPECT_NE(image.pixels, before);
}

TEST_F(PaintThroughServers, KeepsAllLevelsOfATransparentGrayOnWhite)
{
    DeviceImage image(kPVXRGB | kPVXLittleEndian, 32, 15, 2, 0xFF);
    Paint paint;
    paint.color = UncalibratedGray(0x8080);
    paint.clipAlpha = 0x4000;
    ASSERT_TRUE(paint.On(image));
    // 255 + (128 - 255) / 4 is 223, or 0xDF. The last byte of a pixel is the unused one and keeps
    // its 0xFF.
    for (int x = 0; x < 15; ++x)
        EXPECT_EQ(image.Pixel(x, 1), 0xDFDFDFFFu) << x;
}

// The rows of a coloured image are four times as long as those of a mask.
TEST_F(PaintThroughServers, MasksByTheLuminanceOfAColoredImage)
{
    DeviceImage image(kPVXRGB, 32, 300, 2, 0);
    ServedImage mask(400, 4, kPVXRGB, 32, kIdentity);
    mask.pixels.assign(mask.pixels.size(), 128);
    Paint paint;
    paint.color = UncalibratedRGB(kFixedOne, kFixedOne, kFixedOne);
    paint.alphaServer = mask.server;
    ASSERT_TRUE(paint.On(image));
    // The red of the last pixel, at byte 1197, shows that the whole row was masked.
    EXPECT_EQ(image.pixels[299 * 4 + 1], 129);
}

TEST_F(PaintThroughServers, KeepsTheAlphaOfADeviceEvenUnderAnOpaqueImage)
{
    DeviceImage image(kPVXRGB | kPVXHasAlpha, 32, 6, 2, 0);
    ServedImage opaque(20, 20, kPVXRGB, 32, kIdentity, kPVXServerFullStrength);
    opaque.pixels.assign(opaque.pixels.size(), 77);
    Paint paint;
    paint.colorServer = opaque.server;
    ASSERT_TRUE(paint.On(image));
    // The image's first bytes are 77 too, but have no meaning without an alpha flag. The device's
    // alpha must become FF, neither 4D nor the old 0.
    EXPECT_EQ(image.Pixel(5, 1), 0xFF4D4D4Du);
}
