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

    // Gives two other curves the points of the halves.
    void SplitHalfFrom(const Vector3& start, PathCurve3D& first, PathCurve3D& second) const;

    Vector3 handle1;
    Vector3 handle2;
    Vector3 end;
};
