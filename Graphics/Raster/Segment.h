#pragma once

#include "Graphics/Raster/Fixed.h"

enum PVXSegmentKind : int32_t {
    kMoveTo = 0,
    kLineTo = 1,
    kCurveTo = 2,   // three in a row: the two control points and the end
    kClosePath = 3, // its point is the start of the subpath
    kBorderTo = 4,  // closes an open subpath along the border of the device range; fills need it, nothing else does
};

// One step of a path, in device coordinates.
struct PVXSegment {
    Fixed x, y;
    int32_t kind;

    PVXPoint Point() const { return {x, y}; }
};

// What takes a path piece by piece: a path, a stroker, a dasher, or a client's own. Pieces may be cut anywhere,
// also between the points of a curve.
class PVXSegmentSink {
public:
    // False when the segments could not be taken; the caller then stops.
    virtual bool Add(const PVXSegment* segments, int32_t count) = 0;

protected:
    ~PVXSegmentSink() = default;
};
