#include "Graphics/Raster/ThinParts/TipCount.h"

#include "Graphics/Raster/LineStepper.h"

#include <cstdlib>

namespace {

PVXPoint Exchanged(PVXPoint p)
{
    return {p.y, p.x};
}

// Whether the corner begins or ends the shape here, and so sharply cut off that it is as wide as a pixel on the line of
// middles before it or behind it; and both its lines cross the nearest one between the same middles.
bool IsWideTip(PVXPoint before, PVXPoint corner, PVXPoint behind)
{
    const int32_t line = FirstCentreFrom(corner.y);
    const int32_t toBefore = FirstCentreFrom(before.y) - line, toBehind = FirstCentreFrom(behind.y) - line;
    // A line that crosses a single one may belong to another tip there.
    const bool isTop = std::min(toBefore, toBehind) > 1, isBottom = std::max(toBefore, toBehind) < -1;
    if (!isTop && !isBottom)
        return false;
    const int64_t height = CentreOfRow(isTop ? line : line - 1);
    const LineStepper a = isTop ? LineStepper(corner, before, height) : LineStepper(before, corner, height);
    const LineStepper b = isTop ? LineStepper(corner, behind, height) : LineStepper(behind, corner, height);
    return WholeColumn(a.x + kToFirstPixel) == WholeColumn(b.x + kToFirstPixel) && std::abs(a.step - b.step) >= kColumn;
}

} // namespace

void TipCount::Add(const PVXSegment* segments, int32_t count)
{
    for (int32_t i = 0; i < count; ++i) {
        const PVXPoint point = segments[i].Point();
        switch (segments[i].kind) {
        case kMoveTo:
            Close();
            start = current = point;
            break;
        case kCurveTo:
            if (i + 2 >= count)
                return;
            i += 2;
            current = segments[i].Point();
            endsWithLine = isEmpty = false;
            break;
        case kClosePath:
            Close();
            break;
        default:
            AddLine(point);
            break;
        }
    }
}

void TipCount::AddLine(PVXPoint to)
{
    if (to == current)
        return;
    if (isEmpty) {
        beginsWithLine = true;
        afterStart = to;
    } else if (endsWithLine) {
        AddCorner(before, current, to);
    }
    before = current;
    current = to;
    endsWithLine = true;
    isEmpty = false;
}

void TipCount::Close()
{
    AddLine(start);
    if (beginsWithLine && endsWithLine)
        AddCorner(before, start, afterStart);
    beginsWithLine = endsWithLine = false;
    isEmpty = true;
}

void TipCount::AddCorner(PVXPoint before, PVXPoint corner, PVXPoint behind)
{
    if (countsRows && IsWideTip(before, corner, behind))
        crossings.inRows += 2;
    if (countsColumns && IsWideTip(Exchanged(before), Exchanged(corner), Exchanged(behind)))
        crossings.inColumns += 2;
}
