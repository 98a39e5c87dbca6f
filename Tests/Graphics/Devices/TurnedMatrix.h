/*
 * Builds a matrix that scales, turns by degrees and then moves by (tx, ty), computing in double
 * and narrowing to float last.
 */
#pragma once

#include "Graphics/PVX.h"

#include <cmath>
#include <numbers>

inline PVXMatrix TurnedMatrix(double scale, double degrees, double tx, double ty)
{
    const double angle = degrees * std::numbers::pi / 180, c = scale * std::cos(angle), s = scale * std::sin(angle);
    PVXMatrix matrix;
    PVXSetPVXMatrixFloat(matrix, {float(c), float(s), float(-s), float(c), float(tx), float(ty)});
    return matrix;
}
