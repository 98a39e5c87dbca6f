// What a triangle does with outlines in space, which lie above it.

#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/Triangle3D.h"
#include "App/Scene/Paths/Path3D.h"

static bool Crosses(const Path3D& path, int32_t knot, const Plane& plane)
{
    // A straight segment is settled by its two anchors, without the polynomial that a curved one
    // needs.
    if (path.knots[knot]->flags & kSegStraight) {
        Vector3 crossing;
        return plane.IntersectSegment(path.GetAnchor(knot), path.GetAnchor(knot + 1), crossing, 0);
    }
    double parameters[Polynomial::kMaxDegree];
    return path.GetCurve(knot).IntersectPlane(plane, parameters) > 0;
}

bool Triangle3D::CrossPath3D(const Path3D& path, const Plane& plane, TriangleCut& cut) const
{
    if (!EdgeCrossings(plane, cut))
        return false;
    const Plane ownPlane(p0, p1, p2);
    // The first segment that meets the triangle's own plane is enough. The plane has no edges
    // here, so a segment that meets it beside the triangle counts as well.
    for (int32_t knot = 0; knot < path.knots.Count(); knot++)
        if (Crosses(path, knot, ownPlane))
            return true;
    return false;
}
