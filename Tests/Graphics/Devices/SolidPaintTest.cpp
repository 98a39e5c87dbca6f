/*
 * Checks that painting with one solid color reaches the right pixels and gives them the right
 * values in the formats of a device. A test either paints a DeviceImage in one go with Fill, or
 * sets a paint and then drives the device's run or mask procedure by hand. The outcome is compared
 * with pixel values written out in the test, or with two more images of the same format, one
 * filled and one left at its background. The random masks come from a fixed seed, so a failure
 * repeats.
 */
#include "Tests/Graphics/Devices/DeviceImage.h"

#include <algorithm>
#include <random>

namespace {

constexpr Fixed kOne = kFixedOne;
constexpr uint8_t kBackground = 0x5A;

class SolidPaint : public DeviceTest {};

using Pixels = std::vector<std::vector<bool>>; // [row][column]

// Everything in `painted` holds the pixel of `full`, everything else that of `empty`.
void ExpectPainted(const DeviceImage& image, const DeviceImage& full, const DeviceImage& empty, const Pixels& painted,
                   const char* what)
{
    // Comparing with the same place in `full` instead of one expected value also works for
    // dithered colors, whose pixels differ from place to place. ASSERT_EQ leaves just this
    // function, so the caller goes on with its next format.
    for (size_t y = 0; y < painted.size(); ++y)
        for (size_t x = 0; x < painted[y].size(); ++x)
            ASSERT_EQ(image.Pixel(x, y), (painted[y][x] ? full : empty).Pixel(x, y)) << what << ": " << x << ", " << y;
}

} // namespace

TEST_F(SolidPaint, BecomesThePixelOfTheFormat)
{
    const PVXColor color = UncalibratedRGB(0xFF00, 0x8100, 0x0900); // bytes FF 81 09
    // 5-5-5 keeps the top five bits of each byte, here 31, 16 and 1, and 31 << 10 | 16 << 5 | 1 is
    // 0x7E01. 5-6-5 keeps six bits of green, 32, which makes 0xFC01. For the inks, with a one of
    // 0x10000, black is what the brightest color lacks, 0x0100, and is taken out of the others:
    // magenta is 0x7F00 - 0x0100 = 0x7E00, yellow 0xF700 - 0x0100 = 0xF600.
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        uint64_t pixel; // the first byte in memory on top
    } cases[] = {
        {"5-5-5", kPVXRGB, 16, 0x7E01},
        {"5-5-5, low byte first", kPVXRGB | kPVXLittleEndian, 16, 0x017E},
        {"5-6-5", kPVXRGB | kPVX565, 16, 0xFC01},
        {"5-6-5, low byte first", kPVXRGB | kPVX565 | kPVXLittleEndian, 16, 0x01FC},
        {"24", kPVXRGB, 24, 0xFF8109},
        {"24, blue first", kPVXRGB | kPVXLittleEndian, 24, 0x0981FF},
        {"32", kPVXRGB, 32, 0x00FF8109},
        {"32, blue first", kPVXRGB | kPVXLittleEndian, 32, 0x0981FF00},
        {"alpha first", kPVXRGB | kPVXHasAlpha, 32, 0xFFFF8109},
        {"alpha last", kPVXRGB | kPVXHasAlpha | kPVXAlphaLast, 32, 0xFF8109FF},
        {"blue first, alpha last", kPVXRGB | kPVXHasAlpha | kPVXLittleEndian, 32, 0x0981FFFF},
        {"inks", kPVXCMYK, 32, 0x007EF601},
        {"inks, black first", kPVXCMYK | kPVXLittleEndian, 32, 0x01F67E00},
        {"alpha and inks", kPVXCMYK | kPVXHasAlpha, 40, 0xFF007EF601},
        {"inks and alpha", kPVXCMYK | kPVXHasAlpha | kPVXAlphaLast, 40, 0x007EF601FF},
    };
    for (const auto& c : cases) {
        DeviceImage image(c.colorSpace, c.bits, 35, 9);
        image.Fill(color);
        for (const int x : {0, 17, 34})
            EXPECT_EQ(image.Pixel(x, 8), c.pixel) << c.what << ", " << x;
    }
}

// An entry of `rows` is a count of runs, then their starts and ends in device coordinates, the end
// excluded. The image begins at device column 3, so the run from 4 to 5 is image column 1 alone,
// and -50 to 10 is cut to columns 0 to 6.
TEST_F(SolidPaint, RunsFillTheirPixelsAndNoOthersAtEveryDepth)
{
    constexpr int kWidth = 75;
    const PVXColor color = UncalibratedGray(0x9000);
    const int16_t rows[][7] = {
        {1, 3, 78},               // all of it
        {3, 4, 5, 6, 21, 40, 77}, // odd edges
        {2, -50, 10, 70, 500},    // beyond both sides
        {2, -9, 3, 78, 90},       // beside the image
        {0},
    };
    for (const auto& format : kDeviceFormats) {
        DeviceImage image(format.colorSpace, format.bits, kWidth, 11, kBackground, nullptr, kSixColors);
        DeviceImage full(format.colorSpace, format.bits, kWidth, 11, 0, nullptr, kSixColors);
        const DeviceImage empty(format.colorSpace, format.bits, kWidth, 11, kBackground, nullptr, kSixColors);
        full.Fill(color, kPVXPaintDither);
        ASSERT_TRUE(image.SetPaint(color, kPVXPaintDither));

        Pixels painted(11, std::vector<bool>(kWidth));
        int y = 0;
        for (const auto& row : rows) {
            // The call names no row: the device goes on below the rows of the call before, so the
            // entries must come from top to bottom. Five entries of two rows leave the eleventh
            // row at its background.
            image.device->runFillProc(image.device, row, 2);
            for (int run = 0; run < row[0]; ++run)
                for (int x = std::max(row[1 + 2 * run] - 3, 0); x < std::min(row[2 + 2 * run] - 3, kWidth); ++x)
                    painted[y][x] = painted[y + 1][x] = true;
            y += 2;
        }
        ExpectPainted(image, full, empty, painted, format.name);
    }
}

TEST_F(SolidPaint, MasksFillThePixelsOfTheirBitsAtEveryDepth)
{
    const PVXColor color = UncalibratedGray(0x9000);
    std::minstd_rand random(1);
    // 1100 pixels of 8 bits need more than the row that a device has built in.
    for (const int width : {5, 64, 1100}) {
        for (const auto& format : kDeviceFormats) {
            for (const int left : {0, 1, 4, -3}) { // the mask's first pixel, counted from the image's
                DeviceImage image(format.colorSpace, format.bits, width, 3, kBackground, nullptr, kSixColors);
                DeviceImage full(format.colorSpace, format.bits, width, 3, 0, nullptr, kSixColors);
                const DeviceImage empty(format.colorSpace, format.bits, width, 3, kBackground, nullptr, kSixColors);
                full.Fill(color, kPVXPaintDither);

                PVXRect16 bounds = image.record.bounds;
                // Moving just the left edge changes the mask's width too: for an image of 5 pixels
                // the masks are 5, 4, 1 and 8 pixels wide.
                bounds.x0 = int16_t(bounds.x0 + left);
                const int maskRowBytes = (bounds.Width() + 7) / 8;
                std::vector<uint8_t> mask(maskRowBytes * 3);
                std::generate(mask.begin(), mask.end(), [&] { return random() % 3 ? random() >> 8 : 0xFF; });
                Pixels painted(3, std::vector<bool>(width));
                // The leftmost pixel of a mask byte is 0x80. With `left` at -3, image pixel 4 is
                // mask pixel 7, the 0x01 of byte 0. Starting at max(left, 0) keeps x - left from
                // becoming negative, which would break the division and the shift.
                for (int y = 0; y < 3; ++y)
                    for (int x = std::max(left, 0); x < width; ++x)
                        painted[y][x] = mask[y * maskRowBytes + (x - left) / 8] & (0x80 >> (x - left) % 8);

                const PVXPoint16 origin = {0, 0};
                PVXRasterDevice* device = image.device;
                // The order matters: the paint is set for the bounds of the mask, then filled,
                // then ended. Unlike a run fill, a mask fill is told its first row.
                ASSERT_TRUE(device->setPaintProc(device, kPVXPaintMaskRows, false, &color, nullptr,
                                                 kPVXPaintSolid | kPVXPaintDither, &bounds, &origin));
                EXPECT_TRUE(device->maskFillProc(device, bounds.y0, 3, mask.data(), maskRowBytes));
                device->endPaintProc(device);
                ExpectPainted(image, full, empty, painted, format.name);
            }
        }
    }
}

// The row is allocated when the paint is set, so a lack of memory shows in SetPaint and not during
// a fill. The paint holds exactly one block until endPaintProc gives it back.
TEST_F(SolidPaint, AMaskRowThatFindsNoMemoryFailsThePaint)
{
    DeviceImage image(kPVXGray, 8, 1100, 1);
    const int blocks = image.memory.blocks;
    image.memory.allowed = 0;
    EXPECT_FALSE(image.SetPaint(UncalibratedGray(0), 0, kPVXPaintMaskRows));
    image.memory.allowed = 1;
    EXPECT_TRUE(image.SetPaint(UncalibratedGray(0), 0, kPVXPaintMaskRows));
    EXPECT_EQ(image.memory.blocks, blocks + 1);
    image.device->endPaintProc(image.device);
    EXPECT_EQ(image.memory.blocks, blocks);
}

// `changed` has the bits that must flip. Bits without color stay as they are: the top bit of 5-5-5
// gives 0x7FFF, or 0xFF7F with the bytes swapped, and the pad byte of 32 bits keeps its value at
// whichever end it lies. In an indexed image the index itself is inverted.
TEST_F(SolidPaint, XORInvertsTheColorsAndTwiceRestoresThem)
{
    const struct {
        FormatCase format;
        uint64_t changed;
    } cases[] = {
        {{"gray 1", kPVXGray, 1}, 1},
        {{"gray 8", kPVXGray, 8}, 0xFF},
        {{"indexed 4", kPVXRGB, 4}, 0xF},
        {{"5-5-5", kPVXRGB, 16}, 0x7FFF},
        {{"5-5-5, low byte first", kPVXRGB | kPVXLittleEndian, 16}, 0xFF7F},
        {{"5-6-5", kPVXRGB | kPVX565, 16}, 0xFFFF},
        {{"24", kPVXRGB, 24}, 0xFFFFFF},
        {{"32", kPVXRGB, 32}, 0x00FFFFFF},
        {{"32, blue first", kPVXRGB | kPVXLittleEndian, 32}, 0xFFFFFF00},
    };
    for (const auto& c : cases) {
        DeviceImage image(c.format.colorSpace, c.format.bits, 37, 2, kBackground, nullptr, kSixColors);
        const DeviceImage before(c.format.colorSpace, c.format.bits, 37, 2, kBackground, nullptr, kSixColors);
        image.Fill(UncalibratedGray(0), kPVXPaintXOR);
        for (const int x : {0, 19, 36})
            EXPECT_EQ(image.Pixel(x, 1) ^ before.Pixel(x, 1), c.changed) << c.format.name << ", " << x;
        // The first pass painted black and this one paints white, so restoring the pixels also
        // shows that XOR treats both alike.
        image.Fill(UncalibratedGray(kOne), kPVXPaintXOR);
        EXPECT_EQ(image.pixels, before.pixels) << c.format.name;
    }
}

TEST_F(SolidPaint, TheSameColorIsPreparedAnewAfterXORAndForDither)
{
    const PVXColor color = UncalibratedRGB(kOne / 2, kOne / 4, 0);
    for (const auto& format : kDeviceFormats) {
        // Fills one new image once for each flag, in order. If a device reused what it had
        // prepared for the same color under other flags, the last fill would differ from that fill
        // done alone.
        const auto paint = [&](std::initializer_list<uint32_t> flags) {
            DeviceImage image(format.colorSpace, format.bits, 16, 8, 0, nullptr, kSixColors);
            for (const uint32_t flag : flags)
                image.Fill(color, flag);
            return image.pixels;
        };
        const auto plain = paint({0});
        const auto dithered = paint({kPVXPaintDither});
        EXPECT_EQ(paint({0, kPVXPaintXOR, 0}), plain) << format.name;
        EXPECT_EQ(paint({kPVXPaintXOR, 0}), plain) << format.name;
        EXPECT_EQ(paint({0, kPVXPaintDither}), dithered) << format.name;
        EXPECT_EQ(paint({kPVXPaintDither, 0}), plain) << format.name;
    }
}

// One bit cannot hold half gray, so half of the 4 by 8 pixels must be white, even though
// kPVXPaintDither is not given.
TEST_F(SolidPaint, GrayIsDitheredAroundTheOriginOfThePaint)
{
    DeviceImage image(kPVXGray, 1, 32, 8, 0);
    image.Fill(UncalibratedGray(kOne / 2), 0, {3, 2}); // at the image's corner
    int white = 0;
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 4; ++x)
            white += int(image.Pixel(x, y));
    EXPECT_EQ(white, 16);
    // Row 0 of the matrix is 120 56 104 40; white are thresholds from 64 on.
    EXPECT_EQ(image.pixels[0], 0xAA);
    EXPECT_EQ(image.pixels[4], 0x55); // 8 88 24 72

    DeviceImage moved(kPVXGray, 1, 32, 8, 0);
    // The pattern moves along with the origin, so each pixel equals the one up and to the left in
    // the first image. Row 0 and column 0 have no such neighbour and are skipped.
    moved.Fill(UncalibratedGray(kOne / 2), 0, {4, 3}); // one to the right and one down
    for (int y = 1; y < 8; ++y)
        for (int x = 1; x < 32; ++x)
            ASSERT_EQ(moved.Pixel(x, y), image.Pixel(x - 1, y - 1)) << x << ", " << y;
}

// 32 pixels fill whole bytes at each of these depths, so the entire buffer must hold one value and
// no padding bits get in the way. An inverted decode array swaps the two values.
TEST_F(SolidPaint, BlackAndWhiteAreNeverDithered)
{
    const Fixed inverted[] = {kOne, 0};
    for (const int bits : {1, 2, 4, 8}) {
        for (const Fixed* decode : {static_cast<const Fixed*>(nullptr), inverted}) {
            DeviceImage image(kPVXGray, bits, 32, 8, kBackground, decode);
            image.Fill(UncalibratedGray(kOne));
            EXPECT_EQ(image.pixels, std::vector<uint8_t>(image.pixels.size(), decode ? 0 : 0xFF)) << bits;
            image.Fill(UncalibratedGray(0));
            EXPECT_EQ(image.pixels, std::vector<uint8_t>(image.pixels.size(), decode ? 0xFF : 0)) << bits;
        }
    }
}

TEST_F(SolidPaint, TakesTheNearestColorOfATable)
{
    const struct {
        const char* what;
        PVXColor color;
        uint64_t index;
    } cases[] = {
        {"red", UncalibratedRGB(kOne, 0, 0), 2},
        {"blue", UncalibratedRGB(0, 0, kOne), 4},
        {"white", UncalibratedRGB(kOne, kOne, kOne), 1},
        {"black", UncalibratedRGB(0, 0, 0), 0},
    };
    for (const int bits : {4, 8}) {
        for (const auto& c : cases) {
            DeviceImage image(kPVXRGB, bits, 9, 1, kBackground, nullptr, kSixColors);
            image.Fill(c.color);
            EXPECT_EQ(image.Pixel(8, 0), c.index) << c.what << ", " << bits;
        }
    }
    // Without a color table there is nothing to search, and the paint still has to end with index
    // 0.
    DeviceImage empty(kPVXRGB, 8, 9, 1);
    empty.Fill(UncalibratedRGB(kOne, 0, 0));
    EXPECT_EQ(empty.Pixel(8, 0), 0u);
}

// White is left out when three things meet: the device has over-printing enabled, the paint asks
// for it, and the color is white. Each of the other cases drops one of these and must paint.
TEST_F(SolidPaint, WhiteThatOverprintsLeavesWhatIsThere)
{
    const struct {
        bool enabled;
        uint32_t flags;
        Fixed gray;
        bool painted;
    } cases[] = {
        {true, kPVXPaintOverPrint, kOne, false},
        {true, kPVXPaintOverPrint, kOne / 2, true},
        {true, 0, kOne, true},
        {false, kPVXPaintOverPrint, kOne, true},
    };
    DeviceImage image(kPVXGray, 8, 9, 1);
    for (const auto& c : cases) {
        // One image serves the four cases, so a pixel painted by the last case must not count for
        // the next.
        std::fill(image.pixels.begin(), image.pixels.end(), kBackground);
        PVXEnableOverPrint(image.device, c.enabled);
        image.Fill(UncalibratedGray(c.gray), c.flags);
        EXPECT_EQ(image.Pixel(4, 0) != kBackground, c.painted) << c.enabled << c.flags << c.gray;
    }
}
