#pragma once

#include "Platform/Gdi/GdiObjects.h"

// Text is Windows-1252, smooth, and as wide on every desktop as its font says.

constexpr int32_t FW_NORMAL = 400, FW_BOLD = 700;
// A negative height is that of the characters in pixels, a positive one that of a line. A face that the desktop does
// not have is replaced by the nearest one it has.
FontHandle CreateFontA(int32_t height, int32_t weight, const char* face);

// `length` -1: up to the NUL. The point is the top left of the first character.
bool TextOutA(DeviceContext dc, int32_t x, int32_t y, const char* text, int32_t length);
bool GetTextExtentPoint32A(DeviceContext dc, const char* text, int32_t length, PixelSize* size);

struct TextMetrics {
    int32_t height = 0, ascent = 0, descent = 0; // height = ascent + descent
    int32_t internalLeading = 0, externalLeading = 0;
    int32_t averageCharWidth = 0, maximumCharWidth = 0;
    int32_t weight = 0;
};
bool GetTextMetricsA(DeviceContext dc, TextMetrics* metrics);

constexpr uint32_t DT_LEFT = 0, DT_TOP = 0, DT_CENTER = 1, DT_RIGHT = 2, DT_VCENTER = 4, DT_BOTTOM = 8,
                   DT_WORDBREAK = 0x10, DT_SINGLELINE = 0x20, DT_EXPANDTABS = 0x40, DT_NOCLIP = 0x100,
                   DT_CALCRECT = 0x400, // draws nothing; the rectangle becomes as large as the text
    DT_NOPREFIX = 0x800;                // else "&" underlines the next character and "&&" is one "&"
// The height of the text.
int32_t DrawTextA(DeviceContext dc, const char* text, int32_t length, PixelRect* rect, uint32_t format);
