/*
 * Describes a straight path segment by its end alone. The beginning is the end of the element
 * before it, so measuring, interpolating and asking for directions take that start as an argument,
 * and nothing about it is kept here.
 */
#pragma once

#include "App/Geometry/Curves/PathElem3D.h"
#include "App/System/Pooled.h"

// A straight line from the end of the element before it.
class PathPoint3D final : public Pooled<PathPoint3D, 100, 3000, PathElem3D> {
public:
    explicit PathPoint3D(const Vector3& point = {}, uint32_t moreFlags = 0) : point(point)
    {
        // The straight bit is set whatever moreFlags holds.
        flags = kSegStraight | moreFlags;
    }

    int GetType() const override { return kTypePathPoint3D; }

    PathPoint3D* New() const override;
    PathPoint3D* Clone() const override;
    PathPoint3D* Reversed(const Vector3& start) const override;
    Segment2D* To2D() const override;

    const Vector3& GetPoint(int) const override { return point; }
    Vector3& GetPoint(int) override { return point; }
    // Only the end counts here, so a box around the whole line must also take in the start.
    Vector3 GetMax() const override { return point; }
    Vector3 GetMin() const override { return point; }

    void Translate(const Vector3& vector) override;
    void Transform(const Matrix4& matrix) override;
    void Project(const Camera& camera) override;

    int Split(const Vector3& start, PathElem3D*& first, PathElem3D*& second) const override;
    Vector3 Lerp(const Vector3& start, double t) const override { return Interpolate(start, point, t); }
    float DistanceTo(const Vector3& start) const override { return static_cast<float>((point - start).Length()); }
    // Not normalised: it is as long as the line, and zero when start equals point.
    Vector3 StartDirection(const Vector3& start) const override { return point - start; }
    Vector3 EndDirection(const Vector3& start) const override { return point - start; }
    int CrossingAt(const Point2D& start, const Point2D& test) const override;
    void WriteLM(PathOutput& output) const override;

    Vector3 point;
};
