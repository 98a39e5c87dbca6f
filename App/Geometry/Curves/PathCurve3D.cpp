/*
 * Implements a cubic outline element that holds its handles and end and gets its start from the
 * caller. Evaluation and halving build a temporary Bezier3D from that start, while flat output and
 * the crossing test drop z. Clone, Reversed and To2D pass the flags on; Split does not.
 */
#include "App/Geometry/Curves/PathCurve3D.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/PathOutput.h"

namespace {

// Leaves out p0, which an element does not store, and does not touch the flags.
void SetPoints(PathCurve3D& element, const Bezier3D& curve)
{
    element.handle1 = curve.p1;
    element.handle2 = curve.p2;
    element.end = curve.p3;
}

// Lets a null element through, so that callers can wrap an allocation directly.
PathCurve3D* WithFlags(PathCurve3D* element, uint32_t flags)
{
    if (element)
        element->flags = flags;
    return element;
}

} // namespace

PathCurve3D* PathCurve3D::New() const
{
    return new PathCurve3D;
}

PathCurve3D* PathCurve3D::Clone() const
{
    return WithFlags(new PathCurve3D(handle1, handle2, end), flags);
}

// The old start becomes the stored end and the handles change places. The caller must use the old
// end as the start of the result.
PathCurve3D* PathCurve3D::Reversed(const Vector3& start) const
{
    return WithFlags(new PathCurve3D(handle2, handle1, start), flags);
}

Segment2D* PathCurve3D::To2D() const
{
    return new BezierSegment2D(Point2DFromPoint3D(handle1), Point2DFromPoint3D(handle2), Point2DFromPoint3D(end),
                               flags);
}

// A cubic stays within the hull of its control points, so these bounds hold once the start is
// added, but they can be larger than the curve.
Vector3 PathCurve3D::GetMax() const
{
    return ComponentMax(ComponentMax(handle1, handle2), end);
}

Vector3 PathCurve3D::GetMin() const
{
    return ComponentMin(ComponentMin(handle1, handle2), end);
}

void PathCurve3D::Translate(const Vector3& vector)
{
    for (Vector3* point : {&handle1, &handle2, &end})
        *point += vector;
}

void PathCurve3D::Transform(const Matrix4& matrix)
{
    for (Vector3* point : {&handle1, &handle2, &end})
        *point = TransformPoint3(*point, matrix);
}

void PathCurve3D::Project(const Camera& camera)
{
    for (Vector3* point : {&handle1, &handle2, &end})
        *point = camera.Project(*point);
}

int PathCurve3D::Split(const Vector3& start, PathElem3D*& first, PathElem3D*& second) const
{
    // These temporaries have zero flags, and so do their clones. HandOutHalves takes ownership of
    // both clones.
    PathCurve3D half1, half2;
    SplitHalfFrom(start, half1, half2);
    return HandOutHalves(half1.Clone(), half2.Clone(), first, second);
}

Vector3 PathCurve3D::Lerp(const Vector3& start, double t) const
{
    return Bezier3D(start, handle1, handle2, end).PointAt(t);
}

int PathCurve3D::CrossingAt(const Point2D& start, const Point2D& point) const
{
    return BezierSegment2D(Point2DFromPoint3D(handle1), Point2DFromPoint3D(handle2), Point2DFromPoint3D(end))
        .CrossingAt(start, point);
}

void PathCurve3D::WriteLM(PathOutput& output) const
{
    output.CurveTo(Point2DFromPoint3D(handle1), Point2DFromPoint3D(handle2), Point2DFromPoint3D(end),
                   flags & kSegCorner);
}

void PathCurve3D::SplitHalfFrom(const Vector3& start, PathCurve3D& first, PathCurve3D& second) const
{
    Bezier3D half1, half2;
    Bezier3D(start, handle1, handle2, end).SplitHalf(half1, half2);
    SetPoints(first, half1);
    // Dropping the second half's p0 loses nothing, as it equals the end of the first half.
    SetPoints(second, half2);
}
