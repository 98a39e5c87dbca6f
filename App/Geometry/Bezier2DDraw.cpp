/*
 * Draws a cubic and the marks for editing it. The curve goes to the mapping in page coordinates,
 * while anchors and control lines are converted to device points first and drawn by the port. The
 * start mark and handle use p0 and p1, the end ones p3 and p2.
 */
#include "App/Geometry/Bezier2D.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/ViewMapping.h"

namespace {

void DrawAnchor(ViewMapping& mapping, const Point2D& anchor, bool selected, bool locked, bool corner)
{
    const IntPoint device = mapping.PageToDevice(anchor);
    mapping.Port()->DrawHandle(device.x, device.y, selected, locked, corner);
}

void DrawControlLine(ViewMapping& mapping, const Point2D& anchor, const Point2D& control)
{
    // Compared on the page, not on the device, so only a control point exactly on its anchor goes
    // without a line.
    if (control == anchor)
        return;
    const IntPoint from = mapping.PageToDevice(anchor);
    const IntPoint to = mapping.PageToDevice(control);
    mapping.Port()->DrawLineWithDot(from.x, from.y, to.x, to.y);
}

} // namespace

void Bezier2D::Draw(ViewMapping& mapping) const
{
    // All four points must agree. A loop that merely ends where it starts has p0 == p3 too, but is
    // still drawn as a curve.
    const bool isPoint = p0 == p1 && p0 == p2 && p0 == p3;
    if (isPoint)
        mapping.DrawLine(p0, p3);
    else
        mapping.DrawCurve(*this);
}

void Bezier2D::DrawStartMark(ViewMapping& mapping, bool selected, bool locked, bool corner) const
{
    DrawAnchor(mapping, p0, selected, locked, corner);
}

void Bezier2D::DrawEndMark(ViewMapping& mapping, bool selected, bool locked, bool corner) const
{
    DrawAnchor(mapping, p3, selected, locked, corner);
}

void Bezier2D::DrawStartHandle(ViewMapping& mapping) const
{
    DrawControlLine(mapping, p0, p1);
}

void Bezier2D::DrawEndHandle(ViewMapping& mapping) const
{
    DrawControlLine(mapping, p3, p2);
}
