/*
 * Packs spans into a compact list of runs, unites two such lists and paints one as a bitmap. The
 * words have no index, so RunReader has to be led through the rows in ascending order and has to
 * use up the runs of a row before the next begins. Touching runs fuse in AddRun, whichever list
 * they come from.
 */
#include "Fonts/Type1/Raster/RunList.h"

#include "Fonts/GlyphImage.h"

namespace {

// Hands out the runs of a list that is moved, row by row from the lowest.
class RunReader {
public:
    RunReader(const RunList& runs, int32_t dx, int32_t dy)
        : bounds{runs.bounds.xMin + dx, runs.bounds.xMax + dx, runs.bounds.yMin + dy, runs.bounds.yMax + dy},
          word(runs.words.data()),
          dx(dx)
    {
    }

    // A row outside the bounds has no count in the list, so it reads as empty and leaves the
    // position alone.
    void BeginRow(int32_t row) { left = row >= bounds.yMin && row < bounds.yMax ? *word++ : 0; }
    bool HasRun() const { return left > 0; }
    int32_t Start() const { return word[0] + dx; }
    int32_t End() const { return word[1] + dx; }
    void Advance()
    {
        word += 2;
        --left;
    }

    const PixelBounds bounds;

private:
    const int16_t* word;
    const int32_t dx;
    int32_t left = 0;
};

PixelBounds Union(const PixelBounds& a, const PixelBounds& b)
{
    // An empty box must not stretch the union to its own coordinates.
    if (a.IsEmpty() || b.IsEmpty())
        return a.IsEmpty() ? b : a;
    return {std::min(a.xMin, b.xMin), std::max(a.xMax, b.xMax), std::min(a.yMin, b.yMin), std::max(a.yMax, b.yMax)};
}

} // namespace

void RunList::AddRun(int32_t start, int32_t end)
{
    // A run of 5 to 8 behind one of 2 to 5 replaces it with 2 to 8. This goes on while earlier
    // runs are reached; the count stops it before the row's first word.
    for (; words[rowStart] > 0 && start <= words.back(); --words[rowStart]) {
        end = std::max<int32_t>(end, words.back());
        words.pop_back();
        start = std::min<int32_t>(start, words.back());
        words.pop_back();
    }
    words.push_back(static_cast<int16_t>(start));
    words.push_back(static_cast<int16_t>(end));
    ++words[rowStart];
}

bool RunList::ToImage(GlyphImage& image) const
{
    const int32_t rowBytes = (bounds.xMax - bounds.xMin + 7) / 8;
    if (!image.Prepare(bounds.xMin, -bounds.yMax, rowBytes, bounds.yMax - bounds.yMin))
        return false;
    RunReader runs(*this, -bounds.xMin, 0);
    for (int32_t row = bounds.yMin; row < bounds.yMax; ++row) {
        // The image starts with the top row, while rows count upwards.
        uint8_t* const bits = image.Rows() + (bounds.yMax - 1 - row) * rowBytes;
        for (runs.BeginRow(row); runs.HasRun(); runs.Advance())
            SetBitRun(bits, runs.Start(), runs.End());
    }
    return true;
}

void EmitRuns(const SpanRows& rows, const PixelBounds& bounds, RunList& runs)
{
    runs.bounds = bounds;
    for (int32_t row = bounds.yMin; row < bounds.yMax; ++row) {
        runs.BeginRow();
        for (Span span = rows.FirstSpan(row); span; span = rows.NextSpan(span)) {
            if (!span.IsEmpty())
                runs.AddRun(span.First(), span.End());
        }
    }
}

void MergeRunLists(const RunList& first, const RunList& second, int32_t dx, int32_t dy, RunList& merged)
{
    RunReader a(first, 0, 0), b(second, dx, dy);
    merged.Clear();
    merged.bounds = Union(a.bounds, b.bounds);
    for (int32_t row = merged.bounds.yMin; row < merged.bounds.yMax; ++row) {
        merged.BeginRow();
        a.BeginRow(row);
        b.BeginRow(row);
        while (a.HasRun() || b.HasRun()) {
            // AddRun compares with the last run, so the starts have to arrive in ascending order.
            RunReader& leftmost = !b.HasRun() || (a.HasRun() && a.Start() <= b.Start()) ? a : b;
            merged.AddRun(leftmost.Start(), leftmost.End());
            leftmost.Advance();
        }
    }
}
