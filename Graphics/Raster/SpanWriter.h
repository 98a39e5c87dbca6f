#pragma once

#include "Graphics/Raster/RunArray.h"

#include <algorithm>

// Writes the rows of a span array from top to bottom, into a block with enough room. Rows without pixels at the top and
// the bottom are left out, and what turns out to be a rectangle is stored as one.
class SpanWriter {
public:
    SpanWriter(PVXRunArray& runs, int32_t top) : runs(runs), next(runs.SpanRows()), end(next), top(top), row(top) {}

    // Where the pairs of the next row go; EndRow gets the place behind the last.
    int16_t* Pairs() const { return next + 1; }
    void EndRow(int16_t* pairsEnd)
    {
        const int32_t pairs = int32_t(pairsEnd - next) >> 1;
        ++row;
        if (pairs == 0) {
            SkipRow();
            return;
        }
        next[0] = int16_t(pairs);
        left = std::min<int32_t>(left, next[1]);
        right = std::max<int32_t>(right, pairsEnd[-1]);
        most = std::max(most, pairs);
        next = end = pairsEnd;
        bottom = row;
    }
    void SkipRows(int32_t count)
    {
        for (; count > 0; --count) {
            ++row;
            SkipRow();
        }
    }
    void Finish();

private:
    void SkipRow()
    {
        if (bottom == INT32_MIN)
            top = row;
        else
            *next++ = 0;
    }
    bool EveryRowIs(int16_t x0, int16_t x1) const;

    PVXRunArray& runs;
    int16_t* next;
    int16_t* end; // of the last row with pixels
    int32_t top;
    int32_t row;
    int32_t bottom = INT32_MIN;
    int32_t left = INT32_MAX;
    int32_t right = INT32_MIN;
    int32_t most = 0;
};
