#pragma once

#include "Platform/Gdi/GdiObjects.h"

// A context draws on a window, a bitmap, a printer or a metafile with the objects selected into it. New ones have a
// black pen, a white brush, the system font, black text on an opaque white background and their origin at the top left.

// Draws on a bitmap of its own of one pixel and one bit until another one is selected. `like` may be null: the screen.
DeviceContext CreateCompatibleDC(DeviceContext like);
bool DeleteDC(DeviceContext dc);
// Everything below and the clip. SaveDC answers a number above 0; RestoreDC takes it, or -1 for the last one saved.
int32_t SaveDC(DeviceContext dc);
bool RestoreDC(DeviceContext dc, int32_t saved);

// Answers the object of that kind that was selected before. A region becomes the clip, a copy of it, and gives null.
// A bitmap goes only into a context of CreateCompatibleDC and only into one at a time; null when refused.
GdiHandle SelectObject(DeviceContext dc, GdiHandle object);

// These answer the value before.
GdiColor SetTextColor(DeviceContext dc, GdiColor color);
GdiColor SetBkColor(DeviceContext dc, GdiColor color);
constexpr int32_t TRANSPARENT = 1, OPAQUE = 2;
int32_t SetBkMode(DeviceContext dc, int32_t mode);
// How pens and brushes mix with what is there. The second: drawing the same again brings back what was there.
constexpr int32_t R2_NOTXORPEN = 10, R2_COPYPEN = 13;
int32_t SetROP2(DeviceContext dc, int32_t mode);

// The point of the program's coordinates that lies at the context's top left. `before` may be null.
bool SetWindowOrgEx(DeviceContext dc, int32_t x, int32_t y, PixelPoint* before);
// The scale: the window extent maps onto the viewport extent. Only metafiles need it; MM_TEXT is one to one.
constexpr int32_t MM_TEXT = 1, MM_LOMETRIC = 2, MM_HIMETRIC = 3, MM_LOENGLISH = 4, MM_HIENGLISH = 5, MM_TWIPS = 6,
                  MM_ISOTROPIC = 7, MM_ANISOTROPIC = 8;
int32_t SetMapMode(DeviceContext dc, int32_t mode);
bool SetWindowExtEx(DeviceContext dc, int32_t width, int32_t height, PixelSize* before);
bool SetViewportExtEx(DeviceContext dc, int32_t width, int32_t height, PixelSize* before);

constexpr int32_t TECHNOLOGY = 2, HORZRES = 8, VERTRES = 10, BITSPIXEL = 12, PLANES = 14, NUMCOLORS = 24,
                  RASTERCAPS = 38, LOGPIXELSX = 88, LOGPIXELSY = 90, SIZEPALETTE = 104, PHYSICALWIDTH = 110,
                  PHYSICALHEIGHT = 111, PHYSICALOFFSETX = 112, PHYSICALOFFSETY = 113;
constexpr int32_t DT_RASDISPLAY = 1, DT_RASPRINTER = 2; // answers of TECHNOLOGY
constexpr int32_t RC_PALETTE = 0x100;                   // never set: the screen has 32 bits a pixel and no palette
int32_t GetDeviceCaps(DeviceContext dc, int32_t item);

// Drawing calls reach the picture at once, whatever the limit; answers the limit before.
uint32_t GdiSetBatchLimit(uint32_t limit);
