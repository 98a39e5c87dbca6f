#pragma once

#include "Graphics/Raster/Fixed.h"

#include <algorithm>

// Follows a line from row to row. Columns have 46 fraction bits, so that the way over the whole device range stays
// exact to far below what 16.16 points can tell.
constexpr int kColumnBits = 46;
constexpr int64_t kColumn = int64_t(1) << kColumnBits;
// More than the rounding of a whole line sums up to. Taken off before a column is decided, it keeps a line through the
// centre of a pixel on its exact side.
constexpr int64_t kRoundingSlack = int64_t(1) << 17;

struct LineStepper {
    int64_t x;    // at the height asked for
    int64_t step; // from there to one row below; means nothing for a line lower than a row

    // The line must go down; the height is 16.16 as its points are.
    LineStepper(PVXPoint from, PVXPoint to, int64_t height)
    {
        const double slope = (double(to.x) - from.x) / (double(to.y) - from.y);
        x = (int64_t(from.x) << (kColumnBits - 16)) +
            int64_t(double(height - from.y) * slope * double(int64_t(1) << (kColumnBits - 16)));
        step = int64_t(std::clamp(slope, -65536.0, 65536.0) * double(kColumn));
    }

    // The first pixel whose centre lies on the line or to its right.
    static int32_t FirstPixelFrom(int64_t x) { return int32_t((x + (kColumn / 2 - kRoundingSlack)) >> kColumnBits); }
    // The pixel that the line is in.
    static int32_t PixelAt(int64_t x) { return int32_t((x + kRoundingSlack) >> kColumnBits); }
};

// The first row whose pixel centres lie at this height or below.
inline int32_t FirstRowFrom(Fixed y)
{
    return int32_t((int64_t(y) + (kFixedHalf - 1)) >> 16);
}

// The height of a row's pixel centres.
inline int64_t CentreOfRow(int32_t row)
{
    return int64_t(row) * kFixedOne + kFixedHalf;
}
