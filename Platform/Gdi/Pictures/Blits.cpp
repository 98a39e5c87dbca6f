/*
 * Copies, sets and scrolls pixels of contexts. Coordinates arrive in a context's own units, go
 * through ToPixels, and only then reach CopyPixels or PaintRect. The handles are looked up and
 * checked before anything is drawn, so a refused call changes no pixel.
 */
#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Gdi/Pixels/Painting.h"
#include "Platform/Gdi/Pixels/PixelCopy.h"
#include "Platform/Gdi/Regions.h"

namespace {

// Stops at the ends of the range instead of overflowing: 2147483000 + 1000 gives 2147483647.
int32_t Sum(int32_t a, int32_t b)
{
    return static_cast<int32_t>(std::clamp<int64_t>(int64_t(a) + b, INT32_MIN, INT32_MAX));
}

// The corners where they are drawn, not turned upright.
PixelRect Corners(const ContextRecord& context, int32_t x, int32_t y, int32_t width, int32_t height)
{
    // Both corners are converted, rather than a corner and a size, so a negative width leaves the
    // right edge below the left one and the mirroring survives.
    const PixelPoint a = context.ToPixels(PixelPoint{x, y});
    const PixelPoint b = context.ToPixels(PixelPoint{Sum(x, width), Sum(y, height)});
    return {a.x, a.y, b.x, b.y};
}

} // namespace

bool BitBlt(DeviceContext target, int32_t x, int32_t y, int32_t width, int32_t height, DeviceContext source,
            int32_t sourceX, int32_t sourceY, uint32_t operation)
{
    // The sizes are equal in units, not necessarily in pixels: each context converts its own
    // rectangle.
    return StretchBlt(target, x, y, width, height, source, sourceX, sourceY, width, height, operation);
}

bool StretchBlt(DeviceContext target, int32_t x, int32_t y, int32_t width, int32_t height, DeviceContext source,
                int32_t sourceX, int32_t sourceY, int32_t sourceWidth, int32_t sourceHeight, uint32_t operation)
{
    ContextRecord* to = ContextRecord::Drawable(target);
    const ContextRecord* from = ContextRecord::Drawable(source);
    if (!to || !from || !RasterOperation::Exists(operation))
        return false;
    CopyPixels(*to, {.source = from->Pixels(),
                     .from = Corners(*from, sourceX, sourceY, sourceWidth, sourceHeight),
                     .to = Corners(*to, x, y, width, height),
                     .operation = RasterOperation(operation),
                     .whiteColor = PixelOf(from->state.backColor)});
    return true;
}

GdiColor SetPixel(DeviceContext dc, int32_t x, int32_t y, GdiColor color)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context)
        return kNoColor;
    const PixelPoint pixel = context->ToPixels(PixelPoint{x, y});
    if (!context->Clip().Contains(pixel))
        return kNoColor;
    PaintRect(*context, RectAt(pixel, {1, 1}), {.color = PixelOf(color)});
    // A 32-bit bitmap keeps the colour itself; with 1 bit the answer can only be white or black.
    if (context->Depth() == 32)
        return color & kColorBits;
    return IsLight(PixelOf(color)) ? MakeColor(255, 255, 255) : 0;
}

bool ScrollDC(DeviceContext dc, int32_t dx, int32_t dy, const PixelRect* area, RegionHandle uncovered)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    const auto result = FindObject<RegionRecord>(uncovered);
    // A null `uncovered` is allowed, but a handle that is no region fails before any pixel moves.
    if (!context || (uncovered && !result))
        return false;
    const PixelPoint origin = context->ToPixels(PixelPoint{});
    // A distance must not include the context's offset, so the converted zero point is taken away
    // again.
    const PixelPoint by = context->ToPixels(PixelPoint{dx, dy}) - origin;

    PixelRegion before = context->Clip();
    if (area)
        before.Intersect(context->ToPixels(*area));
    // What can be filled is the visible area shifted, cut to the visible area. With columns 0 to
    // 100 visible except 40 to 50 and a shift of 10, `moved` is 10 to 40 and 60 to 100, which
    // leaves 0 to 10 and 50 to 60 uncovered.
    PixelRegion moved = before;
    moved.Move(by);
    moved.Intersect(before);

    // A copy, because SetClip below replaces the program's clip, which has to be back before the
    // function returns.
    const std::optional<PixelRegion> clip = context->state.clip;
    PixelRegion target = moved;
    // Clips are measured from the context's top left, while `moved` is in the coordinates of the
    // pixels.
    target.Move(PixelPoint{} - context->TopLeft());
    context->SetClip(target);
    const PixelRect to = moved.Bounds();
    CopyPixels(*context, {.source = context->Pixels(),
                          .from = to.Moved(PixelPoint{} - by),
                          .to = to,
                          .operation = RasterOperation(SRCCOPY),
                          .whiteColor = 0});
    context->SetClip(clip);

    if (result) {
        result->set = before;
        result->set.Subtract(moved);
        result->set.Move(PixelPoint{} - context->TopLeft());
    }
    return true;
}
