#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Tables/Table.h"

#include <span>

// How far a file of runs has been decoded.
struct NiRunCursor {
    int64_t filePos = 0;
    int32_t left = 0; // pixels of the run or packet that is under way
    bool repeats = false;
    NiRGBA8 color{};
};

// Reads a file of runs in any order, by remembering the cursor at the beginning of each row that it has come by.
class NiPackedRows {
public:
    // Also after the file was written to.
    void Restart(int64_t dataOffset)
    {
        rowStarts.Clear();
        first = cursor = {dataOffset};
        reached = {};
    }

    // `decode(cursor, pixels)` fills all of the pixels, which lie in one row.
    template<class Decode>
    NiStatus Read(int32_t width, NiPosition at, std::span<NiRGBA8> pixels, Decode decode)
    {
        if (at.y != reached.y || at.x < reached.x) {
            reached = {0, std::min(at.y, int32_t(rowStarts.size()))};
            cursor = reached.y == 0 ? first : rowStarts[reached.y - 1];
        }
        NiRGBA8 skipped[kSkippedAtOnce];
        while (reached.y < at.y || reached.x < at.x) {
            const int32_t count = std::min((reached.y < at.y ? width : at.x) - reached.x, kSkippedAtOnce);
            if (NiStatus status = Advance(width, {skipped, size_t(count)}, decode))
                return status;
        }
        return Advance(width, pixels, decode);
    }

private:
    static constexpr int32_t kSkippedAtOnce = 256;

    template<class Decode>
    NiStatus Advance(int32_t width, std::span<NiRGBA8> pixels, Decode& decode)
    {
        NiRunCursor next = cursor;
        if (NiStatus status = decode(next, pixels))
            return status;
        const bool endsRow = reached.x + int32_t(pixels.size()) == width;
        if (endsRow && size_t(reached.y) == rowStarts.size() && !rowStarts.Append(next))
            return TABLE_ERROR | NO_MEMORY;
        cursor = next;
        reached = endsRow ? NiPosition{0, reached.y + 1} : NiPosition{reached.x + int32_t(pixels.size()), reached.y};
        return NI_OK;
    }

    NiRunCursor first, cursor;
    NiPosition reached;
    NiArray<NiRunCursor> rowStarts; // from row 1 on
};
