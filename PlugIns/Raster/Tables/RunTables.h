#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Tables/Table.h"

// An RGBA8Run table in memory holds its runs one behind the other, with room for one a pixel. None is empty or crosses
// the end of a row; a count of 0 marks what has not been written.

struct NiRunIndex {
    int32_t lastRow = 0;      // the last whose start is known
    int64_t end = 0;          // the pixel behind the last that was transferred
    NiArray<size_t> rowStart; // bytes into the storage
};

// For storage that was just allocated.
NiStatus NiRunIndexNew(NiTable* table);

NiStatus NiRunRowRead(NiTable* table, NiPosition position, int32_t count, int32_t& done, NiRGBA8Run* buffer);
// Begins where a run begins, and not behind the end.
NiStatus NiRunRowWrite(NiTable* table, NiPosition position, int32_t count, int32_t& done, const NiRGBA8Run* buffer);
