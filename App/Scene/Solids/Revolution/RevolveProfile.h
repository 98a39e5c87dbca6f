#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"

// How contours lie to the axis of a revolution, the line x = axisX. All of this runs inside a FailureTrap.

// Moves ends that lie close to the axis onto it.
void SnapToAxis(Path2D& contour, float axisX);

// Of a contour that does not cross the axis, or only by a rounding error.
bool LiesLeftOfAxis(const Rect2D& bounds, float axisX);

// Makes a contour that lies on one side run so that its sweep faces outward: upward on the outside of the solid.
// A closed contour counts as an outer one when it runs clockwise, else as a hole.
void OrientOutward(Path2D& contour, float axisX);

// Cuts a contour that reaches beyond the axis on both sides into pieces that lie on one, each oriented outward.
// False, and no pieces, for any other contour.
bool SplitAtAxis(const Path2D& contour, float axisX, PtrListOfPath2D& pieces);

// The piece of a closed contour into whose area, between it and the axis, this one cuts a bay; null when this one
// bounds an area of its own.
const Path2D* FindPieceAroundBay(const Path2D& piece, const PtrListOfPath2D& pieces, float axisX);
