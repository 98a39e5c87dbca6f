/*
 * Implements the straight outline element, which stores only its end point. Halving and the
 * crossing test take the start from the caller. Clone and To2D pass the flags on, while Reversed
 * and Split do not.
 */
#include "App/Geometry/Curves/PathPoint3D.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/PathOutput.h"

PathPoint3D* PathPoint3D::New() const
{
    return new PathPoint3D;
}

PathPoint3D* PathPoint3D::Clone() const
{
    PathPoint3D* const copy = new PathPoint3D(point);
    if (copy)
        copy->flags = flags;
    return copy;
}

PathPoint3D* PathPoint3D::Reversed(const Vector3& start) const
{
    // The old start becomes the end, so the caller must start the result at the old end.
    return new PathPoint3D(start);
}

Segment2D* PathPoint3D::To2D() const
{
    return new LineSegment2D(Point2DFromPoint3D(point), flags);
}

void PathPoint3D::Translate(const Vector3& vector)
{
    point += vector;
}

void PathPoint3D::Transform(const Matrix4& matrix)
{
    point = TransformPoint3(point, matrix);
}

void PathPoint3D::Project(const Camera& camera)
{
    point = camera.Project(point);
}

int PathPoint3D::Split(const Vector3& start, PathElem3D*& first, PathElem3D*& second) const
{
    // The first half ends in the middle, where the second begins.
    return HandOutHalves(new PathPoint3D(Lerp(start, 0.5)), new PathPoint3D(point), first, second);
}

int PathPoint3D::CrossingAt(const Point2D& start, const Point2D& test) const
{
    return LineSegment2D(Point2DFromPoint3D(point)).CrossingAt(start, test);
}

void PathPoint3D::WriteLM(PathOutput& output) const
{
    output.LineTo(Point2DFromPoint3D(point), flags & kSegCorner);
}
