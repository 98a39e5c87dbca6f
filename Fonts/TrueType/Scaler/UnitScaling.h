/*
 * Holds one scale as a fraction or a 16.16 factor and applies it to numbers or vectors. The
 * constructor settles the method once, and each call only branches on it.
 */
#pragma once

#include "Fonts/TrueType/Scaler/ScalerArithmetic.h"

// From the font's units to 26.6 pixels, by the cheapest method that is exact enough for the size.
class UnitScaling {
public:
    UnitScaling() = default;
    UnitScaling(Fixed ppem, uint16_t unitsPerEm);

    F26Dot6 operator()(int32_t units) const
    {
        if (method == kByShift)
            return ScaleByShift(units);
        return method == kByFactor ? ScaleByFactor(units) : ScaleByDivision(units);
    }
    ScalerVector operator()(ScalerVector units) const { return {(*this)(units.x), (*this)(units.y)}; }

private:
    enum Method { kByShift, kByDivision, kByFactor };

    // Halves go up, so -1.5 becomes -1, where ScaleByDivision gives -2. The product is 64 bits
    // wide because the numerator is.
    F26Dot6 ScaleByShift(int32_t units) const { return F26Dot6((units * numerator + (denominator >> 1)) >> shift); }
    F26Dot6 ScaleByDivision(int32_t units) const { return Divide64By32(units * numerator, int32_t(denominator)); }
    F26Dot6 ScaleByFactor(int32_t units) const { return FontFixedMultiply(units, factor); }

    Method method = kByShift;
    // Before a size is set, these turn every distance into 0.
    int64_t numerator = 0, denominator = 1;
    int shift = 0;
    Fixed factor = 0;
};
