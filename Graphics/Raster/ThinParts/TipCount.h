#pragma once

#include "Graphics/Raster/ThinParts/OutlineCount.h"

// Counts the crossings that an outline has because of its corners: the tip of a wide one may lie between two middles,
// and is no thin part. Only corners between straight lines are looked at.
class TipCount {
public:
    // Of the fill's pixels in the window, and in the directions that have crossings to explain.
    TipCount(const PVXRunArray& pixels, const PVXRect16& window, const SideCounts& unexplained)
        : pixels(pixels),
          window(window),
          countsRows(unexplained.inRows != 0),
          countsColumns(unexplained.inColumns != 0)
    {
    }

    void Add(const PVXSegment* segments, int32_t count);
    void Begin(PVXPoint point);
    void AddLine(PVXPoint to);
    void AddCurve(PVXPoint, PVXPoint, PVXPoint end);
    void Close();
    const SideCounts& Crossings() const { return crossings; }

private:
    void AddCorner(PVXPoint before, PVXPoint corner, PVXPoint behind);

    const PVXRunArray& pixels;
    const PVXRect16 window;
    const bool countsRows, countsColumns;
    SideCounts crossings;
    PVXPoint start = {0, 0};
    PVXPoint afterStart = {0, 0}; // the end of the first line
    PVXPoint before = {0, 0};     // the start of the last line
    PVXPoint current = {0, 0};
    bool beginsWithLine = false;
    bool endsWithLine = false;
    bool isEmpty = true;
};
