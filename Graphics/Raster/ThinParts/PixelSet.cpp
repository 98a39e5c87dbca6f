/*
 * Collects single pixels, looks them up and merges them into a set of runs. Has searches just what
 * the last Sort put in order, so pixels can be added between lookups. AddTo filters and sorts by
 * itself, then goes down the rows once, while JoinRow writes the old spans and the new pixels of
 * each as one list.
 */
#include "Graphics/Raster/ThinParts/PixelSet.h"

#include "Graphics/Raster/SpanWriter.h"

#include <algorithm>

namespace {

// Sorts pixels by rows, and from left to right. One comparison is quicker than two.
constexpr auto kPlace = [](const PVXPoint16& pixel) {
    // Rows don't mix, as x has 16 bits with its sign: -1 in row 2 gives 131071, still more than
    // 32767 in row 1 with 98303.
    constexpr int32_t kRow = 1 << 16;
    return pixel.y * kRow + pixel.x;
};

// Writes the spans of a row together with the pixels that are in it. Returns their end.
int16_t* JoinRow(const int16_t* row, const PVXPoint16* pixel, const PVXPoint16* pixelsEnd, int16_t* const out)
{
    int16_t* last = out;
    const auto add = [&](int16_t x0, int16_t x1) {
        // Spans that only touch join, too: 4 to 8 with the pixels 3, 5 and 8 becomes 3 to 9. This
        // needs starts in rising order; duplicates vanish.
        if (last > out && x0 <= last[-1]) {
            last[-1] = std::max(last[-1], x1);
            return;
        }
        *last++ = x0;
        *last++ = x1;
    };
    for (const int16_t* pair = row + 1; pair < NextRunRow(row); pair += 2) {
        for (; pixel < pixelsEnd && pixel->x < pair[0]; ++pixel)
            add(pixel->x, int16_t(pixel->x + 1));
        add(pair[0], pair[1]);
    }
    for (; pixel < pixelsEnd; ++pixel)
        add(pixel->x, int16_t(pixel->x + 1));
    return last;
}

} // namespace

void PixelSet::Sort()
{
    sorted = pixels.Count();
    std::ranges::sort(pixels.Data(), pixels.Data() + sorted, {}, kPlace);
}

bool PixelSet::Has(int32_t x, int32_t y) const
{
    const int32_t place = kPlace({int16_t(x), int16_t(y)});
    return std::ranges::binary_search(pixels.Data(), pixels.Data() + sorted, place, {}, kPlace);
}

bool PixelSet::AddTo(PVXRunSet& runs, const PVXRect16& bounds)
{
    const auto isOutside = [&](const PVXPoint16& p) {
        return p.x < bounds.x0 || p.x >= bounds.x1 || p.y < bounds.y0 || p.y >= bounds.y1;
    };
    // This moves pixels about, so Has needs another Sort afterwards.
    PVXPoint16* const end = std::remove_if(pixels.Data(), pixels.Data() + pixels.Count(), isOutside);
    std::ranges::sort(pixels.Data(), end, {}, kPlace);
    const PVXPoint16* next = pixels.Data();
    if (next == end)
        return true;

    // Keeps the old rows readable while the new ones are written.
    const PVXRunSet before(runs);
    const PVXRunArray& old = before.Runs();
    const int32_t top = old.IsEmpty() ? next->y : std::min(old.bounds.y0, next->y);
    const int32_t bottom = old.IsEmpty() ? end[-1].y + 1 : std::max<int32_t>(old.bounds.y1, end[-1].y + 1);
    constexpr int64_t kMostRowBytes = 3 * sizeof(int16_t); // of a row of a rectangle
    // A pixel adds one pair at most: 10 rows and 5 pixels need up to 60 + 20 bytes more.
    PVXRunArray* const array = runs.Prepare(int64_t(sizeof(PVXRunArray)) + old.size + (bottom - top) * kMostRowBytes +
                                            (end - next) * int64_t(2 * sizeof(int16_t)));
    if (!array)
        return false;
    const int16_t none[] = {0}, whole[] = {1, old.bounds.x0, old.bounds.x1};
    const int16_t* row = old.IsRectangle() ? whole : old.SpanRows();
    SpanWriter writer(*array, top);
    for (int32_t y = top; y < bottom; ++y) {
        const PVXPoint16* const first = next;
        while (next < end && next->y == y)
            ++next;
        const bool hasSpans = y >= old.bounds.y0 && y < old.bounds.y1;
        writer.EndRow(JoinRow(hasSpans ? row : none, first, next, writer.Pairs()));
        // A rectangle uses the same row throughout.
        if (hasSpans && !old.IsRectangle())
            row = NextRunRow(row);
    }
    writer.Finish();
    return true;
}
