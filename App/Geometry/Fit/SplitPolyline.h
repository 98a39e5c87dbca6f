#pragma once

#include "App/System/OwningList.h"

class Path2D;
class PathSet;
class SweepContour;

// Cuts the target at every point where it meets an outline of the set, all read as open polylines, and
// appends the pieces in order. To be run inside a FailureTrap.
void SplitPolylineAtCrossings(const PathSet& cuttingSet, const SweepContour& target, OwningList<Path2D>& pieces);
