#pragma once

#include "App/Geometry/Curves/Bezier1D.h"

#include <functional>

// How the offset pieces beside a corner are joined.
enum class OffsetJoin { kRound = 0, kBevel = 1, kMiter = 2 };

struct OffsetJoinSettings {
    OffsetJoin style = OffsetJoin::kRound;
    double miterLimit = 0;       // of the tip's distance from the offset ends, in units of the offset
    double miterCutFactor = 0;   // how far the sides of a longer miter run before they are cut, likewise
    bool joinTinyPieces = false; // keeps the turns of pieces too small to be offset
    // On the inner side of a corner the offset goes by way of the corner, so that the area beside it is whole where
    // the contour ends shortly behind.
    bool passInnerCorners = false;
};

struct OffsetInput {
    DCubic2D curve;
    bool startsContour = false;
    bool closesContour = false; // the contour ends on its start; the record has no curve of its own
};

struct OffsetOutput {
    DCubic2D curve;
    bool startsContour = false;
    bool startsCorner = false; // does not continue the piece before it smoothly
    bool isReversed = false;   // runs against the input, where that bends more tightly than the offset
};

// Fills in the next record, or answers false at the end.
using OffsetSource = std::function<bool(OffsetInput&)>;
using OffsetSink = std::function<void(const OffsetOutput&)>;

// Makes the curves that run beside the contours of the source: with y up to the right of them, or to the
// left for a negative distance. They stay within `tolerance` of their place, and within a tenth of the
// distance. A closed contour gives one that ends exactly on its start; a distance of 0 gives nothing.
void OffsetCurvePath(const OffsetSource& source, const OffsetSink& sink, double distance, double tolerance,
                     const OffsetJoinSettings& joins);
