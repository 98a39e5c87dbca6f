#pragma once

class PathSet;
class Rect2D;
class SweepContour;

// How much of some bounds a region covers, as far as outlines that pass them tell.
enum Coverage { kCoversNothing, kCoversPart, kCoversAll };

// Where it is a part, `nearby`, otherwise empty, becomes a smaller region that covers the same of the bounds:
// outlines that pass them without the detours that they make far from there.
Coverage FindNearbyRegion(const PathSet& region, const Rect2D& bounds, PathSet& nearby);

// A new outline that encloses the same of the bounds, without the detours.
SweepContour* NewNearbyOutline(const SweepContour& outline, const Rect2D& bounds);
