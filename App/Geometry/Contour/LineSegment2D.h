/*
 * Declares the straight segment of a path, for which the end point is the only geometry. It
 * answers the general segment interface by letting that one point stand for whatever point is
 * asked for, so callers need not tell lines from curves first.
 */
#pragma once

#include "App/Geometry/Contour/Segment2D.h"
#include "App/System/Pooled.h"

class LineSegment2D final : public Pooled<LineSegment2D, 100, 3000, Segment2D> {
public:
    LineSegment2D() { flags = kSegStraight; }
    /* The straight flag is added whatever the caller passes, so Clone can hand over its flags as
       they are. */
    explicit LineSegment2D(const Point2D& end, uint32_t moreFlags = 0) : end(end) { flags = kSegStraight | moreFlags; }

    int GetType() const override { return kTypeLineSegment2D; }

    LineSegment2D* NewEmpty() const override;
    LineSegment2D* Clone() const override;
    LineSegment2D* Duplicate() const override;
    LineSegment2D* Reversed(const Point2D& start) const override;

    /* The index does not matter. Path2D::AppendSegment relies on this when it compares points 0 to
       2 with the path's end to find segments without length. */
    const Point2D& GetPoint(int) const override { return end; }
    Point2D& GetPoint(int) override { return end; }
    const Point2D& GetEndPoint() const override { return end; }
    Point2D& GetEndPoint() override { return end; }
    /* Both corners cover the end alone; whoever collects bounds must add the start, as
       Path2D::GetBounds does. */
    Point2D GetMaxCorner() const override { return end; }
    Point2D GetMinCorner() const override { return end; }

    void CopyFrom(const Segment2D& other) override;
    void Offset(const Point2D& vector) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(void* context, PointCallback callback) override;
    void Transform(const Matrix4& matrix) override;

    int SplitAt(const Point2D& start, float t, Segment2D*& first, Segment2D*& second) const override;
    int SplitHalf(const Point2D& start, Segment2D*& first, Segment2D*& second) const override;

    Point2D PointAt(const Point2D& start, float t) const override;
    double Length(const Point2D& start) const override;
    double BendMeasure(const Point2D&) const override { return 0; }
    Point2D StartTangent(const Point2D& start) const override;
    Point2D EndTangent(const Point2D& start) const override;

    int FlattenInto(Path2D& contour, int pieces) const override;
    int AppendMonotonicPieces(Path2D& contour, int side) const override;
    int CrossingAt(const Point2D& start, const Point2D& point) const override;
    bool Intersect(const Point2D& start, const Point2D& otherStart, const Segment2D& other, float& tThis,
                   float& tOther) const override;

    void WritePS(PathOutput& output) const override;
    int WriteText(std::ostream& stream) const override;

    Point2D end;
};
