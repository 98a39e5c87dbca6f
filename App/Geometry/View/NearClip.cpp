#include "App/Geometry/View/NearClip.h"

#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/View/Camera.h"
#include "App/System/SortArray.h"

#include <algorithm>

namespace {

constexpr double kUnseen = 0.02; // on the page

Plane NearPlane(float near)
{
    return Plane({0, 0, 1}, {0, 0, near});
}

// How far the picture of a curve may lie from the cubic of the pictures of its points: less than the share in which its
// depths differ, of half its size.
double ErrorOfPicture(const Bezier3D& curve, const Camera& camera)
{
    const auto [nearest, farthest] = std::minmax({curve.p0.z, curve.p1.z, curve.p2.z, curve.p3.z});
    if (!(nearest > 0))
        return HUGE_VAL;
    Rect2D extent(Point2DFromPoint3D(camera.Project(curve.p0)));
    for (const Vector3& point : {curve.p1, curve.p2, curve.p3})
        extent.Extend(Point2DFromPoint3D(camera.Project(point)));
    return (farthest - nearest) / nearest * (extent.MaxCorner() - extent.MinCorner()).Length() / 2;
}

} // namespace

bool ClipLineAtNear(Vector3& p1, Vector3& p2, float near)
{
    const bool hidden1 = p1.z < near;
    const bool hidden2 = p2.z < near;
    if (hidden1 == hidden2)
        return !hidden1;
    return NearPlane(near).IntersectSegment(p1, p2, hidden1 ? p1 : p2, 0);
}

int ClipCurveAtNear(const Bezier3D& curve, float near, Bezier3D (&parts)[4])
{
    if (curve.p0.z >= near && curve.p1.z >= near && curve.p2.z >= near && curve.p3.z >= near) {
        parts[0] = curve;
        return 1;
    }

    double ends[4];
    const int crossings = curve.IntersectPlane(NearPlane(near), ends);
    SortArray(ends, crossings, Bezier3D::CompareParams);
    ends[crossings] = 1;

    // The middle of a part tells whether it is visible: a curve that only touches the plane, or starts on
    // it, has a crossing without changing sides.
    int count = 0;
    double start = 0;
    Bezier3D rest = curve;
    for (int i = 0; i <= crossings; i++) {
        if (!(ends[i] > start))
            continue;
        Bezier3D part;
        rest.SplitAt((ends[i] - start) / (1 - start), part, rest);
        start = ends[i];
        if (part.PointAt(0.5).z < near)
            continue;
        part.p0.z = std::max(part.p0.z, near);
        part.p3.z = std::max(part.p3.z, near);
        parts[count++] = part;
    }
    return count;
}

int SplitForProjection(const Bezier3D& curve, const Camera& camera, Bezier3D (&pieces)[4])
{
    constexpr int kLeftByHalving = 4; // the part of the error that the halves have
    const double error = camera.IsPerspective() ? ErrorOfPicture(curve, camera) : 0;
    if (error > kLeftByHalving * kUnseen)
        return SplitForProjection(curve, true, pieces);
    if (error <= kUnseen)
        return SplitForProjection(curve, false, pieces);
    curve.SplitHalf(pieces[0], pieces[1]);
    return 2;
}

int SplitForProjection(const Bezier3D& curve, bool perspective, Bezier3D (&pieces)[4])
{
    if (!perspective) {
        pieces[0] = curve;
        return 1;
    }
    curve.SplitHalf(pieces[0], pieces[2]);
    pieces[0].SplitHalf(pieces[0], pieces[1]);
    pieces[2].SplitHalf(pieces[2], pieces[3]);
    return 4;
}
