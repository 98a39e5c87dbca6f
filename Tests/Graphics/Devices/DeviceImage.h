/*
 * Gives the device tests an image in memory with a raster device on it, along with colours,
 * formats and a model of blending to compare with. DeviceTest sets up the tables that devices rely
 * on, so a DeviceImage belongs in a test of that fixture. SetPaint prepares a paint, Fill runs a
 * whole one from start to end, and Pixel reads the result back whatever the depth.
 */
#pragma once

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/PVX.h"
#include "Tests/Graphics/Raster/TestMemory.h"

#include <gtest/gtest.h>
#include <vector>

// The tables that devices need, for as long as a test program runs.
class DeviceTest : public testing::Test {
protected:
    static void SetUpTestSuite() { ASSERT_TRUE(InitDeviceTables() && InitMaskTables() && InitColorDefaults()); }
    static void TearDownTestSuite()
    {
        // Freed in the reverse of the order in which they were set up.
        FreeColorDefaults();
        FreeMaskTables();
        FreeDeviceTables();
    }
};

inline PVXMatrix MatrixOf(double a, double b, double c, double d, double tx, double ty)
{
    PVXMatrix matrix;
    PVXSetPVXMatrix(matrix, {FixedFromDouble(a), FixedFromDouble(b), FixedFromDouble(c), FixedFromDouble(d),
                             FixedFromDouble(tx), FixedFromDouble(ty)});
    return matrix;
}
inline const PVXMatrix kIdentity = MatrixOf(1, 0, 0, 1, 0, 0);

inline PVXColor UncalibratedRGB(Fixed r, Fixed g, Fixed b)
{
    // The 0 after the model marks the colour as uncalibrated, so devices convert it by rule and
    // need no calibration. Tint and alpha are one.
    return {"", kFixedOne, kPVXRGB, 0, {r, g, b, 0}, kFixedOne};
}

inline PVXColor UncalibratedGray(Fixed gray)
{
    return {"", kFixedOne, kPVXGray, 0, {gray, 0, 0, 0}, kFixedOne};
}

// An image with a device on it. Its rows are as short as can be, and the last one ends where the memory ends.
class DeviceImage {
public:
    DeviceImage(uint32_t colorSpace, int bits, int width, int height, uint8_t background = 0x5A,
                const Fixed* decode = nullptr, const std::vector<uint8_t>& colors = {})
        : colorTable(colors)
    {
        // The corner lies off the origin, so device coordinates and offsets in memory differ, and
        // code that mixes them up shows.
        record.bounds = {3, 2, int16_t(3 + width), int16_t(2 + height)};
        // Rounded up to whole bytes: 9 pixels of one bit take 2 bytes.
        record.rowBytes = uint32_t(width * bits + 7) / 8;
        pixels.assign(record.rowBytes * height, background);
        // The record points into the two vectors, so neither may change its size while the device
        // lives.
        record.base = pixels.data();
        record.colorSpace = uint16_t(colorSpace);
        record.bitsPerPixel = int16_t(bits);
        record.decode = decode;
        record.colorCount = uint32_t(colorTable.size() / 4);
        record.colorTable = colorTable.data();
        device = PVXNewRasterDev(memory, &record, false);
    }
    ~DeviceImage()
    {
        PVXDeleteRasterDev(device);
        // The device must go first; then each block it took has to be back.
        EXPECT_EQ(memory.blocks, 0);
    }

    // Prepares a solid paint of the whole image.
    bool SetPaint(const PVXColor& color, uint32_t flags = 0, uint32_t mode = kPVXPaintRuns, bool oneRun = false,
                  PVXPoint16 origin = {0, 0})
    {
        return device->setPaintProc(device, mode, oneRun, &color, nullptr, flags | kPVXPaintSolid, &record.bounds,
                                    &origin);
    }
    void Fill(const PVXColor& color, uint32_t flags = 0, PVXPoint16 origin = {0, 0})
    {
        ASSERT_TRUE(SetPaint(color, flags, kPVXPaintRuns, true, origin));
        // One run as wide as the image, used for each of its rows.
        const int16_t row[] = {1, record.bounds.x0, record.bounds.x1};
        ASSERT_TRUE(device->runFillProc(device, row, record.bounds.Height()));
        device->endPaintProc(device);
    }

    // The bits of a pixel, the first in memory on top. Counted from the image's corner.
    uint64_t Pixel(int x, int y) const
    {
        uint64_t value = 0;
        // Collects bit by bit, which works across bytes and for any depth up to 64. With four bits
        // a pixel the byte 0xA7 holds 10 and then 7.
        for (int bit = x * record.bitsPerPixel; bit < (x + 1) * record.bitsPerPixel; ++bit)
            value = value << 1 | (record.base[y * record.rowBytes + bit / 8] >> (7 - bit % 8) & 1);
        return value;
    }

    TestMemory memory;
    std::vector<uint8_t> pixels;
    std::vector<uint8_t> colorTable;
    PVXImageRecord record = {};
    PVXRasterDevice* device;
};

// Black, white, red, green, blue and a middle gray.
inline const std::vector<uint8_t> kSixColors = {0, 0, 0,   0, 0, 255, 255, 255, 0, 255, 0,   0,
                                                0, 0, 255, 0, 0, 0,   0,   255, 0, 128, 128, 128};

struct FormatCase {
    const char* name;
    uint32_t colorSpace;
    int bits;
};

// Gray and indexed formats of the same depth differ only in their model: RGB with up to 8 bits
// goes through the colour table.
constexpr FormatCase kDeviceFormats[] = {
    {"gray 1", kPVXGray, 1},
    {"gray 2", kPVXGray, 2},
    {"gray 4", kPVXGray, 4},
    {"gray 8", kPVXGray, 8},
    {"indexed 4", kPVXRGB, 4},
    {"indexed 8", kPVXRGB, 8},
    {"5-5-5", kPVXRGB, 16},
    {"5-6-5, low byte first", kPVXRGB | kPVX565 | kPVXLittleEndian, 16},
    {"24", kPVXRGB, 24},
    {"32", kPVXRGB, 32},
    {"32, low byte first", kPVXRGB | kPVXLittleEndian, 32},
    {"inks", kPVXCMYK, 32},
    {"inks with alpha", kPVXCMYK | kPVXHasAlpha, 40},
};

// A channel as a device blends it: in 64 levels.
inline uint8_t Mixed(int under, int source, int alpha)
{
    // The levels run from 0 to 63, and 3969 is 63 * 63. White at 128 on black: a = 32, and 255 *
    // 63 * 32 / 3969 = 129. Each product is cut off by itself, so white on white gives 125 + 129 =
    // 254. That is why the alphas 0 and 255 bypass the sum and keep their bytes exact.
    const int a = alpha >> 2;
    return alpha == 0     ? under
           : alpha == 255 ? source
                          : 255 * (under >> 2) * (63 - a) / 3969 + 255 * (source >> 2) * a / 3969;
}
