#include "App/Art/Paths/PortPath.h"

#include "App/Art/DrawMode.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"

static PVXPoint ToPort(const Point2D& point)
{
    return {FixedFromDouble(point.x), FixedFromDouble(point.y)};
}

static void MoveTo(GfxPort& port, const Point2D& point)
{
    const PVXPoint place = ToPort(point);
    PVXMoveTo(port.port, &place);
}

static void EmitSegment(GfxPort& port, const Segment2D& segment)
{
    const PVXPoint end = ToPort(segment.GetEndPoint());
    if (segment.flags & kSegStraight) {
        PVXLineTo(port.port, &end);
        return;
    }
    const PVXPoint control1 = ToPort(segment.GetPoint(0));
    const PVXPoint control2 = ToPort(segment.GetPoint(1));
    PVXCurveTo(port.port, &control1, &control2, &end);
}

void EmitPathToPort(const Path2D& contour, GfxPort& port)
{
    MoveTo(port, contour.start);
    for (const Segment2D* segment : contour.segments)
        EmitSegment(port, *segment);
}

int EmitStrokedRuns(const Path2D& contour, GfxPort& port)
{
    const PtrList<Segment2D>& segments = contour.segments;
    const int32_t count = segments.Count();
    const bool isClosed = contour.IsClosed() && contour.EndsAtStart();
    int32_t first = 0;
    while (isClosed && first < count && !(segments[first]->flags & kSegNoStroke))
        first++;
    const bool isLoop = isClosed && first == count;

    int answer = 0;
    bool isRunning = false;
    const auto endRun = [&] {
        if (isRunning && port.StrokePath())
            answer = kPainted;
        isRunning = false;
    };
    for (int32_t i = 0; i < count; i++) {
        const int32_t index = (first + i) % count;
        if (segments[index]->flags & kSegNoStroke) {
            endRun();
            continue;
        }
        if (!isRunning) {
            PVXNewPath(port.port);
            MoveTo(port, contour.GetAnchor(index));
            isRunning = true;
        }
        EmitSegment(port, *segments[index]);
    }
    if (isLoop)
        PVXClosePath(port.port);
    endRun();
    return answer;
}
