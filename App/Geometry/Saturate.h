#pragma once

#include <cstdint>
#include <limits>

// The one way from floating point to integer: truncates toward zero, stops at the ends of the range
// and takes what is not a number for 0.
constexpr int32_t SaturatingInt(double value)
{
    constexpr double kLowest = std::numeric_limits<int32_t>::min();
    constexpr double kHighest = std::numeric_limits<int32_t>::max();
    if (value != value)
        return 0;
    if (value <= kLowest)
        return std::numeric_limits<int32_t>::min();
    if (value >= kHighest)
        return std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(value);
}
