/*
 * Fills, frames and inverts rectangles and draws three-dimensional edges. Each public call gets
 * its context from ContextRecord::Drawable, converts the rectangle with ToPixels and paints
 * through PaintRect, either directly or one side at a time through PaintFrame. DrawEdge builds its
 * border from up to two such frames, the second inside the first.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Pixels/Painting.h"

namespace {

constexpr uint8_t kEverySecond[8] = {0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55};

// Numbers for GetSysColor, not colours themselves.
struct EdgeColors {
    int32_t topLeft, bottomRight;
};

// The lines of one pixel around the inside of a rectangle, on the sides asked for. No pixel is painted twice.
void PaintFrame(ContextRecord& context, const PixelRect& rect, const Ink& topLeft, const Ink& bottomRight,
                uint32_t sides = BF_RECT)
{
    if (rect.IsEmpty())
        return;
    // Each side painted is cut off rest, so corners are not painted again, which would undo an
    // inverting ink. For a frame 4 wide and 3 high, the bottom takes 4 pixels, the right 2, the
    // top 3 and the left 1: the 10 around the 2 inside. The bottom left and top right corners thus
    // get the bottomRight ink.
    PixelRect rest = rect;
    if (sides & BF_BOTTOM) {
        --rest.bottom;
        PaintRect(context, {rest.left, rest.bottom, rest.right, rest.bottom + 1}, bottomRight);
    }
    if (sides & BF_RIGHT) {
        --rest.right;
        PaintRect(context, {rest.right, rest.top, rest.right + 1, rest.bottom}, bottomRight);
    }
    // In a frame one pixel high the bottom line has already used up the only row, and painting the
    // top would repeat it.
    if (sides & BF_TOP && !rest.IsEmpty()) {
        PaintRect(context, {rest.left, rest.top, rest.right, rest.top + 1}, topLeft);
        ++rest.top;
    }
    if (sides & BF_LEFT && rest.left < rest.right)
        PaintRect(context, {rest.left, rest.top, rest.left + 1, rest.bottom}, topLeft);
}

Ink SystemInk(int32_t color)
{
    return {.color = PixelOf(GetSysColor(color))};
}

// Shrinks rect by one pixel on each side drawn, so that the next line or the fill lands inside
// this one.
void DrawEdgeLine(ContextRecord& context, PixelRect& rect, EdgeColors colors, uint32_t sides)
{
    PaintFrame(context, rect, SystemInk(colors.topLeft), SystemInk(colors.bottomRight), sides);
    rect.left += sides & BF_LEFT ? 1 : 0;
    rect.top += sides & BF_TOP ? 1 : 0;
    rect.right -= sides & BF_RIGHT ? 1 : 0;
    rect.bottom -= sides & BF_BOTTOM ? 1 : 0;
}

} // namespace

bool FillRect(DeviceContext dc, const PixelRect* rect, BrushHandle brush)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    const auto record = FindObject<BrushRecord>(brush);
    if (!context || !rect || !record)
        return false;
    // A hollow brush paints nothing, but the call still succeeds.
    if (!record->isHollow)
        PaintRect(*context, context->ToPixels(*rect), context->BrushInk(*record));
    return true;
}

bool FrameRect(DeviceContext dc, const PixelRect* rect, BrushHandle brush)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    const auto record = FindObject<BrushRecord>(brush);
    if (!context || !rect || !record)
        return false;
    const Ink ink = context->BrushInk(*record);
    if (!record->isHollow)
        PaintFrame(*context, context->ToPixels(*rect), ink, ink);
    return true;
}

bool InvertRect(DeviceContext dc, const PixelRect* rect)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context || !rect)
        return false;
    PaintRect(*context, context->ToPixels(*rect), {.inverts = true});
    return true;
}

bool DrawFocusRect(DeviceContext dc, const PixelRect* rect)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context || !rect)
        return false;
    // The pattern starts from the context's corner and not the rectangle's, so drawing the same
    // rectangle again inverts the same pixels back.
    const Ink dots = {.pattern = kEverySecond, .patternOrigin = context->TopLeft(), .inverts = true};
    PaintFrame(*context, context->ToPixels(*rect), dots, dots);
    return true;
}

bool DrawEdge(DeviceContext dc, PixelRect* rect, uint32_t edge, uint32_t flags)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context || !rect)
        return false;
    *rect = BroughtNear(*rect);
    PixelRect inside = context->ToPixels(*rect);
    const PixelRect outside = inside;
    // The outer line comes first because it shrinks inside for the inner one. When both the raised
    // and the sunken bit of a line are given, raised wins.
    if (edge & BDR_RAISEDOUTER)
        DrawEdgeLine(*context, inside, {COLOR_3DLIGHT, COLOR_3DDKSHADOW}, flags);
    else if (edge & BDR_SUNKENOUTER)
        DrawEdgeLine(*context, inside, {COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT}, flags);
    if (edge & BDR_RAISEDINNER)
        DrawEdgeLine(*context, inside, {COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW}, flags);
    else if (edge & BDR_SUNKENINNER)
        DrawEdgeLine(*context, inside, {COLOR_3DDKSHADOW, COLOR_3DLIGHT}, flags);
    if (flags & BF_MIDDLE)
        PaintRect(*context, inside, SystemInk(COLOR_BTNFACE));
    // The caller's rectangle is not in pixels of the context, so only the differences are carried
    // over. With EDGE_RAISED and BF_RECT, left and top grow by 2, and right and bottom shrink by
    // 2.
    if (flags & BF_ADJUST)
        *rect = {rect->left + inside.left - outside.left, rect->top + inside.top - outside.top,
                 rect->right + inside.right - outside.right, rect->bottom + inside.bottom - outside.bottom};
    return true;
}
