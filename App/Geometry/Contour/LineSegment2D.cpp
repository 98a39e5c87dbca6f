/*
 * Implements the straight segment of a path, which stores its end but not its start. Whatever
 * depends on the start therefore takes it as an argument, and the caller must pass the end of the
 * segment before, or the path's own start. Copying, splitting and flattening create new segments,
 * while the moving and mapping methods change the end in place. The crossing and intersection
 * tests work directly on the line's equation.
 */
#include "App/Geometry/Contour/LineSegment2D.h"

#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/PathOutput.h"

#include <cmath>
#include <ostream>

namespace {

constexpr double kParallel = 1e-6; // of the cross product of two directions
// That value is the distance times the segment's length, so on a segment 10 long the limit is a
// distance of 0.001.
constexpr float kOnLine = 0.01f;   // of the value of the line's equation, which isn't a distance

} // namespace

LineSegment2D* LineSegment2D::NewEmpty() const
{
    return new LineSegment2D;
}

LineSegment2D* LineSegment2D::Clone() const
{
    return new LineSegment2D(end, flags);
}

LineSegment2D* LineSegment2D::Duplicate() const
{
    LineSegment2D* const copy = Clone();
    if (copy)
        copy->owner = owner;
    return copy;
}

LineSegment2D* LineSegment2D::Reversed(const Point2D& start) const
{
    // The old start becomes the new end; the caller has to pass the old end as the start from then
    // on.
    return new LineSegment2D(start, flags);
}

void LineSegment2D::CopyFrom(const Segment2D& other)
{
    end = other.GetEndPoint();
    flags = other.flags;
}

void LineSegment2D::Offset(const Point2D& vector)
{
    end += vector;
}

void LineSegment2D::Scale(const Point2D& factors)
{
    end = {end.x * factors.x, end.y * factors.y};
}

void LineSegment2D::MapPoints(void* context, PointCallback callback)
{
    // The callback reads a copy, so that writing the result cannot disturb its input.
    const Point2D from = end;
    callback(context, from, end);
}

void LineSegment2D::Transform(const Matrix4& matrix)
{
    end = TransformPoint2(end, matrix);
}

int LineSegment2D::SplitAt(const Point2D& start, float t, Segment2D*& first, Segment2D*& second) const
{
    // The first piece ends at a new point inside the line, so the end marks stay with the second
    // piece, which keeps the old end.
    return HandOutPieces(new LineSegment2D(PointAt(start, t), flags & ~(kSegEndMark1 | kSegEndMark2)), Clone(), first,
                         second);
}

int LineSegment2D::SplitHalf(const Point2D& start, Segment2D*& first, Segment2D*& second) const
{
    return SplitAt(start, 0.5f, first, second);
}

Point2D LineSegment2D::PointAt(const Point2D& start, float t) const
{
    return Interpolate(start, end, t);
}

double LineSegment2D::Length(const Point2D& start) const
{
    return (end - start).Length();
}

Point2D LineSegment2D::StartTangent(const Point2D& start) const
{
    return end - start;
}

Point2D LineSegment2D::EndTangent(const Point2D& start) const
{
    return end - start;
}

int LineSegment2D::FlattenInto(Path2D& contour, int) const
{
    return contour.AppendNew(Clone());
}

int LineSegment2D::AppendMonotonicPieces(Path2D& contour, int) const
{
    // Answers the number of pieces, so success is 1 here, whereas FlattenInto passes on the 0 of
    // AppendNew.
    return contour.AppendNew(Clone()) ? 0 : 1;
}

// Counts a crossing when the line passes to the right of the point at the point's height. From (0,
// 0) to (4, 4) with the point (1, 2), side is 4 - 8 = -4 on a rising line, which gives 1; for (3,
// 2) it is 4, which gives 0.
int LineSegment2D::CrossingAt(const Point2D& start, const Point2D& point) const
{
    if (start.y == end.y)
        return 0;
    if ((point.y < start.y && point.y < end.y) || (point.y > start.y && point.y > end.y))
        return 0;
    if (start.x < point.x && end.x < point.x)
        return 0;
    if (start.x > point.x && end.x > point.x)
        return 1;
    // Which side of the line the point lies on.
    const float side = static_cast<float>(Cross(end, start) + (static_cast<double>(end.y) - start.y) * point.x +
                                          (static_cast<double>(start.x) - end.x) * point.y);
    if (std::fabs(side) < kOnLine)
        return kOnSegment;
    return start.y < end.y ? side <= 0 : side > 0;
}

bool LineSegment2D::Intersect(const Point2D& start, const Point2D& otherStart, const Segment2D& other, float& tThis,
                              float& tOther) const
{
    const Point2D direction = end - start;
    // Only the end of the other segment is read, so it is taken as straight.
    const Point2D otherDirection = other.GetEndPoint() - otherStart;
    const Point2D between = otherStart - start;
    const double determinant = Cross(direction, otherDirection);
    if (std::fabs(determinant) < kParallel)
        return false;
    const double t = Cross(between, otherDirection) / determinant;
    const double u = Cross(between, direction) / determinant;
    // A start is left out and an end counts, so a hit on the joint of two consecutive segments is
    // reported for the first of them only.
    if (!(t > 0 && t <= 1 && u > 0 && u <= 1))
        return false;
    tThis = static_cast<float>(t);
    tOther = static_cast<float>(u);
    return true;
}

void LineSegment2D::WritePS(PathOutput& output) const
{
    output.LineTo(end, flags & kSegCorner);
}

int LineSegment2D::WriteText(std::ostream& stream) const
{
    // A capital letter marks an end that is a corner.
    stream << end << (flags & kSegCorner ? " L\n" : " l\n");
    return 0;
}
