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
                MoveTo(port, from);
                isRunning = true;
            }
            EmitSegment(port, *segment);
        }
        from = segment->GetEndPoint();
    }
    if (isRunning && isWhole && contour.IsClosed())
        PVXClosePath(port.port);
    endRun();
    return answer;
}
