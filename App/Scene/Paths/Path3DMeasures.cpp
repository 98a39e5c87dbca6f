#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Scene/Paths/Path3D.h"

namespace {

constexpr double kNoArea = 0.001;
constexpr int32_t kFewestKnotsForArea = 3;
constexpr float kBalancedShare = 0.00001f; // of the square of the extent

// Twice the areas that the polygon of anchors and handles shows along x, y and z.
Vector3 AreaVector(const Path3D& path)
{
    double sum[3] = {};
    Vector3 p = path.start;
    const auto goTo = [&](const Vector3& q) {
        for (int axis = 0; axis < 3; axis++) {
            const int a = (axis + 1) % 3, b = (axis + 2) % 3;
            sum[axis] += (static_cast<double>(p[a]) - q[a]) * (static_cast<double>(p[b]) + q[b]);
        }
        p = q;
    };
    for (const PathElem3D* knot : path.knots)
        for (int i = 0; i < 3; i++) // a straight knot answers its end each time, which adds nothing
            goTo(knot->GetPoint(i));
    goTo(path.start);
    return {static_cast<float>(sum[0]), static_cast<float>(sum[1]), static_cast<float>(sum[2])};
}

// Of those that the start forms with two anchors or handles in a row.
Vector3 LargestTriangle(const Path3D& path)
{
    Vector3 largest, side;
    for (const PathElem3D* knot : path.knots) {
        for (int i = 0; i < 3; i++) {
            const Vector3 next = knot->GetPoint(i) - path.start, triangle = Cross(side, next);
            if (triangle.Length() > largest.Length())
                largest = triangle;
            side = next;
        }
    }
    return largest;
}

} // namespace

const Vector3& Path3D::GetAnchor(int32_t index) const
{
    return index > 0 ? knots[index - 1]->GetEndPoint() : start;
}

Bezier3D Path3D::GetCurve(int32_t index) const
{
    const PathElem3D& knot = *knots[index];
    return {GetAnchor(index), knot.GetPoint(0), knot.GetPoint(1), knot.GetPoint(2)};
}

Vector3 Path3D::StartInHandle() const
{
    return IsClosed() ? knots[knots.Count() - 1]->GetPoint(1) : start + startHandle;
}

Vector3 Path3D::EndOutHandle() const
{
    if (!IsClosed())
        return GetEndPoint() + endHandle;
    return knots[0]->IsCurve() ? knots[0]->GetPoint(0) : start;
}

Vector3 Path3D::StartTangent() const
{
    return knots.IsEmpty() ? Vector3() : knots[0]->StartDirection(start);
}

Vector3 Path3D::EndTangent() const
{
    const int32_t last = knots.Count() - 1;
    return knots.IsEmpty() ? Vector3() : knots[last]->EndDirection(GetAnchor(last));
}

Vector3 Path3D::ComputeNormal() const
{
    // Where one or two knots enclose an area, the turn at the start says nothing sure: it may be smooth, or concave.
    Vector3 normal = AreaVector(*this);
    if (knots.Count() < kFewestKnotsForArea && !(IsClosed() && normal.Length() > kNoArea))
        normal = Cross(EndTangent(), StartTangent());
    BBox3D box;
    GetBounds(box);
    const float extent = (box.max - box.min).Length();
    if (normal.Length() < kBalancedShare * extent * extent) // the halves of a bow tie cancel out
        normal = LargestTriangle(*this);
    return Normalized(normal);
}

void Path3D::GetBounds(BBox3D& box) const
{
    if (!(flags & kPathBoundsValid)) {
        bounds.SetPoint(start);
        for (const PathElem3D* knot : knots) {
            bounds.Extend(knot->GetMax());
            bounds.Extend(knot->GetMin());
        }
        flags |= kPathBoundsValid;
    }
    box = bounds;
}

bool Path3D::ContainsPoint2D(const Point2D& point) const
{
    bool inside = false;
    Point2D from = Point2DFromPoint3D(start);
    for (const PathElem3D* knot : knots) {
        const auto flat = [knot](int index) { return Point2DFromPoint3D(knot->GetPoint(index)); };
        const Point2D end = flat(2);
        if (!(knot->flags & kSegStraight))
            inside ^= CrossesRay({from, flat(0), flat(1), end}, point);
        else if ((from.y > point.y) != (end.y > point.y)) // an anchor on the ray counts once
            inside ^= knot->CrossingAt(from, point) != 0;
        from = end;
    }
    return inside;
}
