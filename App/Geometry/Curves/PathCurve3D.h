/*
 * Declares the curved kind of outline element, which owns two handles and an end point. Operations
 * on the whole curve receive its start as an argument, so a caller walking an outline must carry
 * the end of each element on to the next.
 */
#pragma once

#include "App/Geometry/Curves/PathElem3D.h"
#include "App/System/Pooled.h"

// A cubic from the end of the element before it.
class PathCurve3D final : public Pooled<PathCurve3D, 100, 500, PathElem3D> {
public:
    PathCurve3D() = default;
    PathCurve3D(const Vector3& handle1, const Vector3& handle2, const Vector3& end)
        : handle1(handle1),
          handle2(handle2),
          end(end)
    {
    }

    int GetType() const override { return kTypePathCurve3D; }

    PathCurve3D* New() const override;
    PathCurve3D* Clone() const override;
    PathCurve3D* Reversed(const Vector3& start) const override;
    Segment2D* To2D() const override;

    // An index other than 0 or 1 gives the end, so GetEndPoint's 2 works here.
    const Vector3& GetPoint(int index) const override { return index == 0 ? handle1 : index == 1 ? handle2 : end; }
    Vector3& GetPoint(int index) override { return index == 0 ? handle1 : index == 1 ? handle2 : end; }
    Vector3 GetMax() const override;
    Vector3 GetMin() const override;

    void Translate(const Vector3& vector) override;
    void Transform(const Matrix4& matrix) override;
    void Project(const Camera& camera) override;

    int Split(const Vector3& start, PathElem3D*& first, PathElem3D*& second) const override;
    Vector3 Lerp(const Vector3& start, double t) const override;
    float DistanceTo(const Vector3&) const override { return 0; }
    // Not normalized, and the zero vector when the handle lies on the start.
    Vector3 StartDirection(const Vector3& start) const override { return handle1 - start; }
    // The tangent at the end depends on the second handle alone, so the start is ignored.
    Vector3 EndDirection(const Vector3&) const override { return end - handle2; }
    int CrossingAt(const Point2D& start, const Point2D& point) const override;
    void WriteLM(PathOutput& output) const override;

    // Gives two other curves the points of the halves.
    void SplitHalfFrom(const Vector3& start, PathCurve3D& first, PathCurve3D& second) const;

    Vector3 handle1;
    Vector3 handle2;
    Vector3 end;
};
