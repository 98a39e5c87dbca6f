/*
 * Checks each request against the current level, then hands it to whichever store the table has:
 * the file format's callbacks, the run storage, or plain memory that is copied.
 * NiInstallRowFunctions puts a matching pair of these functions into the table, and the
 * whole-level calls go through that pair. Elements are counted in row order, so a request may run
 * on over several rows.
 */
#include "PlugIns/Raster/Tables/Rows.h"

#include "PlugIns/Raster/Tables/RunTables.h"
#include "PlugIns/Raster/Tables/Runs.h"

#include <cstring>

namespace {

bool HoldsRuns(const NiTable* table)
{
    return table->dataType == NiDataType::RGBA8Run;
}

// The position is tested before it becomes an index, so that x = width is not taken for the start
// of the next row. Even a count of 0 needs a position inside. In a level 4 wide and 2 high, 5
// elements from (3, 0) fit, as 3 + 5 = 8, but 6 do not.
bool Contains(const NiTable* table, NiPosition position, int64_t count)
{
    const NiExtent extent = NiTableLevelExtent(table);
    return position.x >= 0 && position.x < extent.width && position.y >= 0 && position.y < extent.height &&
           count >= 0 && count <= INT32_MAX && extent.IndexOf(position) + count <= extent.Area();
}

// Negative where a count is.
int64_t PixelsIn(const NiTable* table, const void* buffer, int32_t count)
{
    // Runs are written by the number of runs, so their pixels must be added up to see whether they
    // fit.
    return HoldsRuns(table) && count > 0 ? NiPixelsInRuns({static_cast<const NiRGBA8Run*>(buffer), size_t(count)})
                                         : count;
}

template<class Buffer>
NiStatus NiNullRowFn(NiTable*, NiPosition, int32_t, int32_t& done, Buffer*)
{
    done = 0;
    return NI_OK;
}

} // namespace

NiStatus NiRowRead2D(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer)
{
    done = 0;
    if (!Contains(table, position, count))
        return TABLE_ERROR | INVALID_ARGUMENT;
    if (table->IsFile())
        return table->formatGet(table, position, count, done, buffer);
    if (HoldsRuns(table))
        return NiRunRowRead(table, position, count, done, static_cast<NiRGBA8Run*>(buffer));
    std::memmove(buffer, NiTableElemAddr(table, position), size_t(count) * table->elemSize);
    done = count;
    return NI_OK;
}

NiStatus NiRowWrite2D(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer)
{
    done = 0;
    if (!Contains(table, position, PixelsIn(table, buffer, count)))
        return TABLE_ERROR | INVALID_ARGUMENT;
    if (table->IsFile()) {
        // Set before the put, so that a put that fails partway still leaves the table marked.
        table->Set(NiTable::dirty);
        return table->formatPut(table, position, count, done, buffer);
    }
    if (HoldsRuns(table))
        return NiRunRowWrite(table, position, count, done, static_cast<const NiRGBA8Run*>(buffer));
    std::memmove(NiTableElemAddr(table, position), buffer, size_t(count) * table->elemSize);
    done = count;
    return NI_OK;
}

NiStatus NiRowRead1D(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer)
{
    return NiRowRead2D(table, {position.x, 0}, count, done, buffer);
}

NiStatus NiRowWrite1D(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer)
{
    return NiRowWrite2D(table, {position.x, 0}, count, done, buffer);
}

void NiInstallRowFunctions(NiTable* table)
{
    const bool isRow = table->dimsMinus1 == 0;
    table->rowRead = table->IsEmpty() ? NiNullRowFn<void> : isRow ? NiRowRead1D : NiRowRead2D;
    table->rowWrite = table->IsEmpty() ? NiNullRowFn<const void> : isRow ? NiRowWrite1D : NiRowWrite2D;
}

// An empty table succeeds with nothing read, because the row function installed for it does not
// check the position.
NiStatus NiReadLevel(NiTable* table, void* elements)
{
    int32_t done;
    return table->rowRead(table, {}, int32_t(NiTableLevelExtent(table).Area()), done, elements);
}

NiStatus NiWriteLevel(NiTable* table, const void* elements)
{
    int32_t done;
    return table->rowWrite(table, {}, int32_t(NiTableLevelExtent(table).Area()), done, elements);
}
