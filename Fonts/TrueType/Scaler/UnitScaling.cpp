/*
 * Reduces the ratio of size to units per em and picks the method by what remains.
 */
#include "Fonts/TrueType/Scaler/UnitScaling.h"

#include <bit>

UnitScaling::UnitScaling(Fixed ppem, uint16_t unitsPerEm)
    : numerator(ppem),
      denominator(int64_t{unitsPerEm} * kFixedOne)
{
    constexpr int64_t kRoomForPixels = 0x2000000, kLargestSmallNumerator = 0x7FFF;
    // At 12 pixels and 2048 units, 786432 / 2^27 becomes 6 / 1024, then 384 / 1024: a shift by 10.
    // With 1000 units it is 384 / 500, a division.
    if (const int zeros = std::countr_zero(uint64_t(numerator | denominator)); zeros >= 2) {
        numerator >>= zeros - 1;
        denominator >>= zeros - 1;
    }
    if (numerator < kRoomForPixels)
        numerator *= kPixel;
    else
        denominator /= kPixel;

    if (numerator > kLargestSmallNumerator) {
        method = kByFactor;
        factor = SaturateToFixed(numerator * kFixedOne / denominator);
    } else if (std::has_single_bit(uint64_t(denominator))) {
        shift = std::countr_zero(uint64_t(denominator));
    } else {
        method = kByDivision;
    }
}
