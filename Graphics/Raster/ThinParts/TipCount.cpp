/*
 * Explains crossings that have no pixel side beside them by the sharp corners of the outline.
 * TakeSubpaths hands the pieces to Begin, AddLine, AddCurve and Close, which remember just enough
 * points to see each corner between two straight lines. AddCorner lets FindTip measure it for rows
 * and, with x and y exchanged, for columns. The last subpath is left open by Add, so Close must be
 * called before Crossings is read.
 */
#include "Graphics/Raster/ThinParts/TipCount.h"

#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/ThinParts/Subpaths.h"

#include <cstdlib>

namespace {

// The line of middles that a tip has reached first, where its edges cross that between the same two middles.
struct Tip {
    int32_t line;
    int32_t pixel;       // behind the crossings
    int32_t insideLine;  // the next one
    int32_t insidePixel; // in the middle between the edges there
    bool isWide = false; // by a pixel at least on that line
};

PVXPoint Exchanged(PVXPoint p)
{
    return {p.y, p.x};
}

Tip FindTip(PVXPoint before, PVXPoint corner, PVXPoint behind)
{
    const int32_t line = FirstCentreFrom(corner.y);
    const int32_t toBefore = FirstCentreFrom(before.y) - line, toBehind = FirstCentreFrom(behind.y) - line;
    // A line that crosses a single one may belong to another tip there.
    const bool isTop = std::min(toBefore, toBehind) > 1, isBottom = std::max(toBefore, toBehind) < -1;
    // The default has isWide false, so a corner that is no tip is not counted.
    if (!isTop && !isBottom)
        return {};
    const int32_t first = isTop ? line : line - 1, inwards = isTop ? 1 : -1;
    // The steppers both run from the upper point to the lower one, whichever way the tip points;
    // `inwards` then leads from the tip into the shape.
    const int64_t height = CentreOfRow(first);
    const LineStepper a = isTop ? LineStepper(corner, before, height) : LineStepper(before, corner, height);
    const LineStepper b = isTop ? LineStepper(corner, behind, height) : LineStepper(behind, corner, height);
    const int32_t pixel = WholeColumn(a.x + kToFirstPixel);
    const int64_t inside = (a.x + b.x) / 2 + inwards * (a.step / 2 + b.step / 2);
    // The edges part by the difference of their steps on each line. With steps of -0.75 and 0.75
    // pixels, a tip 0.3 above the first middle is 0.45 wide there but 1.95 on the next line.
    return {first, pixel, first + inwards, WholeColumn(inside),
            pixel == WholeColumn(b.x + kToFirstPixel) && std::abs(a.step - b.step) >= kColumn};
}

} // namespace

void TipCount::Add(const PVXSegment* segments, int32_t count)
{
    TakeSubpaths(segments, count, *this);
}

void TipCount::Begin(PVXPoint point)
{
    start = current = point;
}

void TipCount::AddCurve(PVXPoint, PVXPoint, PVXPoint end)
{
    current = end;
    endsWithLine = isEmpty = false;
}

void TipCount::AddLine(PVXPoint to)
{
    // A repeated point would otherwise make a line without direction and hide the corner there.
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
    // The corner at the start joins the last line to the first one, so it can be looked at only
    // now, and only if neither end is a curve.
    if (beginsWithLine && endsWithLine)
        AddCorner(before, start, afterStart);
    beginsWithLine = endsWithLine = false;
    isEmpty = true;
}

void TipCount::AddCorner(PVXPoint before, PVXPoint corner, PVXPoint behind)
{
    const auto isFilled = [this](int32_t x, int32_t y) {
        const auto at = [](int32_t value) { return int16_t(value); };
        return RunsMeetRect(pixels, {at(x), at(y), at(x + 1), at(y + 1)});
    };
    if (countsRows) {
        // Both edges cross the line, hence 2. The pixels on either side of the tip must lie in the
        // window, and the place inside must be filled, so a notch does not count.
        const Tip tip = FindTip(before, corner, behind);
        if (tip.isWide && tip.line >= window.y0 && tip.line < window.y1 && tip.pixel > window.x0 &&
            tip.pixel < window.x1 && isFilled(tip.insidePixel, tip.insideLine))
            crossings.inRows += 2;
    }
    if (countsColumns) {
        const Tip tip = FindTip(Exchanged(before), Exchanged(corner), Exchanged(behind));
        if (tip.isWide && tip.line >= window.x0 && tip.line < window.x1 && tip.pixel > window.y0 &&
            tip.pixel < window.y1 && isFilled(tip.insideLine, tip.insidePixel))
            crossings.inColumns += 2;
    }
}
