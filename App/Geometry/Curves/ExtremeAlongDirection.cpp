/*
 * Finds the smallest cross product with a direction in a run of samples whose products fall and
 * then rise. Short runs are walked from the start, longer ones bisected by the sign of the slope.
 * RefineExtreme then takes that result, with the same direction and samples, and estimates the
 * minimum between the samples.
 */
#include "App/Geometry/Curves/ExtremeAlongDirection.h"

#include "App/Geometry/FixedVectorMath.h"

namespace {

constexpr int kMostToRefine = 15;

// Needs at least one sample. Among equal smallest values the short walk goes on to the last, while
// the bisection stops at the first.
int FindExtreme(const FixedVector& direction, std::span<const FixedVector> samples)
{
    const auto valueAt = [&](int index) { return Cross(direction, samples[index]); };
    const auto slopeAt = [&](int index) { return Cross(direction, samples[index + 1] - samples[index]); };
    const int last = static_cast<int>(samples.size()) - 1;
    if (last + 1 < kMostToRefine) {
        int index = 0;
        for (Fixed value = valueAt(0); index < last; index++) {
            const Fixed next = valueAt(index + 1);
            if (next > value)
                break;
            value = next;
        }
        return index;
    }
    if (slopeAt(0) >= 0)
        return 0;
    if (slopeAt(last - 1) <= 0)
        return last;
    // The slope is negative at `falling` and not negative at `rising`. When they are neighbours,
    // the sample at `rising` ends the fall.
    int falling = 0;
    int rising = last - 1;
    while (rising - falling > 1) {
        const int middle = (falling + rising) / 2;
        (slopeAt(middle) < 0 ? falling : rising) = middle;
    }
    return rising;
}

bool GoOnTheSameWay(int32_t step, int32_t nextStep)
{
    return (step < 0 && nextStep < 0) || (step >= 0 && nextStep > 0);
}

} // namespace

Extreme ExtremeAlongDirection(const FixedVector& direction, std::span<const FixedVector> samples)
{
    const int index = FindExtreme(direction, samples);
    return {Cross(direction, samples[index]), index};
}

Fixed RefineExtreme(const FixedVector& direction, std::span<const FixedVector> samples, const Extreme& extreme)
{
    const int last = static_cast<int>(samples.size()) - 1;
    if (last + 1 > kMostToRefine || extreme.index == 0 || extreme.index == last)
        return extreme.value;
    const FixedVector* sample = &samples[extreme.index];
    const FixedVector step = sample[0] - sample[-1];
    const FixedVector nextStep = sample[1] - sample[0];
    if (!(direction.y < direction.x ? GoOnTheSameWay(step.x, nextStep.x) : GoOnTheSameWay(step.y, nextStep.y)))
        return extreme.value;

    // The lowest point of the parabola through the three values.
    const Fixed before = Cross(direction, sample[-1]);
    const int64_t fall = int64_t{extreme.value} - before;
    const int64_t rise = int64_t{Cross(direction, sample[1])} - extreme.value;
    // Without any slope the divisor below would be zero.
    if (fall == 0 && rise == 0)
        return extreme.value;
    // The parabola's slope at the earlier sample. For the values 4, 1, 2, fall is -3, rise 1 and
    // reach -5; the ratio is -5 / -8 = 0.625 and the result 4 - 3.125 = 0.875.
    const int64_t reach = 2 * fall - ((fall + rise) >> 1);
    const Fract ratio = DivideToFract(Saturated(reach), Saturated(2 * reach - (fall + rise)));
    return Saturated(before + int64_t{MultiplyFract(Saturated(reach), ratio)});
}
