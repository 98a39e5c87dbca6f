#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"

// Links open pieces, end exactly to start, into closed contours, which it appends. Where several pieces go on,
// the sharpest turn to the right (y up) is taken; no piece is followed by its own reverse. Pieces that lead
// nowhere, and those that are closed already, are left out. Runs inside a FailureTrap.
void JoinOpenContours(const PtrList<Path2D>& pieces, PtrListOfPath2D& contours);
