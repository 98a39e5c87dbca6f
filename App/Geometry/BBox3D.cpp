/*
 * Keeps two descriptions of a box in step: min and max, and the eight corners. Growing the box
 * changes min and max and marks the corners stale, to be rebuilt by GetCorners; moving it goes the
 * other way, from the moved corners to min and max. After a rotation the corners therefore
 * describe the turned box and min and max its upright bounds. Equality and face planes go by the
 * corners, Overlaps and HitByRay by min and max.
 */
#include "App/Geometry/BBox3D.h"

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/Ray3D.h"
#include "App/Geometry/Rect2D.h"

#include <algorithm>

namespace {

constexpr double kRealOverlap = 0.001;

// Where the ray meets the face that the space's origin sees along one axis; 0 when the box spans the
// origin there.
bool EntryAlongAxis(const BBox3D& box, const Ray3D& ray, int axis, double& t)
{
    Vector3 normal;
    normal[axis] = 1;
    if (box.min[axis] > 0)
        return Plane(normal, box.min).IntersectRay(ray, t);
    if (box.max[axis] < 0)
        return Plane(normal, box.max).IntersectRay(ray, t);
    t = 0;
    return true;
}

bool EntryAlongZ(const BBox3D& box, const Ray3D& ray, double& t)
{
    const Vector3 normal(0, 0, 1);
    // Unlike the other axes, a box that spans 0 is not answered with 0 here. Its min face is tried
    // first, and its max face only if the ray misses that one.
    if (box.max.z < 0)
        return Plane(normal, box.max).IntersectRay(ray, t);
    if (Plane(normal, box.min).IntersectRay(ray, t))
        return true;
    return !(box.min.z > 0) && Plane(normal, box.max).IntersectRay(ray, t);
}

} // namespace

BBox3D::BBox3D(const Rect2D& rect) : min(rect.x0, rect.y0, 0), max(rect.x1, rect.y1, 0)
{
}

BBox3D::BBox3D(const Vector3& p, const Vector3& q) : BBox3D(p)
{
    Extend(q);
}

void BBox3D::SetPoint(const Vector3& p)
{
    min = max = p;
    cornersValid = false;
}

void BBox3D::Extend(const Vector3& p)
{
    min = ComponentMin(min, p);
    max = ComponentMax(max, p);
    cornersValid = false;
}

void BBox3D::Union(const BBox3D& other)
{
    const Vector3 otherMax = other.max; // `other` may be this box
    Extend(other.min);
    Extend(otherMax);
}

const Vector3* BBox3D::GetCorners() const
{
    if (!cornersValid)
        UpdateCorners();
    return corners;
}

void BBox3D::UpdateCorners() const
{
    // Corner 5 has bits 0 and 2 set, and so is (min.x, max.y, min.z).
    for (int i = 0; i < 8; i++)
        corners[i] = Vector3(i & 1 ? min.x : max.x, i & 2 ? min.y : max.y, i & 4 ? min.z : max.z);
    cornersValid = true;
}

void BBox3D::MinMaxFromCorners()
{
    // SetPoint and Extend mark the corners stale, though here they are the source. Without putting
    // the flag back, the next GetCorners would replace the turned corners by upright ones.
    const bool valid = cornersValid;
    SetPoint(corners[0]);
    for (int i = 1; i < 8; i++)
        Extend(corners[i]);
    cornersValid = valid;
}

void BBox3D::Transform(const Matrix4& matrix)
{
    // Called for its effect: stale corners must be rebuilt before they are moved.
    GetCorners();
    for (Vector3& corner : corners)
        corner = TransformPoint3(corner, matrix);
    MinMaxFromCorners();
}

void BBox3D::TransformColumn(const Matrix4& matrix)
{
    GetCorners();
    for (Vector3& corner : corners)
        corner = TransformPointColumn3(matrix, corner);
    MinMaxFromCorners();
}

void BBox3D::Offset(const Vector3& vector)
{
    GetCorners();
    for (Vector3& corner : corners)
        corner += vector;
    MinMaxFromCorners();
}

Vector3 BBox3D::GetCenter() const
{
    return Interpolate(min, max, 0.5);
}

bool BBox3D::Overlaps(const BBox3D& other) const
{
    // Boxes flat in the same plane do not overlap, as 0 + 0.001 < 0 fails; a flat box at z = 0
    // does overlap one from -1 to 1.
    for (int axis = 0; axis < 3; axis++)
        if (!(min[axis] + kRealOverlap < other.max[axis] && max[axis] - kRealOverlap > other.min[axis]))
            return false;
    return true;
}

bool operator==(const BBox3D& a, const BBox3D& b)
{
    return std::equal(a.GetCorners(), a.GetCorners() + 8, b.GetCorners());
}

bool BBox3D::NearlyEqual(const BBox3D& other) const
{
    return EqualWithin(other, kSamePoint);
}

bool BBox3D::EqualWithin(const BBox3D& other, float tolerance) const
{
    const Vector3* own = GetCorners();
    const Vector3* others = other.GetCorners();
    // The negated comparison makes a NaN count as a difference, as does a distance of exactly the
    // tolerance.
    for (int i = 0; i < 8; i++)
        for (int axis = 0; axis < 3; axis++)
            if (!(std::fabs(own[i][axis] - others[i][axis]) < tolerance))
                return false;
    return true;
}

void BBox3D::GetFacePlanes(Plane (&planes)[6]) const
{
    // The faces are max x, min x, max z, min z, min y and max y. In each triple a, b, c the cross
    // product of b - a and c - a points out of the box, so the order of the corners matters.
    constexpr int kFaces[6][3] = {{0, 2, 6}, {5, 7, 3}, {3, 2, 0}, {4, 6, 7}, {2, 3, 7}, {0, 4, 5}};
    const Vector3* c = GetCorners();
    for (int i = 0; i < 6; i++)
        planes[i] = Plane(c[kFaces[i][0]], c[kFaces[i][1]], c[kFaces[i][2]]);
}

bool BBox3D::HitByRay(const Ray3D& ray) const
{
    const auto spans = [this](const Vector3& p, int axis) { return min[axis] <= p[axis] && p[axis] <= max[axis]; };
    // Such a ray never crosses a plane of constant x or y, so its origin alone decides.
    if (ray.IsAlongZ())
        return spans(ray.origin, 0) && spans(ray.origin, 1);

    // A ray is inside the box only after it has passed the entry face of every axis. With tx = 4,
    // ty = 2 and tz = 3, the point at 4 is tested against the ranges of y and z.
    double tx, ty, tz;
    if (!EntryAlongAxis(*this, ray, 0, tx) || !EntryAlongAxis(*this, ray, 1, ty) || !EntryAlongZ(*this, ray, tz))
        return false;
    // The last face passed decides.
    if (tx > ty && tx > tz)
        return spans(ray.PointAt(tx), 1) && spans(ray.PointAt(tx), 2);
    if (tz >= ty)
        return spans(ray.PointAt(tz), 0) && spans(ray.PointAt(tz), 1);
    return spans(ray.PointAt(ty), 0) && spans(ray.PointAt(ty), 2);
}
