#pragma once

#include "PlugIns/Raster/Tables/Table.h"

#include <algorithm>

struct NiMipLevel {
    size_t TexelCount() const { return size_t(width) * size_t(height); }
    NiMipLevel Halved() const { return {int16_t(std::max(width / 2, 1)), int16_t(std::max(height / 2, 1))}; }

    int16_t width = 0, height = 0;
    uint32_t offset = 0; // bytes from the first level
};

// The levels of a pyramid, which lie one behind the other. The offsets are those of the table's own storage: of the
// file, where it has one, whatever data type its rows are read as.
struct NiMipRecord {
    static constexpr int kMaxLevels = 15;

    // Sets the offsets and the byte size from the sides of the levels; false when they don't fit their words.
    bool LayOut(int32_t elementBytes);
    const NiMipLevel& Current() const { return level[currentLevel]; }

    int16_t levelCount = 0;
    int16_t baseSize = 0; // the side that footprints are measured against
    int32_t biasFixed = 0;
    uint32_t byteSize = 0;
    NiMipLevel level[kMaxLevels];

    // Files end before these.
    uint16_t blockCount = 0;
    int16_t faceWidth = 0;
    uint16_t elemBytes = 0;
    int32_t currentLevel = 0; // the one that rows are read from and written to
    float bias = 0;           // taken off the level of detail
};

// Null for a table without levels.
NiMipRecord* NiMipRecordOf(const NiTable* table);
NiStatus NfTableGetLevel(const NiTable* table, int32_t& level);
NiStatus NfTableSetLevel(NiTable* table, int32_t level);
NiStatus NfTableSetMipBias(NiTable* table, float bias);

// Describes level 0 of a new table; in memory the byte size leaves room for a whole pyramid.
NiStatus NiMipStartRecord(NiTable* table);
// Derives the fields that files don't hold.
void NiMipInitRecord(NiTable* table);
// Of one element in the table's storage.
int32_t NiMipElementBytes(const NiTable* table);
