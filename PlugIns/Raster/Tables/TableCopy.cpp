/*
 * Copies elements, levels and depth record from one table to another of the same data type, with
 * either in memory or in a file. NiTableCopy first checks the pair, then gives the target the
 * source's shape, finishes the target and only then moves rows. Row copies work on the current
 * level, so for a target with levels currentLevel is stepped in both records and put back. Rows go
 * straight from or into a table's memory where the order allows it, and through a buffer
 * otherwise.
 */
#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Tables/MipRecord.h"
#include "PlugIns/Raster/Tables/Rows.h"

namespace {

// A source with levels may go into a target without: only its current level is copied then. The
// reverse is refused, since the levels would have no source.
NiStatus CheckCompatible(const NiTable* source, const NiTable* target)
{
    if (source->dimsMinus1 != target->dimsMinus1)
        return TABLES_DIFFERENT_SIZE;
    if (source->dimsMinus1 > 1)
        return DIMENSIONS_NOT_SUPPORTED;
    if (source->dataType != target->dataType)
        return CANT_CONVERT_DATA;
    return NiMipRecordOf(target) && !NiMipRecordOf(source) ? TABLE_NOT_MIPPED : NI_OK;
}

// Gives a table whose size has changed the storage for it, or leaves it empty.
NiStatus Refit(NiTable* table)
{
    const NiStatus status = NiTableAllocData(table);
    // With no storage the size must be 0, so that IsEmpty holds and nobody counts on elements.
    if (status)
        std::ranges::fill(table->size, 0);
    NiInstallRowFunctions(table);
    // Automatic and User are below the limit and left alone; for User the sampler would have to be
    // passed again, and it isn't at hand.
    if (!table->IsFile() && table->sampleType > NiSampleType::User)
        NfTableSetSample(table, table->sampleType);
    return status;
}

NiStatus NiTableCopyShape(const NiTable* source, NiTable* target)
{
    int32_t sizes[2] = {};
    bool fits = true;
    if (NiMipRecord* mip = NiMipRecordOf(target)) {
        NiMipRecord levels = *NiMipRecordOf(source);
        if (!levels.LayOut(NiMipElementBytes(target)))
            return TABLE_ERROR | NO_MEMORY;
        // Compared before the next line overwrites the target's old byte size. The source's levels
        // were laid out anew for the target's element size first.
        fits = levels.byteSize <= mip->byteSize;
        *mip = levels;
        NiTableGetDims(source, sizes);
    } else
        NiTableGetLevelDims(source, sizes);
    // Storage is kept only if the levels fit and the size is unchanged; otherwise Refit replaces
    // it.
    fits = fits && std::ranges::equal(sizes, target->size);

    if (source->extra.depth && target->extra.depth)
        *target->extra.depth = *source->extra.depth;
    NiTableSetDims(target, sizes);
    NiTableSetAspect(target, source->aspect);
    target->Set(source->flags & NiTable::contentFlags);
    return fits ? NI_OK : Refit(target);
}

// Whether to go from the last row to the first. A file that can't jump has its way.
NiStatus NiCopyNeedsFlip(const NiTable* source, const NiTable* target, bool& flip)
{
    const bool sourceBackwards = NiRunsBackwards(source), targetBackwards = NiRunsBackwards(target);
    const bool readsInOrder = source->Has(NiTable::sequentialRead);
    const bool writesInOrder = target->Has(NiTable::sequentialWrite);
    // Two tables that run the same way are both followed. If they differ, a side that must go in
    // order decides, and two such sides can't be served. A backwards source read in order thus
    // gives true, and a forward target that can jump is written from its last row.
    if (sourceBackwards == targetBackwards)
        flip = sourceBackwards;
    else if (readsInOrder && writesInOrder)
        return TABLE_ERROR | SEQUENTIAL_WRITE_ONLY;
    else if (readsInOrder)
        flip = sourceBackwards;
    else if (source->Has(NiTable::compressed) && !writesInOrder)
        flip = false;
    else
        flip = targetBackwards;
    return NI_OK;
}

NiStatus CopyElements(NiTable* source, NiTable* target, NiPosition start, int32_t count, NiArray<uint8_t>& buffer)
{
    // Room for one element a pixel, the most that runs can need. 300 pixels may come back as 12
    // runs; `read` is then 12, and that is what the write is given.
    if (!buffer.Resize(size_t(count) * source->elemSize))
        return TABLE_ERROR | NO_MEMORY;
    int32_t read, written;
    const NiStatus status = source->rowRead(source, start, count, read, buffer.data());
    return status ? status : target->rowWrite(target, start, read, written, buffer.data());
}

NiStatus CopyThroughBuffer(NiTable* source, NiTable* target, bool flip)
{
    const NiExtent extent = NiTableLevelExtent(target);
    NiArray<uint8_t> buffer;
    if (flip && target->runIndex) // runs in memory are written from the top, so their source is read at once
        return CopyElements(source, target, {}, int32_t(extent.Area()), buffer);
    for (int32_t i = 0; i < extent.height; ++i) {
        // Flipped, three rows go as 2, 1, 0, each to the same row number in the target.
        if (NiStatus status = CopyElements(source, target, {0, flip ? extent.height - 1 - i : i}, extent.width, buffer))
            return status;
    }
    return NI_OK;
}

// The current level.
NiStatus NiCopyRows2D(NiTable* source, NiTable* target)
{
    bool flip = false;
    if (NiStatus status = NiCopyNeedsFlip(source, target, flip))
        return status;
    // Elements in memory lie from the first row to the last, so a whole level can move in one call
    // if nothing is flipped. Runs need the buffer, because the number read must be handed to the
    // write.
    if (!flip && target->dataType != NiDataType::RGBA8Run) {
        if (!source->IsFile())
            return NiWriteLevel(target, NiTableElemAddr(source, {}));
        if (!target->IsFile())
            return NiReadLevel(source, NiTableElemAddr(target, {}));
    }
    return CopyThroughBuffer(source, target, flip);
}

NiStatus NiCopyMipLevels(NiTable* source, NiTable* target)
{
    NiMipRecord &from = *NiMipRecordOf(source), &to = *NiMipRecordOf(target);
    const int32_t levelBefore = from.currentLevel;
    NiStatus status = NI_OK;
    for (int32_t level = 0; level < from.levelCount && !status; ++level) {
        from.currentLevel = to.currentLevel = level;
        status = NiCopyRows2D(source, target);
    }
    // Done after a failure too. The target's own earlier level is already gone, since
    // NiTableCopyShape overwrote its record with the source's.
    from.currentLevel = to.currentLevel = levelBefore;
    return status;
}

} // namespace

NiStatus NiTableCopy(NiTable* source, NiTable* target, const char*)
{
    if (NiStatus status = CheckCompatible(source, target))
        return TABLE_ERROR | status;
    if (source == target)
        return NI_OK;
    if (NiStatus status = NiTableCopyShape(source, target))
        return status;
    // After the shape, so that a header written here has the new size, and before any element. An
    // empty target is complete at this point.
    if (NiStatus status = NiTableFinish(target); status || target->IsEmpty())
        return status;
    if (NiStatus status = NiMipRecordOf(target) ? NiCopyMipLevels(source, target) : NiCopyRows2D(source, target))
        return status;
    return NiTableFlush(target);
}
