#pragma once

#include "Graphics/Raster/ThinParts/OutlineCount.h"

// Counts the crossings that an outline has between two middles because of its corners: a wide one whose tip comes to
// lie there is no thin part. Only corners between straight lines are looked at.
class TipCount {
public:
    // Counts in the directions that have any to explain.
    explicit TipCount(const OutlineCount::Counts& unexplained)
        : countsRows(unexplained.inRows != 0),
          countsColumns(unexplained.inColumns != 0)
    {
    }

    void Add(const PVXSegment* segments, int32_t count);
    void Close();
    const OutlineCount::Counts& Crossings() const { return crossings; }

private:
    void AddLine(PVXPoint to);
    void AddCorner(PVXPoint before, PVXPoint corner, PVXPoint behind);

    const bool countsRows, countsColumns;
    OutlineCount::Counts crossings;
    PVXPoint start = {0, 0};
    PVXPoint afterStart = {0, 0}; // the end of the first line
    PVXPoint before = {0, 0};     // the start of the last line
    PVXPoint current = {0, 0};
    bool beginsWithLine = false;
    bool endsWithLine = false;
    bool isEmpty = true;
};
