/*
 * Checks how a device blends rows of colours or one constant colour into an image, with a coverage
 * for each pixel or one alpha for all. SetPaint has to come first, as it fixes the colour, the
 * alpha and the blend mode that blendRowsProc then uses. Results are held against Mixed, against
 * pixels given as numbers or against the untouched image. The last test compares two fills for
 * blended runs with each other.
 */
#include "Tests/Graphics/Devices/DeviceImage.h"

#include <random>

namespace {

class BlendRows : public DeviceTest {};

// Blends the row 0 of the image as a device does after `SetPaint`.
void BlendRow(DeviceImage& image, int x, int count, const uint8_t* colors, uint8_t* coverage)
{
    // The device counts from the origin of its bounds, not from the image's corner, so x is moved
    // by x0 and the row is y0.
    const PVXRect16& bounds = image.record.bounds;
    ASSERT_TRUE(image.device->blendRowsProc(image.device, bounds.y0, bounds.x0 + x, count, colors, coverage));
}

PVXColor HalfRGB(int r, int g, int b, int alpha)
{
    PVXColor color = UncalibratedRGB(r * 257, g * 257, b * 257);
    // An alpha byte is shifted up, 128 to exactly one half, but 255 would stay short of one and
    // has to be set to it.
    color.alpha = alpha == 255 ? kFixedOne : alpha << 8;
    return color;
}

} // namespace

TEST_F(BlendRows, MixEveryComponentWithSixBits)
{
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        int component[4]; // its byte in a pixel
        int components;
    } formats[] = {
        {"24", kPVXRGB, 24, {0, 1, 2}, 3},
        {"24, blue first", kPVXRGB | kPVXLittleEndian, 24, {2, 1, 0}, 3},
        {"32", kPVXRGB, 32, {1, 2, 3}, 3},
        {"32, blue first", kPVXRGB | kPVXLittleEndian, 32, {2, 1, 0}, 3},
        {"inks", kPVXCMYK, 32, {0, 1, 2, 3}, 4},
        {"inks, black first", kPVXCMYK | kPVXLittleEndian, 32, {3, 2, 1, 0}, 4},
    };
    constexpr int kWidth = 61;
    // The fixed seed makes every run draw the same numbers, so a round that fails can be repeated.
    std::mt19937 random(7);
    for (const auto& format : formats) {
        for (int round = 0; round < 40; ++round) {
            // The two low bits of the round give the four combinations of row and coverage, ten
            // rounds each.
            const bool hasRow = round & 1, hasCoverage = round & 2;
            DeviceImage image(format.colorSpace, format.bits, kWidth, 1);
            std::vector<uint8_t> colors(kWidth * 4), coverage(kWidth);
            for (uint8_t& byte : image.pixels)
                byte = uint8_t(random());
            for (uint8_t& byte : colors)
                byte = uint8_t(random());
            // One byte in three is 255 and about two in nine are 0, since full and no coverage
            // take ways of their own, which chance alone would rarely meet.
            for (uint8_t& byte : coverage)
                byte = random() % 3 == 0 ? 255 : random() % 3 == 0 ? 0 : uint8_t(random());
            const std::vector<uint8_t> before = image.pixels;
            // The count may be 0, and x + count is at most 60, so at least the last pixel is left
            // to show writes beyond the end.
            const int x = random() % 20, count = random() % (kWidth - x);
            const int constant[4] = {int(random() % 256), 20, 30, 40}, alpha = int(random() % 256);
            PVXColor color = HalfRGB(constant[0], constant[1], constant[2], alpha);
            color.component[3] = constant[3] * 257;
            // The colour gets the model of the image, so that no conversion comes between the
            // constants and the pixels.
            color.model = format.colorSpace & kPVXModelMask;
            ASSERT_TRUE(image.SetPaint(color, 0, kPVXPaintBlend));
            BlendRow(image, x, count, hasRow ? colors.data() : nullptr, hasCoverage ? coverage.data() : nullptr);

            // Starts from the whole image as it was, so the comparison also covers the pixels on
            // both sides of the row.
            std::vector<uint8_t> expected = before;
            for (int i = 0; i < count; ++i) {
                for (int c = 0; c < format.components; ++c) {
                    uint8_t& byte = expected[(x + i) * format.bits / 8 + format.component[c]];
                    // Source rows have four bytes a pixel in every format. With three components
                    // the first is unused, hence the 1 added.
                    const int source = hasRow ? colors[i * 4 + (format.components == 3) + c] : constant[c];
                    // Coverage takes the place of the paint's alpha; the two are not multiplied
                    // here.
                    byte = Mixed(byte, source, hasCoverage ? coverage[i] : alpha);
                }
            }
            ASSERT_EQ(image.pixels, expected) << format.what << ", round " << round;
        }
    }
}

TEST_F(BlendRows, FollowTheFormatsOfFewerBits)
{
    // Entries of four bytes, the first unused: black, middle gray and white. White at one half on
    // black comes to 129, and the nearest entry is number 1.
    const std::vector<uint8_t> grays = {0, 0, 0, 0, 0, 128, 128, 128, 0, 255, 255, 255};
    // Turns the scale round, so that a stored 0 is white. The background 0xFF is then black, and
    // 129 is stored as 126.
    const Fixed reversed[] = {kFixedOne, 0};
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        uint8_t background;
        int gray, alpha;
        // Half of white on black is 129, cut to the bits of each channel: 129 >> 3 = 16 for five
        // bits and 129 >> 2 = 32 for six. So 5-5-5 holds 16, 16, 16, or 0x4210, and 5-6-5 holds
        // 16, 32, 16, or 0x8410.
        uint64_t pixel;
        const Fixed* decode = nullptr;
    } cases[] = {
        {"5-5-5: white at one half on black", kPVXRGB, 16, 0x00, 255, 128, 0x4210},
        {"5-6-5: white at one half on black", kPVXRGB | kPVX565, 16, 0x00, 255, 128, 0x8410},
        {"5-6-5, low byte first", kPVXRGB | kPVX565 | kPVXLittleEndian, 16, 0x00, 255, 128, 0x1084},
        {"a gray on white keeps its levels", kPVXRGB, 32, 0xFF, 128, 64, 0xFFDFDFDF},
        {"gray 8: white at one half on black", kPVXGray, 8, 0x00, 255, 128, 129},
        {"gray 8, stored the other way", kPVXGray, 8, 0xFF, 255, 128, 255 - 129, reversed},
        {"gray 4: white stays white under white", kPVXGray, 4, 0xFF, 255, 128, 15},
        {"gray 2: white stays white under white", kPVXGray, 2, 0xFF, 255, 128, 3},
        {"gray 1: white stays white under white", kPVXGray, 1, 0xFF, 255, 128, 1},
        {"a color table: gray between black and white", kPVXRGB, 8, 0x00, 255, 128, 1},
    };
    for (const auto& c : cases) {
        DeviceImage image(c.colorSpace, c.bits, 9, 1, c.background, c.decode, grays);
        ASSERT_TRUE(image.SetPaint(HalfRGB(c.gray, c.gray, c.gray, c.alpha), 0, kPVXPaintBlend));
        // Starting at pixel 1 puts the first pixel of the shallow formats inside a byte. Pixel 8
        // lies just past the end and must keep the background.
        BlendRow(image, 1, 7, nullptr, nullptr);
        for (int x = 1; x < 8; ++x)
            EXPECT_EQ(image.Pixel(x, 0), c.pixel) << c.what << ", pixel " << x;
        EXPECT_EQ(image.Pixel(8, 0), DeviceImage(c.colorSpace, c.bits, 9, 1, c.background).Pixel(8, 0)) << c.what;
    }
}

TEST_F(BlendRows, LeaveUncoveredPixelsAloneInEveryFormat)
{
    for (const FormatCase& format : kDeviceFormats) {
        // In the indexed formats 0xA7 gives the indices 10 and 7, or 167, beyond the six colours
        // of the table. Such pixels survive only if they are not read and written back.
        DeviceImage image(format.colorSpace, format.bits, 20, 1, 0xA7, nullptr, kSixColors);
        const std::vector<uint8_t> before = image.pixels;
        uint8_t coverage[20] = {};
        ASSERT_TRUE(image.SetPaint(HalfRGB(1, 2, 3, 128), 0, kPVXPaintBlend));
        BlendRow(image, 0, 20, nullptr, coverage);
        EXPECT_EQ(image.pixels, before) << format.name;
    }
}

TEST_F(BlendRows, KeepTheAlphaOfTheImage)
{
    const struct {
        const char* what;
        uint32_t flags;
        // Byte offsets within a pixel. The checks look at the last of the twelve pixels, which
        // begins at byte 44.
        int alpha, red;
    } layouts[] = {
        {"alpha, R, G, B", 0, 0, 1},
        {"B, G, R, alpha", kPVXLittleEndian, 3, 2},
        {"R, G, B, alpha", kPVXAlphaLast, 3, 0},
    };
    for (const auto& layout : layouts) {
        DeviceImage image(kPVXRGB | kPVXHasAlpha | layout.flags, 32, 12, 1, 0);
        // The paint itself is opaque, and the alpha comes in as coverage.
        const auto paint = [&](int red, uint8_t alpha) {
            std::vector<uint8_t> coverage(12, alpha);
            ASSERT_TRUE(image.SetPaint(HalfRGB(red, 0, 0, 255), 0, kPVXPaintBlend));
            BlendRow(image, 0, 12, nullptr, coverage.data());
        };
        paint(200, 128);
        EXPECT_EQ(image.pixels[44 + layout.alpha], 128) << layout.what;
        EXPECT_EQ(image.pixels[44 + layout.red], 200) << layout.what << ": nothing to mix with";
        // Alphas join as 128 + 128 - 128 * 128 / 255, which is 191 and a fraction. In the first
        // pass the image was fully transparent, so red was stored as it is, not mixed with black.
        paint(200, 128);
        EXPECT_EQ(image.pixels[44 + layout.alpha], 191) << layout.what;
        paint(10, 255);
        EXPECT_EQ(image.pixels[44 + layout.alpha], 255) << layout.what;
        EXPECT_EQ(image.pixels[44 + layout.red], 10) << layout.what;
    }
}

TEST_F(BlendRows, SolidRunsComeOutTheSameOnEveryProcessor)
{
    constexpr int kWidth = 45;
    // The number of runs, then a start and an end for each. They cover 5 and 39 pixels, neither a
    // multiple of four, and leave pixel 8 between them alone.
    const int16_t runs[] = {2, 3, 8, 9, 3 + kWidth};
    const PVXColor color = UncalibratedRGB(0x3000, 0xFFFF, 0x9000);
    const PVXPoint16 origin = {0, 0};
    for (const uint32_t order : {0u, uint32_t(kPVXLittleEndian)}) {
        for (int alpha = 1; alpha < 255; alpha += 11) {
            const auto blendWith = [&](decltype(PVXRasterDevice::runFillProc) fill) {
                DeviceImage image(kPVXRGB | order, 32, kWidth, 3, 0xFF);
                for (size_t i = 40; i < image.pixels.size(); ++i) // the first stay white
                    image.pixels[i] = uint8_t(i * 37 + i / 256);
                PVXRasterDevice* const device = image.device;
                device->setPaintProc(device, kPVXPaintBlend, false, &color, nullptr, kPVXPaintSolid,
                                     &image.record.bounds, &origin);
                // Blending is switched on after the paint is set, as it works on the paint
                // prepared. The second call goes on at the row where the first one stopped, so two
                // rows and one fill the height of three.
                EXPECT_TRUE(BlendRunsFromNowOn(device, uint8_t(alpha)) && fill(device, runs, 2) &&
                            fill(device, runs, 1));
                return image.pixels;
            };
            // The fill picked for the processor at hand must match the plain one byte for byte.
            // Alphas run from 1 to 254; 0 and 255 are left out.
            EXPECT_EQ(blendWith(PickBlendedRunFill()), blendWith(RunFillBlended)) << alpha;
        }
    }
}
