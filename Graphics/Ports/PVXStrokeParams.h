#pragma once

#include "Graphics/Raster/Path.h"
#include "Graphics/Raster/Strokes/Stroker.h"

// How lines are drawn. The tools that turn a path into the outline of its stroke are made once, for the bottom
// state of a port; copies use those, and the dashes of their parent until they are given some of their own.
class PVXStrokeParams {
public:
    static constexpr Fixed kPlainMiterLimit = 10 * kFixedOne;

    explicit PVXStrokeParams(const PVXMemRecord* memory);
    PVXStrokeParams(const PVXStrokeParams& parent);
    PVXStrokeParams& operator=(const PVXStrokeParams&) = delete;
    ~PVXStrokeParams();

    // Values that make no sense become the nearest or the plain one.
    void SetLineWidth(Fixed width);
    void SetLineCap(int32_t cap);
    void SetLineJoin(int32_t join);
    void SetMiterLimit(Fixed limit);
    // Negative values are left out; no values: solid lines. False when there is no memory for them.
    bool SetLineDash(Fixed phase, int32_t count, const Fixed* values);

    void GetParams(Fixed* width, Fixed* phase, int32_t* count, const Fixed** dashes, int32_t* cap, int32_t* join,
                   Fixed* limit, uint32_t* adjust) const;
    // Grows the rectangle by what a miter can reach and returns that amount.
    Fixed OutsetByMiter(PVXRect& rectangle) const;
    // Replaces the path by the outline of its stroke. When that fails the path is empty.
    bool StrokePathInPlace(PVXPath& path, bool adjust) const;

    // The tools, each null when it could not be made. The outline path has the identity matrix.
    PVXPath* OutlinePath() const { return bottom->outline; }
    PVXPathStroker* Stroker() const { return bottom->stroker; }
    PVXPathDasher* Dasher() const { return bottom->dasher; }

    // What a pass over a path of that matrix starts from: all but the output, and no limit.
    PVXStrokeBlock StrokeBlock(const PVXMatrix& matrix) const;
    PVXDashBlock DashBlock(const PVXMatrix& matrix) const;

    Fixed lineWidth = kFixedOne;
    int32_t lineCap = kButtCap;
    int32_t lineJoin = kMiterJoin;
    Fixed miterLimit = kPlainMiterLimit;
    uint32_t strokeAdjust = 1;
    int32_t dashCount = 0;
    Fixed* dashArray = inlineDashes;
    Fixed dashPhase = 0;

private:
    static constexpr int32_t kInlineDashes = 10;

    void UseInlineDashes();
    bool ReplaceByOutline(PVXPath& path, const PVXMatrix& matrix, bool adjust) const;
    bool FeedDashes(PVXPath& path, const PVXMatrix& matrix) const;

    const PVXMemRecord* memory;
    const PVXStrokeParams* bottom = this;
    PVXPath* outline = nullptr;
    PVXPathStroker* stroker = nullptr;
    PVXPathDasher* dasher = nullptr;
    Fixed inlineDashes[kInlineDashes];
    int32_t dashCapacity = kInlineDashes;
    bool dashShared = false;
};
