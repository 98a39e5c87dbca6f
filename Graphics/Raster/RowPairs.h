#pragma once

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/RunArray.h"

// Fills shapes that cross every row just twice, as circles and narrow bands do: the two places bound the span of the
// row, whatever the rule and in whatever order the edges come.
class RowPairs {
public:
    RowPairs(const EdgeTable& table, const PVXRect16& bounds);

    // Whether this is the quicker way, if it is one.
    bool Suits() const;
    // What it needs in scratch memory.
    size_t Room() const { return size_t(rowCount) * sizeof(Row); }
    // False, with nothing written, when some rows are crossed more often and others not at all.
    bool Fill(void* room, PVXRunArray& runs) const;

private:
    struct Row {
        int16_t columns[2];
        int16_t crossings;
    };

    bool Mark(const PVXEdge& edge, Row* row) const;

    const EdgeTable& table;
    const PVXRect16& bounds;
    const int32_t rowCount;
};
