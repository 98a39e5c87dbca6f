#pragma once

#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/Segment.h"
#include "Graphics/Raster/Strokes/PenSight.h"

enum PVXLineCap : int32_t { kButtCap = 0, kRoundCap = 1, kSquareCap = 2 };
enum PVXLineJoin : int32_t { kMiterJoin = 0, kRoundJoin = 1, kBevelJoin = 2 };

constexpr Fixed kStrokeFlatness = 8192; // an eighth of a pixel

struct PVXStrokeBlock {
    Fixed lineWidth; // in user space, as the pen is
    int32_t cap;
    int32_t join;
    Fixed miterLimit;
    PVXMatrix matrix;       // from user to device space
    PVXRect16 limit;        // nothing beyond these pixels is needed
    PVXSegmentSink* output; // gets the outline, to be filled with kNonZero
    bool strokeAdjust;      // lines of one width look the same wherever they lie
    bool arcsAsCurves;      // round joins and caps come as curves, else as lines
    Fixed flatness;         // how far a flattened curve may lie from the true one, in device pixels
};

class PVXPathStroker;

// The table the strokers share; made at library start, before the first stroker. False when there is no memory.
bool PVXInitPathStroker();
void PVXCleanupPathStroker();

// Null when there is no memory.
PVXPathStroker* PVXNewPathStroker(const PVXMemRecord* memory);
void PVXDeletePathStroker(PVXPathStroker* stroker);

// A pass: begin, feed device segments through StrokerInput (stroker).Add, end. The block is copied.
bool PVXBeginStrokePath(PVXPathStroker* stroker, const PVXStrokeBlock& block);
bool PVXEndStrokePath(PVXPathStroker* stroker);
PVXSegmentSink* StrokerInput(PVXPathStroker* stroker);

struct PVXDashBlock {
    int32_t dashCount;
    const Fixed* dashes; // in user space, on and off in turn; must stay until the pass ends
    Fixed phase;
    PVXMatrix matrix;       // from user to device space
    PVXSegmentSink* output; // a stroker, or whatever takes the dashes as open subpaths
    Fixed flatness;         // as for the stroker
    PenSight sight = {};    // dashes that end outside may come longer than they are
    double closedGap = 0;   // gaps up to this length in user space disappear between the caps of their dashes
};

class PVXPathDasher;

// Null when there is no memory.
PVXPathDasher* PVXNewPathDasher(const PVXMemRecord* memory);
void PVXDeletePathDasher(PVXPathDasher* dasher);

// A pass, as for the stroker. Lengths that sum to 0 leave the path solid.
bool PVXBeginDashPath(PVXPathDasher* dasher, const PVXDashBlock& block);
bool PVXEndDashPath(PVXPathDasher* dasher);
PVXSegmentSink* DasherInput(PVXPathDasher* dasher);
