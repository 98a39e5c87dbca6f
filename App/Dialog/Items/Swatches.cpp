/*
 * Draws the small pictures by which dialogs show colours: swatches, stroke frames, picture buttons
 * and choice marks. Swatches first draw a sunken well and then paint in the rectangle that it
 * leaves. Colours are turned into screen values in one place, so that fills and ramps agree.
 */
#include "App/Dialog/Items/Swatches.h"

#include "App/Art/Paint/ColorValue.h"
#include "App/Dialog/Items/DialogFont.h"
#include "App/Framework/Controls/DialogItem.h"
#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/Gdi/Gdi.h"

#include <algorithm>
#include <cmath>

constexpr int32_t kStrokeFrameWidth = 6, kStrikeWidth = 3; // pixels
constexpr RgbaColor kStrikeColor = {128, 128, 128};

static PixelRect Inset(const PixelRect& rect, int32_t margin)
{
    return ToPixelRect(Enlarged(ToIntRect(rect), -margin));
}

RgbaColor ScreenColorOf(const ColorValue& color)
{
    float red, green, blue;
    // Without a rendered colour, the colour's own conversion is used. Otherwise levels are limited
    // to 0 to 1 before scaling, since a larger one would wrap around in a byte: 0.5 becomes 128,
    // and 1.2 becomes 255.
    if (!color.GetRenderedRGB(red, green, blue))
        return color.ToRGB8();
    const auto byte = [](float level) {
        return static_cast<uint8_t>(std::lround(std::clamp(level, 0.0f, 1.0f) * 255));
    };
    return {byte(red), byte(green), byte(blue)};
}

void FillWith(DeviceContext dc, const PixelRect& rect, const RgbaColor& color)
{
    const BrushHandle brush = CreateSolidBrush(ToGdiColor(color));
    const OwnedGdiObject owned(brush);
    FillRect(dc, &rect, brush);
}

PixelRect DrawWell(DeviceContext dc, PixelRect area)
{
    // BF_ADJUST shrinks the rectangle to the space within the edge. It is a copy, so the caller's
    // area stays as it was.
    DrawEdge(dc, &area, EDGE_SUNKEN, BF_RECT | BF_ADJUST);
    return area;
}

// From the bottom left to the top right.
static void StrikeThrough(DeviceContext dc, const PixelRect& rect)
{
    const int32_t travel = rect.Width() - kStrikeWidth, rows = rect.Height();
    for (int32_t row = 0; row < rows; ++row) {
        // The travel leaves out the stroke's own width, so the top row ends exactly at the right
        // side. In a rectangle 23 wide and 11 high, row 5 starts 20 * 5 / 10 = 10 pixels from the
        // left. The lower limit of 1 avoids a division by zero when there is a single row.
        const int32_t left = rect.left + travel * row / std::max(rows - 1, 1), top = rect.bottom - 1 - row;
        FillWith(dc, {left, top, left + kStrikeWidth, top + 1}, kStrikeColor);
    }
}

void DrawSwatch(DeviceContext dc, const PixelRect& area, const ColorValue& color)
{
    const PixelRect inside = DrawWell(dc, area);
    FillWith(dc, inside, color.kind == kColorNone ? kPaperWhite : ScreenColorOf(color));
    if (color.kind == kColorNone)
        StrikeThrough(dc, inside);
}

void DrawStrokeSwatch(DeviceContext dc, const PixelRect& area, const ColorValue& color)
{
    DrawSwatch(dc, area, color);
    if (color.kind == kColorNone)
        return;
    // The hole lies 8 pixels in from the area, 2 for the well and 6 for the frame. White painted
    // one pixel further in leaves a black outline around it.
    const PixelRect hole = Inset(area, kWellBorder + kStrokeFrameWidth);
    FillWith(dc, hole, kInkBlack);
    FillWith(dc, Inset(hole, 1), kPaperWhite);
}

void DrawUnknownSwatch(DeviceContext dc, const PixelRect& area)
{
    PixelRect inside = DrawWell(dc, area);
    // System colour brushes belong to Windows and are not to be deleted, so this one gets no
    // owner, unlike the brush in FillWith.
    FillRect(dc, &inside, GetSysColorBrush(COLOR_BTNFACE));
    UseDialogFont(dc);
    DrawTextA(dc, "?", -1, &inside, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

// Every other pixel gets the colour of the dialog.
static void Veil(DeviceContext dc, const PixelRect& rect)
{
    for (int32_t y = rect.top; y < rect.bottom; ++y) {
        // Odd rows start one pixel further right, which turns the stripes into a checkerboard.
        for (int32_t x = rect.left + y % 2; x < rect.right; x += 2) {
            const PixelRect pixel = {x, y, x + 1, y + 1};
            FillRect(dc, &pixel, GetSysColorBrush(COLOR_BTNFACE));
        }
    }
}

void DrawPictureButton(DeviceContext dc, const PixelRect& area, int bitmap, int mask, bool isEnabled)
{
    PixelRect button = area;
    DrawEdge(dc, &button, EDGE_RAISED, BF_RECT | BF_MIDDLE);
    const PixelSize size = BitmapResourceSize(bitmap);
    DrawMaskedBitmap(dc, bitmap, mask, (area.Width() - size.width) / 2, (area.Height() - size.height) / 2, true);
    // The veil stays inside the border, so a disabled button keeps its raised edge.
    if (!isEnabled)
        Veil(dc, Inset(area, kWellBorder));
}

void DrawChoiceMark(DeviceContext dc, const PixelRect& area)
{
    FillRect(dc, &area, GetSysColorBrush(COLOR_HIGHLIGHT));
}

int32_t MakeSquareWell(DialogItem& item)
{
    const IntRect rect = item.GetRect();
    const int32_t side = std::min(WidthOf(rect), HeightOf(rect));
    item.MoveTo(rect.left, rect.top, side, side);
    // An item of 100 by 80 becomes 80 by 80 and leaves 76 for the picture. An item too small for
    // its borders gives 0 rather than a negative side.
    return std::max(side - 2 * kWellBorder, 0);
}
