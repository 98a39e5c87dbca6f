/*
 * Lets plug-ins describe a picture, place it, and read or write its pixels in tiles. An import
 * first sets the record, which fixes size and depth, and then sends its tiles. Pixels are always
 * stored with four bytes, so tiles of 24, 8 or 1 bits are widened as they arrive. One loop over
 * rows, ForEachRow, clips the tiles for reading and writing alike.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Geometry/Saturate.h"
#include "App/IO/Import/ReadingStatus.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/RasterPixels.h"
#include "App/PlugIn/Suites/Slot.h"

#include <algorithm>
#include <cstring>

static constexpr int32_t kPixelBytes = 4;
static constexpr int32_t kLongestSide = 1 << 24; // bounds are floats, and exact up to here

// Shared by all pictures: tiles are read with the depth of the latest record, so each picture
// needs its own record before its tiles, and pictures of different depth cannot take turns.
static int16_t tileDepth = 0; // the bits per pixel of the record that was set last

// Reports the depth as stored, which is 32 after SetRasterInfo even if the record asked for 8.
static KVErr GetRasterInfo(const RasterData& data, LMRasterRecord& record)
{
    record = {
        .left = SaturatingInt(data.bounds.x0),
        .top = SaturatingInt(data.bounds.y1),
        .right = SaturatingInt(data.bounds.x1),
        .bottom = SaturatingInt(data.bounds.y0),
        .byteWidth = data.rowBytes,
        .colorSpace = data.colourMode,
        .bitsPerPixel = data.bitsPerPixel,
    };
    SpinBusyCursor();
    return kKVNoError;
}

static KVErr SetRasterInfo(RasterArt& art, const LMRasterRecord& record)
{
    if (record.colorSpace < 0 || record.colorSpace > kRasterCMYK) {
        ShowStatusAlerts(kReadNoPostScript);
        return kLMNotImplemented;
    }
    // Taken in 64 bits, as the difference of two 32-bit bounds may not fit in 32.
    const int64_t width = int64_t{record.right} - record.left, height = int64_t{record.bottom} - record.top;
    // The pixels must fit in 32 bits of bytes: 32768 by 32768 makes 4294967296, one more than
    // allowed, and is refused.
    const bool canBeHad = std::min(width, height) >= 1 && std::max(width, height) <= kLongestSide &&
                          width * height * kPixelBytes <= UINT32_MAX;
    // A size that is refused leaves the old picture alone, since the reset comes second. It must
    // succeed before the raster is used below.
    if (!canBeHad || !ResetRasterData(art))
        return kLMOutOfMemory;

    tileDepth = record.bitsPerPixel;
    RasterData& data = *art.raster;
    data.bounds = Rect2D(record.left, record.top, record.right, record.bottom);
    data.bitsPerPixel = 8 * kPixelBytes;
    data.rowBytes = width * kPixelBytes;
    // Gray levels and single bits are widened to red, green and blue, so a colour space given for
    // them no longer applies.
    data.colourMode = tileDepth < 24 ? int16_t{kRasterRGB} : record.colorSpace;

    art.path.Clear();
    art.imageMatrix.SetIdentity();
    if (art.SetRectangle(0, -1, 1, 0) != 0)
        return kLMOutOfMemory;
    // The outline was just set as a square with sides of 1, so scaling by 640 and 480 fits it to a
    // picture of that many pixels.
    Matrix4 scale;
    scale.Scale(width, height, 1);
    art.Transform(scale, false);
    SpinBusyCursor();
    return kKVNoError;
}

// Where the six numbers of a matrix of the plane lie in one of space.
static constexpr std::pair<int32_t LMFixedMatrix::*, int> kMatrixPlaces[] = {
    {&LMFixedMatrix::a, 0}, {&LMFixedMatrix::b, 1},   {&LMFixedMatrix::c, 4},
    {&LMFixedMatrix::d, 5}, {&LMFixedMatrix::tx, 12}, {&LMFixedMatrix::ty, 13},
};

static KVErr GetRasterMatrix(const RasterArt& art, LMFixedMatrix& fixed)
{
    for (const auto& [field, place] : kMatrixPlaces)
        fixed.*field = kLMFixedMath.FloatToFixed(art.imageMatrix.m[place]);
    SpinBusyCursor();
    return kKVNoError;
}

// The matrix is applied on top of the scaling by SetRasterInfo and does not replace it, so sending
// it twice applies it twice.
static KVErr SetRasterMatrix(RasterArt& art, const LMFixedMatrix& fixed)
{
    constexpr double kPointsPerInch = 72;
    Matrix4 matrix;
    for (const auto& [field, place] : kMatrixPlaces)
        matrix.m[place] = kLMFixedMath.FixedToFloat(fixed.*field);
    art.Transform(matrix, false);
    // The resolution is 72 points divided by the points per pixel: 0.24 gives 300. It is at least
    // 1, and a first number of zero or less leaves it unchanged, which also avoids dividing by
    // zero.
    if (fixed.a > 0)
        art.resolution = std::max(1, SaturatingInt(kPointsPerInch / matrix.m[0] + 0.5));
    SpinBusyCursor();
    return kKVNoError;
}

// Calls `move` (pixels, tile bytes, count) for each row of the slice, with the units of `unitBytes` in the picture from
// `first` up to `end`. What lies beyond the picture is cut off; a slice that begins before it is empty.
template<class Move>
static void ForEachRow(const RasterData& data, const LMSlice& slice, const LMTile& tile, int64_t first, int64_t end,
                       int32_t unitBytes, Move move)
{
    // A row of 400 bytes holds 100 units of 4, so a slice from 90 to 120 gets 10 of them.
    const int64_t count = std::min<int64_t>(end, data.rowBytes / unitBytes) - first;
    if (!tile.data || slice.top < 0 || first < 0 || count <= 0)
        return;
    const int32_t bottom = std::min(slice.bottom, AllocatedRows(data));
    // Rows of the picture are counted from its top, rows of the tile from the slice's top.
    for (int64_t row = slice.top; row < bottom; ++row)
        move(data.Row(row) + first * unitBytes, tile.data + (row - slice.top) * tile.rowBytes, count);
}

template<class Move>
static void ForEachRowOfBytes(const RasterData& data, const LMSlice& slice, const LMTile& tile, Move move)
{
    // The planes from front to back give the bytes per pixel, at most 4. With all four, columns 10
    // to 20 are the bytes 40 to 80.
    const int64_t channels = std::clamp<int64_t>(int64_t{slice.back} - slice.front, 0, kPixelBytes);
    ForEachRow(data, slice, tile, slice.left * channels, slice.right * channels, 1, move);
}

// The first of the four bytes is unused and set to zero; the colours follow it.
static void StorePixel(uint8_t* pixel, uint8_t red, uint8_t green, uint8_t blue)
{
    const uint8_t bytes[kPixelBytes] = {0, red, green, blue};
    std::memcpy(pixel, bytes, kPixelBytes);
}

static void WidenRGB(uint8_t* pixels, const uint8_t* source, int64_t count)
{
    for (int64_t i = 0; i < count; ++i)
        StorePixel(pixels + i * kPixelBytes, source[3 * i], source[3 * i + 1], source[3 * i + 2]);
}

static void WidenGray(uint8_t* pixels, const uint8_t* source, int64_t count)
{
    for (int64_t i = 0; i < count; ++i)
        StorePixel(pixels + i * kPixelBytes, source[i], source[i], source[i]);
}

static void WidenBits(uint8_t* pixels, const uint8_t* source, int64_t count)
{
    for (int64_t i = 0; i < count; ++i) {
        // The highest bit comes first, and a set bit is black. Pixel 10 is read from byte 1 with
        // the mask 0x20.
        const uint8_t level = source[i / 8] & (0x80 >> i % 8) ? 0 : 255;
        StorePixel(pixels + i * kPixelBytes, level, level, level);
    }
}

static KVErr SetRasterTile(RasterData& data, const LMSlice& slice, const LMTile& tile)
{
    // The rows can be addressed only once the pixels exist.
    if (!EnsurePixels(data, 0xFF))
        return kLMOutOfMemory;
    if (tileDepth == 32) {
        // Such tiles already have the stored layout. The row callback gets the picture first,
        // which is the order memcpy expects for writing.
        ForEachRowOfBytes(data, slice, tile, std::memcpy);
    } else if (tileDepth == 24 || tileDepth == 8) {
        ForEachRow(data, slice, tile, slice.left, slice.right, kPixelBytes, tileDepth == 24 ? WidenRGB : WidenGray);
    } else if (tileDepth == 1) { // the slice's columns count bytes, and it reaches as far as the tile's rows do
        // A left edge of 2 starts at pixel 16, and 10 bytes in a row carry 80 pixels. The padding
        // bits at the end of a row fall away when ForEachRow clips to the picture.
        const int64_t first = int64_t{slice.left} * 8;
        ForEachRow(data, slice, tile, first, first + int64_t{tile.rowBytes} * 8, kPixelBytes, WidenBits);
    }
    SpinBusyCursor();
    return kKVNoError;
}

const LMRasterSuite kLMRaster = {
    .GetRasterInfo = Slot<kLMBadParameter>([](RasterArt& art, LMRasterRecord& record) {
        return art.raster ? GetRasterInfo(*art.raster, record) : kLMBadParameter;
    }),
    .SetRasterInfo =
        Slot<kLMBadParameter>([](RasterArt& art, const LMRasterRecord& record) { return SetRasterInfo(art, record); }),
    .GetRasterMatrix =
        Slot<kLMBadParameter>([](RasterArt& art, LMFixedMatrix& matrix) { return GetRasterMatrix(art, matrix); }),
    .SetRasterMatrix =
        Slot<kLMBadParameter>([](RasterArt& art, const LMFixedMatrix& matrix) { return SetRasterMatrix(art, matrix); }),
    .GetRasterTile = Slot<kLMBadParameter>([](RasterArt& art, const LMSlice& slice, const LMTile& tile) {
        if (!art.raster)
            return kLMBadParameter;
        // Copies the bytes as they are stored, whatever the depth of the record was, with source
        // and target swapped against writing.
        ForEachRowOfBytes(*art.raster, slice, tile,
                          [](uint8_t* pixels, uint8_t* target, int64_t count) { std::memcpy(target, pixels, count); });
        return kKVNoError;
    }),
    .SetRasterTile =
        Slot<kLMBadParameter>([](RasterArt& art, const LMSlice& slice, const LMTile& tile, const LMSlice*) {
            // The last parameter belongs to the suite's signature and is ignored.
            return art.raster ? SetRasterTile(*art.raster, slice, tile) : kLMBadParameter;
        }),
};
