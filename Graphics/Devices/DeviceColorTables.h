#pragma once

#include "Graphics/Images/PVXImageRecord.h"

// Thresholds of an ordered dither: a row for each device row, a column for each pixel, both repeating.
using PVXDitherMatrix = uint8_t[8][4];

// What turns colours into the pixels of a device with few gray levels or with a colour table.
//
// A dithered value is a component halved plus its threshold; a value without dither is the component halved.
// The tables reach their top level at 126 or 127, so that 0 is always the lowest and 255 the highest level.
struct PVXDeviceColorTables {
    uint8_t grayMap[256];               // gray devices: the level of a value; colour tables: the index of a gray
    uint8_t colorMap[216];              // the index of each colour of the cube
    const uint8_t (*channelIndex)[256]; // for red, green and blue: their shares of a place in colorMap
    const PVXDitherMatrix* grayDither;  // null where grays are not dithered
    const PVXDitherMatrix* colorDither; // null without a colour table
    bool reversed;                      // gray devices: level 0 is white

    // What the tables were built from.
    uint32_t colorCount;
    uint8_t palette[256][4]; // behind the last colour, that colour again

    uint8_t IndexOfHalved(int red, int green, int blue) const
    {
        return colorMap[channelIndex[0][red] + channelIndex[1][green] + channelIndex[2][blue]];
    }
};

// The tables of the library that all devices share, made at its start.
bool InitDeviceTables(); // the shares of red, green and blue in the colour cubes
void FreeDeviceTables();
bool InitMaskTables(); // mask bits as pixels, and the products of blending
void FreeMaskTables();

// Eight mask bits, the first in the top bit, as eight pixels in memory, each all ones or 0.
const uint16_t* GetByteExpansionTable2(); // 2 bits a pixel
const uint32_t* GetByteExpansionTable4();
const uint64_t* GetByteExpansionTable();

// [i][j] is 255 i j / 63^2, for i and j in 0..63: the mix of 6-bit values without a multiplication.
using PVXProductTable = uint8_t[64][64];
const PVXProductTable& GetProductTable();

// The value that a gray level reads back as; for 1, 2 and 4 bits.
const uint8_t* GrayOfLevels(int32_t bitsPerPixel);

// For gray devices and those with a colour table; the others have no use for them.
void BuildDeviceColorTables(const PVXImageRecord& image, PVXDeviceColorTables& out);
void PickDitherMatrices(const PVXImageRecord& image, bool highResolution, PVXDeviceColorTables& out);
// Whether the tables were built from the colour table of this image, which has the same depth.
bool ColorTablesFit(const PVXDeviceColorTables& tables, const PVXImageRecord& image);

// The place of a pixel's bits: gray devices may store white as 0.
inline bool IsGrayReversed(const PVXImageRecord& image)
{
    return image.decode && image.decode[0] >= image.decode[1];
}
