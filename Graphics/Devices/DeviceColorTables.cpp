/*
 * Builds the lookup tables that turn grays and colours into the levels or palette indices of
 * images of few bits. InitDeviceTables and InitMaskTables make the tables that the library shares;
 * they have to succeed before the getters or BuildDeviceColorTables are used. In dithered images a
 * value is halved, raised by a threshold and then looked up, which is why the limits here go no
 * further than 127. For images with a palette, that is copied first, and each level is then
 * matched with its nearest colour.
 */
#include "Graphics/Devices/DeviceColorTables.h"

#include "Graphics/LibraryMemory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace {

// ---- Tables of the library

struct DeviceTables {
    // Indexed by channel, then by the halved value with its threshold. The shares of the three
    // channels add up to an index into colorMap.
    uint8_t twoLevels[3][256];
    uint8_t sixLevels[3][256];
};

struct MaskTables {
    uint16_t pixels2[256];
    uint32_t pixels4[256];
    uint64_t pixels8[256];
    PVXProductTable products;
};

DeviceTables* deviceTables = nullptr;
MaskTables* maskTables = nullptr;

// The level of each value, when a level ends before each of the limits.
template<size_t N>
void BuildLevels(uint8_t (&table)[256], const int (&limits)[N])
{
    // Counts the limits that are not above the value. With the single limit 126, the value 125
    // gets level 0 and 126 gets level 1.
    for (int value = 0; value < 256; ++value)
        table[value] = uint8_t(std::upper_bound(limits, limits + N, value) - limits);
}

// The shares of red, green and blue in an index into a cube of that many levels.
template<size_t N>
void BuildCubeShares(uint8_t (&shares)[3][256], const int (&limits)[N])
{
    constexpr int kLevels = N + 1;
    uint8_t levels[256];
    BuildLevels(levels, limits);
    for (int value = 0; value < 256; ++value) {
        // With six levels the largest sum of shares is 180 + 30 + 5 = 215, which fits in a byte.
        shares[0][value] = uint8_t(levels[value] * kLevels * kLevels);
        shares[1][value] = uint8_t(levels[value] * kLevels);
        shares[2][value] = levels[value];
    }
}

// Eight mask bits as pixels, in the order of memory.
template<class Pixels>
void BuildExpansion(Pixels (&table)[256])
{
    // Eight pixels fill sizeof(Pixels) bytes, so that number is also the bits of one pixel.
    constexpr int kBits = sizeof(Pixels); // of one pixel
    for (int mask = 0; mask < 256; ++mask) {
        uint8_t bytes[sizeof(Pixels)] = {};
        for (int pixel = 0; pixel < 8; ++pixel) {
            // The top mask bit is the leftmost pixel. At 2 bits, mask 0x40 is pixel 1: it starts
            // at bit 2, is shifted by 4 and gives the byte 0x30.
            if (mask & (0x80 >> pixel)) {
                const int bit = pixel * kBits;
                bytes[bit / 8] |= uint8_t(((1 << kBits) - 1) << (8 - kBits - bit % 8));
            }
        }
        // Copied as bytes, so that a word stored whole puts the pixels in order whatever the
        // machine's byte order.
        std::memcpy(&table[mask], bytes, sizeof bytes);
    }
}

// ---- Dither

constexpr PVXDitherMatrix kGray1 = {{120, 56, 104, 40}, {8, 88, 24, 72},  {96, 32, 112, 48},  {16, 64, 0, 80},
                                    {108, 44, 124, 60}, {28, 76, 12, 92}, {116, 52, 100, 36}, {4, 84, 20, 68}};
constexpr PVXDitherMatrix kGray1HighResolution = {{48, 88, 24, 16},   {56, 120, 96, 64}, {80, 112, 104, 40},
                                                  {0, 8, 72, 32},     {28, 20, 52, 92},  {100, 68, 60, 124},
                                                  {108, 44, 84, 116}, {76, 36, 4, 12}};
constexpr PVXDitherMatrix kGray1HighResolutionReversed = {{72, 32, 96, 104},  {64, 0, 24, 56},    {40, 8, 16, 80},
                                                          {120, 112, 48, 88}, {100, 108, 76, 36}, {28, 60, 68, 4},
                                                          {20, 84, 44, 12},   {52, 92, 124, 116}};
constexpr PVXDitherMatrix kGray2 = {{40, 19, 35, 13}, {3, 29, 8, 24}, {32, 11, 37, 16}, {5, 21, 0, 27},
                                    {35, 13, 40, 19}, {8, 24, 3, 29}, {37, 16, 32, 11}, {0, 27, 5, 21}};
constexpr PVXDitherMatrix kSixteenGrays = {{7, 3, 6, 2}, {0, 5, 1, 4}, {6, 2, 7, 3}, {1, 4, 0, 5},
                                           {6, 2, 7, 3}, {1, 4, 0, 5}, {7, 3, 6, 2}, {0, 5, 1, 4}};
constexpr PVXDitherMatrix kFiveGrays = {{30, 14, 26, 10}, {2, 22, 6, 18}, {24, 8, 28, 12}, {4, 16, 0, 20},
                                        {26, 10, 30, 14}, {6, 18, 2, 22}, {28, 12, 24, 8}, {0, 20, 4, 16}};
constexpr PVXDitherMatrix kTwoLevelColors = {{120, 56, 104, 40}, {8, 88, 24, 72}, {96, 32, 112, 48}, {16, 64, 0, 80},
                                             {104, 40, 120, 56}, {24, 72, 8, 88}, {112, 48, 96, 32}, {0, 80, 16, 64}};
constexpr PVXDitherMatrix kSixLevelColors = {{24, 11, 21, 8}, {2, 18, 5, 14}, {19, 6, 22, 10}, {3, 13, 0, 16},
                                             {21, 8, 24, 11}, {5, 14, 2, 18}, {22, 10, 19, 6}, {0, 16, 3, 13}};

// Where each level but the first begins.
constexpr int kOneBitLimits[] = {126};
constexpr int kTwoBitLimits[] = {41, 84, 126};
// Fifteen limits make sixteen levels. The last is 127, the half of 255, so full white reaches the
// top level even with a threshold of 0.
constexpr int kSixteenGrayLimits[] = {8, 17, 25, 34, 42, 51, 59, 68, 76, 85, 93, 102, 110, 119, 127};
constexpr int kFiveGrayLimits[] = {31, 63, 95, 127};

// ---- Tables of one device

void BuildGrayLevels(const PVXImageRecord& image, PVXDeviceColorTables& out)
{
    switch (image.bitsPerPixel) {
    case 1:
        BuildLevels(out.grayMap, kOneBitLimits);
        break;
    case 2:
        BuildLevels(out.grayMap, kTwoBitLimits);
        break;
    case 4:
        BuildLevels(out.grayMap, kSixteenGrayLimits);
        break;
    default:
        // BlendGrays enters this map with the full value, not with half of it.
        for (int value = 0; value < 256; ++value)
            out.grayMap[value] = uint8_t(value);
    }
    out.reversed = IsGrayReversed(image);
    // Turned after the levels are built, so the same limits serve both directions. With 2 bits,
    // level 1 becomes 3 - 1 = 2.
    if (out.reversed) {
        const int top = (1 << image.bitsPerPixel) - 1;
        for (uint8_t& level : out.grayMap)
            level = uint8_t(top - level);
    }
}

// The first of the colours that are nearest; a gray only among the grays, as long as there are any.
uint8_t NearestColor(const PVXDeviceColorTables& tables, int red, int green, int blue, bool graysOnly)
{
    int best = INT32_MAX;
    uint32_t found = 0;
    // An exact match, at distance 0, ends the search.
    for (uint32_t i = 0; i < tables.colorCount && best > 0; ++i) {
        const uint8_t* color = tables.palette[i];
        if (graysOnly && (color[1] != color[2] || color[2] != color[3]))
            continue;
        // Byte 0 of an entry is not colour and does not count.
        const int distance = std::abs(color[1] - red) + std::abs(color[2] - green) + std::abs(color[3] - blue);
        if (distance < best) {
            best = distance;
            found = i;
        }
    }
    // Without a gray in the palette all colours are searched instead. The second call cannot come
    // back here, and an empty palette ends with index 0.
    if (graysOnly && best == INT32_MAX)
        return NearestColor(tables, red, green, blue, false);
    return uint8_t(found);
}

template<size_t N>
void BuildGrayRamp(PVXDeviceColorTables& out, const int (&limits)[N], int step)
{
    uint8_t levels[256];
    BuildLevels(levels, limits);
    uint8_t index[N + 1];
    for (int level = 0; level <= int(N); ++level) {
        // Sixteen levels in steps of 17 end at 255; five in steps of 64 would end at 256, which is
        // cut.
        const int gray = std::min(level * step, 255);
        index[level] = NearestColor(out, gray, gray, gray, true);
    }
    for (int value = 0; value < 256; ++value)
        out.grayMap[value] = index[levels[value]];
}

void BuildColorCube(PVXDeviceColorTables& out, int levels)
{
    const int step = 255 / (levels - 1);
    uint8_t* index = out.colorMap;
    // The loops run in the order in which BuildCubeShares counts. With six levels, red 1, green 2
    // and blue 3 is entry 36 + 12 + 3 = 51, for the colour 51, 102, 153.
    for (int red = 0; red < levels; ++red)
        for (int green = 0; green < levels; ++green)
            for (int blue = 0; blue < levels; ++blue)
                *index++ = NearestColor(out, red * step, green * step, blue * step, false);
}

// Direct colours have no use for a table.
uint32_t UsableColors(const PVXImageRecord& image)
{
    // A count beyond what the depth can address is cut: 4 bits use 16 at most. 0 also stands for
    // an image without a table.
    return image.colorTable && image.bitsPerPixel <= 8 ? std::min(image.colorCount, 1u << image.bitsPerPixel) : 0;
}

// The table's colours, the last one also for the indices behind it.
void CopyPalette(const PVXImageRecord& image, PVXDeviceColorTables& out)
{
    out.colorCount = UsableColors(image);
    std::memset(out.palette, 0, sizeof out.palette);
    if (out.colorCount == 0)
        return;
    std::memcpy(out.palette, image.colorTable, out.colorCount * 4);
    for (uint32_t i = out.colorCount; i < 256; ++i)
        std::memcpy(out.palette[i], out.palette[out.colorCount - 1], 4);
}

} // namespace

bool InitDeviceTables()
{
    deviceTables = static_cast<DeviceTables*>(LibAlloc(sizeof(DeviceTables)));
    if (!deviceTables)
        return false;
    BuildCubeShares(deviceTables->twoLevels, {127});
    BuildCubeShares(deviceTables->sixLevels, {25, 51, 76, 102, 127});
    return true;
}

void FreeDeviceTables()
{
    // The channelIndex of a device points into this memory, so devices must be done with it.
    LibFree(deviceTables);
    deviceTables = nullptr;
}

bool InitMaskTables()
{
    maskTables = static_cast<MaskTables*>(LibAlloc(sizeof(MaskTables)));
    if (!maskTables)
        return false;
    BuildExpansion(maskTables->pixels2);
    BuildExpansion(maskTables->pixels4);
    BuildExpansion(maskTables->pixels8);
    // Two factors of six bits give a byte: 63 * 63 gives 255, 63 * 32 gives 129. Rounding down
    // keeps the sum of two products within 255 when their weights add up to 63.
    for (int i = 0; i < 64; ++i)
        for (int j = 0; j < 64; ++j)
            maskTables->products[i][j] = uint8_t(255 * i * j / (63 * 63));
    return true;
}

void FreeMaskTables()
{
    LibFree(maskTables);
    maskTables = nullptr;
}

// This and the getters below read through maskTables, so InitMaskTables must have succeeded.
const uint16_t* GetByteExpansionTable2()
{
    return maskTables->pixels2;
}

const uint32_t* GetByteExpansionTable4()
{
    return maskTables->pixels4;
}

const uint64_t* GetByteExpansionTable()
{
    return maskTables->pixels8;
}

const PVXProductTable& GetProductTable()
{
    return maskTables->products;
}

const uint8_t* GrayOfLevels(int32_t bitsPerPixel)
{
    static constexpr uint8_t kOneBit[] = {0, 255};
    static constexpr uint8_t kTwoBits[] = {0, 32, 108, 255};
    static constexpr uint8_t kFourBits[] = {0, 12, 21, 29, 38, 46, 55, 63, 72, 80, 89, 97, 106, 114, 123, 255};
    // Any depth other than 1 and 2 gets the sixteen grays.
    return bitsPerPixel == 1 ? kOneBit : bitsPerPixel == 2 ? kTwoBits : kFourBits;
}

void BuildDeviceColorTables(const PVXImageRecord& image, PVXDeviceColorTables& out)
{
    // Colour images of other depths than 8 and 4 match no branch and leave out as it was.
    if ((image.colorSpace & kPVXModelMask) == kPVXGray) {
        BuildGrayLevels(image, out);
    } else if (image.bitsPerPixel == 8) {
        // The palette comes first, because the cube and the ramp search it for their colours.
        CopyPalette(image, out);
        out.channelIndex = deviceTables->sixLevels;
        BuildColorCube(out, 6);
        BuildGrayRamp(out, kSixteenGrayLimits, 17);
    } else if (image.bitsPerPixel == 4) {
        CopyPalette(image, out);
        out.channelIndex = deviceTables->twoLevels;
        BuildColorCube(out, 2);
        BuildGrayRamp(out, kFiveGrayLimits, 64);
    }
}

// Gray of 8 bits and direct colours end with two null pointers, for which DitherRowOf answers
// null. Images with a palette get both matrices, and there DitherRowOf takes the one for colours.
void PickDitherMatrices(const PVXImageRecord& image, bool highResolution, PVXDeviceColorTables& out)
{
    out.grayDither = out.colorDither = nullptr;
    if ((image.colorSpace & kPVXModelMask) == kPVXGray) {
        if (image.bitsPerPixel == 1 && highResolution)
            out.grayDither =
                image.decode && image.decode[0] > 0 ? &kGray1HighResolutionReversed : &kGray1HighResolution;
        else if (image.bitsPerPixel < 8)
            out.grayDither = image.bitsPerPixel == 1 ? &kGray1 : image.bitsPerPixel == 2 ? &kGray2 : &kSixteenGrays;
    } else if (image.bitsPerPixel == 8) {
        out.grayDither = &kSixteenGrays;
        out.colorDither = &kSixLevelColors;
    } else if (image.bitsPerPixel == 4) {
        out.grayDither = &kFiveGrays;
        out.colorDither = &kTwoLevelColors;
    }
}

bool ColorTablesFit(const PVXDeviceColorTables& tables, const PVXImageRecord& image)
{
    // The counts are compared first, so that memcmp does not read past the image's table; with a
    // count of 0 that table, which may be null, is not read.
    return tables.colorCount == UsableColors(image) &&
           (tables.colorCount == 0 || std::memcmp(tables.palette, image.colorTable, tables.colorCount * 4) == 0);
}
