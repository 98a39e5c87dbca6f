#pragma once

#include "Graphics/Raster/Fixed.h"

#include <algorithm>

// Follows a line from row to row. Columns have 47 fraction bits, so that the way over the whole device range stays
// exact to far below what 16.16 points can tell.
constexpr int kColumnBits = 47;
constexpr int64_t kColumn = int64_t(1) << kColumnBits;
// More than the rounding of a whole line sums up to. It keeps a line through the centre of a pixel on its exact side.
constexpr int64_t kRoundingSlack = int64_t(1) << 18;
// Added to a place on a line, this makes its whole part the first pixel whose centre lies there or to the right.
constexpr int64_t kToFirstPixel = kColumn / 2 - kRoundingSlack;

struct LineStepper {
    int64_t x;    // at the height asked for
    int64_t step; // from there to one row below; means nothing for a line lower than a row

    // The line must go down; the height is 16.16 as its points are.
    LineStepper(PVXPoint from, PVXPoint to, int64_t height)
    {
        constexpr double kSteepest = 2 * kDeviceLimit;
        constexpr int kToColumnBits = kColumnBits - 16;
        const double slope = (double(to.x) - from.x) / (double(to.y) - from.y);
        x = (int64_t(from.x) << kToColumnBits) +
            int64_t(double(height - from.y) * slope * double(int64_t(1) << kToColumnBits));
        step = int64_t(std::clamp(slope, -kSteepest, kSteepest) * double(kColumn));
    }
};

// The row or column at a place that has been moved by kToFirstPixel, or simply the one that the place is in.
constexpr int32_t WholeColumn(int64_t x)
{
    return int32_t(x >> kColumnBits);
}

// A step may lead far away behind the last row of a line, where nobody looks.
constexpr int64_t Stepped(int64_t x, int64_t step)
{
    return int64_t(uint64_t(x) + uint64_t(step));
}

// The first row whose pixel centres lie at this height or below; for an x, the first column.
constexpr int32_t FirstCentreFrom(Fixed y)
{
    return int32_t((int64_t(y) + (kFixedHalf - 1)) >> 16);
}

// The height of a row's pixel centres.
constexpr int64_t CentreOfRow(int32_t row)
{
    return int64_t(row) * kFixedOne + kFixedHalf;
}
