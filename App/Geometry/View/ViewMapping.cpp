/*
 * Converts between page and device coordinates, and draws and hit-tests through that conversion.
 * The page and device rectangles are turned into one scale and two offsets whenever either is set,
 * and the conversions read only those results. Drawing converts its points and passes them to the
 * port, so it needs one, as does finding the port's centre. Hit tests convert both the mouse and
 * the shape, which keeps their tolerance in pixels at every zoom.
 */
#include "App/Geometry/View/ViewMapping.h"

#include "App/Geometry/Contour/HitNear.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/DrawingPortBase.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int16_t kRectMargin = 4; // pixels

Bezier2D CurveToDevice(const ViewMapping& mapping, const Bezier2D& page)
{
    return {mapping.PageToDeviceF(page.p0), mapping.PageToDeviceF(page.p1), mapping.PageToDeviceF(page.p2),
            mapping.PageToDeviceF(page.p3)};
}

// However far out it lies, there are whole numbers left for the pixels around it.
IntPoint PlaceOfMark(const ViewMapping& mapping, const Point2D& page)
{
    // About half the range of int32_t, so adding the few pixels of a mark's size to a clamped
    // coordinate can't overflow.
    constexpr int32_t kFarthest = 1 << 30;
    const IntPoint device = mapping.PageToDevice(page);
    return {std::clamp(device.x, -kFarthest, kFarthest), std::clamp(device.y, -kFarthest, kFarthest)};
}

} // namespace

ViewMapping::ViewMapping(DrawingPortBase* port) : port(port), deviceRect{0, 0, 511, 511}, pageMax(1, 1)
{
    if (port) {
        const IntRect& rect = port->PortRect();
        // Starts at 0, 0 whatever the port's origin, and right and bottom name the last pixel: a
        // port from 100 to 740 gives 0 to 639.
        deviceRect = {0, 0, rect.right - rect.left - 1, rect.bottom - rect.top - 1};
    }
    ComputeMapping();
}

void ViewMapping::SetPageRect(const Point2D& min, const Point2D& max)
{
    pageMin = min;
    pageMax = max;
    ComputeMapping();
}

void ViewMapping::SetDeviceRect(const IntPoint& origin, const IntPoint& corner)
{
    deviceRect = {origin.x, origin.y, corner.x, corner.y};
    ComputeMapping();
}

// The longer sides match, and the page's lowest corner lies at the device's bottom left.
void ViewMapping::ComputeMapping()
{
    const double span =
        std::max(static_cast<double>(pageMax.x) - pageMin.x, static_cast<double>(pageMax.y) - pageMin.y);
    // Prevents a division by almost nothing. Written with a negation so that a NaN span is refused
    // too. The earlier scale and offsets then stay in force, or the member defaults when called
    // from the constructor.
    if (!(std::fabs(span) >= kSamePoint))
        return;
    const double deviceSpan = std::max(static_cast<double>(deviceRect.right) - deviceRect.left,
                                       static_cast<double>(deviceRect.bottom) - deviceRect.top);
    // For a page from (0, 0) to (100, 50) on a device rectangle {0, 0, 500, 400} the spans are 100
    // and 500, so the scale is 5, offsetX is 0 and offsetY is 400. The page point (10, 20) then
    // lands on (50, 300).
    scaleX = static_cast<float>(deviceSpan / span);
    scaleY = -scaleX;
    offsetX = static_cast<float>(deviceRect.left - static_cast<double>(pageMin.x) * scaleX);
    // Added, not subtracted, because scaleY is the negative of scaleX: the page's lowest y has to
    // come out at the bottom.
    offsetY = static_cast<float>(deviceRect.bottom + static_cast<double>(pageMin.y) * scaleX);
}

Matrix4 ViewMapping::GetMatrix() const
{
    Matrix4 matrix;
    matrix.m[0] = scaleX;
    matrix.m[5] = scaleY;
    matrix.m[12] = offsetX;
    matrix.m[13] = offsetY;
    return matrix;
}

IntPoint ViewMapping::PageToDevice(const Point2D& page) const
{
    const Point2D exact = PageToDeviceF(page);
    // The literal 0.5 makes the sum a double; a large float has no room left for the half.
    return {SaturatingInt(exact.x + 0.5), SaturatingInt(exact.y + 0.5)};
}

Point2D ViewMapping::PageToDeviceF(const Point2D& page) const
{
    // Worked out in double and rounded to float once, at the end.
    return {static_cast<float>(static_cast<double>(page.x) * scaleX + offsetX),
            static_cast<float>(static_cast<double>(page.y) * scaleY + offsetY)};
}

IntRect ViewMapping::PageRectToDevice(const Rect2D& page) const
{
    return PageRectToDevice(page, kRectMargin);
}

IntRect ViewMapping::PageRectToDevice(const Rect2D& page, int16_t margin) const
{
    const IntPoint p = PageToDevice(page.MinCorner());
    const IntPoint q = PageToDevice(page.MaxCorner());
    // Page y runs up and device y down, so the page's lowest corner normally has the larger device
    // y.
    IntRect rect = IntRectFromPoints(p.x, p.y, q.x, q.y);
    // A rectangle without width or height still gets one pixel. The sum is a double, so it can't
    // overflow before it is saturated. With a margin of 4, a single point at (10, 20) grows to
    // {10, 20, 11, 21} and then to {6, 16, 15, 25}.
    if (rect.left == rect.right)
        rect.right = SaturatingInt(rect.right + 1.0);
    if (rect.top == rect.bottom)
        rect.bottom = SaturatingInt(rect.bottom + 1.0);
    IntRectInset(rect, -margin, -margin);
    return rect;
}

Point2D ViewMapping::DeviceToPage(const IntPoint& device) const
{
    // Undoes PageToDeviceF. PageToDevice rounds, so going there and back can shift a point by a
    // fraction of a pixel.
    return {static_cast<float>((device.x - static_cast<double>(offsetX)) / scaleX),
            static_cast<float>((device.y - static_cast<double>(offsetY)) / scaleY)};
}

void ViewMapping::SetColor(const RgbaColor& color)
{
    port->SetColor(color);
}

void ViewMapping::DrawLine(const Point2D& from, const Point2D& to)
{
    const IntPoint start = PageToDevice(from);
    const IntPoint end = PageToDevice(to);
    port->DrawLine(start.x, start.y, end.x, end.y);
}

void ViewMapping::DrawCross(const Point2D& page)
{
    const IntPoint device = PlaceOfMark(*this, page);
    port->DrawCross(device.x, device.y);
}

void ViewMapping::DrawHandle(const Point2D& page, bool selected, bool locked, bool corner)
{
    const IntPoint device = PlaceOfMark(*this, page);
    port->DrawHandle(device.x, device.y, selected, locked, corner);
}

void ViewMapping::DrawLineWithDot(const Point2D& from, const Point2D& to)
{
    const IntPoint start = PlaceOfMark(*this, from);
    const IntPoint end = PlaceOfMark(*this, to);
    port->DrawLineWithDot(start.x, start.y, end.x, end.y);
}

void ViewMapping::PaintPolygon(const Point2D* points, int count)
{
    const auto device = AllocateArray<IntPoint>(static_cast<std::size_t>(count));
    // Without memory the polygon is simply not painted, and the caller isn't told.
    if (!device)
        return;
    std::transform(points, points + count, device.get(), [this](const Point2D& page) { return PageToDevice(page); });
    port->PaintPolygon(device.get(), count);
}

void ViewMapping::DrawCurve(const Bezier2D& curve)
{
    // Not rounded to whole pixels, unlike the ends of lines, so the port gets the curve's exact
    // shape.
    const Bezier2D device = CurveToDevice(*this, curve);
    port->DrawBezier(device.p0, device.p1, device.p2, device.p3);
}

bool ViewMapping::HitPoint(const Point2D& test, const Point2D& point) const
{
    const IntPoint mouse = PageToDevice(test);
    const IntPoint device = PageToDevice(point);
    return HitPointNear(mouse.x, mouse.y, device.x, device.y);
}

bool ViewMapping::HitSegment(const Point2D& test, const Point2D& start, const Point2D& end) const
{
    float parameter;
    return HitSegmentParam(test, start, end, parameter);
}

bool ViewMapping::HitSegmentParam(const Point2D& test, const Point2D& start, const Point2D& end, float& parameter) const
{
    const IntPoint mouse = PageToDevice(test);
    const IntPoint from = PageToDevice(start);
    const IntPoint to = PageToDevice(end);
    return HitSegmentNearParam(mouse.x, mouse.y, from.x, from.y, to.x, to.y, parameter);
}

bool ViewMapping::HitBezier(const Point2D& test, const Bezier2D& curve, float& parameter) const
{
    const IntPoint mouse = PageToDevice(test);
    return HitCurveNear(mouse.x, mouse.y, CurveToDevice(*this, curve), parameter);
}

bool ViewMapping::HitBezierBoxed(const Point2D& test, const Bezier2D& curve) const
{
    const IntPoint mouse = PageToDevice(test);
    // The box is a cheap test before the curve itself. Its margin of 4 pixels is wider than the
    // hit distance of three, so it doesn't turn away a curve that is near enough.
    return PageRectToDevice(curve.GetBounds()).Contains(mouse) &&
           HitBezierNear(mouse.x, mouse.y, CurveToDevice(*this, curve));
}

Point2D ViewMapping::OffsetToViewCentre(const Rect2D& page) const
{
    // With the port's centre at page point (50, 50) and the rectangle's at (20, 10), the answer is
    // (30, 40).
    return DeviceToPage(PortCentre()) - page.GetCenter();
}

Point2D ViewMapping::OffsetToDevicePoint(const Rect2D& page, const Point2D& device) const
{
    return DeviceToPage({SaturatingInt(device.x), SaturatingInt(device.y)}) - page.GetCenter();
}

IntPoint ViewMapping::PortCentre() const
{
    const IntRect& rect = port->PortRect();
    // std::midpoint can't overflow as a plain sum could, and rounds towards its first argument: 0
    // and 511 give 255.
    return {std::midpoint(rect.left, rect.right), std::midpoint(rect.top, rect.bottom)};
}
