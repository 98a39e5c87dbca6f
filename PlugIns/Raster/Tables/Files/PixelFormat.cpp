/*
 * Moves pixels between a caller's buffer and the rows of a file. A request is cut into pieces that
 * lie in one row, and each piece goes to the format's ReadPixels or WritePixels as RGBA8, by way
 * of `converted` where the table's data type differs. The free functions are installed in the
 * table as function pointers and find the format through table->formatState, so a state must be
 * attached before a read or a write can succeed. Finishing writes the header and then flushes;
 * closing takes the state from the table and ends its life.
 */
#include "PlugIns/Raster/Tables/Files/PixelFormat.h"

#include "PlugIns/Raster/Tables/Rows.h"
#include "PlugIns/Raster/Tables/Runs.h"

using enum NiDataType;

void NiPixelFormat::SetSize(int32_t width, int32_t height)
{
    const int32_t sizes[] = {width, height};
    NiTableSetDims(table, sizes);
    NiTableSetAspect(table, sizes);
}

// Calls `transfer(at, first, length)` for the part of the request in each row; `first` counts from its beginning.
template<class Transfer>
NiStatus NiPixelFormat::ForEachRow(NiPosition position, int32_t count, int32_t& done, Transfer transfer)
{
    const NiExtent extent = Extent();
    // The request is a stretch of consecutive pixels that may wrap over rows. With a width of 10,
    // position {7, 2} and a count of 8 it is 27 up to 35, so lastRow is 3 and the pieces are 3
    // pixels of row 2 and 5 of row 3.
    const int64_t begin = extent.IndexOf(position), end = begin + count;
    // An empty request gets a last row before its first, so that the loop doesn't run at all.
    const int32_t lastRow = count > 0 ? int32_t((end - 1) / extent.width) : position.y - 1;
    const bool backwards = NiRunsBackwards(table);
    for (int32_t step = 0; step <= lastRow - position.y; ++step) {
        // Where the table's rows run against the file's, the last row is taken first, so that at.y
        // still rises. With a height of 100, rows 2 and 3 are file rows 97 and 96, and 96 comes
        // first. A format that can only append relies on this.
        const int32_t y = backwards ? lastRow - step : position.y + step;
        const int64_t rowBegin = extent.IndexOf({0, y}), from = std::max(begin, rowBegin);
        const int32_t length = int32_t(std::min(end, rowBegin + extent.width) - from);
        const NiPosition at{int32_t(from - rowBegin), backwards ? extent.height - 1 - y : y};
        if (NiStatus status = transfer(at, size_t(from - begin), size_t(length)))
            return status;
        // Counted after the transfer, so on a failure `done` holds the pixels of the rows before
        // the failing one.
        done += length;
    }
    return NI_OK;
}

// Here `done` counts runs, not pixels, which is why the rows are read with a counter of their own.
// It stays 0 when reading fails, as nothing is encoded before all of the pixels are there.
NiStatus NiPixelFormat::GetRuns(NiPosition position, int32_t count, int32_t& done, NiRGBA8Run* runs)
{
    if (!converted.Resize(count))
        return TABLE_ERROR | NO_MEMORY;
    std::span<NiRGBA8> pixels(converted);
    int32_t pixelsRead = 0;
    if (NiStatus status = ForEachRow(position, count, pixelsRead, [&](NiPosition at, size_t first, size_t length) {
            return ReadPixels(at, pixels.subspan(first, length));
        }))
        return status;

    const size_t width = Extent().width;
    // Runs end with the row, so the pixels are encoded row by row. The first piece is what is left
    // of the row from position.x on, later ones have the full width: with a width of 10, x at 7
    // and 8 pixels, the pieces are 3 and 5.
    size_t leftInRow = width - position.x;
    do {
        const size_t length = std::min(pixels.size(), std::exchange(leftInRow, width));
        done += NiRGBA8ToRuns(pixels.first(length), runs + done);
        pixels = pixels.subspan(length);
    } while (!pixels.empty());
    return NI_OK;
}

NiStatus NiPixelFormat::Get(NiPosition position, int32_t count, int32_t& done, void* buffer)
{
    // ForEachRow and GetRuns add to `done`, so it has to begin at 0.
    done = 0;
    if (table->dataType == RGBA8Run)
        return GetRuns(position, count, done, static_cast<NiRGBA8Run*>(buffer));
    return ForEachRow(position, count, done, [&](NiPosition at, size_t first, size_t length) {
        if (table->dataType == RGBA8)
            return ReadPixels(at, {static_cast<NiRGBA8*>(buffer) + first, length});
        // RGBA8 went straight into the buffer above; what remains is read as RGBA8 first and then
        // loses its alpha.
        if (!converted.Resize(length))
            return TABLE_ERROR | NO_MEMORY;
        const NiStatus status = ReadPixels(at, converted);
        std::ranges::transform(converted, static_cast<NiRGB8*>(buffer) + first, [](NiRGBA8 pixel) {
            return NiRGB8{pixel.r, pixel.g, pixel.b};
        });
        return status;
    });
}

NiStatus NiPixelFormat::Put(NiPosition position, int32_t count, int32_t& done, const void* buffer)
{
    done = 0;
    if (table->dataType == RGBA8Run) {
        const std::span runs(static_cast<const NiRGBA8Run*>(buffer), size_t(count));
        // For runs the caller's count is of runs. From here on it is of pixels, and so is `done`.
        count = int32_t(NiPixelsInRuns(runs));
        if (!converted.Resize(count))
            return TABLE_ERROR | NO_MEMORY;
        NiRunsToRGBA8(runs, converted.data());
        // The expanded runs now stand in for the caller's buffer. They survive the loop because
        // the branch below that resizes `converted` is for RGB8 alone.
        buffer = converted.data();
    }
    return ForEachRow(position, count, done, [&](NiPosition at, size_t first, size_t length) {
        if (table->dataType != RGB8)
            return WritePixels(at, {static_cast<const NiRGBA8*>(buffer) + first, length});
        if (!converted.Resize(length))
            return TABLE_ERROR | NO_MEMORY;
        std::ranges::transform(std::span(static_cast<const NiRGB8*>(buffer) + first, length), converted.data(),
                               [](NiRGB8 pixel) {
                                   return NiRGBA8{pixel.r, pixel.g, pixel.b, kNiOpaqueAlpha};
                               });
        return WritePixels(at, converted);
    });
}

NiStatus NiFormatGet(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer)
{
    return table->formatState ? table->formatState->Get(position, count, done, buffer) : TABLE_ERROR | INFO_MISSING;
}

NiStatus NiFormatPut(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer)
{
    return table->formatState ? table->formatState->Put(position, count, done, buffer) : TABLE_ERROR | INFO_MISSING;
}

NiStatus NiFormatFlush(NiTable* table)
{
    return table->formatState ? table->formatState->file.Flush() : NI_OK;
}

NiStatus NiFormatReadHeader(NiTable* table)
{
    return table->formatState ? table->formatState->ReadHeader() : TABLE_ERROR | INFO_MISSING;
}

NiStatus NiFormatFinish(NiTable* table)
{
    const NiStatus status = table->formatState ? table->formatState->WriteHeader() : TABLE_ERROR | INFO_MISSING;
    // When the header can't be written its status is returned and nothing is flushed.
    return status ? status : NiFormatFlush(table);
}

NiStatus NiFormatClose(NiTable* table)
{
    // Taking the pointer out of the table makes a second close find no state and return NI_OK. The
    // state itself is deleted on return, after its file has been closed.
    const NiOwned<NiPixelFormat> state(std::exchange(table->formatState, nullptr));
    // The records in `extra` may be members of the state, so the pointers must not outlive it.
    table->extra = {};
    return state ? state->file.Close() : NI_OK;
}

NiStatus NiSetFormatFuncs(NiTable* table, NiFormatOpen open, NiRowRead get, NiRowWrite put)
{
    const bool isColor = table->dataType == RGBA8 || table->dataType == RGB8 || table->dataType == RGBA8Run;
    // Refused before anything is installed, so the table keeps the functions it had.
    if (!isColor && !get)
        return TABLE_ERROR | NOT_SUPPORTED;
    table->formatGet = get ? get : NiFormatGet;
    table->formatPut = put ? put : NiFormatPut;
    table->formatFlush = NiFormatFlush;
    table->formatOpen = open;
    table->formatReadHeader = NiFormatReadHeader;
    table->formatFinish = NiFormatFinish;
    table->formatClose = NiFormatClose;
    return NI_OK;
}
