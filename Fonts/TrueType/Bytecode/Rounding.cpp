/*
 * Unpacks the argument of the super rounding modes and rounds a magnitude in whichever mode is
 * set. SetSuperRoundState must have filled in period, phase and threshold before the two super
 * modes give their intended results; the others don't read them.
 */
#include "Fonts/TrueType/Bytecode/Rounding.h"

// Two bits choose the period, two the phase in quarters of it, and four the threshold in eighths.
void RoundState::SetSuperRoundState(RoundingMode superMode, uint8_t argument)
{
    constexpr int32_t kReserved = 999;
    constexpr F26Dot6 kPeriods[] = {kHalfPixel, kPixel, 2 * kPixel, kReserved};
    constexpr FontFract kDiagonalPeriods[] = {0x16A09E66, 0x2D413CCD, 0x5A82799A, kReserved};
    constexpr int kFractTo26Dot6 = 24;
    // Argument 0x48 splits into period code 1, phase 0 and threshold 8. In the super mode that is
    // a period of 64, a phase of 0 and a threshold of (4 * 64 + 4) >> 3 = 32, the same as rounding
    // to the grid.
    const int periodCode = argument >> 6, quarters = argument >> 4 & 3, eighths = argument & 15;

    mode = superMode;
    diagonalPeriod = kDiagonalPeriods[periodCode];
    period =
        int16_t(mode == RoundingMode::super ? kPeriods[periodCode] : ShiftRounding(diagonalPeriod, kFractTo26Dot6));
    phase = int16_t((quarters * period + 2) >> 2);
    // Threshold code 0 stands apart: one less than the period makes everything above a multiple go
    // up to the next.
    threshold = int16_t(eighths == 0 ? period - 1 : ((eighths - 4) * period + 4) >> 3);
}

F26Dot6 RoundState::RoundMagnitude(F26Dot6 magnitude) const
{
    // A negative compensation or phase can push the result below 0, which would turn the sign over
    // in Round; the least value allowed by the mode stands in for it.
    const auto orElse = [](F26Dot6 rounded, F26Dot6 least) { return rounded < 0 ? least : rounded; };
    switch (mode) {
    case RoundingMode::halfGrid:
        return orElse(FloorToPixel(magnitude) | kHalfPixel, kHalfPixel);
    case RoundingMode::grid:
        return orElse(RoundToPixel(magnitude), 0);
    case RoundingMode::doubleGrid:
        return orElse((magnitude + kHalfPixel / 2) & -kHalfPixel, 0);
    case RoundingMode::downToGrid:
        return orElse(FloorToPixel(magnitude), 0);
    case RoundingMode::upToGrid:
        return orElse(FloorToPixel(magnitude + kPixel - 1), 0);
    case RoundingMode::super:
        return orElse(phase + ((magnitude + threshold - phase) & -period), phase);
    case RoundingMode::super45: {
        // Diagonal periods aren't powers of two, so no mask can be used: the magnitude is divided
        // by the period, cut to a whole count and multiplied back.
        const F26Dot6 periods = FloorToPixel(FontFractDivide(magnitude + threshold - phase, diagonalPeriod));
        return orElse(phase + FontFractMultiply(periods, diagonalPeriod), phase);
    }
    case RoundingMode::off:
        break;
    }
    return orElse(magnitude, 0);
}
