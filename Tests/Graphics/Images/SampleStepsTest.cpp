/*
 * Checks the procedures that walk through an image in even steps and unpack the pixels they meet.
 * StepsOf gives the starting point and the step for each device pixel, and ImageOf describes the
 * bytes to be read. The results are samples of pad, red, green and blue, or bits written straight
 * into a device's row.
 */
#include "Graphics/Images/SampleSteps.h"

#include <gtest/gtest.h>
#include <vector>

namespace {

// Steps of (dx, dy) for each device pixel.
PVXSampleSteps StepsOf(const PVXImageRecord& image, PVXExactPoint from, double dx, double dy, int count)
{
    return {image, from, {dx, dy}, 0, count};
}

PVXImageRecord ImageOf(const std::vector<uint8_t>& pixels, int width, int height, int bits, uint32_t colorSpace)
{
    PVXImageRecord image = {};
    // The corner is not at zero, so a procedure that forgets to subtract the bounds reads the
    // wrong place.
    image.bounds = {10, 20, int16_t(10 + width), int16_t(20 + height)};
    image.base = const_cast<uint8_t*>(pixels.data());
    image.rowBytes = uint32_t(pixels.size() / height);
    image.bitsPerPixel = int16_t(bits);
    image.colorSpace = uint16_t(colorSpace);
    return image;
}

} // namespace

TEST(SampleSteps, VisitThePixelsThatAreNearest)
{
    const std::vector<uint8_t> colors = {0, 0, 0, 10, 0, 0, 0, 20, 0, 0, 0, 30};
    const std::vector<uint8_t> pixels = {0, 1, 2, 1, 2, 0, 2, 0, 1};
    PVXImageRecord image = ImageOf(pixels, 3, 3, 8, kPVXRGB);
    image.colorCount = 3;
    image.colorTable = colors.data();
    // A point takes the pixel whose square it falls into: 10.25 and 10.75 are both column 10, the
    // first. Going up the diagonal, (10, 22.5), (11, 21.5) and (12, 20.5) each meet index 2, whose
    // blue is 30.
    const struct {
        const char* what;
        PVXExactPoint from;
        double dx, dy;
        std::vector<uint8_t> blue;
    } cases[] = {
        {"straight", {10.5, 21}, 1, 0, {20, 30, 10}},
        {"twice as large", {10.25, 20}, 0.5, 0, {10, 10, 20, 20, 30, 30}},
        {"mirrored", {12.5, 20}, -1, 0, {30, 20, 10}},
        {"a quarter turn", {11, 20.25}, 0, 0.5, {20, 20, 30, 30, 10, 10}},
        {"up a diagonal", {10, 22.5}, 1, -1, {30, 30, 30}},
    };
    for (const auto& c : cases) {
        const int count = int(c.blue.size());
        std::vector<uint8_t> samples(count * 4);
        UnpackIndexedSamples<8>(StepsOf(image, c.from, c.dx, c.dy, count), image, samples.data(), nullptr, count);
        for (int i = 0; i < count; ++i)
            EXPECT_EQ(samples[i * 4 + 3], c.blue[i]) << c.what << ", " << i;
    }
}

// The direct formats hold the same two colors as the table, so one expected result serves them
// all. Index 200 lies behind the table of two and takes its last entry.
TEST(SampleSteps, UnpackEveryFormatToPadRedGreenBlue)
{
    const std::vector<uint8_t> colors = {0, 9, 9, 9, 0, 1, 2, 3};
    const struct {
        const char* what;
        PVXUnpackSamplesProc proc;
        uint32_t colorSpace;
        int bits;
        std::vector<uint8_t> pixels; // two; the second is 1, 2, 3
    } cases[] = {
        {"24", UnpackRGB24Samples, kPVXRGB, 24, {9, 9, 9, 1, 2, 3}},
        {"24, blue first", UnpackRGB24Samples, kPVXRGB | kPVXLittleEndian, 24, {9, 9, 9, 3, 2, 1}},
        {"32", UnpackRGB32Samples, kPVXRGB, 32, {0, 9, 9, 9, 0, 1, 2, 3}},
        {"32, blue first", UnpackRGB32SamplesReversed, kPVXRGB | kPVXLittleEndian, 32, {9, 9, 9, 0, 3, 2, 1, 0}},
        {"1 bit", UnpackIndexedSamples<1>, kPVXRGB, 1, {0x40}},
        {"2 bits", UnpackIndexedSamples<2>, kPVXRGB, 2, {0x10}},
        {"4 bits", UnpackIndexedSamples<4>, kPVXRGB, 4, {0x01}},
        {"an index behind the table", UnpackIndexedSamples<8>, kPVXRGB, 8, {0, 200}},
    };
    for (const auto& c : cases) {
        PVXImageRecord image = ImageOf(c.pixels, 2, 1, c.bits, c.colorSpace);
        image.colorCount = 2;
        image.colorTable = colors.data();
        std::vector<uint8_t> samples(8);
        c.proc(StepsOf(image, {10.5, 20}, 1, 0, 2), image, samples.data(), nullptr, 2);
        EXPECT_EQ(samples, (std::vector<uint8_t>{0, 9, 9, 9, 0, 1, 2, 3})) << c.what;
    }
}

TEST(SampleSteps, BitsGoStraightIntoTheWordsOfADevice)
{
    const std::vector<uint8_t> pixels = {0xB0}; // 1 0 1 1
    const PVXImageRecord image = ImageOf(pixels, 4, 1, 1, kPVXGray);
    const PVXSampleSteps steps = StepsOf(image, {10.5, 20}, 1, 0, 4);
    uint8_t words[8] = {};
    // Starting at bit 30, the four bits cross from the first 32 bits into the next: 1 0 ends byte
    // 3 as 0x02, and 1 1 begins byte 4 as 0xC0. Inverted, they are 0 1 0 0, or 0x40 at the start
    // of byte 0.
    SampleBits1(steps, words, 30, 4);
    EXPECT_EQ(words[3], 0x02);
    EXPECT_EQ(words[4], 0xC0);
    SampleBits1Inverted(steps, words, 0, 4);
    EXPECT_EQ(words[0], 0x40);
}
