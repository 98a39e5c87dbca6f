/*
 * Builds closed outlines that fill a given rectangle. The two curved shapes take four quarter arcs
 * from one helper and append them in order to a new path, while the plain rectangle leaves its
 * segments to the path class. Each builder holds the path in a unique_ptr until it is complete, so
 * a failed step frees the partial path and gives null.
 */
#include "App/Render/ShapePaths.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"

#include <algorithm>
#include <array>
#include <memory>
#include <numbers>

namespace {

constexpr int kQuarters = 4;
constexpr float kCornerSize = 20; // of the ellipses that round a rectangle

using Arcs = std::array<Bezier2D, kQuarters>;

// The quarters of the ellipses in the boxes, counter-clockwise from the top right one.
Arcs QuarterArcs(const std::array<Rect2D, kQuarters>& boxes)
{
    constexpr double kQuarterTurn = std::numbers::pi / 2;
    Arcs arcs;
    for (int i = 0; i < kQuarters; i++)
        arcs[i].SetEllipseArc(i * kQuarterTurn, (i + 1) * kQuarterTurn, boxes[i]);
    return arcs;
}

} // namespace

ArtPath* MakeRectanglePath(const Rect2D& rect)
{
    std::unique_ptr<ArtPath> art(new ArtPath);
    return art && art->SetRectangle(rect.x0, rect.y0, rect.x1, rect.y1) == 0 ? art.release() : nullptr;
}

ArtPath* MakeRoundedRectPath(const Rect2D& rect)
{
    // A side shorter than 20 limits the ellipses: in a rectangle 12 wide and 50 high they measure
    // 12 by 20, so the left and right boxes coincide.
    const float width = std::min(kCornerSize, rect.x1 - rect.x0);
    const float height = std::min(kCornerSize, rect.y1 - rect.y0);
    const auto box = [&](float x, float y) { return Rect2D(x, y, x + width, y + height); };
    const float right = rect.x1 - width;
    const float top = rect.y1 - height;
    const Arcs arcs = QuarterArcs({box(right, top), box(rect.x0, top), box(rect.x0, rect.y0), box(right, rect.y0)});

    std::unique_ptr<ArtPath> art(new ArtPath(arcs[0].p0));
    if (!art)
        return nullptr;
    // The modulo leads the last line to arcs[0].p0, where the path began.
    for (int i = 0; i < kQuarters; i++)
        if (art->path.AppendNew(new BezierSegment2D(arcs[i], kSegCorner)) ||
            art->path.AppendNew(new LineSegment2D(arcs[(i + 1) % kQuarters].p0, kSegCorner)))
            return nullptr;
    art->path.flags |= kPathClosed;
    return art.release();
}

ArtPath* MakeEllipsePath(const Rect2D& rect)
{
    const Arcs arcs = QuarterArcs({rect, rect, rect, rect});
    // The last quarter ends where the first begins. Starting from its p3 makes the closing point
    // equal the start exactly, without a rounding gap.
    std::unique_ptr<ArtPath> art(new ArtPath(arcs.back().p3));
    if (!art)
        return nullptr;
    for (const Bezier2D& arc : arcs)
        if (art->path.AppendNew(new BezierSegment2D(arc)))
            return nullptr;
    art->path.flags |= kPathClosed;
    return art.release();
}
