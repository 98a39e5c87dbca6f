/*
 * Places points, boxes and lines against a plane by the sign and size of normal . p + d. SetPoint
 * derives d from the normal, so it has to run after the normal is final, as in both constructors.
 * The line and segment crossings first ask AlignedAxis whether the plane fixes one coordinate and
 * then solve in that coordinate alone.
 */
#include "App/Geometry/Plane.h"

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Ray3D.h"

namespace {

constexpr double kTooShortToNormalize = 0.001;
constexpr double kParallel = 0.005; // how much a line must rise above the plane to cross it

constexpr int kNoAxis = -1;

// The axis that the normal runs along.
int AlignedAxis(const Vector3& normal)
{
    if (normal.x == 0 && normal.y == 0)
        return 2;
    if (normal.x == 0 && normal.z == 0)
        return 1;
    if (normal.y == 0 && normal.z == 0)
        return 0;
    return kNoAxis;
}

} // namespace

Plane::Plane(const Vector3& normal, const Vector3& point) : normal(normal)
{
    SetPoint(point);
}

Plane::Plane(const Vector3& p1, const Vector3& p2, const Vector3& p3) : normal(Cross(p1 - p2, p1 - p3))
{
    // Points almost on one line keep their short normal, since dividing by its length would
    // magnify rounding errors.
    const double length = normal.Length();
    if (length > kTooShortToNormalize)
        normal = normal * (1 / length);
    SetPoint(p1);
}

void Plane::SetPoint(const Vector3& p)
{
    d = static_cast<float>(-Dot(normal, p));
    point = p;
}

bool Plane::BoxInFront(const BBox3D& box) const
{
    if (normal == Vector3())
        return false;
    const Vector3* corners = box.GetCorners();
    for (int i = 0; i < 8; i++)
        if (IsBehind(corners[i]))
            return false;
    return true;
}

bool Plane::SameNormal(const Plane& other) const
{
    for (int axis = 0; axis < 3; axis++)
        if (!(std::fabs(normal[axis] - other.normal[axis]) < kSamePoint))
            return false;
    return true;
}

bool Plane::IsFrontFacing(bool perspective) const
{
    return perspective ? Dot(normal, point) > 0 : normal.z > 0;
}

double Plane::SolveZ(double x, double y) const
{
    return normal.z == 0 ? 0 : -(normal.x * x + normal.y * y + d) / normal.z;
}

bool Plane::IntersectRay(const Ray3D& ray, double& t) const
{
    const double slope = Dot(normal, ray.direction);
    if (slope == 0)
        return false;
    // The length of the normal cancels out, and t counts in lengths of the direction; a negative t
    // lies behind the origin.
    t = -SignedDistance(ray.origin) / slope;
    return t >= 0;
}

bool Plane::IntersectLine(const Vector3& p1, const Vector3& p2, Vector3& out) const
{
    const int axis = AlignedAxis(normal);
    const double rise = axis == kNoAxis ? Dot(normal, p2 - p1) : static_cast<double>(p2[axis]) - p1[axis];
    if (!(std::fabs(rise) >= kParallel))
        return false;
    const double missing = axis == kNoAxis ? -SignedDistance(p1) : static_cast<double>(point[axis]) - p1[axis];
    out = Interpolate(p1, p2, missing / rise);
    // Interpolating may leave this coordinate slightly off; storing it puts the result exactly on
    // the plane.
    if (axis != kNoAxis)
        out[axis] = point[axis];
    return true;
}

bool Plane::IntersectSegment(const Vector3& p1, const Vector3& p2, Vector3& out, double minimumSquaredOffset) const
{
    const int axis = AlignedAxis(normal);
    double t;
    if (axis == kNoAxis) {
        const double rise = Dot(normal, p2 - p1);
        if (std::fabs(rise) < kParallel)
            return false;
        t = -SignedDistance(p1) / rise;
    } else {
        t = (static_cast<double>(point[axis]) - p1[axis]) / (static_cast<double>(p2[axis]) - p1[axis]);
    }
    // On an aligned plane a segment parallel to it divides by 0 above; the infinity or NaN fails
    // this test.
    if (!(t >= 0 && t <= 1))
        return false;

    // Counted from the nearer end, and without the coordinate that the plane fixes.
    const bool fromP1 = t < 0.5;
    const Vector3& nearer = fromP1 ? p1 : p2;
    const Vector3& farther = fromP1 ? p2 : p1;
    const double fraction = fromP1 ? t : 1 - t;
    double squaredOffset = 0;
    for (int i = 0; i < 3; i++) {
        const double offset = i == axis ? 0 : fraction * (static_cast<double>(farther[i]) - nearer[i]);
        squaredOffset += offset * offset;
    }
    // From (0, 0, 0) to (10, 0, 10) the plane z = 9 is met at t = 0.9. Counted from p2 the
    // fraction is 0.1, x moves by 1 and z is left out, so the squared offset is about 1 and a
    // minimum of 4 refuses it.
    if (squaredOffset < minimumSquaredOffset)
        return false;

    Vector3 crossing = Interpolate(nearer, farther, fraction);
    if (axis != kNoAxis)
        crossing[axis] = point[axis];
    // Stored only on success, and last, so out may be p1 or p2.
    out = crossing;
    return true;
}
