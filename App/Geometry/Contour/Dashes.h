#pragma once

#include "App/System/OwningList.h"

#include <span>

class Path2D;

struct DashPattern {
    std::span<const float> lengths; // of dashes and gaps in turn; negative ones do not count
    float phase;                    // how far in the pattern a contour begins
};

// Cuts a contour into its dashes, where the graphics library has them when it strokes it: the dash across the start of
// a closed contour is one, and behind segments without a stroke the pattern begins anew. Answers false, with no
// dashes, when the contour stays unbroken, because there are no gaps or too many for anybody to see. Only inside a
// FailureTrap.
bool CutIntoDashes(const Path2D& contour, const DashPattern& pattern, OwningList<Path2D>& dashes);
