#pragma once

#include "App/Geometry/Matrix4.h"

// A matrix without its translation, as a stretch and then a turn. The stretch turns nothing by itself, along whichever
// axes it runs, so parts of the two lead evenly to the whole. A matrix that flattens has no turn.
struct StretchAndTurn {
    explicit StretchAndTurn(const Matrix4& matrix);

    Matrix4 Part(double share) const; // from nothing at 0 to the matrix at 1

    Matrix4 stretch;
    Vector3 turn;    // about this axis, by its length in degrees: at most half a circle
    Vector3 circles; // whole ones, made between the two. No matrix tells them; whoever knows of some sets them
};

Matrix4 TurnMatrix(const Vector3& turn);
Vector3 TurnOf(const Matrix4& rotation);
