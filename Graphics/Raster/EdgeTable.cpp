/*
 * Turns outlines into edges, each with the rows it crosses, its x in the first of them and its
 * step from row to row. Segments are walked with a current point and the start of the subpath;
 * lines are cut to the rows of the bounds, and curves are flattened into lines. The top, bottom
 * and number of crossings are gathered along the way. Adding returns false when there is no room.
 */
#include "Graphics/Raster/EdgeTable.h"

bool EdgeTable::Add(const Outline& outline)
{
    const auto pointOf = [](const PVXSegment& segment) { return segment.Point(); };
    return Add(outline.path, pointOf) && Add(outline.border, pointOf) && Close();
}

bool EdgeTable::AddExchanged(const Outline& outline)
{
    // With x and y exchanged, the rows of the table are the columns of the shape.
    const auto pointOf = [](const PVXSegment& segment) { return PVXPoint{segment.y, segment.x}; };
    return Add(outline.path, pointOf) && Add(outline.border, pointOf) && Close();
}

template<class PointOf>
inline bool EdgeTable::Add(std::span<const PVXSegment> segments, PointOf pointOf)
{
    for (size_t i = 0; i < segments.size(); ++i) {
        const PVXPoint point = pointOf(segments[i]);
        bool added = true;
        switch (segments[i].kind) {
        case kMoveTo:
            // A fill treats each subpath as closed, so what is still open is closed before the
            // next begins.
            added = Close();
            current = start = point;
            break;
        case kCurveTo:
            // A curve that lacks points ends the segments here, without an error.
            if (i + 2 >= segments.size())
                return true;
            added = AddCurve(point, pointOf(segments[i + 1]), pointOf(segments[i + 2]));
            i += 2;
            break;
        case kClosePath:
            added = Close();
            current = start;
            break;
        default:
            added = AddLine(current, point);
            current = point;
            break;
        }
        if (!added)
            return false;
    }
    return true;
}

int32_t EdgeTable::CountLines(std::span<const PVXSegment> path) const
{
    int32_t lines = 0;
    for (size_t i = 1; i < path.size(); ++i) {
        const bool isLine = path[i].kind == kLineTo;
        // After a closepath the line begins at the start of the subpath and not at the point
        // before it, so it is not counted.
        if (!isLine || path[i - 1].kind == kClosePath)
            continue;
        const auto [first, last] = std::minmax({FirstCentreFrom(path[i - 1].y), FirstCentreFrom(path[i].y)});
        lines += first != last && first < bounds.y1 && last > bounds.y0;
    }
    return lines;
}

bool EdgeTable::AddLine(PVXPoint from, PVXPoint to)
{
    if (!Reserve(1))
        return false;
    PutLine(from, to);
    return true;
}

inline void EdgeTable::PutLine(PVXPoint from, PVXPoint to)
{
    // Rows run from first up to but not including last. A line with both the same meets no centre
    // of a row and leaves no edge.
    int32_t first = FirstCentreFrom(from.y), last = FirstCentreFrom(to.y);
    if (first == last)
        return;
    int32_t winding = 1;
    if (first > last) {
        std::swap(from, to);
        std::swap(first, last);
        // Edges run downwards; the sign keeps the direction that the line had.
        winding = -1;
    }
    if (first >= bounds.y1 || last <= bounds.y0)
        return;
    LineStepper line(from, to, CentreOfRow(first));
    if (first < bounds.y0) {
        // Moves x along to the first row inside: a line from row -5, with bounds that begin at 0,
        // takes five steps.
        line.x += line.step * (bounds.y0 - first);
        first = bounds.y0;
    }
    last = std::min<int32_t>(last, bounds.y1);
    top = std::min(top, first);
    bottom = std::max(bottom, last);
    crossings += last - first;
    // Does not check for room, so callers reserve it beforehand.
    Edges()[count++] = {line.x + kToFirstPixel, line.step, first, -1, last, winding};
}

// What lies on one side of the bounds counts only for where it begins and ends.
bool EdgeTable::MissesBounds(const PVXPoint c[4]) const
{
    const auto least = [](Fixed a, Fixed b, Fixed c, Fixed d) { return std::min(std::min(a, b), std::min(c, d)); };
    const auto most = [](Fixed a, Fixed b, Fixed c, Fixed d) { return std::max(std::max(a, b), std::max(c, d)); };
    return FixedFloor(least(c[0].y, c[1].y, c[2].y, c[3].y)) >= bounds.y1 ||
           FixedCeil(most(c[0].y, c[1].y, c[2].y, c[3].y)) <= bounds.y0 ||
           FixedFloor(least(c[0].x, c[1].x, c[2].x, c[3].x)) >= bounds.x1 ||
           FixedCeil(most(c[0].x, c[1].x, c[2].x, c[3].x)) <= bounds.x0;
}

namespace {

// Where an ellipse is widest, it may touch the centre of a pixel, and would take that pixel alone. So a curve that ends
// upright ends a trifle early: it passes the centres that it only touches, on the side of the rest of it.
void PassTouchedCentres(PVXExactPoint curve[4])
{
    constexpr double kTrifle = kFixedOne / 2048.0; // more than the rounding of who has placed the curve
    const auto pass = [](PVXExactPoint& end, double control, double other) {
        if (std::fabs(control - end.x) <= kTrifle && std::fabs(other - end.x) > kFixedOne)
            end.x += std::copysign(kTrifle, other - end.x);
    };
    // Kept because the first call may move this end, and the second must measure from where it
    // was.
    const double start = curve[0].x;
    pass(curve[0], curve[1].x, curve[3].x);
    pass(curve[3], curve[2].x, start);
}

} // namespace

bool EdgeTable::AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    const PVXPoint points[4] = {current, p1, p2, p3};
    const int32_t firstRow = FirstCentreFrom(current.y);
    current = p3;
    // A curve stays within its four points, so if these have the same first centre, it crosses no
    // row.
    if (firstRow == FirstCentreFrom(p1.y) && firstRow == FirstCentreFrom(p2.y) && firstRow == FirstCentreFrom(p3.y))
        return true;
    if (MissesBounds(points))
        return AddLine(points[0], p3);
    PVXExactPoint curve[4];
    for (int i = 0; i < 4; ++i)
        curve[i] = {double(points[i].x), double(points[i].y)};
    PassTouchedCentres(curve);
    // Each step makes one line at most, so the room reserved here is enough for every PutLine
    // below.
    const int32_t steps = CurveSteps(curve, kFillFlatness);
    if (!Reserve(steps))
        return false;
    PVXExactPoint from = curve[0];
    int32_t row = firstRow;
    FlattenCurve(curve, steps, [&](PVXExactPoint to) {
        const int32_t next = FirstCentreFrom(FixedFromUnits(to.y));
        if (next != row) // the many that meet no centre are not worth a line
            PutLine({FixedFromUnits(from.x), FixedFromUnits(from.y)}, {FixedFromUnits(to.x), FixedFromUnits(to.y)});
        row = next;
        // Moves on even when no line was put, so the next line begins where its own step does.
        from = to;
    });
    return true;
}
