/*
 * Describes one cubic piece of a contour by two control points and an end. The fourth point, the
 * start, is the anchor before it, and methods that need the whole curve take it as `start` or read
 * it from the contour. Moving an anchor therefore reshapes the segment after it too, and a caller
 * that passes the wrong start gets a different curve.
 */
#pragma once

#include "App/Geometry/Contour/Segment2D.h"
#include "App/System/Pooled.h"

// A cubic from the anchor before it.
class BezierSegment2D final : public Pooled<BezierSegment2D, 500, 3000, Segment2D> {
public:
    BezierSegment2D() = default;
    BezierSegment2D(const Point2D& control1, const Point2D& control2, const Point2D& end, uint32_t flags = 0)
        : control1(control1),
          control2(control2),
          end(end)
    {
        // Set in the body, because a member of a base class cannot stand in the initializer list.
        this->flags = flags;
    }
    // Drops curve.p0, so the anchor before the new segment has to be that point.
    explicit BezierSegment2D(const Bezier2D& curve, uint32_t flags = 0)
        : BezierSegment2D(curve.p1, curve.p2, curve.p3, flags)
    {
    }

    int GetType() const override { return kTypeBezierSegment2D; }

    BezierSegment2D* NewEmpty() const override;
    BezierSegment2D* Clone() const override;
    BezierSegment2D* Duplicate() const override;
    // Takes the start because it becomes the end of the new segment.
    BezierSegment2D* Reversed(const Point2D& start) const override;

    // 0 and 1 are the control points, 2 is the end.
    const Point2D& GetPoint(int index) const override;
    Point2D& GetPoint(int index) override;
    const Point2D& GetEndPoint() const override { return end; }
    Point2D& GetEndPoint() override { return end; }
    Point2D GetMaxCorner() const override;
    Point2D GetMinCorner() const override;

    void CopyFrom(const Segment2D& other) override;
    void Offset(const Point2D& vector) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(void* context, PointCallback callback) override;
    void Transform(const Matrix4& matrix) override;

    int SplitAt(const Point2D& start, float t, Segment2D*& first, Segment2D*& second) const override;
    int SplitHalf(const Point2D& start, Segment2D*& first, Segment2D*& second) const override;

    Point2D PointAt(const Point2D& start, float t) const override;
    double Length(const Point2D& start) const override;
    double BendMeasure(const Point2D& start) const override;
    Point2D StartTangent(const Point2D& start) const override;
    // The start is not used: control2 and the end settle this tangent.
    Point2D EndTangent(const Point2D& start) const override;

    int FlattenInto(Path2D& contour, int pieces) const override;
    int AppendMonotonicPieces(Path2D& contour, int side) const override;
    int CrossingAt(const Point2D& start, const Point2D& point) const override;
    // The parameters are set only when the answer is true.
    bool Intersect(const Point2D& start, const Point2D& otherStart, const Segment2D& other, float& tThis,
                   float& tOther) const override;

    void WritePS(PathOutput& output) const override;
    int WriteText(std::ostream& stream) const override;

    // The control points are positions like the end, not distances from an anchor, so Offset has
    // to move all three.
    Point2D control1;
    Point2D control2;
    Point2D end;
};
