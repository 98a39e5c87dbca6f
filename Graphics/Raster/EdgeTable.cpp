#include "Graphics/Raster/EdgeTable.h"

bool EdgeTable::Add(const PVXSegment* segments, int32_t segmentCount)
{
    if (!begun && segmentCount > 0) {
        current = start = segments[0].Point();
        begun = true;
    }
    for (int32_t i = 0; i < segmentCount; ++i) {
        const PVXPoint point = segments[i].Point();
        bool added = true;
        switch (segments[i].kind) {
        case kMoveTo:
            added = Close();
            current = start = point;
            break;
        case kCurveTo:
            if (i + 2 >= segmentCount)
                return true;
            added = AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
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

int32_t EdgeTable::CountLines(const PVXSegment* segments, int32_t segmentCount) const
{
    int32_t lines = 0;
    for (int32_t i = 1; i < segmentCount; ++i) {
        const bool isLine = segments[i].kind == kLineTo;
        if (!isLine || segments[i - 1].kind == kClosePath)
            continue;
        const auto [first, last] = std::minmax({FirstCentreFrom(segments[i - 1].y), FirstCentreFrom(segments[i].y)});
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
    int32_t first = FirstCentreFrom(from.y), last = FirstCentreFrom(to.y);
    if (first == last)
        return;
    int32_t winding = 1;
    if (first > last) {
        std::swap(from, to);
        std::swap(first, last);
        winding = -1;
    }
    if (first >= bounds.y1 || last <= bounds.y0)
        return;
    LineStepper line(from, to, CentreOfRow(first));
    if (first < bounds.y0) {
        line.x += line.step * (bounds.y0 - first);
        first = bounds.y0;
    }
    last = std::min<int32_t>(last, bounds.y1);
    top = std::min(top, first);
    bottom = std::max(bottom, last);
    crossings += last - first;
    Edges()[count++] = {line.x + kToFirstPixel, line.step, first, -1, last, winding};
}

// What lies on one side of the bounds counts only for where it begins and ends.
bool EdgeTable::MissesBounds(const PVXPoint c[4]) const
{
    const auto [left, right] = std::minmax({c[0].x, c[1].x, c[2].x, c[3].x});
    const auto [top, bottom] = std::minmax({c[0].y, c[1].y, c[2].y, c[3].y});
    return FirstCentreFrom(top) == FirstCentreFrom(bottom) || FixedFloor(top) >= bounds.y1 ||
           FixedCeil(bottom) <= bounds.y0 || FixedFloor(left) >= bounds.x1 || FixedCeil(right) <= bounds.x0;
}

bool EdgeTable::AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    const PVXPoint points[4] = {current, p1, p2, p3};
    current = p3;
    if (MissesBounds(points))
        return AddLine(points[0], p3);
    PVXExactPoint curve[4];
    for (int i = 0; i < 4; ++i)
        curve[i] = {double(points[i].x), double(points[i].y)};
    const int32_t steps = CurveSteps(curve, kFillFlatness);
    if (!Reserve(steps))
        return false;
    PVXExactPoint from = curve[0];
    int32_t row = FirstCentreFrom(points[0].y);
    FlattenCurve(curve, steps, [&](PVXExactPoint to) {
        const int32_t next = FirstCentreFrom(FixedFromUnits(to.y));
        if (next != row) // the many that meet no centre are not worth a line
            PutLine({FixedFromUnits(from.x), FixedFromUnits(from.y)}, {FixedFromUnits(to.x), FixedFromUnits(to.y)});
        row = next;
        from = to;
    });
    return true;
}
