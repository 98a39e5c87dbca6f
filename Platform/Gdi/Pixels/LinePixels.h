#pragma once

#include "Platform/Kernel/PixelRect.h"

#include <cstdlib>

// The pixels of a line, one for each step along its longer way, without the last point. Both directions have the same
// ones between the ends.
class LinePixels {
public:
    LinePixels(PixelPoint from, PixelPoint to)
        : from(from),
          isFlat(std::abs(to.x - from.x) >= std::abs(to.y - from.y)),
          stepX(to.x < from.x ? -1 : 1),
          stepY(to.y < from.y ? -1 : 1),
          length(isFlat ? std::abs(to.x - from.x) : std::abs(to.y - from.y)),
          sideways(isFlat ? std::abs(to.y - from.y) : std::abs(to.x - from.x)),
          rounding((isFlat ? stepX : stepY) > 0 ? length : length - 1)
    {
    }

    int32_t Count() const { return static_cast<int32_t>(length); }

    // Calls visit (x, y, number of the pixel) for the pixels that lie in the bounds.
    template<class Visit>
    void ForEachInside(const PixelRect& bounds, Visit visit) const
    {
        // The range of steps in which a coordinate that starts at `at` and goes `step` stays inside.
        const auto range = [](int64_t at, int32_t step, int32_t low, int32_t high) {
            return step > 0 ? Range{low - at, high - at} : Range{at - high + 1, at - low + 1};
        };
        const Range along =
            isFlat ? range(from.x, stepX, bounds.left, bounds.right) : range(from.y, stepY, bounds.top, bounds.bottom);
        const Range across =
            isFlat ? range(from.y, stepY, bounds.top, bounds.bottom) : range(from.x, stepX, bounds.left, bounds.right);
        const int64_t first = std::max({int64_t(0), along.first, FirstStepAt(across.first)});
        const int64_t end = std::min({length, along.end, FirstStepAt(across.end)});
        if (first >= end)
            return;
        int64_t side = (2 * first * sideways + rounding) / (2 * length);
        int64_t rest = (2 * first * sideways + rounding) % (2 * length);
        for (int64_t i = first; i < end; ++i) {
            const int32_t a = static_cast<int32_t>(i), b = static_cast<int32_t>(side);
            visit(from.x + stepX * (isFlat ? a : b), from.y + stepY * (isFlat ? b : a), a);
            rest += 2 * sideways;
            if (rest >= 2 * length) {
                rest -= 2 * length;
                ++side;
            }
        }
    }

private:
    struct Range {
        int64_t first, end;
    };

    // Where the line has gone that far to the side.
    int64_t FirstStepAt(int64_t side) const
    {
        if (side <= 0)
            return 0;
        if (side > sideways)
            return length;
        return (2 * length * side - rounding + 2 * sideways - 1) / (2 * sideways);
    }

    PixelPoint from;
    bool isFlat;
    int32_t stepX, stepY;
    int64_t length, sideways;
    int64_t rounding;
};
