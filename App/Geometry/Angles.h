#pragma once

#include <numbers>

// People and matrices count in degrees, the mathematical library in radians.

constexpr double ToDegrees(double radians)
{
    return radians * 180 / std::numbers::pi;
}

constexpr double ToRadians(double degrees)
{
    return degrees * (std::numbers::pi / 180);
}
