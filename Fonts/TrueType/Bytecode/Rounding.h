/*
 * Holds the rounding mode of the interpreter with its parameters, and applies it to 26.6
 * distances.
 */
#pragma once

#include "Fonts/TrueType/Scaler/ScalerArithmetic.h"

enum class RoundingMode { halfGrid, grid, doubleGrid, downToGrid, upToGrid, off, super, super45 };

// How distances are rounded. Every mode works on the magnitude, and keeps the sign.
class RoundState {
public:
    // Left implicit so that a bare mode can be assigned or passed. Assigning one also puts period,
    // phase and threshold back to their defaults.
    RoundState(RoundingMode mode = RoundingMode::grid) : mode(mode) {}
    void SetSuperRoundState(RoundingMode superMode, uint8_t argument);

    RoundingMode Mode() const { return mode; }

    F26Dot6 Round(F26Dot6 distance, F26Dot6 compensation) const
    {
        const F26Dot6 magnitude = (distance < 0 ? -distance : distance) + compensation;
        // Rounding to the grid is done in place and spares the call; it gives what RoundMagnitude
        // would. A distance of -40 without compensation becomes 40, then 64, then -64.
        const F26Dot6 rounded =
            mode == RoundingMode::grid ? std::max(RoundToPixel(magnitude), 0) : RoundMagnitude(magnitude);
        return distance < 0 ? -rounded : rounded;
    }

private:
    F26Dot6 RoundMagnitude(F26Dot6 magnitude) const;

    RoundingMode mode;
    int16_t period = kPixel, phase = 0, threshold = 0; // 26.6
    FontFract diagonalPeriod = kFontFractOne;
};
