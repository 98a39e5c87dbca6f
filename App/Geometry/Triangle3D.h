#pragma once

#include "App/Geometry/Plane.h"
#include "App/System/Pooled.h"

#include <cstdint>

class Path2D;
class Path3D;
class Ray3D;

// How the cell that a triangle comes from was collapsed.
enum TriangleKind : int32_t {
    kTriangleDegenerate = -1, // the cell collapsed onto this side: nothing meets the triangle
    kTriangleRegular = 0,
    kTriangleWholeCell1 = 1, // covers the cell; the parameters inside it follow p0-p1
    kTriangleWholeCell2 = 2, // the same along p0-p2
};

// Where something cuts a triangle: the ends of the common segment.
struct TriangleCut {
    Vector3 points[2];
    Point2D params[2]; // (s, t) in the triangle's frame
};

struct TriangleOverlap : TriangleCut {
    Point2D otherParams[2]; // in the frame of the other triangle
};

// A piece of a surface, with the surface's parameters at its vertices. In its own frame the point (s, t)
// is p0 + s (p2 - p0) + t (p1 - p0); inside, s and t are not negative and add up to 1 at most.
class Triangle3D : public Pooled<Triangle3D, 30, 500> {
public:
    enum CutCode { kNotApplicable = -1, kNoSegment = 0, kSegment = 1 };

    bool IsDegenerate() const { return kind == kTriangleDegenerate; }
    Vector3 Normal() const { return Cross(p1 - p0, p2 - p0); } // not of length 1

    void PrepareFrame(); // once; the vertices stay from then on
    void GetFrame(Vector3& edge2, Vector3& edge1, Vector3& origin) const;
    Vector3 PointAt(double s, double t) const;
    Point2D InterpolateParams(double s, double t) const; // of the surface

    // The segment in which the plane of the other triangle cuts this one, in this frame. Not applicable
    // when the other's p2 - p0 runs level in y; EdgeCrossings serves then.
    CutCode CutByPlaneOf(Triangle3D& other, Point2D& start, Point2D& end);
    // The same segment, found on the edges.
    bool EdgeCrossings(const Triangle3D& other, TriangleCut& cut) const;
    bool EdgeCrossings(const Plane& plane, TriangleCut& cut) const;
    // The common segment of both; touching end to end does not count.
    bool IntersectTriangle(Triangle3D& other, TriangleOverlap& overlap);
    bool CrossPlane(const Plane& plane, TriangleCut& cut) const;
    // Where the polygon's plane cuts this triangle, when the polygon passes through this plane there.
    bool CrossPolygon(const Vector3* points, int count, const Plane& plane, TriangleCut& cut) const;
    // The same for a flat outline, wherever it passes through this plane. (App/Scene/MeshGeometry)
    bool CrossPath3D(const Path3D& path, const Plane& plane, TriangleCut& cut) const;
    // The edges count. With a trim outline, only what lies inside it in the surface's parameters is hit.
    bool HitByRay(const Ray3D& ray, const Path2D* trim, Vector3& hit) const;

    Vector3 p0;
    Vector3 p1;
    Vector3 p2;
    Point2D uv0;
    Point2D uv1;
    Point2D uv2;
    Point2D uvOffset; // added to every interpolated parameter
    TriangleKind kind = kTriangleRegular;

private:
    bool CutBy(Triangle3D& other, TriangleCut& cut);

    Vector3 edge2; // p2 - p0
    Vector3 edge1; // p1 - p0
    Vector3 origin;
    Plane plane;
    bool frameReady = false;
};
