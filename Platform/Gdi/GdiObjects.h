#pragma once

#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/Kernel/Modules/NameOrNumber.h"
#include "Platform/Kernel/PixelRect.h"

// What is drawn with, and what is drawn on. One kind of handle, so that SelectObject takes and answers them all.
using GdiHandle = struct GdiObject*;
using PenHandle = GdiHandle;
using BrushHandle = GdiHandle;
using FontHandle = GdiHandle;
using BitmapHandle = GdiHandle;
using RegionHandle = GdiHandle;
using DeviceContext = struct GdiContext*;

// Red in the lowest byte, then green and blue.
using GdiColor = uint32_t;

constexpr GdiColor MakeColor(uint32_t red, uint32_t green, uint32_t blue)
{
    return red | green << 8 | blue << 16;
}

constexpr uint8_t RedOf(GdiColor color)
{
    return static_cast<uint8_t>(color);
}

constexpr uint8_t GreenOf(GdiColor color)
{
    return static_cast<uint8_t>(color >> 8);
}

constexpr uint8_t BlueOf(GdiColor color)
{
    return static_cast<uint8_t>(color >> 16);
}

// Pens. Dotted ones are one pixel wide, whatever width they are given. Between dots, and between the lines of a hatched
// brush, lies the context's background colour, or what was there when its background is transparent.
constexpr int32_t PS_SOLID = 0, PS_DOT = 2, PS_NULL = 5;
PenHandle CreatePen(int32_t style, int32_t width, GdiColor color);

BrushHandle CreateSolidBrush(GdiColor color);
constexpr int32_t HS_BDIAGONAL = 3; // lines that rise to the right
BrushHandle CreateHatchBrush(int32_t hatch, GdiColor color);

// Objects that are always there; deleting them does nothing.
constexpr int32_t WHITE_BRUSH = 0, GRAY_BRUSH = 2, BLACK_BRUSH = 4, HOLLOW_BRUSH = 5, BLACK_PEN = 7, NULL_PEN = 8,
                  ANSI_VAR_FONT = 12, SYSTEM_FONT = 13, DEFAULT_GUI_FONT = 17;
GdiHandle GetStockObject(int32_t object);

// An object in use by a context is kept until the context lets go of it. False for null.
bool DeleteObject(GdiHandle object);

// The colours of controls and windows, as the desktop's light theme has them.
constexpr int32_t COLOR_SCROLLBAR = 0, COLOR_ACTIVECAPTION = 2, COLOR_INACTIVECAPTION = 3, COLOR_MENU = 4,
                  COLOR_WINDOW = 5, COLOR_WINDOWFRAME = 6, COLOR_MENUTEXT = 7, COLOR_WINDOWTEXT = 8,
                  COLOR_CAPTIONTEXT = 9, COLOR_APPWORKSPACE = 12, COLOR_HIGHLIGHT = 13, COLOR_HIGHLIGHTTEXT = 14,
                  COLOR_BTNFACE = 15, COLOR_BTNSHADOW = 16, COLOR_GRAYTEXT = 17, COLOR_BTNTEXT = 18,
                  COLOR_INACTIVECAPTIONTEXT = 19, COLOR_BTNHIGHLIGHT = 20, COLOR_3DDKSHADOW = 21, COLOR_3DLIGHT = 22;
constexpr int32_t kSystemColorCount = 23;
GdiColor GetSysColor(int32_t color);
BrushHandle GetSysColorBrush(int32_t color); // always there

// Pictures with their own transparency: icons, and pointer shapes, which have a hot spot.
using IconHandle = struct IconImage*;
using CursorHandle = IconHandle;
// With a null module, the system's own by number. Null when there is none. The same handle for the same resource; they
// live as long as the program.
constexpr int IDC_ARROW = 32512, IDC_IBEAM = 32513, IDC_WAIT = 32514, IDC_SIZENWSE = 32642, IDC_SIZENESW = 32643,
              IDC_SIZEWE = 32644, IDC_SIZENS = 32645, IDC_SIZEALL = 32646;
constexpr int IDI_APPLICATION = 32512, IDI_EXCLAMATION = 32515, IDI_ASTERISK = 32516;
CursorHandle LoadCursorA(ModuleHandle module, NameOrNumber name);
IconHandle LoadIconA(ModuleHandle module, NameOrNumber name);
