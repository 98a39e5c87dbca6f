/*
 * Draws arrows, check marks, boxes and button faces into the caller's device context, in system
 * colours looked up by index. Arrow, check mark and square box are put together from small filled
 * rectangles, placed around a middle pixel or from a corner. The round box is worked out point by
 * point instead, made into an icon at its first use and kept for later calls.
 */
#include "Platform/User/Controls/ControlGlyphs.h"

#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Pictures/SmoothPicture.h"
#include "Platform/Gdi/Pixels/PixelBlock.h"

#include <cmath>
#include <map>

static void Fill(DeviceContext dc, const PixelRect& rect, int32_t color)
{
    FillRect(dc, &rect, GetSysColorBrush(color));
}

void DrawArrow(DeviceContext dc, const PixelRect& area, ArrowDirection direction, int32_t color)
{
    constexpr int32_t kLines = 4; // the first has one pixel, each further one two more
    const bool isUpright = direction == ArrowDirection::kUp || direction == ArrowDirection::kDown;
    const bool pointsBack = direction == ArrowDirection::kUp || direction == ArrowDirection::kLeft;
    const PixelPoint middle = {(area.left + area.right - 1) / 2, (area.top + area.bottom - 1) / 2};
    for (int32_t i = 0; i < kLines; ++i) {
        // The tip comes first: up and left run from -2 to 1 beside the middle, down and right from
        // 2 to -1, so the seven-pixel base ends on the far side.
        const int32_t along = pointsBack ? i - 2 : 2 - i;
        const PixelRect line =
            isUpright ? PixelRect{-i, along, i + 1, along + 1} : PixelRect{along, -i, along + 1, i + 1};
        Fill(dc, line.Moved(middle), color);
    }
}

void DrawCheckMark(DeviceContext dc, const PixelRect& area, int32_t color)
{
    constexpr int32_t kTops[] = {-1, 0, 1, 0, -1, -2, -3}; // of the strokes, three pixels high each
    const PixelPoint middle = {(area.left + area.right - 1) / 2, (area.top + area.bottom - 1) / 2};
    for (int32_t i = 0; i < 7; ++i)
        Fill(dc, RectAt(middle + PixelPoint{i - 3, kTops[i]}, {1, 3}), color);
}

void DrawRaisedButton(DeviceContext dc, const PixelRect& area, bool isDown)
{
    PixelRect rect = area;
    if (!isDown) {
        DrawEdge(dc, &rect, EDGE_RAISED, BF_RECT | BF_MIDDLE);
        return;
    }
    Fill(dc, rect, COLOR_BTNFACE);
    FrameRect(dc, &rect, GetSysColorBrush(COLOR_BTNSHADOW));
}

// Both kinds of box have a thin dark outline, which the light makes softer below and on the right.
static constexpr int32_t kDarkSide = COLOR_3DDKSHADOW, kLitSide = COLOR_BTNSHADOW;

void DrawCheckBox(DeviceContext dc, PixelPoint corner, int32_t check, BoxLook look)
{
    const PixelRect box = RectAt(corner, {kCheckBoxSize, kCheckBoxSize});
    // Each fill leaves a strip of the one before: in a box from 0 to 13 the first stays in row and
    // column 0, the second in row and column 12.
    Fill(dc, box, look == BoxLook::kDisabled ? kLitSide : kDarkSide);
    Fill(dc, {box.left + 1, box.top + 1, box.right, box.bottom}, kLitSide);
    Fill(dc, box.Inset(1, 1), look == BoxLook::kUsual && check != 2 ? COLOR_WINDOW : COLOR_BTNFACE);
    if (!check)
        return;
    const int32_t color = look == BoxLook::kDisabled || check == 2 ? COLOR_BTNSHADOW : COLOR_BTNTEXT;
    DrawCheckMark(dc, box, color);
}

static IconPicture RoundBox(bool isChecked, BoxLook look)
{
    constexpr double kMiddle = kCheckBoxSize / 2.0, kRadius = 6.2, kDot = 2.7;
    const auto partAt = [&](double x, double y) {
        const double distance = std::hypot(x, y);
        // Measured from the centre, the outline lies beyond 5.1, the dot of a checked box within
        // 2.7, and the filling between them.
        if (distance > kRadius - 1.1)
            return x + y > 0 || look == BoxLook::kDisabled ? kLitSide : kDarkSide;
        if (isChecked && distance < kDot)
            return look == BoxLook::kDisabled ? COLOR_BTNSHADOW : COLOR_BTNTEXT;
        return look == BoxLook::kUsual ? COLOR_WINDOW : COLOR_BTNFACE;
    };
    return SmoothPicture({kCheckBoxSize, kCheckBoxSize}, {}, [&](double x, double y) {
        const double right = x - kMiddle, down = y - kMiddle;
        // Beyond the radius the pixel is 0, fully transparent, so the window shows around the
        // circle; inside, the top byte makes it opaque.
        return std::hypot(right, down) > kRadius ? 0 : 0xFF000000 | PixelOf(GetSysColor(partAt(right, down)));
    });
}

void DrawRadioBox(DeviceContext dc, PixelPoint corner, bool isChecked, BoxLook look)
{
    static std::map<std::pair<bool, BoxLook>, IconHandle> boxes;
    // A pair not met before gets a null entry here, which is the sign to make its icon.
    IconHandle& box = boxes[{isChecked, look}];
    if (!box)
        box = CreateIconFrom(RoundBox(isChecked, look));
    DrawIcon(dc, corner.x, corner.y, box);
}
