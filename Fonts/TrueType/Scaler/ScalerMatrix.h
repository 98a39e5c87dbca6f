#pragma once

#include "Fonts/TrueType/Scaler/ScalerArithmetic.h"

// Points are rows: x' = x m[0][0] + y m[1][0]. The first two columns are 16.16; the last holds the perspective in
// 2.30, but for m[2][2] of a normalized matrix, which is 16.16.
struct ScalerMatrix {
    int32_t m[3][3] = {{kFixedOne, 0, 0}, {0, kFixedOne, 0}, {0, 0, kFixedOne}};

    bool IsNearIdentity() const;
    bool IsRotated() const { return m[0][1] != 0 || m[1][0] != 0; }
    bool IsPlainScale() const { return !IsRotated() && m[0][0] >= 0 && m[1][1] >= 0; }
    bool HasPerspective() const { return m[0][2] != 0 || m[1][2] != 0 || m[2][2] != kFixedOne; }

    ScalerVector TransformPoint(ScalerVector point) const;   // 26.6
    ScalerVector TransformVector(ScalerVector vector) const; // 16.16

    // Leaves the largest element at 1 and answers what it was: the size in pixels.
    Fixed NormalizeTransform();

    // These two put a component's matrix before this one.
    void ScaleMatrixRows(Fixed xScale, Fixed yScale);
    void ConcatComponentMatrix(const ScalerMatrix& component);
};

// Glyphs are hinted upright, at their size times the stretch; the rest of the matrix is applied afterwards.
struct TransformInfo {
    ScalerVector stretch = {kFixedOne, kFixedOne};
    bool isNearIdentity = true;
    bool isNear45Degrees = false;
    bool isRotated = false;
    bool scalesDiffer = false;

    bool IsStretched() const { return stretch != ScalerVector{kFixedOne, kFixedOne}; }
    ScalerVector Stretched(ScalerVector v) const
    {
        return {FontFixedMultiply(v.x, stretch.x), FontFixedMultiply(v.y, stretch.y)};
    }
    ScalerVector Unstretched(ScalerVector v) const; // nothing is left where a stretch is 0
};

TransformInfo ComputeTransformInfo(const ScalerMatrix& normalized);
