#pragma once

#include "Graphics/Raster/Matrix.h"

#include <algorithm>
#include <cmath>

// For fills, in 16.16. Shapes that meet in a curve often divide it differently. Between their chords, up to this share
// of the pixels along it stays unpainted.
constexpr double kFillFlatness = kFixedOne / 512.0;

// How many equal steps of its parameter keep the lines through a curve within `flatness` of it.
inline int32_t CurveSteps(const PVXExactPoint c[4], double flatness)
{
    const double x1 = c[0].x - 2 * c[1].x + c[2].x, y1 = c[0].y - 2 * c[1].y + c[2].y;
    const double x2 = c[1].x - 2 * c[2].x + c[3].x, y2 = c[1].y - 2 * c[2].y + c[3].y;
    // The lines miss by at most 3/4 of the larger bend, divided by the square of the steps.
    const double bend = 0.75 * 0.75 * std::max(x1 * x1 + y1 * y1, x2 * x2 + y2 * y2) / (flatness * flatness);
    return bend <= 1 ? 1 : 1 + int32_t(std::sqrt(std::sqrt(float(bend))));
}

// Hands on the points of the curve after its start, the last one exactly.
template<class PointTaker>
void FlattenCurve(const PVXExactPoint c[4], int32_t steps, PointTaker&& take)
{
    using Pair = double __attribute__((vector_size(16))); // x and y take each step together
    const Pair p0 = {c[0].x, c[0].y}, p1 = {c[1].x, c[1].y}, p2 = {c[2].x, c[2].y}, p3 = {c[3].x, c[3].y};
    const double h = 1.0 / steps;
    const Pair cubic = (p3 - p0 + 3 * (p1 - p2)) * h * h * h;
    const Pair square = 3 * (p0 - 2 * p1 + p2) * h * h;
    Pair step = cubic + square + 3 * (p1 - p0) * h;
    Pair bend = 6 * cubic + 2 * square;
    Pair p = p0;
    for (int32_t i = 1; i < steps; ++i) {
        p += step;
        step += bend;
        bend += 6 * cubic;
        take({p[0], p[1]});
    }
    take(c[3]);
}

// Whether a coordinate of a curve never turns back on its way.
template<class Number>
bool GoesOneWay(Number p0, Number p1, Number p2, Number p3)
{
    return ((p0 <= p1) & (p1 <= p2) & (p2 <= p3)) | ((p0 >= p1) & (p1 >= p2) & (p2 >= p3));
}

// The values at which a coordinate of a curve turns back on its way, in their order. Returns how many there are.
inline int FindTurns(double p0, double p1, double p2, double p3, double turns[2])
{
    if (GoesOneWay(p0, p1, p2, p3))
        return 0;
    const double a = p3 - p0 + 3 * (p1 - p2), b = 2 * (p0 - 2 * p1 + p2), c = p1 - p0;
    const double square = b * b - 4 * a * c;
    if (square <= 0)
        return 0;
    const double q = -0.5 * (b + std::copysign(std::sqrt(square), b));
    const auto [first, second] = std::minmax({q / a, c / q});
    int count = 0;
    for (const double t : {first, second}) {
        const double s = 1 - t;
        if (t > 0 && t < 1)
            turns[count++] = s * s * s * p0 + 3 * s * t * (s * p1 + t * p2) + t * t * t * p3;
    }
    return count;
}
