/*
 * Builds, copies and reverses outlines in space, and converts them from and to flat paths. New
 * knots go through AppendNew, which holds them until AppendKnot has taken them over or dropped
 * them. When memory runs out, the failure is passed up as 1 or null, and a half-built copy is
 * deleted on the way.
 */
#include "App/Scene/Paths/Path3D.h"

#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"

#include <memory>

namespace {

Vector3 InSpace(const Point2D& point)
{
    return {point.x, point.y, 0};
}

PathElem3D* NewKnot(const Segment2D& segment)
{
    const Vector3 end = InSpace(segment.GetEndPoint());
    if (segment.flags & kSegStraight)
        return new PathPoint3D(end, segment.flags);
    PathCurve3D* const knot = new PathCurve3D(InSpace(segment.GetPoint(0)), InSpace(segment.GetPoint(1)), end);
    if (knot)
        knot->flags |= segment.flags;
    return knot;
}

} // namespace

void Path3D::Clear()
{
    knots.DeleteAll();
    start = startHandle = endHandle = {};
    InvalidateBounds();
}

Path3D* Path3D::Clone() const
{
    std::unique_ptr<Path3D> copy(new Path3D(start));
    // The copy begins at the same start, so AppendPath adds no joint. It does not carry the two
    // handles over; they follow below.
    if (!copy || copy->knots.Reserve(knots.Count()) || copy->AppendPath(*this))
        return nullptr;
    copy->startHandle = startHandle;
    copy->endHandle = endHandle;
    return copy.release();
}

Path3D* Path3D::Reversed() const
{
    std::unique_ptr<Path3D> reversed(new Path3D(GetEndPoint()));
    if (!reversed || reversed->knots.Reserve(knots.Count()))
        return nullptr;
    // Knot i runs from anchor i to anchor i + 1, so reversed it must end at anchor i. Of three
    // knots, knot 2 comes first and ends at anchor 2.
    for (int32_t i = knots.Count() - 1; i >= 0; i--)
        if (reversed->AppendNew(knots[i]->Reversed(GetAnchor(i))))
            return nullptr;
    if (knots.Count() > 1) {
        reversed->startHandle = endHandle;
        reversed->endHandle = startHandle;
    }
    return reversed.release();
}

int Path3D::AppendKnot(PathElem3D* knot)
{
    // Success is answered here although the knot is gone, so a caller must not touch it after an
    // answer of 0.
    if (knot->GetEndPoint() == GetEndPoint()) {
        delete knot;
        return 0;
    }
    if (knots.Append(knot))
        return 1;
    if (knot->flags & kSegNoStroke)
        flags |= kPathHasNoStroke;
    InvalidateBounds();
    return 0;
}

int Path3D::AppendNew(PathElem3D* knot)
{
    std::unique_ptr<PathElem3D> owned(knot);
    if (!owned || AppendKnot(knot))
        return 1;
    // By now the list owns the knot or AppendKnot has deleted it; keeping it would delete it
    // twice.
    owned.release();
    return 0;
}

static PathElem3D* WithMarks(PathElem3D* knot, uint32_t marks)
{
    if (knot)
        knot->flags |= marks;
    return knot;
}

int Path3D::AppendLine(const Vector3& end, uint32_t marks)
{
    return AppendNew(WithMarks(new PathPoint3D(end), marks));
}

int Path3D::AppendCurve(const Vector3& handle1, const Vector3& handle2, const Vector3& end, uint32_t marks)
{
    return AppendNew(WithMarks(new PathCurve3D(handle1, handle2, end), marks));
}

int Path3D::AppendPath(const Path3D& other)
{
    const int32_t count = other.knots.Count(); // the other path may be this one
    if (GetEndPoint() != other.start && AppendLine(other.start))
        return 1;
    for (int32_t i = 0; i < count; i++)
        if (AppendNew(other.knots[i]->Clone()))
            return 1;
    return 0;
}

void Path3D::TakeKnots(Path3D& other)
{
    // The other path must not be this one, whose knots are deleted here.
    Clear();
    knots.Clear();
    knots.TakeOver(other.knots);
    // The other list has to let go before `other.Clear()`, which would otherwise delete the knots
    // just taken.
    other.knots.Detach();
    start = other.start;
    startHandle = other.startHandle;
    endHandle = other.endHandle;
    flags |= other.flags & kPathHasNoStroke;
    other.Clear();
}

int Path3D::FromPath2D(const Path2D& contour)
{
    start = InSpace(contour.start);
    startHandle = InSpace(contour.startHandle);
    endHandle = InSpace(contour.endHandle);
    // This also marks the bounds as invalid. AppendKnot sets kPathHasNoStroke again if a segment
    // asks for it.
    flags = 0;
    for (const Segment2D* segment : contour.segments)
        if (AppendNew(NewKnot(*segment)))
            return 1;
    return 0;
}

int Path3D::ToPath2D(Path2D& contour) const
{
    contour.start = Point2DFromPoint3D(start);
    contour.flags &= ~kPathAnyBoundsValid;
    if (contour.segments.Reserve(knots.Count()))
        return 1;
    for (const PathElem3D* knot : knots)
        if (contour.AppendNew(knot->To2D()))
            return 1;
    return 0;
}
