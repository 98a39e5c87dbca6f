#pragma once

#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Vector3.h"

#include <vector>

class Path3D;

// The way of a revolution: equal arcs of the unit circle, always in the direction of growing angles. A place on
// it is an arc and one of its four control points.
class ArcTable {
public:
    ArcTable(float degrees, int32_t arcsInTurn, float axisX);

    int32_t Count() const { return static_cast<int32_t>(arcs.size()); }

    // Where a point of the profile lies at that place, and at the two ends of the sweep.
    Vector3 RevolvePoint(const Point2D& point, int32_t arc, int controlPoint) const;
    Vector3 AtStart(const Point2D& point) const { return RevolvePoint(point, 0, 0); }
    Vector3 AtEnd(const Point2D& point) const { return RevolvePoint(point, Count() - 1, 3); }

    // Appends the way of the point to a path that stands at its start. Along a smooth joint no line is drawn.
    void AppendArcKnots(Path3D& path, const Point2D& point, bool smooth) const;

private:
    std::vector<Bezier2D> arcs;
    float axisX;
};
