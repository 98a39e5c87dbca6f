/*
 * Reads and writes stretches of pixels in a packed list of runs, where the place of a pixel
 * depends on the lengths of the runs before it. RunStorage starts at the recorded start of the
 * pixel's row and walks from there, recording further row starts as they are needed. A write
 * shifts the runs behind it to make room, copies its own in and has the later row starts found
 * anew.
 */
#include "PlugIns/Raster/Tables/RunTables.h"

#include "PlugIns/Raster/Tables/Runs.h"

#include <cstring>
#include <optional>

namespace {

// A pixel, as the run that holds it and the pixels of that run before it.
struct Place {
    size_t run = 0;
    int32_t into = 0;
};

class RunStorage {
public:
    explicit RunStorage(const NiTable* table)
        : extent(NiTableLevelExtent(table)),
          runs(reinterpret_cast<NiRGBA8Run*>(table->data), size_t(extent.Area())),
          index(*table->runIndex)
    {
    }

    bool IsWritten(size_t run) const { return run < runs.size() && runs[run].count > 0; }

    // Of a pixel that has been written, or of the one behind these.
    std::optional<Place> Locate(int64_t pixel)
    {
        // The pixel behind the last has no row of its own and counts as x = width in the last one:
        // in a level 4 wide and 2 high, pixel 8 is row 1, x = 4.
        const int32_t row = int32_t(std::min<int64_t>(pixel / extent.width, extent.height - 1));
        return NiRunIndexRows(row) ? Walk(row, pixel - extent.IndexOf({0, row})) : std::nullopt;
    }

    // Moves the runs from `pixel` to the end so that they begin with run `to`.
    void MoveTail(int64_t pixel, size_t to)
    {
        const std::optional<Place> first = Locate(pixel), last = Locate(index.end);
        if (!first || !last)
            return;
        const size_t oldEnd = last->run + (last->into > 0), count = oldEnd - first->run;
        // If `pixel` lies inside a run, the front of that run is about to be replaced and only the
        // rest moves.
        if (count > 0)
            runs[first->run].count -= int16_t(first->into);
        std::memmove(runs.data() + to, runs.data() + first->run, count * sizeof(NiRGBA8Run));
        // When the tail moves forward, the old runs behind it have to count as unwritten again.
        for (size_t run = to + count; run < oldEnd; ++run)
            runs[run] = {};
    }

    const NiExtent extent;
    const std::span<NiRGBA8Run> runs;
    NiRunIndex& index;

private:
    std::optional<Place> Walk(int32_t row, int64_t x) const
    {
        for (size_t run = index.rowStart[row] / sizeof(NiRGBA8Run);; x -= runs[run++].count) {
            // At x = 0 the place is given even if nothing is written there, since that is where
            // the next run goes. With runs of 3 and 2, x = 4 leads to run 1, one pixel into it.
            if (x > 0 && !IsWritten(run))
                return std::nullopt;
            if (x == 0 || x < runs[run].count)
                return Place{run, int32_t(x)};
        }
    }

    bool NiRunIndexRows(int32_t row)
    {
        while (index.lastRow < row) {
            const std::optional<Place> next = Walk(index.lastRow, extent.width);
            if (!next)
                return false;
            index.rowStart[++index.lastRow] = next->run * sizeof(NiRGBA8Run);
        }
        return true;
    }
};

bool KeepToTheirRows(std::span<const NiRGBA8Run> runs, int32_t x, int32_t width)
{
    for (const NiRGBA8Run& run : runs) {
        if (run.count < 1 || run.count > width - x)
            return false;
        // In a row of 4 from x = 3, runs of 1 and 4 pass, while a run of 2 fails.
        x = (x + run.count) % width;
    }
    return true;
}

} // namespace

NiStatus NiRunIndexNew(NiTable* table)
{
    NiDelete(std::exchange(table->runIndex, NiNew<NiRunIndex>()));
    if (!table->runIndex || !table->runIndex->rowStart.Resize(table->RowCount()))
        return TABLE_ERROR | NO_MEMORY;
    // Only possible once the index exists, as RunStorage dereferences it.
    std::ranges::fill(RunStorage(table).runs, NiRGBA8Run{});
    return NI_OK;
}

// `count` is in pixels but `done` in runs. From runs of 3 and 2, reading 3 pixels at x = 1 gives
// runs of 2 and 1, so `done` is 2.
NiStatus NiRunRowRead(NiTable* table, NiPosition position, int32_t count, int32_t& done, NiRGBA8Run* buffer)
{
    RunStorage storage(table);
    const int64_t first = storage.extent.IndexOf(position);
    std::optional<Place> place = storage.Locate(first);
    for (int32_t left = count; left > 0; place = Place{place->run + 1}) {
        if (!place || !storage.IsWritten(place->run))
            return TABLE_ERROR | READ_ERROR;
        const NiRGBA8Run& run = storage.runs[place->run];
        const int32_t taken = std::min(run.count - place->into, left);
        buffer[done++] = {int16_t(taken), run.color};
        left -= taken;
    }
    if (count > 0)
        storage.index.end = std::max(storage.index.end, first + count);
    return NI_OK;
}

// Here `count` is in runs and `done` in pixels. The refusals all come before the first run is
// changed.
NiStatus NiRunRowWrite(NiTable* table, NiPosition position, int32_t count, int32_t& done, const NiRGBA8Run* buffer)
{
    RunStorage storage(table);
    const std::span runs(buffer, size_t(count));
    const int64_t first = storage.extent.IndexOf(position);
    const std::optional<Place> place = storage.Locate(first);
    if (first > storage.index.end || !place)
        return TABLE_ERROR | SEQUENTIAL_WRITE_ONLY;
    if (place->into > 0)
        return TABLE_ERROR | PARTIAL_SBRUN;
    if (!KeepToTheirRows(runs, position.x, storage.extent.width))
        return TABLE_ERROR | INVALID_ARGUMENT;

    done = int32_t(NiPixelsInRuns(runs));
    // Has to come before the copy, because it finds the tail by the old runs. A run of 4 written
    // over runs of 3 and 2 leaves the last pixel of the second.
    storage.MoveTail(std::min(first + done, storage.index.end), place->run + count);
    std::ranges::copy(runs, storage.runs.data() + place->run);
    storage.index.end = std::max(storage.index.end, first + done);
    // The start of this row still holds, but those of later rows may have shifted.
    storage.index.lastRow = position.y;
    storage.Locate(storage.index.end); // notes where the rows begin now
    return NI_OK;
}
