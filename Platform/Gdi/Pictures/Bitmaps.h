#pragma once

#include "Platform/Gdi/GdiObjects.h"

// The 40 bytes before the pixels of a picture; a table of colours follows for up to 8 bits a pixel (blue, green, red
// and an unused byte each). Rows run from the bottom up unless the height is negative, and fill whole groups of 4
// bytes.
struct BITMAPINFOHEADER {
    uint32_t size = 40;
    int32_t width = 0, height = 0;
    uint16_t planes = 1, bitsPerPixel = 0;
    uint32_t compression = 0, imageSize = 0;
    int32_t pixelsPerMetreX = 0, pixelsPerMetreY = 0;
    uint32_t colorsUsed = 0, colorsImportant = 0;
};
static_assert(sizeof(BITMAPINFOHEADER) == 40);
constexpr uint32_t DIB_RGB_COLORS = 0; // the colour table holds colours

struct BitmapDescription {
    int32_t width = 0, height = 0;
    int32_t rowBytes = 0;
    uint16_t planes = 1, bitsPerPixel = 0; // 32 or 1
    void* pixels = nullptr;                // of a DIB section, top row first
};
// False for anything but a bitmap.
bool GetObjectA(BitmapHandle bitmap, BitmapDescription* description);

// 32 bits a pixel, from the top row on (a negative height), whose memory the program may use: blue, green, red and an
// unused byte. `dc` may be null.
BitmapHandle CreateDIBSection(DeviceContext dc, const BITMAPINFOHEADER* header, void** pixels);
// As deep as what the context draws on: a new memory context gives one bit. Bitmaps start black; one without a size
// has a single pixel of one bit.
BitmapHandle CreateCompatibleBitmap(DeviceContext dc, int32_t width, int32_t height);
// 1 bit a pixel, or 32 for every other depth. `pixels` may be null: rows of whole 16-bit words, top row first.
BitmapHandle CreateBitmap(int32_t width, int32_t height, uint32_t planes, uint32_t bitsPerPixel, const void* pixels);
// From a resource; null when there is none.
BitmapHandle LoadBitmapA(ModuleHandle module, NameOrNumber name);

// Pixels copied from one context to another. Depths mix by one rule: from 1 bit to more, 0 bits take the target's text
// colour and 1 bits its background colour; from more to 1 bit, the source's background colour becomes 1, all else 0.
constexpr uint32_t SRCCOPY = 0xCC, SRCPAINT = 0xEE, SRCAND = 0x88, SRCINVERT = 0x66, NOTSRCCOPY = 0x33,
                   MERGEPAINT = 0xBB; // bit 4 * pattern + 2 * source + target of the number is the result
bool BitBlt(DeviceContext target, int32_t x, int32_t y, int32_t width, int32_t height, DeviceContext source,
            int32_t sourceX, int32_t sourceY, uint32_t operation);
// Negative sizes mirror.
bool StretchBlt(DeviceContext target, int32_t x, int32_t y, int32_t width, int32_t height, DeviceContext source,
                int32_t sourceX, int32_t sourceY, int32_t sourceWidth, int32_t sourceHeight, uint32_t operation);

// Pixels described by a header, of 1, 4, 8, 16, 24 or 32 bits without compression. Bitmaps give them as 1, 24 or 32
// bits. Rows count from where the pixels begin. `pixels` null leaves a new bitmap black, and gives the header of an
// existing one. The answers are null, or the number of rows.
constexpr uint32_t CBM_INIT = 4;
BitmapHandle CreateDIBitmap(DeviceContext dc, const BITMAPINFOHEADER* header, uint32_t initialise, const void* pixels,
                            const BITMAPINFOHEADER* pixelHeader, uint32_t colorUse);
int32_t GetDIBits(DeviceContext dc, BitmapHandle bitmap, uint32_t firstRow, uint32_t rows, void* pixels,
                  BITMAPINFOHEADER* header, uint32_t colorUse);
int32_t StretchDIBits(DeviceContext dc, int32_t x, int32_t y, int32_t width, int32_t height, int32_t sourceX,
                      int32_t sourceY, int32_t sourceWidth, int32_t sourceHeight, const void* pixels,
                      const BITMAPINFOHEADER* header, uint32_t colorUse, uint32_t operation);
int32_t SetDIBitsToDevice(DeviceContext dc, int32_t x, int32_t y, uint32_t width, uint32_t height, int32_t sourceX,
                          int32_t sourceY, uint32_t firstRow, uint32_t rows, const void* pixels,
                          const BITMAPINFOHEADER* header, uint32_t colorUse);

// The colour that the pixel has now; in a 1-bit bitmap the nearer of black and white. No colour outside the clip.
constexpr GdiColor kNoColor = 0xFFFFFFFF;
GdiColor SetPixel(DeviceContext dc, int32_t x, int32_t y, GdiColor color);

// Moves the pixels of `area` (null: everything) by (dx, dy) inside it. `uncovered` (or null) becomes what must be
// painted: pixels without a successor, and those whose origin was covered by another window; measured from the
// context's top left, as clips are.
bool ScrollDC(DeviceContext dc, int32_t dx, int32_t dy, const PixelRect* area, RegionHandle uncovered);
