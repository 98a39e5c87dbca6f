#pragma once

#include "Graphics/Devices/DeviceColorTables.h"
#include "Graphics/Devices/PVXRasterDevice.h"

#include <algorithm>

// Tables that convert a server's samples to device samples; built from a calibration when it is first used.
struct PVXConversionTables {
    uint8_t grayToGray[256];
    bool grayToGrayIsIdentity;
    uint8_t grayToRGB[256][4]; // samples: pad, R, G, B
    Fixed rgbToGray[3][256];
    enum RGBMode : uint8_t { kIdentity, kCoefficients, kByteMaps } rgbMode;
    uint8_t rgbMap[3][256];
    Fixed rgbToRGB[3][3][256]; // [source channel][device channel]
    uint8_t labToGray[256];
    Fixed labLightness[256]; // f(L)
    Fixed labA[256];         // a / 500
    Fixed labB[256];         // b / 200
    Fixed labX[3][257];      // for each device channel
    Fixed labY[3][256];
    Fixed labZ[3][257];
    Fixed cmykToRGB[16][3]; // linear device R, G, B of the full inks C * 8 + M * 4 + Y * 2 + K
};

// Where the bytes of a pixel stand, for the blends of direct colour.
enum PVXByteOrder : uint32_t {
    kPVXWholeBytes = 0, // below 16 bits
    kPVXLowByteFirst = 1,
    kPVXHighByteFirst = 2,
    kPVXAlphaBehind = 3, // high byte first, but for the alpha
};

// One colour at one alpha on 32-bit pixels, as words to blend them with.
struct PVXSolidBlend {
    uint32_t stays;  // the factor of what is there, for both halves of a pixel
    uint32_t comes;  // what the colour adds
    uint32_t colors; // the bytes that are colour
    uint32_t onWhite;
    const uint8_t* staysOfLevel; // the same part of what is there, for each of its 64 levels
};

// A blended paint.
struct PVXBlendState {
    uint8_t constant[5]; // R, G, B, 0 or C, M, Y, K or the gray and three 0; then the alpha
    decltype(PVXRasterDevice::blendRowProc) rowProc;
    decltype(PVXRasterDevice::blendIndexedRowProc) indexedRowProc;
    decltype(PVXRasterDevice::blendRowAlphaProc) rowAlphaProc;
    PVXByteOrder byteOrder;
    const uint8_t* ditherRow; // four thresholds for the row at work, or null
    PVXSolidBlend solid;
};

// What a raster device remembers between its procs.
//
// Pattern words and packed rows are in the order of memory, and anchored to the start of the image's rows: the
// pixel at x takes its bits from the place that x has in its word. Nothing is read or written outside the bytes
// that hold the pixels asked for.
struct PVXDeviceWork {
    static constexpr int32_t kNoKey = 256;
    static constexpr int32_t kMaskWords = 256;

    // The format
    int32_t bitsPerPixel;
    int32_t bytesPerPixel;   // 0 below 8 bits
    int32_t pixelsPerWord;   // 0 above 32 bits
    int32_t pixelInWordMask; // pixelsPerWord - 1, or 0
    int32_t pixelShift;      // log2 of the bits of a pixel; 0 for 24 and 40 bits, which no shift can tell
    bool highResolution;
    bool overPrint;

    // The image
    const PVXImageRecord* image;
    uint8_t* base;
    size_t rowBytes;
    int32_t width;

    PVXDeviceColorTables colors;

    // The paint
    bool isXOR;
    bool isDithered;         // colours of a device with a colour table
    uint32_t pattern[8];     // for device row y the word y & 7, repeated along the row
    uint8_t solidPixels[80]; // 16 pixels of 24 or 40 bits
    int32_t imageX0;
    PVXPoint16 origin;    // of the dither
    uint8_t* rowPointer;  // the current row of the image
    int32_t currentRow;   // its device y
    int32_t ditherColumn; // of the first pixel of a word, for the rows that are packed
    int32_t padCount;     // pixels of a packed row's first word that lie before the first one asked for

    // What the patterns hold; nothing when the key is kNoKey.
    struct PaintKey {
        uint32_t kind; // a PVXPaintFlags
        Fixed red, green, blue;
        PVXPoint16 origin;
        int32_t imageX0;
        bool operator==(const PaintKey&) const = default;
    } paintKey;

    // A paint through mask rows: from pixel maskX of the image on.
    int32_t maskX;
    int32_t maskCount;
    int32_t maskSkip; // mask bits before it
    void (*expandMaskProc)(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels);
    uint8_t* maskRow; // `maskWords`, or a block of the device's memory
    uint32_t maskWords[kMaskWords];

    PVXBlendState blend;
    PVXConversionTables conversion;

    // Rows of the paint through servers; grown on demand, from the device's memory.
    uint8_t* scratch;
    size_t scratchSize;

    // To be called before packRowProc and putRowProc are: the packed row starts with the word that holds x.
    void SetPackStart(int32_t x) { padCount = (x - imageX0) & pixelInWordMask; }

    // The pixels of a run that the image has, from its left edge on.
    struct Span {
        int32_t first, end;

        bool IsEmpty() const { return first >= end; }
    };
    Span InsideImage(const int16_t* run) const
    {
        return {std::max(run[0] - imageX0, 0), std::min(run[1] - imageX0, width)};
    }

    uint8_t* RowAddress(int32_t y) const { return base + (y - image->bounds.y0) * ptrdiff_t(rowBytes); }
    uint32_t RowPattern() const { return pattern[currentRow & 7]; }
    void NextRow() { SkipRows(1); }
    void SkipRows(int32_t count)
    {
        rowPointer += count * ptrdiff_t(rowBytes);
        currentRow += count;
    }
};
