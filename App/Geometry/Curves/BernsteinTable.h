#pragma once

#include "App/Geometry/Fixed.h"

// A cubic of the parameter in steps of a 64th; between them it is interpolated.
class BernsteinTable {
public:
    static constexpr int kSteps = 64;

    // `values` answers the cubic times 64^3 at a whole step.
    template<class Cubic>
    constexpr explicit BernsteinTable(Cubic cubic)
    {
        constexpr int kUnit = kFractOne / (kSteps * kSteps * kSteps);
        for (int i = 0; i <= kSteps; i++)
            entries[i] = cubic(i, kSteps - i) * kUnit;
        entries[kSteps + 1] = entries[kSteps];
    }

    constexpr Fract AtStep(int step) const { return entries[step]; }
    constexpr Fract At(Fract t) const
    {
        constexpr int kFractionBits = 24;
        const Fract* entry = &entries[t >> kFractionBits];
        const Fract fraction = (t & ((1 << kFractionBits) - 1)) << (30 - kFractionBits);
        return entry[0] + MultiplyFract(entry[1] - entry[0], fraction);
    }

private:
    Fract entries[kSteps + 2] = {};
};

// The weights of the four control points, and of the last two together.
inline constexpr BernsteinTable kWeight0([](int, int s) { return s * s * s; });
inline constexpr BernsteinTable kWeight1([](int t, int s) { return 3 * s * s * t; });
inline constexpr BernsteinTable kWeight2([](int t, int s) { return 3 * s * t * t; });
inline constexpr BernsteinTable kWeight3([](int t, int) { return t * t * t; });
inline constexpr BernsteinTable kWeight23([](int t, int s) { return t * t * (t + 3 * s); });
