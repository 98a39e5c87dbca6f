#pragma once

#include "App/Geometry/View/RgbaColor.h"
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Kernel/PixelRect.h"

class ColorValue;
class DialogItem;

// How dialogs show colours, and the wells and marks around them.

constexpr int32_t kWellBorder = 2; // pixels
constexpr RgbaColor kPaperWhite = {255, 255, 255}, kInkBlack = {0, 0, 0};

RgbaColor ScreenColorOf(const ColorValue& color); // as artwork is painted with it
void FillWith(DeviceContext dc, const PixelRect& rect, const RgbaColor& color);
PixelRect DrawWell(DeviceContext dc, PixelRect area); // a sunken border; answers what it surrounds

// Each in a well. No colour is white, struck through.
void DrawSwatch(DeviceContext dc, const PixelRect& area, const ColorValue& color);
void DrawStrokeSwatch(DeviceContext dc, const PixelRect& area, const ColorValue& color); // a frame of the colour
void DrawUnknownSwatch(DeviceContext dc, const PixelRect& area);

void DrawPictureButton(DeviceContext dc, const PixelRect& area, int bitmap, int mask, bool isEnabled);
void DrawChoiceMark(DeviceContext dc, const PixelRect& area); // the bar below the button that is chosen

// Shortens the item's longer side, and answers the side of a picture that fills it inside a well.
int32_t MakeSquareWell(DialogItem& item);
