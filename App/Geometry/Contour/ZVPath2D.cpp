/*
 * Gives contours a flat interface of static calls that check their arguments and leave the work to
 * other classes. Reads go through a KnotReader and edits through a Knots, each built for the one
 * call. Because the checks are joined by &&, a null contour or point is never dereferenced, and a
 * refused edit answers 0. What NewPath and Clone return goes back through DisposePath.
 */
#include "App/Geometry/Contour/ZVPath2D.h"

#include "App/Geometry/Contour/Knots.h"

namespace {

bool HasKnot(const Path2D* path, int32_t knot)
{
    // The null test has to come first, since KnotReader takes a reference. Calls guarded by this
    // function need no null test of their own.
    return path && KnotReader(*path).Has(knot);
}

void WriteCorners(const Rect2D& rect, Point2D* min, Point2D* max)
{
    *min = rect.MinCorner();
    *max = rect.MaxCorner();
}

} // namespace

Path2D* ZVPath2D::NewPath()
{
    return new Path2D;
}

void ZVPath2D::DisposePath(Path2D* path)
{
    delete path;
}

Path2D* ZVPath2D::Clone(const Path2D* path)
{
    return path ? path->Clone() : nullptr;
}

// --- Reading

int32_t ZVPath2D::CountPoints(const Path2D* path)
{
    // Knots are numbered from 0, so a last knot of 3 means four points.
    return path ? KnotReader(*path).Last() + 1 : 0;
}

void ZVPath2D::GetPoint(const Path2D* path, int32_t knot, Point2D* point)
{
    // When the knot is missing, `*point` keeps its old value; callers that cannot be sure of the
    // knot should set it beforehand.
    if (HasKnot(path, knot) && point)
        *point = KnotReader(*path).Anchor(knot);
}

void ZVPath2D::GetInHandle(const Path2D* path, int32_t knot, Point2D* point)
{
    if (HasKnot(path, knot) && point)
        *point = KnotReader(*path).InHandle(knot);
}

void ZVPath2D::GetOutHandle(const Path2D* path, int32_t knot, Point2D* point)
{
    if (HasKnot(path, knot) && point)
        *point = KnotReader(*path).OutHandle(knot);
}

void ZVPath2D::GetTightBounds(const Path2D* path, Point2D* min, Point2D* max)
{
    // Both corners are required: with either pointer null, neither is written.
    if (path && min && max)
        WriteCorners(path->GetExactBounds(), min, max);
}

void ZVPath2D::GetControlBounds(const Path2D* path, Point2D* min, Point2D* max)
{
    if (path && min && max)
        WriteCorners(path->GetBounds(), min, max);
}

// --- Moving

int32_t ZVPath2D::SetPoint(Path2D* path, int32_t knot, const Point2D* point)
{
    return HasKnot(path, knot) && point && Knots(*path).SetPoint(knot, *point);
}

int32_t ZVPath2D::SetInHandle(Path2D* path, int32_t knot, const Point2D* point)
{
    return HasKnot(path, knot) && point && Knots(*path).SetInHandle(knot, *point);
}

int32_t ZVPath2D::SetOutHandle(Path2D* path, int32_t knot, const Point2D* point)
{
    return HasKnot(path, knot) && point && Knots(*path).SetOutHandle(knot, *point);
}

// --- Adding and removing

int32_t ZVPath2D::AppendPoint(Path2D* path, const Point2D* point)
{
    return path && point && Knots(*path).AppendPoint(*point);
}

int32_t ZVPath2D::InsertPoint(Path2D* path, int32_t knot, const Point2D* point)
{
    // The index goes to Knots as given, without the HasKnot test that the other edits of a knot
    // make.
    return path && point && Knots(*path).InsertPoint(knot, *point);
}

int32_t ZVPath2D::DeletePoint(Path2D* path, int32_t knot)
{
    return HasKnot(path, knot) && Knots(*path).DeletePoint(knot);
}
