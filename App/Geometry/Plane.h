#pragma once

#include "App/Geometry/Vector3.h"

class BBox3D;
class Ray3D;

// The points p with normal . p + d = 0. A point whose value is negative lies behind the plane.
class Plane {
public:
    Plane() = default;
    Plane(const Vector3& normal, const Vector3& point);
    // Through three points, turning counter-clockwise around the normal. The normal has length 1 unless
    // the points lie almost on one line.
    Plane(const Vector3& p1, const Vector3& p2, const Vector3& p3);

    void SetPoint(const Vector3& p); // moves the plane through p

    double SignedDistance(const Vector3& p) const { return Dot(normal, p) + d; } // for a unit normal
    double AbsDot(const Vector3& p) const { return std::fabs(SignedDistance(p)); }
    bool IsBehind(const Vector3& p) const { return SignedDistance(p) < 0; }
    bool BoxInFront(const BBox3D& box) const; // no corner behind; never for a zero normal
    bool SameNormal(const Plane& other) const;
    bool IsFrontFacing(bool perspective) const; // in view space
    double SolveZ(double x, double y) const;    // 0 for a plane along z

    // The ray's parameter at the crossing; false when it runs along the plane or away from it.
    bool IntersectRay(const Ray3D& ray, double& t) const;
    // The infinite line through p1 and p2.
    bool IntersectLine(const Vector3& p1, const Vector3& p2, Vector3& out) const;
    // A crossing whose squared distance from the nearer end is below `minimumSquaredOffset` does not count.
    bool IntersectSegment(const Vector3& p1, const Vector3& p2, Vector3& out, double minimumSquaredOffset) const;

    Vector3 normal;
    float d = 0;
    Vector3 point; // on the plane
};
