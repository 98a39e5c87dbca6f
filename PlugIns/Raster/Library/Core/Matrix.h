#pragma once

#include "PlugIns/Raster/Library/Core/Vector.h"

#include <optional>

// Points are rows, multiplied from the left; the translation is the last row. Starts as the identity.
struct NiMatrix {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    float* operator[](int row) { return m[row]; }
    const float* operator[](int row) const { return m[row]; }
    bool operator==(const NiMatrix&) const = default;
};

constexpr NiMatrix NiMatIdentity()
{
    return {};
}

NiMatrix NiMatMultiply(const NiMatrix& a, const NiMatrix& b);
NiMatrix NiMatTranslate(const NiMatrix& m, const NiVector& offset); // m, then the translation
float NiMatDeterminant(const NiMatrix& m);
NiMatrix NiMatAdjoint(const NiMatrix& m);

// Nothing when the determinant is exactly 0.
std::optional<NiMatrix> NiMatInvert(const NiMatrix& m);
// Nothing when the determinant is negligible beside its own terms.
std::optional<NiMatrix> NiMatInvertAffine(const NiMatrix& m);

// What carries normals: the cofactors of the upper 3 x 3 part.
NiMatrix NiMatNormalXform(const NiMatrix& m);

// Puts the eye at the origin, looking along +z. INVALID_CAMERA_VIEW_VECTOR or INVALID_CAMERA_UP_VECTOR.
NiStatus NiMatLookAt(NiMatrix& out, const NiVector& eye, const NiVector& direction, const NiVector& up);

inline NiVector NiXformDir(const NiMatrix& m, const NiVector& v)
{
    const auto column = [&](int c) {
        return float(double(v.x) * m[0][c] + double(v.y) * m[1][c] + double(v.z) * m[2][c]);
    };
    return {column(0), column(1), column(2)};
}

// Divided by w unless that is 0.
inline NiVector NiXformPoint(const NiMatrix& m, const NiVector& p)
{
    const auto column = [&](int c) {
        return double(p.x) * m[0][c] + double(p.y) * m[1][c] + double(p.z) * m[2][c] + m[3][c];
    };
    const double w = column(3);
    if (w == 1 || w == 0)
        return {float(column(0)), float(column(1)), float(column(2))};
    return {float(column(0) / w), float(column(1) / w), float(column(2) / w)};
}

// Of unit length afterwards, or zero.
inline NiVector NiXformNormal(const NiMatrix& normalMatrix, const NiVector& normal)
{
    constexpr float kCloseToUnit = 1e-5f; // in the squared length
    const NiVector turned = NiXformDir(normalMatrix, normal);
    return std::abs(NiVecDot(turned, turned) - 1) <= kCloseToUnit ? turned : NiVecUnit(turned);
}
