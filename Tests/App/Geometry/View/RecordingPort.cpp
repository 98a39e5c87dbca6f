/*
 * Turns drawing calls into texts and keeps them in the order of the calls until TakeDrawn hands
 * them over. Calls with a fixed number of points go through Record, polygons with their count
 * through RecordPolygon.
 */
#include "Tests/App/Geometry/View/RecordingPort.h"

#include "App/Geometry/Point2D.h"

#include <sstream>
#include <utility>

template<class... Points>
void RecordingPort::Record(const char* what, const Points&... points)
{
    // A stream prints floats with up to six significant digits and no trailing zeros, so 1.5 stays
    // 1.5 and 99.0 reads 99, like a whole pixel.
    std::ostringstream text;
    text << what;
    ((text << ' ' << points.x << ',' << points.y), ...);
    drawn.push_back(text.str());
}

void RecordingPort::RecordPolygon(const char* what, const IntPoint* points, int count)
{
    std::ostringstream text;
    text << what;
    for (int i = 0; i < count; i++)
        text << ' ' << points[i].x << ',' << points[i].y;
    drawn.push_back(text.str());
}

std::vector<std::string> RecordingPort::TakeDrawn()
{
    // Leaves an empty list behind, so a second call in a row returns nothing.
    return std::exchange(drawn, {});
}

void RecordingPort::DrawHandle(int32_t x, int32_t y, int selected, int locked, int corner)
{
    Record("anchor", IntPoint{x, y});
    // Record has just put the anchor's text at the end, so back() is the one to extend.
    drawn.back() += std::string(selected ? " selected" : "") + (locked ? " locked" : "") + (corner ? " corner" : "");
}

void RecordingPort::DrawCross(int32_t x, int32_t y)
{
    Record("cross", IntPoint{x, y});
}

void RecordingPort::DrawLineWithDot(int32_t x1, int32_t y1, int32_t x2, int32_t y2)
{
    Record("handle", IntPoint{x1, y1}, IntPoint{x2, y2});
}

void RecordingPort::DrawLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2)
{
    Record("line", IntPoint{x1, y1}, IntPoint{x2, y2});
}

void RecordingPort::DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3)
{
    Record("curve", p0, p1, p2, p3);
}

void RecordingPort::FramePolygon(const IntPoint* points, int count)
{
    RecordPolygon("frame polygon", points, count);
}

void RecordingPort::PaintPolygon(const IntPoint* points, int count)
{
    RecordPolygon("polygon", points, count);
}
