/*
 * Feeds contours to a port's path, as a whole, as margins around their segments, or as stroked
 * runs. Each function makes a PortPen, which works out from the port's current matrix which
 * numbers fit and then cuts or clamps whatever goes beyond them. The pen reads the matrix only
 * once, so the matrix must not change while a contour is put in. Only EmitStrokedRuns starts and
 * paints port paths itself.
 */
#include "App/Art/Paths/PortPath.h"

#include "App/Art/DrawMode.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"

#include <algorithm>
#include <tuple>

namespace {

// Puts outlines into a port's path. The port's numbers end 32768 pixels from its origin, and for what lies beyond it
// takes the nearest one that it has. So that a line keeps its direction up to there, it is parted where it leaves them.
class PortPen {
public:
    explicit PortPen(const GfxPort& port);

    void MoveTo(const Point2D& point);
    void Draw(const Segment2D& segment);

private:
    // Ends the recursion of CurveTo: one curve becomes at most 4096 pieces.
    static constexpr int kMostHalvings = 12;

    PVXPoint Nearest(const Point2D& point) const;
    void LineTo(const Point2D& point);
    void CurveTo(const Bezier2D& curve, int halvings);

    PVXPort* const port;
    Rect2D range; // of the outline's own numbers
    Point2D at;
};

// What the port can hold both before and after it has scaled and moved it.
void SetRange(float& low, float& high, double scale, double offset)
{
    constexpr double kMost = 32767;
    // A pixel is value * scale + offset, solved here for the value. With a scale of 2 and an
    // offset of 100 the ends are -16433.5 and 16333.5.
    const auto end = [=](double pixel) {
        return static_cast<float>(scale != 0 ? std::clamp((pixel - offset) / scale, -kMost, kMost) : pixel);
    };
    // A negative scale swaps the two ends, so they are put in order.
    std::tie(low, high) = std::minmax({end(-kMost), end(kMost)});
}

PortPen::PortPen(const GfxPort& port) : port(port.port)
{
    PVXFixedMatrix fixed = {};
    PVXFloatMatrix real = {};
    const auto setRange = [this](const auto& matrix, double unit) {
        // When b or c is set, x and y mix and neither has a range of its own. The scale of 0 then
        // selects the plain range from -32767 to 32767.
        const bool isTurned = matrix.b != 0 || matrix.c != 0;
        SetRange(range.x0, range.x1, isTurned ? 0 : matrix.a / unit, matrix.tx / unit);
        SetRange(range.y0, range.y1, isTurned ? 0 : matrix.d / unit, matrix.ty / unit);
    };
    constexpr int32_t kIsReal = 2;
    // The answer tells which of the two matrices to read. The fixed one counts in steps of 1 /
    // kFixedOne, hence its unit.
    if (PVXCurrentMatrix(this->port, &fixed, &real) == kIsReal)
        setRange(real, 1);
    else
        setRange(fixed, kFixedOne);
}

PVXPoint PortPen::Nearest(const Point2D& point) const
{
    return {FixedFromDouble(std::clamp(point.x, range.x0, range.x1)),
            FixedFromDouble(std::clamp(point.y, range.y0, range.y1))};
}

void PortPen::MoveTo(const Point2D& point)
{
    const PVXPoint place = Nearest(point);
    PVXMoveTo(port, &place);
    // Keeps the true point, not the clamped one, because the direction of the next line and the
    // start of the next curve are taken from it.
    at = point;
}

void PortPen::Draw(const Segment2D& segment)
{
    if (segment.flags & kSegStraight)
        LineTo(segment.GetEndPoint());
    else
        CurveTo(segment.Curve(at), kMostHalvings);
}

void PortPen::LineTo(const Point2D& point)
{
    const auto add = [this](const Point2D& next) {
        const PVXPoint place = Nearest(next);
        PVXLineTo(port, &place);
    };
    // Suppose the range is -100 to 100 both ways and a line runs from (0, 0) to (400, 50). It
    // leaves at t = 0.25, so (100, 12.5) is added before the end, which is clamped to (100, 50).
    // Without that point the line would head for (100, 50) right away.
    if (!range.Contains(at) || !range.Contains(point)) {
        const Point2D way = point - at;
        const auto along = [](double to, double from, double length) { return (to - from) / length; };
        double partings[] = {along(range.x0, at.x, way.x), along(range.x1, at.x, way.x), along(range.y0, at.y, way.y),
                             along(range.y1, at.y, way.y)};
        // A line along an axis divides by 0 here. The infinity or NaN that results fails the
        // comparison, sorts as 2 behind the real partings, and is passed over below.
        std::ranges::sort(partings, {}, [](double t) { return t > 0 && t < 1 ? t : 2; });
        for (const double t : partings)
            if (t > 0 && t < 1)
                add(at + way * t);
    }
    add(point);
    at = point;
}

void PortPen::CurveTo(const Bezier2D& curve, int halvings)
{
    // A Bézier curve stays within the hull of its four points, so with all of them in range
    // nothing has to be clamped.
    if (range.Contains(curve.p0) && range.Contains(curve.p1) && range.Contains(curve.p2) && range.Contains(curve.p3)) {
        const auto exactly = [](const Point2D& p) { return PVXPoint{FixedFromDouble(p.x), FixedFromDouble(p.y)}; };
        const PVXPoint points[] = {exactly(curve.p1), exactly(curve.p2), exactly(curve.p3)};
        PVXCurveTo(port, &points[0], &points[1], &points[2]);
        at = curve.p3;
    } else if (halvings == 0 || !range.Intersects(curve.GetBounds())) {
        // The piece lies beside the range or has been halved often enough, so its chord will do.
        // LineTo parts that where it has to.
        LineTo(curve.p3);
    } else {
        Bezier2D first, second;
        curve.SplitHalf(first, second);
        // The order matters: each half starts at `at`, where the piece before it ended.
        CurveTo(first, halvings - 1);
        CurveTo(second, halvings - 1);
    }
}

} // namespace

// Does not start, close or paint the port's path, so that callers can gather several contours in
// one.
void EmitPathToPort(const Path2D& contour, GfxPort& port)
{
    PortPen pen(port);
    pen.MoveTo(contour.start);
    for (const Segment2D* segment : contour.segments)
        pen.Draw(*segment);
}

void EmitMarginToPort(const Path2D& contour, float distance, GfxPort& port)
{
    PortPen pen(port);
    const double turn = contour.IsClockwise() ? 1 : -1; // that of the contour: else they would leave gaps in each other
    Point2D from = contour.start;
    for (const Segment2D* segment : contour.segments) {
        const Point2D to = segment->GetEndPoint();
        // A segment that ends where it starts has no direction, and its length of 0 would be a
        // divisor below.
        if (!(segment->flags & kSegNoStroke) && !Coincide(from, to)) {
            // From (0, 0) to (10, 0), with a distance of 1 and a turn of 1, the corners are (-1,
            // 1), (11, 1), (11, -1) and (-1, -1). For a curve the box follows its chord.
            const Point2D along = (to - from) * (distance / (to - from).Length());
            const Point2D aside = Point2D(-along.y, along.x) * turn;
            pen.MoveTo(from - along + aside);
            for (const Point2D& corner : {to + along + aside, to + along - aside, from - along - aside})
                pen.Draw(LineSegment2D(corner));
        }
        from = to;
    }
}

// Each stretch between segments without a stroke is painted as a port path of its own. The answer
// is kPainted as soon as one of them reports paint, and 0 for a contour without segments.
int EmitStrokedRuns(const Path2D& contour, GfxPort& port)
{
    PortPen pen(port);
    int answer = 0;
    bool isRunning = false;
    bool isWhole = true;
    const auto endRun = [&] {
        if (isRunning && port.StrokePath())
            answer = kPainted;
        isRunning = false;
    };
    Point2D from = contour.start;
    for (const Segment2D* segment : contour.segments) {
        if (segment->flags & kSegNoStroke) {
            endRun();
            isWhole = false;
        } else {
            if (!isRunning) {
                PVXNewPath(port.port);
                pen.MoveTo(from);
                isRunning = true;
            }
            pen.Draw(*segment);
        }
        // Moves on past segments without a stroke too, since the next run starts where they end.
        from = segment->GetEndPoint();
    }
    // Has to happen before the last run is painted. After a gap the port's path begins at that
    // run's start and not at the contour's, so closing it would draw a line that is not there.
    if (isRunning && isWhole && contour.IsClosed())
        PVXClosePath(port.port);
    endRun();
    return answer;
}
