#pragma once

#include "Fonts/Type1/Raster/SpanRows.h"

class GlyphImage;

// A rasterized glyph. For each row from the lowest: the number of its runs, then the first column of each and the
// column behind it, from left to right. The runs of a row neither overlap nor touch.
struct RunList {
    void Clear()
    {
        bounds = {};
        words.clear();
    }

    void BeginRow()
    {
        rowStart = words.size();
        words.push_back(0);
    }
    // It lies to the right of the runs so far, or reaches into the last of them.
    void AddRun(int32_t start, int32_t end);

    bool ToImage(GlyphImage& image) const; // false when it is too large for one

    PixelBounds bounds;
    std::vector<int16_t> words;

private:
    size_t rowStart = 0;
};

void EmitRuns(const SpanRows& rows, const PixelBounds& bounds, RunList& runs);

// The union of the two, the second moved by whole pixels. `merged` is neither of them.
void MergeRunLists(const RunList& first, const RunList& second, int32_t dx, int32_t dy, RunList& merged);
