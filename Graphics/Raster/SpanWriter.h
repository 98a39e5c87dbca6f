#pragma once

#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/RunArray.h"

#include <algorithm>
#include <cstring>

// Writes the pairs of the part of a row within [x0, x1). Returns their end.
inline int16_t* CutRow(const int16_t* row, int16_t x0, int16_t x1, int16_t* out)
{
    const int16_t* pair = row + 1;
    const int16_t* end = pair + 2 * row[0];
    while (pair < end && pair[1] <= x0)
        pair += 2;
    for (; pair < end && pair[0] < x1; pair += 2) {
        *out++ = std::max(pair[0], x0);
        *out++ = std::min(pair[1], x1);
    }
    return out;
}

// Writes the rows of a span array from top to bottom, into a block with enough room. Rows without pixels at the top and
// the bottom are left out, and what turns out to be a rectangle is stored as one.
class SpanWriter {
public:
    SpanWriter(PVXRunArray& runs, int32_t top) : runs(&runs), next(runs.SpanRows()), end(next), top(top), row(top) {}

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
    // A row of the one span from x0 to x1, or of none when these are equal.
    void AddRow(int32_t x0, int32_t x1)
    {
        ++row;
        if (x0 == x1) {
            SkipRow();
            return;
        }
        next[0] = 1;
        next[1] = int16_t(x0);
        next[2] = int16_t(x1);
        left = std::min(left, x0);
        right = std::max(right, x1);
        most = std::max(most, 1);
        next = end = next + 3;
        bottom = row;
    }
    // Rows of one span each between two lines, moved by kToFirstPixel, that stay at least a pixel apart.
    void AddRows(int32_t count, int64_t x0, int64_t step0, int64_t x1, int64_t step1)
    {
        const auto include = [this](int64_t a, int64_t b) {
            left = std::min(left, WholeColumn(a));
            right = std::max(right, WholeColumn(b));
        };
        include(x0, x1);
        for (int32_t i = 0; i < count; ++i) {
            next[0] = 1;
            next[1] = int16_t(WholeColumn(x0));
            next[2] = int16_t(WholeColumn(x1));
            next += 3;
            x0 = Stepped(x0, step0);
            x1 = Stepped(x1, step1);
        }
        include(Stepped(x0, -step0), Stepped(x1, -step1));
        most = std::max(most, 1);
        end = next;
        bottom = row += count;
    }
    // Rows of as many pairs each, whose ends all go their way in equal steps. `writePairs` writes those of the next
    // row.
    template<class WritePairs>
    void AddRowsOfPairs(int32_t count, int32_t pairs, WritePairs writePairs)
    {
        const auto include = [this, pairs](const int16_t* written) {
            left = std::min<int32_t>(left, written[1]);
            right = std::max<int32_t>(right, written[2 * pairs]);
        };
        const int32_t rowLength = 1 + 2 * pairs;
        int16_t* const first = next;
        for (int32_t i = 0; i < count; ++i) {
            next[0] = int16_t(pairs);
            writePairs(next + 1);
            next += rowLength;
        }
        include(first);
        include(next - rowLength);
        most = std::max(most, pairs);
        end = next;
        bottom = row += count;
    }
    // The same row again and again.
    template<class WritePairs>
    void AddSameRows(int32_t count, int32_t pairs, WritePairs writePairs)
    {
        const int32_t rowLength = 1 + 2 * pairs;
        int16_t* const first = next;
        AddRowsOfPairs(1, pairs, writePairs);
        for (int32_t written = 1; written < count;) {
            const int32_t more = std::min(written, count - written);
            std::memcpy(next, first, size_t(more * rowLength) * sizeof(int16_t));
            next += more * rowLength;
            written += more;
        }
        end = next;
        bottom = row += count - 1;
    }
    void SkipRows(int32_t count)
    {
        for (; count > 0; --count) {
            ++row;
            SkipRow();
        }
    }
    // Only a copy leaves the loops that write, so they can keep the writer in registers.
    void Finish() const { Complete(*this); }

private:
    static void Complete(SpanWriter writer);
    void SkipRow()
    {
        if (bottom == INT32_MIN)
            top = row;
        else
            *next++ = 0;
    }
    bool EveryRowIs(int16_t x0, int16_t x1) const;

    PVXRunArray* runs;
    int16_t* next;
    int16_t* end; // of the last row with pixels
    int32_t top;
    int32_t row;
    int32_t bottom = INT32_MIN;
    int32_t left = INT32_MAX;
    int32_t right = INT32_MIN;
    int32_t most = 0;
};
