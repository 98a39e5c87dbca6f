/*
 * Draws lines, curves, polygons, rectangles and ellipses. The drawing calls find a drawable
 * context, convert their points to pixels, fill the inside of closed shapes if there is a brush
 * and then stroke the outline with the pen. Bad arguments give false, whereas a rectangle or
 * ellipse that covers nothing gives true. With a thin solid pen, rectangles and ellipses keep fill
 * and border apart, because inverting inks would undo each other where they met.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Pixels/Strokes.h"

#include <cmath>
#include <utility>

namespace {

constexpr int32_t kMostPoints = 1 << 24;

std::vector<PixelPoint> PointsInPixels(const ContextRecord& context, const PixelPoint* points, size_t count)
{
    std::vector<PixelPoint> pixels(count);
    std::transform(points, points + count, pixels.begin(), [&](PixelPoint p) { return context.ToPixels(p); });
    return pixels;
}

bool HasOutline(const ContextRecord& context)
{
    return context.state.pen->style != PS_NULL;
}

// The brush for the inside of a shape, mixed as the pen is; null without one.
std::optional<Ink> InsideInk(const ContextRecord& context)
{
    if (context.state.brush->isHollow)
        return std::nullopt;
    Ink ink = context.BrushInk(*context.state.brush);
    ink.inverts = context.state.mixMode == R2_NOTXORPEN;
    return ink;
}

// What a shape covers: without a pen its right and bottom pixels are missing.
PixelRect CoveredRect(const ContextRecord& context, PixelRect rect)
{
    rect = context.ToPixels(rect);
    // Pixels 0 to 10, the end exclusive, shrink to 0 to 9 without a pen; a shape one pixel wide
    // becomes empty.
    if (!HasOutline(context)) {
        --rect.right;
        --rect.bottom;
    }
    return rect;
}

void FrameWithPen(ContextRecord& context, const PixelRect& rect)
{
    const int32_t right = rect.right - 1, bottom = rect.bottom - 1;
    // What is one pixel wide or high is a single line, so that inverting pens do not meet themselves.
    if (rect.Height() == 1)
        return StrokeOutline(context, {{rect.TopLeft(), {rect.right, rect.top}}});
    // The end lies one past the last pixel, since thin lines leave it out: from row 3 to 7 covers
    // 3 to 6.
    if (rect.Width() == 1)
        return StrokeOutline(context, {{rect.TopLeft(), {rect.left, rect.bottom}}});
    // Each side leaves its end to the next one, so no corner is drawn twice with a thin pen;
    // returning to the start closes the frame.
    StrokeOutline(context, {{rect.TopLeft(), {right, rect.top}, {right, bottom}, {rect.left, bottom}, rect.TopLeft()}});
}

// The pixels of an ellipse, row by row. The border is as thin as it can be without a gap, and the inside is the rest.
class EllipseRows {
public:
    EllipseRows(ContextRecord& context, const PixelRect& rect) : context(context), rect(rect) {}

    void PaintAll(const Ink& ink) const
    {
        for (int32_t y = FirstRow(); y < EndRow(); ++y)
            PaintSpan(RowAt(y), y, ink);
    }
    void PaintInside(const Ink& ink) const
    {
        for (int32_t y = FirstRow(); y < EndRow(); ++y)
            PaintSpan(InsideAt(y), y, ink);
    }
    void PaintBorder(const Ink& ink) const
    {
        for (int32_t y = FirstRow(); y < EndRow(); ++y) {
            const Span row = RowAt(y), inside = InsideAt(y);
            // Without an inside, as in the top and bottom rows, the two border pieces could
            // overlap and an inverting ink would cancel itself.
            if (inside.left >= inside.right) {
                PaintSpan(row, y, ink);
                continue;
            }
            PaintSpan({row.left, inside.left}, y, ink);
            PaintSpan({inside.right, row.right}, y, ink);
        }
    }

private:
    struct Span {
        int32_t left, right;
    };

    int32_t FirstRow() const { return std::max(rect.top, context.Clip().Bounds().top); }
    int32_t EndRow() const { return std::min(rect.bottom, context.Clip().Bounds().bottom); }

    // The pixels whose middle lies in the ellipse, and at least one.
    Span RowAt(int32_t y) const
    {
        // InsideAt asks for the rows just outside too. An empty span at 0 leaves it no inside,
        // whether coordinates are negative or not, and the range keeps the root below from a
        // negative number.
        if (y < rect.top || y >= rect.bottom)
            return {0, 0};
        // down is the row's middle on a scale from -1 to 1. In a 5 by 5 ellipse row 0 has -0.8,
        // half is 1.5 and left is 1, so pixels 1 to 3 are covered; row 1 covers all 5.
        const double radius = rect.Width() / 2.0, down = (2.0 * (y - rect.top) + 1) / rect.Height() - 1;
        const double half = radius * std::sqrt(1 - down * down);
        // The limit leaves one or two pixels in the middle however narrow the row gets.
        const int32_t left = std::min(rect.left + static_cast<int32_t>(std::ceil(radius - half - 0.5)),
                                      rect.left + (rect.Width() - 1) / 2);
        return {left, rect.left + rect.right - left};
    }
    // Those whose four neighbours are in the ellipse too.
    Span InsideAt(int32_t y) const
    {
        const Span row = RowAt(y), above = RowAt(y - 1), below = RowAt(y + 1);
        // In a 5 by 5 ellipse row 1 spans 0 to 5 and the row above 1 to 4, so its inside is 1 to 4
        // and pixels 0 and 4 are border.
        return {std::max({row.left + 1, above.left, below.left}), std::min({row.right - 1, above.right, below.right})};
    }
    void PaintSpan(Span span, int32_t y, const Ink& ink) const
    {
        if (span.left < span.right)
            PaintRect(context, {span.left, y, span.right, y + 1}, ink);
    }

    ContextRecord& context;
    const PixelRect rect;
};

} // namespace

bool MoveTo(DeviceContext dc, int32_t x, int32_t y)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context)
        return false;
    // Kept as the caller gave it; LineTo converts it to pixels only when it draws.
    context->state.position = {x, y};
    return true;
}

bool LineTo(DeviceContext dc, int32_t x, int32_t y)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context)
        return false;
    const PixelPoint from = std::exchange(context->state.position, {x, y});
    StrokeOutline(*context, {{context->ToPixels(from), context->ToPixels(PixelPoint{x, y})}});
    return true;
}

bool Polyline(DeviceContext dc, const PixelPoint* points, int32_t count)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context || !points || count < 2 || count > kMostPoints)
        return false;
    StrokeOutline(*context, {PointsInPixels(*context, points, count)});
    return true;
}

bool PolyBezier(DeviceContext dc, const PixelPoint* points, uint32_t count)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    // One start and three points for each curve: 4, 7, 10 and so on.
    if (!context || !points || count < 4 || count % 3 != 1 || count > kMostPoints)
        return false;
    StrokeOutline(*context, {PointsInPixels(*context, points, count), true});
    return true;
}

bool Polygon(DeviceContext dc, const PixelPoint* points, int32_t count)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context || !points || count < 2 || count > kMostPoints)
        return false;
    Outline outline = {PointsInPixels(*context, points, count)};
    if (outline.points.front() != outline.points.back())
        outline.points.push_back(outline.points.front());
    if (const std::optional<Ink> ink = InsideInk(*context)) {
        PVXPath path(&rasterMemory, kIdentityFixedMatrix);
        AddToPath(path, outline);
        // kEvenOdd leaves parts that are enclosed twice empty, such as the middle of a
        // five-pointed star.
        PaintPath(*context, path, kEvenOdd, *ink);
    }
    StrokeOutline(*context, outline);
    return true;
}

bool Rectangle(DeviceContext dc, int32_t left, int32_t top, int32_t right, int32_t bottom)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context)
        return false;
    const PixelRect rect = CoveredRect(*context, {left, top, right, bottom});
    if (rect.IsEmpty())
        return true;
    const int32_t border = HasOutline(*context) ? 1 : 0;
    // With a pen the outermost pixels are left to it, whatever its width.
    if (const std::optional<Ink> ink = InsideInk(*context))
        PaintRect(*context, rect.Inset(border, border), *ink);
    if (border > 0)
        FrameWithPen(*context, rect);
    return true;
}

bool Ellipse(DeviceContext dc, int32_t left, int32_t top, int32_t right, int32_t bottom)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context)
        return false;
    const PixelRect rect = CoveredRect(*context, {left, top, right, bottom});
    // RowAt divides by the height, so an empty rectangle must not get past here.
    if (rect.IsEmpty() || !context->Clip().Bounds().Meets(rect))
        return true;
    const EllipseRows rows(*context, rect);
    const PenRecord& pen = *context->state.pen;
    if (const std::optional<Ink> ink = InsideInk(*context)) {
        if (HasOutline(*context))
            rows.PaintInside(*ink);
        else
            rows.PaintAll(*ink);
    }
    // This border fills exactly what PaintInside leaves. Other pens follow the outline, and
    // StrokeOutline returns at once for PS_NULL.
    if (pen.style == PS_SOLID && pen.width == 1)
        rows.PaintBorder(context->PenInk());
    else
        StrokeOutline(*context, EllipseOutline(rect));
    return true;
}
