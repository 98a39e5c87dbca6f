/*
 * Strokes an outline of pixel points with the context's pen. StrokeOutline chooses the way: wide
 * pens get a border path from the stroker, which is then filled; thin straight lines, and dotted
 * curves flattened to points first, go through one ThinPen; other thin curves become runs that are
 * painted within the clip. The path helpers add half a pixel to each point, so that whole numbers
 * stand for pixel middles.
 */
#include "Platform/Gdi/Pixels/Strokes.h"

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/Strokes/Stroker.h"
#include "Graphics/Raster/Strokes/ThinLines.h"
#include "Platform/Gdi/Pixels/LinePixels.h"

#include <cmath>

namespace {

constexpr int32_t kDotLength = 3; // pixels on, then as many off
constexpr double kDottedFlatness = 0.25;
constexpr float kMiddle = 0.5f; // of a pixel

// Lines of one pixel, one after the other, with dots that go on around corners.
class ThinPen {
public:
    // gapInk starts as a copy of ink, so ink has to be declared before it; only the colour is
    // replaced, the rest stays as the pen has it.
    explicit ThinPen(ContextRecord& context)
        : context(context),
          ink(context.PenInk()),
          gapInk(ink),
          isDotted(context.state.pen->style == PS_DOT),
          fillsGaps(context.state.backMode == OPAQUE)
    {
        gapInk.color = PixelOf(context.state.backColor);
    }

    void DrawLine(PixelPoint from, PixelPoint to)
    {
        // Dotted lines go pixel by pixel even when straight, because the dots depend on the count
        // in drawn.
        if (!isDotted && (from.x == to.x || from.y == to.y))
            DrawStraight(from, to);
        else
            DrawPixels(LinePixels(from, to), {std::min(from.x, to.x), std::min(from.y, to.y),
                                              std::max(from.x, to.x) + 1, std::max(from.y, to.y) + 1});
    }

private:
    void DrawStraight(PixelPoint from, PixelPoint to)
    {
        // Starts as the pixel of from and grows towards to, which stays out. From x 2 to 5 it
        // covers 2, 3 and 4; from 5 back to 2 it covers 5, 4 and 3. Equal points draw nothing.
        PixelRect line = {from.x, from.y, from.x + 1, from.y + 1};
        if (to.x > from.x)
            line.right = to.x;
        else if (to.x < from.x)
            line.left = to.x + 1;
        else if (to.y > from.y)
            line.bottom = to.y;
        else if (to.y < from.y)
            line.top = to.y + 1;
        else
            return;
        PaintRect(context, line, ink);
    }

    void DrawPixels(const LinePixels& line, const PixelRect& around)
    {
        const PixelRegion& clip = context.Clip();
        if (clip.Bounds().Meets(around)) {
            context.AddChanged(around);
            const bool isSimple = clip.IsRectangle();
            line.ForEachInside(clip.Bounds(), [&](int32_t x, int32_t y, int32_t i) {
                // Pixels 0 to 2 are dot, 3 to 5 gap, 6 to 8 dot again. If drawn is 4, the new line
                // begins with two gap pixels.
                const bool isGap = isDotted && ((drawn + i) / kDotLength & 1);
                if ((!isGap || fillsGaps) && (isSimple || clip.Contains(PixelPoint{x, y})))
                    FillRow(context.Pixels(), x, x + 1, y, isGap ? gapInk : ink);
            });
        }
        // Counts lines outside the clip too, or the dots would shift with what is visible.
        drawn += line.Count();
    }

    ContextRecord& context;
    const Ink ink;
    Ink gapInk;
    const bool isDotted;
    const bool fillsGaps;
    int64_t drawn = 0;
};

void StrokeLines(ContextRecord& context, const std::vector<PixelPoint>& points)
{
    ThinPen pen(context);
    for (size_t i = 1; i < points.size(); ++i)
        pen.DrawLine(points[i - 1], points[i]);
}

// The pixels that the curves pass, as whole points. They are computed from the first one, so that they are rounded
// alike wherever the outline lies.
std::vector<PixelPoint> FlattenOutline(const std::vector<PixelPoint>& points)
{
    const PixelPoint origin = points[0];
    const auto fromOrigin = [origin](PixelPoint point) {
        return PVXExactPoint{double(point.x) - origin.x, double(point.y) - origin.y};
    };
    std::vector<PixelPoint> flat = {origin};
    // Neighbouring curves share a point: with seven points i is 3 and then 6, and points[3] ends
    // the first curve and begins the second.
    for (size_t i = 3; i < points.size(); i += 3) {
        const PVXExactPoint curve[4] = {fromOrigin(points[i - 3]), fromOrigin(points[i - 2]), fromOrigin(points[i - 1]),
                                        fromOrigin(points[i])};
        FlattenCurve(curve, CurveSteps(curve, kDottedFlatness), [&](PVXExactPoint p) {
            flat.push_back(
                {origin.x + static_cast<int32_t>(std::lround(p.x)), origin.y + static_cast<int32_t>(std::lround(p.y))});
        });
    }
    return flat;
}

void MoveToStart(PVXPath& path, const Outline& outline)
{
    path.MoveTo(outline.points[0].x + kMiddle, outline.points[0].y + kMiddle);
}

// The path must already stand at points[0], so both loops begin after it; StrokeThinCurves can
// thus put a line in between.
void AddOnward(PVXPath& path, const Outline& outline)
{
    const auto x = [&](size_t i) { return outline.points[i].x + kMiddle; };
    const auto y = [&](size_t i) { return outline.points[i].y + kMiddle; };
    if (outline.isCurved) {
        for (size_t i = 3; i < outline.points.size(); i += 3)
            path.CurveTo(x(i - 2), y(i - 2), x(i - 1), y(i - 1), x(i), y(i));
    } else {
        for (size_t i = 1; i < outline.points.size(); ++i)
            path.LineTo(x(i), y(i));
    }
}

// The last pixel is left out, unless the curves return to where they began.
void StrokeThinCurves(ContextRecord& context, const Outline& outline)
{
    const PixelPoint first = outline.points.front(), last = outline.points.back();
    PVXPath path(&rasterMemory, kIdentityFixedMatrix);
    MoveToStart(path, outline);
    PixelRegion allowed = context.Clip();
    if (last != first) {
        path.LineTo(first.x + kMiddle, first.y + kMiddle); // a curve alone may lack the pixel where it begins
        allowed.Subtract(PixelRect{last.x, last.y, last.x + 1, last.y + 1});
    }
    AddOnward(path, outline);
    PVXRunSet runs(&rasterMemory);
    void* slot = nullptr;
    ScratchBlock scratch(slot, &rasterMemory);
    if (ConvertThinLines(runs, path.Segments(), path.SegmentCount(), PaintableBounds(context), scratch))
        PaintRuns(context, runs, allowed, context.PenInk());
    PVXDeletePtr(&rasterMemory, slot);
}

void StrokeWide(ContextRecord& context, const Outline& outline)
{
    // Runs once, at the first wide stroke; if it fails, wide strokes draw nothing from then on.
    static const bool isReady = PVXInitPathStroker();
    PVXPathStroker* stroker = isReady ? PVXNewPathStroker(&rasterMemory) : nullptr;
    if (!stroker)
        return;
    PVXPath path(&rasterMemory, kIdentityFixedMatrix), border(&rasterMemory, kIdentityFixedMatrix);
    AddToPath(path, outline);
    // Closing the path makes the stroker join the ends instead of capping both.
    if (outline.points.front() == outline.points.back())
        path.ClosePath();
    PVXStrokeBlock block = {};
    block.lineWidth = std::min(context.state.pen->width, kDeviceLimit) * kFixedOne;
    block.cap = kRoundCap;
    block.join = kRoundJoin;
    block.miterLimit = 10 * kFixedOne;
    PVXSetPVXMatrix(block.matrix, kIdentityFixedMatrix);
    block.limit = PaintableBounds(context);
    block.output = &border;
    block.flatness = kStrokeFlatness;
    // The steps build on each other, and border is painted only when all three succeed. Where a
    // stroke crosses itself its border overlaps; kNonZero fills that, while an even-odd rule would
    // leave holes.
    if (PVXBeginStrokePath(stroker, block) && StrokerInput(stroker)->Add(path.Segments(), path.SegmentCount()) &&
        PVXEndStrokePath(stroker))
        PaintPath(context, border, kNonZero, context.PenInk());
    PVXDeletePathStroker(stroker);
}

} // namespace

void StrokeOutline(ContextRecord& context, const Outline& outline)
{
    const PenRecord& pen = *context.state.pen;
    if (pen.style == PS_NULL || context.Clip().IsEmpty())
        return;
    // Width counts before style, so a wide PS_DOT pen strokes without gaps, and widths of 0 and 1
    // are alike. The wide and curved ways need at least one point.
    if (pen.width > 1)
        StrokeWide(context, outline);
    else if (!outline.isCurved)
        StrokeLines(context, outline.points);
    else if (pen.style == PS_DOT)
        StrokeLines(context, FlattenOutline(outline.points));
    else
        StrokeThinCurves(context, outline);
}

void AddToPath(PVXPath& path, const Outline& outline)
{
    MoveToStart(path, outline);
    AddOnward(path, outline);
}

Outline EllipseOutline(const PixelRect& rect)
{
    constexpr double kHandle = 0.5522847498;
    // For columns 10 to 21, the right one exclusive, the radius is 5 and the middle 15, so the
    // outline touches pixels 10 and 20.
    const double radiusX = (rect.Width() - 1) / 2.0, radiusY = (rect.Height() - 1) / 2.0;
    const double x = rect.left + radiusX, y = rect.top + radiusY;
    // A start and three points for each quarter, clockwise on screen from the right end. The last
    // repeats the first, by which StrokeWide and StrokeThinCurves see a closed curve.
    const PVXExactPoint unit[] = {{1, 0},        {1, kHandle},  {kHandle, 1},   {0, 1},         {-kHandle, 1},
                                  {-1, kHandle}, {-1, 0},       {-1, -kHandle}, {-kHandle, -1}, {0, -1},
                                  {kHandle, -1}, {1, -kHandle}, {1, 0}};
    Outline outline{.isCurved = true};
    for (const PVXExactPoint& p : unit)
        outline.points.push_back({static_cast<int32_t>(std::lround(x + radiusX * p.x)),
                                  static_cast<int32_t>(std::lround(y + radiusY * p.y))});
    return outline;
}
