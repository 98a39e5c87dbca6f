#pragma once

#include "Graphics/Raster/Fixed.h"

// x' = a x + c y + tx, y' = b x + d y + ty.
struct PVXFixedMatrix {
    Fixed a, b, c, d, tx, ty;

    bool operator==(const PVXFixedMatrix&) const = default;
};

struct PVXFloatMatrix {
    float a, b, c, d, tx, ty;

    bool operator==(const PVXFloatMatrix&) const = default;
};

struct PVXExactPoint {
    double x, y;
};

inline PVXExactPoint Between(PVXExactPoint a, PVXExactPoint b, double t)
{
    return {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t};
}

// A matrix in the form that holds it: 16.16 values, or floats where those do not fit.
struct PVXMatrix {
    union {
        PVXFixedMatrix fixed;
        PVXFloatMatrix real;
    };
    // Maps the point in place, or as a vector (without the translation). False when the result does not fit
    // 16.16; the point is then the nearest that does.
    bool (*transform)(const PVXMatrix& matrix, PVXPoint& point, bool vector);
    int32_t isFloat;

    bool Map(PVXPoint& point) const { return transform(*this, point, false); }
    bool MapVector(PVXPoint& vector) const { return transform(*this, vector, true); }

    // The same without rounding and without a limit, in pixels.
    PVXExactPoint MapExactly(double x, double y) const;
    PVXExactPoint MapVectorExactly(double x, double y) const;

    // How much longer than in user space a line along one of its axes can be.
    double Scale() const;

    // The coefficients, whichever form holds them.
    double A() const { return isFloat ? real.a : FixedToDouble(fixed.a); }
    double B() const { return isFloat ? real.b : FixedToDouble(fixed.b); }
    double C() const { return isFloat ? real.c : FixedToDouble(fixed.c); }
    double D() const { return isFloat ? real.d : FixedToDouble(fixed.d); }
    double Tx() const { return isFloat ? real.tx : FixedToDouble(fixed.tx); }
    double Ty() const { return isFloat ? real.ty : FixedToDouble(fixed.ty); }
};

constexpr PVXFixedMatrix kIdentityFixedMatrix = {kFixedOne, 0, 0, kFixedOne, 0, 0};

// The library's identity matrix, usable after InitIdentityMatrix.
extern PVXMatrix gIdentityMatrix;
void InitIdentityMatrix();

void PVXSetPVXMatrix(PVXMatrix& matrix, const PVXFixedMatrix& values);
// Keeps 16.16 values when all six lie within +-32768.
void PVXSetPVXMatrixFloat(PVXMatrix& matrix, const PVXFloatMatrix& values);

// out = the given values first, then the matrix. `out` may be the matrix itself.
void PVXConcatFixedMatrix(const PVXMatrix& matrix, const PVXFixedMatrix& first, PVXMatrix& out);
void PVXConcatFloatMatrix(const PVXMatrix& matrix, const PVXFloatMatrix& first, PVXMatrix& out);
void PVXConcatMatrix(const PVXMatrix& matrix, const PVXMatrix& first, PVXMatrix& out);

// Applied before what the matrix does already.
void PVXTranslateMatrix(PVXMatrix& matrix, Fixed tx, Fixed ty);
void PVXTranslateMatrix(PVXMatrix& matrix, float tx, float ty);
void PVXScaleMatrix(PVXMatrix& matrix, Fixed sx, Fixed sy);
void PVXScaleMatrix(PVXMatrix& matrix, float sx, float sy);

// Applied after it.
void PVXMoveMatrix(PVXMatrix& matrix, double dx, double dy);

// False, and the matrix unchanged, when it is singular.
bool PVXInvertMatrix(PVXMatrix& matrix);

// False when the matrix is in float form.
bool PVXMatrixToFixedMatrix(const PVXMatrix& matrix, PVXFixedMatrix& out);

// The pixels that the corners of the mapped rectangle span; false when they leave the device range.
bool PVXMapInt16RectToBounds(const PVXRect16& rect, const PVXMatrix& matrix, PVXRect16& out);
