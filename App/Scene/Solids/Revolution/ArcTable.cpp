/*
 * Lays out a revolution as cubic arcs of the unit circle and scales them by a point's distance
 * from the axis. The constructor settles the arcs, and the other methods only read them. Results
 * are measured from the axis, which lies at x = 0 in space.
 */
#include "App/Scene/Solids/Revolution/ArcTable.h"

#include "App/Geometry/Angles.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Saturate.h"
#include "App/Scene/Solids/ContourPieces.h"

#include <algorithm>

ArcTable::ArcTable(float degrees, int32_t arcsInTurn, float axisX) : axisX(axisX)
{
    const float share = static_cast<float>(std::fabs(degrees) / 360.0 * arcsInTurn);
    // 100 degrees at 4 arcs to a turn are 1.11, rounded up to 2 arcs of 50 degrees. There is at
    // least one, which AtStart and AtEnd rely on.
    arcs.resize(static_cast<std::size_t>(std::max(SaturatingInt(std::ceil(share)), 1)));
    const float step = static_cast<float>(ToRadians(degrees) / Count());
    float angle = 0;
    for (Bezier2D& arc : arcs) {
        arc.SetUnitArc(angle, angle + step);
        angle += step;
    }
    if (degrees > 0)
        return;
    // A negative angle has laid the arcs backwards. Reversing both their order and their control
    // points turns 0 to -90 into -90 to 0.
    std::ranges::reverse(arcs);
    for (Bezier2D& arc : arcs)
        arc = {arc.p3, arc.p2, arc.p1, arc.p0};
}

Vector3 ArcTable::RevolvePoint(const Point2D& point, int32_t arc, int controlPoint) const
{
    // Left of the axis the distance is negative, which puts the point half a turn further round.
    const Point2D turned = ControlPoint(arcs[arc], controlPoint) * (point.x - axisX);
    return {turned.x, point.y, turned.y};
}

void ArcTable::AppendArcKnots(Path3D& path, const Point2D& point, bool smooth) const
{
    for (int32_t arc = 0; arc < Count(); arc++) {
        PathCurve3D* const knot =
            new PathCurve3D(RevolvePoint(point, arc, 1), RevolvePoint(point, arc, 2), RevolvePoint(point, arc, 3));
        if (smooth)
            knot->flags |= kSegNoStroke;
        path.AppendNew(knot);
    }
}
