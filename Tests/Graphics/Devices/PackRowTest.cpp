/*
 * Checks the procs that carry rows of samples into device pixels and back. Samples are one byte
 * per gray pixel or four bytes, an unused one and then red, green and blue. PutSamples opens a
 * paint, packs the row if the device has a packRowProc, puts it and ends the paint; Unpack reads
 * pixels back as samples. Rows are compared with expected samples or with a solid, dithered paint
 * of the same colour, and the last tests call the ditherRowProc and the ink converter directly.
 */
#include "Tests/Graphics/Devices/DeviceImage.h"

#include <cstring>

namespace {

constexpr Fixed kOne = kFixedOne;

class PackRow : public DeviceTest {};

// Puts samples into the image's row 0 as a paint through servers does.
void PutSamples(DeviceImage& image, const std::vector<uint8_t>& samples, int x, int count, PVXPoint16 origin = {0, 0})
{
    PVXRasterDevice* device = image.device;
    const PVXColor color = UncalibratedGray(0);
    // The paint has to be set up before a row is packed or put, and endPaintProc closes it
    // afterwards.
    ASSERT_TRUE(device->setPaintProc(device, kPVXPaintRuns, false, &color, nullptr, 0, &image.record.bounds, &origin));
    // Four bytes for each sample byte are enough even if a single gray byte became a 32-bit pixel.
    std::vector<uint8_t> packed(samples.size() * 4 + 8);
    const uint8_t* row = samples.data();
    if (device->packRowProc) {
        // The start for packing is a device coordinate, while putRowProc takes x counted from the
        // image's left edge. Mixing them up would shift the dither against the pixels.
        device->work->SetPackStart(image.record.bounds.x0 + x);
        device->packRowProc(device, row, packed.data(), count);
        row = packed.data();
    }
    EXPECT_TRUE(device->putRowProc(device, row, x, count, image.record.bounds.y0, image.record.base));
    device->endPaintProc(device);
}

// Reads pixels of row 0 as samples. A device without an unpackRowProc stores its pixels as samples
// already, so they are copied: pixel 5 of 32 bits begins at byte 20.
std::vector<uint8_t> Unpack(const DeviceImage& image, int x, int count)
{
    const bool gray = (image.record.colorSpace & kPVXModelMask) == kPVXGray;
    std::vector<uint8_t> samples(count * (gray ? 1 : 4));
    if (image.device->unpackRowProc)
        image.device->unpackRowProc(image.device, &image.record, image.record.base, samples.data(), x, count);
    else
        std::memcpy(samples.data(), image.record.base + x * image.record.bitsPerPixel / 8, samples.size());
    return samples;
}

} // namespace

TEST_F(PackRow, DirectColorsComeBackWithTheBitsThatTheirFormatKeeps)
{
    // Five bits keep 135 as 16, which widens to 132, and 9 as 1, which widens to 8. Six bits keep
    // 135 as 33, which widens to 134. For the indexed case the table holds black and red only, and
    // red is nearest.
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        std::vector<uint8_t> back;
    } cases[] = {
        {"5-5-5", kPVXRGB, 16, {0, 255, 132, 8}},
        {"5-5-5, low byte first", kPVXRGB | kPVXLittleEndian, 16, {0, 255, 132, 8}},
        {"5-6-5", kPVXRGB | kPVX565, 16, {0, 255, 134, 8}},
        {"5-6-5, low byte first", kPVXRGB | kPVX565 | kPVXLittleEndian, 16, {0, 255, 134, 8}},
        {"24", kPVXRGB, 24, {0, 255, 135, 9}},
        {"24, blue first", kPVXRGB | kPVXLittleEndian, 24, {0, 255, 135, 9}},
        {"32", kPVXRGB, 32, {0, 255, 135, 9}},
        {"32, blue first", kPVXRGB | kPVXLittleEndian, 32, {0, 255, 135, 9}},
        {"alpha last", kPVXRGB | kPVXHasAlpha | kPVXAlphaLast, 32, {0, 255, 135, 9}},
        {"inks, black first", kPVXCMYK | kPVXLittleEndian, 32, {0, 255, 135, 9}},
        {"the index of the nearest color", kPVXRGB, 8, {0, 255, 0, 0}},
    };
    for (const auto& c : cases) {
        DeviceImage image(c.colorSpace, c.bits, 9, 1, 0, nullptr, {0, 0, 0, 0, 0, 255, 0, 0});
        // The three pixels cover 3 to 5, so their neighbours 2 and 6 must keep the 0 of the fill.
        PutSamples(image, {0, 255, 135, 9, 0, 255, 135, 9, 0, 255, 135, 9}, 3, 3);
        EXPECT_EQ(Unpack(image, 5, 1), c.back) << c.what;
        EXPECT_EQ(image.Pixel(2, 0), 0u) << c.what;
        EXPECT_EQ(image.Pixel(6, 0), 0u) << c.what;

        // The flags hold for a solid paint too.
        DeviceImage solid(c.colorSpace, c.bits, 9, 1, 0, nullptr, {0, 0, 0, 0, 0, 255, 0, 0});
        if ((c.colorSpace & kPVXFormatMask) == kPVXRGB) {
            // The upper bytes of these fractions are the samples used above: 0xFF is 255, 0x87 is
            // 135 and 0x09 is 9.
            solid.Fill(UncalibratedRGB(0xFF00, 0x8700, 0x0900));
            EXPECT_EQ(Unpack(solid, 5, 1), c.back) << c.what;
        }
    }
}

TEST_F(PackRow, RowsOfOneColorLookLikeItsSolidPaintWhereverTheyBegin)
{
    const Fixed inverted[] = {kOne, 0};
    for (const auto& format : kDeviceFormats) {
        if (format.bits > 8)
            continue;
        const bool gray = format.colorSpace == kPVXGray;
        // The origins shift the dither pattern. One is negative, where a plain remainder would
        // become negative too.
        for (const PVXPoint16 origin : {PVXPoint16{0, 0}, PVXPoint16{1, 5}, PVXPoint16{-2, 3}}) {
            const Fixed* const decode = gray && origin.x == 1 ? inverted : nullptr;
            DeviceImage rows(format.colorSpace, format.bits, 50, 1, 0, decode, kSixColors);
            DeviceImage solid(format.colorSpace, format.bits, 50, 1, 0, decode, kSixColors);
            std::vector<uint8_t> samples(50 * 4, 0x70); // or, of gray samples, a quarter of these
            // The loop leaves gray samples alone. The list is a temporary, but it lives until the
            // end of the full expression and thus through the copy.
            for (size_t i = 0; i < samples.size() && !gray; i += 4)
                std::copy_n(std::initializer_list<uint8_t>{0, 0x70, 0x30, 0xB0}.begin(), 4, &samples[i]);
            // The spans join without a gap, 7 + 1 + 26 + 16 = 50 pixels, and begin in the middle
            // of bytes and of the dither pattern. Any phase taken from a span's start instead of
            // its position would show at a joint.
            for (const auto& [x, count] : {std::pair{0, 7}, {7, 1}, {8, 26}, {34, 16}})
                PutSamples(rows, samples, x, count, origin);
            solid.Fill(gray ? UncalibratedGray(0x7000) : UncalibratedRGB(0x7000, 0x3000, 0xB000), kPVXPaintDither,
                       origin);
            EXPECT_EQ(rows.pixels, solid.pixels) << format.name << ", origin " << origin.x;
        }
    }
}

TEST_F(PackRow, GraySamplesTakeTheGraysOfAColorTable)
{
    for (const int bits : {4, 8}) {
        DeviceImage image(kPVXRGB, bits, 16, 1, 0, nullptr, kSixColors);
        DeviceImage solid(kPVXRGB, bits, 16, 1, 0, nullptr, kSixColors);
        // The image is indexed RGB but gets one byte per pixel here, so the proc for gray rows has
        // to be in place before PutSamples looks for it.
        image.device->packRowProc = PackGrayRowToIndexedRGB;
        PutSamples(image, std::vector<uint8_t>(16, 0x60), 0, 16);
        solid.Fill(UncalibratedGray(0x6000), kPVXPaintDither);
        EXPECT_EQ(image.pixels, solid.pixels) << bits;
    }
}

TEST_F(PackRow, GrayLevelsReadBackInTheirPolarity)
{
    const Fixed inverted[] = {kOne, 0};
    // The first pixel is in the highest bits: 0x50 begins with 0, 1, 0, 1 and 0x1B holds the
    // levels 0, 1, 2, 3. The two middle levels of 2 bits read back as 32 and 108, not as the even
    // steps 85 and 170.
    const struct {
        int bits;
        const Fixed* decode;
        uint8_t byte;
        std::vector<uint8_t> samples;
    } cases[] = {
        {1, nullptr, 0x50, {0, 255, 0, 255}},
        {1, inverted, 0x50, {255, 0, 255, 0}},
        {2, nullptr, 0x1B, {0, 32, 108, 255}},
        {4, inverted, 0x0F, {255, 0}},
        {8, inverted, 0x01, {254}},
    };
    for (const auto& c : cases) {
        DeviceImage image(kPVXGray, c.bits, 8 / c.bits, 1, c.byte, c.decode);
        EXPECT_EQ(Unpack(image, 0, int(c.samples.size())), c.samples) << c.bits;
    }
}

TEST_F(PackRow, AnIndexBehindTheColorTableIsItsLastColor)
{
    // Index 200 would lie at byte 800, far behind the table's end, so it has to be limited before
    // the look-up.
    DeviceImage image(kPVXRGB, 8, 1, 1, 200, nullptr, kSixColors);
    EXPECT_EQ(Unpack(image, 0, 1), (std::vector<uint8_t>{0, 128, 128, 128}));
}

TEST_F(PackRow, ConvertersOfRowsContinueTheDitherOfTheSpanBeforeThem)
{
    const PVXPoint16 ditherOrigin = {1, 1};
    std::vector<uint8_t> samples;
    for (int i = 0; i < 16; ++i)
        samples.insert(samples.end(), {0, 0x70, 0x30, 0xB0});
    DeviceImage image(kPVXRGB, 8, 16, 1, 0, nullptr, kSixColors);
    PVXRasterDevice* device = image.device;
    // The set-up must run before each row, since it takes the position of the span and the dither
    // origin from which the pattern continues.
    const auto convert = [&](int16_t x, uint8_t* destination, int count) {
        const PVXPoint16 span = {x, 0};
        EXPECT_TRUE(device->ditherSetUpProc(device, &span, &ditherOrigin));
        device->ditherRowProc(device, samples.data(), destination, count);
    };
    uint8_t whole[16], parts[20];
    convert(3, whole, 16);
    // Six pixels from 3 end before 9, where the next call goes on. Only the first 16 bytes of
    // parts are compared.
    convert(3, parts, 6);
    convert(9, parts + 6, 10);
    EXPECT_TRUE(std::equal(whole, whole + 16, parts));
}

TEST_F(PackRow, ConvertersOfRowsExistForGrayAndRGB)
{
    const PVXPoint16 zero = {0, 0};
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        int pad;
        // In 5-5-5, FF 81 09 becomes 31, 16 and 1, that is 0x7E01, with the high byte first.
        // Pixels skipped at the start are written as 0 in 16 bits and as FF in gray, and gray rows
        // are completed with 0 to four bytes.
        std::vector<uint8_t> words; // of two pixels, FF 81 09 and black, or of the gray samples FF 00
    } cases[] = {
        {"32", kPVXRGB, 32, 0, {0, 0xFF, 0x81, 0x09, 0, 0, 0, 0}},
        {"32, blue first", kPVXRGB | kPVXLittleEndian, 32, 0, {0x09, 0x81, 0xFF, 0, 0, 0, 0, 0}},
        {"24", kPVXRGB, 24, 0, {0xFF, 0x81, 0x09, 0, 0, 0}},
        {"5-5-5", kPVXRGB, 16, 0, {0x7E, 0x01, 0, 0}},
        {"5-5-5 from the middle of a word", kPVXRGB, 16, 1, {0, 0, 0x7E, 0x01, 0, 0}},
        {"gray 8", kPVXGray, 8, 0, {0xFF, 0, 0, 0}},
        {"gray 8 from the middle of a word", kPVXGray, 8, 3, {0xFF, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0}},
    };
    for (const auto& c : cases) {
        DeviceImage image(c.colorSpace, c.bits, 8, 1);
        PVXRasterDevice* device = image.device;
        ASSERT_TRUE(device->ditherSetUpProc(device, &zero, &zero));
        // Set after the set-up, so that the case's own padding holds for the row.
        device->work->padCount = c.pad;
        std::vector<uint8_t> words(c.words.size(), 0xEE);
        const uint8_t gray[] = {0xFF, 0}, rgb[] = {0, 0xFF, 0x81, 0x09, 0, 0, 0, 0};
        device->ditherRowProc(device, c.colorSpace == kPVXGray ? gray : rgb, words.data(), 2);
        EXPECT_EQ(words, c.words) << c.what;
    }
    DeviceImage inks(kPVXCMYK, 32, 8, 1);
    // The set-up succeeds for inks but leaves no converter, so callers have to look at
    // ditherRowProc before they use it.
    EXPECT_TRUE(inks.device->ditherSetUpProc(inks.device, &zero, &zero));
    EXPECT_EQ(inks.device->ditherRowProc, nullptr);
}

TEST_F(PackRow, InksBecomeLight)
{
    DeviceImage image(kPVXRGB, 32, 8, 1);
    PVXConversionTables& tables = image.device->work->conversion;
    // Bits 8, 4 and 2 of the index take away red, green and blue. Bit 1 changes nothing in this
    // table, yet the fourth ink still has to darken: 128 of it leaves 127 of red in the fourth
    // pixel.
    for (int inks = 0; inks < 16; ++inks) { // perfect inks
        tables.cmykToRGB[inks][0] = inks & 8 ? 0 : kOne;
        tables.cmykToRGB[inks][1] = inks & 4 ? 0 : kOne;
        tables.cmykToRGB[inks][2] = inks & 2 ? 0 : kOne;
    }
    const uint8_t inks[] = {0, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 0, 255, 255, 128, 10, 20, 30, 255};
    const struct {
        const void* calibration;
        std::vector<uint8_t> light;
    } cases[] = {
        {nullptr, {0, 255, 255, 255, 0, 0, 255, 255, 0, 0, 255, 255, 0, 127, 0, 0, 0, 0, 0, 0}},
        {&tables, {0, 255, 255, 255, 0, 0, 255, 255, 0, 0, 255, 255, 0, 127, 0, 0, 0, 0, 0, 0}},
    };
    for (const auto& c : cases) {
        std::vector<uint8_t> light(20, 0xEE);
        ConvertCMYKRowToRGB(image.device, c.calibration, inks, light.data(), 5);
        EXPECT_EQ(light, c.light) << !!c.calibration;
    }
}
