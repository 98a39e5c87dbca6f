#pragma once

#include "PlugIns/Raster/Tables/Table.h"

// What a table's rowRead and rowWrite are. Elements that don't lie in the current level are an INVALID_ARGUMENT, so the
// formats and the run tables behind these see only sound requests.

NiStatus NiRowRead1D(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer);
NiStatus NiRowRead2D(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer);
NiStatus NiRowWrite1D(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer);
NiStatus NiRowWrite2D(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer);

// Those that suit the table's shape; an empty table's transfer nothing.
void NiInstallRowFunctions(NiTable* table);

// Whether the table's file is best gone through from the last row to the first.
inline bool NiRunsBackwards(const NiTable* table)
{
    return table->IsFile() && table->Has(NiTable::bottomUp) && !table->Has(NiTable::noFlip);
}

// All of the current level at once.
NiStatus NiReadLevel(NiTable* table, void* elements);
NiStatus NiWriteLevel(NiTable* table, const void* elements);
