#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>

// Signed 16.16 numbers, and the points and rectangles of the raster library.
using Fixed = int32_t;

constexpr Fixed kFixedOne = 0x10000;
constexpr Fixed kFixedHalf = 0x8000;

struct PVXPoint {
    Fixed x, y;

    bool operator==(const PVXPoint&) const = default;
};

constexpr Fixed SaturateToFixed(int64_t value)
{
    return value > INT32_MAX ? INT32_MAX : value < INT32_MIN ? INT32_MIN : Fixed(value);
}

// The 16.16 product, truncated toward zero; one that does not fit becomes the nearest that does.
constexpr Fixed PVXFixMul(Fixed a, Fixed b)
{
    return SaturateToFixed(int64_t(a) * b / kFixedOne);
}

// The 16.16 quotient, truncated toward zero and saturated, also for a zero divisor.
constexpr Fixed PVXFixDiv(Fixed a, Fixed b)
{
    if (b == 0)
        return a < 0 ? INT32_MIN : INT32_MAX;
    return SaturateToFixed(int64_t(a) * kFixedOne / b);
}

// The value times 65536, truncated toward zero and saturated; not-a-number becomes 0.
constexpr Fixed FixedFromDouble(double value)
{
    const double scaled = value * kFixedOne;
    if (scaled >= INT32_MAX)
        return INT32_MAX;
    if (scaled <= INT32_MIN)
        return INT32_MIN;
    return scaled == scaled ? Fixed(scaled) : 0;
}

// A value that is in 1/65536 units already, rounded; it must fit.
constexpr Fixed FixedFromUnits(double units)
{
    constexpr int64_t kAboveZero = int64_t(1) << 32; // where cutting off rounds down
    return Fixed(int64_t(units + (double(kAboveZero) + 0.5)) - kAboveZero);
}

constexpr double FixedToDouble(Fixed value)
{
    return value * (1.0 / kFixedOne);
}

constexpr int32_t FixedFloor(Fixed value)
{
    return value >> 16;
}

constexpr int32_t FixedCeil(Fixed value)
{
    return int32_t((int64_t(value) + 0xFFFF) >> 16);
}

// x to the power y, through floating point; y exactly 1.0 returns x.
Fixed FixedPower(Fixed x, Fixed y);

// Whole device pixels.
struct PVXPoint16 {
    int16_t x, y;

    bool operator==(const PVXPoint16&) const = default;
};

// Device pixels from (x0, y0) up to, not including, (x1, y1).
struct PVXRect16 {
    int16_t x0, y0, x1, y1;

    int32_t Width() const { return x1 - x0; }
    int32_t Height() const { return y1 - y0; }
    bool IsEmpty() const { return x0 >= x1 || y0 >= y1; }
    bool Contains(const PVXRect16& r) const { return x0 <= r.x0 && y0 <= r.y0 && x1 >= r.x1 && y1 >= r.y1; }
    bool operator==(const PVXRect16&) const = default;
};

struct PVXRect {
    Fixed x0, y0, x1, y1;

    bool operator==(const PVXRect&) const = default;
};

// The range of device coordinates: what lies beyond is cut off.
constexpr int32_t kDeviceLimit = 32767;
constexpr PVXRect16 kWholePlane = {-kDeviceLimit, -kDeviceLimit, kDeviceLimit, kDeviceLimit};
constexpr PVXRect16 kNoPixels = {-kDeviceLimit, -kDeviceLimit, -kDeviceLimit, -kDeviceLimit};

// False, and kNoPixels, when nothing is left. `out` may be one of the two.
inline bool IntersectRects(const PVXRect16& a, const PVXRect16& b, PVXRect16& out)
{
    // All four sides at once: what is stored side by side is slow to be read as a whole, and it always is. With the far
    // sides inverted the larger of two counts everywhere.
    using Sides = int16_t __attribute__((vector_size(16)));
    using Halves = uint64_t __attribute__((vector_size(16)));
    constexpr Sides kFar = {0, 0, -1, -1};
    const auto sidesOf = [](const PVXRect16& rect) { return Sides(Halves{std::bit_cast<uint64_t>(rect), 0}) ^ kFar; };
    const Sides first = sidesOf(a), second = sidesOf(b);
    const Sides common = (first > second ? first : second) ^ kFar;
    const Sides opposite = Sides(Halves(common) >> 32);
    const bool isLeft = uint32_t(Halves(opposite > common)[0]) == UINT32_MAX;
    out = std::bit_cast<PVXRect16>(isLeft ? Halves(common)[0] : std::bit_cast<uint64_t>(kNoPixels));
    return isLeft;
}

inline bool RectsEqual(const PVXRect16& a, const PVXRect16& b)
{
    return a == b;
}
