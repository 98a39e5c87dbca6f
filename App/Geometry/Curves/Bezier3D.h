#pragma once

#include "App/Geometry/Curves/Polynomial.h"
#include "App/Geometry/Vector3.h"

class CameraMapping;
class Plane;

// A cubic in space from p0 to p3 with the control points p1 and p2. The parameter runs from 0 to 1.
class Bezier3D {
public:
    Bezier3D() = default;
    Bezier3D(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3)
        : p0(p0),
          p1(p1),
          p2(p2),
          p3(p3)
    {
    }

    void SplitHalf(Bezier3D& first, Bezier3D& second) const;
    void SplitAt(double t, Bezier3D& first, Bezier3D& second) const;
    void Reverse();

    Vector3 PointAt(double t) const;
    Polynomial CoordinatePolynomial(int coordinate) const; // 0, 1, 2 for x, y, z

    // The parameters where the curve crosses the plane, unsorted; room for 3, answers their number. A
    // curve that lies in the plane does not cross it.
    int IntersectPlane(const Plane& plane, double* parameters) const;
    double ArcLength(double t0, double t1, double tolerance) const;

    // Draws the part in front of the camera's near plane. The curve, given in the world, moves to view space.
    void DrawThroughCamera(CameraMapping& mapping);

    // For SortArray: doubles in ascending order.
    static int CompareParams(const void* a, const void* b);

    bool operator==(const Bezier3D&) const = default;

    Vector3 p0;
    Vector3 p1;
    Vector3 p2;
    Vector3 p3;
};
