/*
 * Intersects, tests and shifts pixel sets kept as rectangles, rows of column pairs, bitmaps or
 * alpha maps. Where both sets have pairs or are rectangles, the work is done on the pairs and a
 * SpanWriter builds the result; otherwise BitRowReader brings both to rows of bits and the result
 * is a bitmap. A rectangle is the header alone, so the functions here sort it out before they call
 * FindRunRow, which reads stored rows. Ends of columns and rows are exclusive throughout.
 */
#include "Graphics/Raster/RunArray.h"

#include "Graphics/Raster/SpanWriter.h"

#include <bit>
#include <cstring>

namespace {

constexpr uint8_t kOpaqueFrom = 128; // an alpha that counts as a pixel

// Bytes taken by the rows behind the header. A rectangle stores none and is counted as if each row
// had its pair count and one pair, three int16_t or 6 bytes, so that the sum in PVXIntersectRuns
// leaves room for its share.
int64_t RowsSize(const PVXRunArray& runs)
{
    return runs.IsRectangle() ? 6 * int64_t(runs.bounds.Height()) : runs.size - int64_t(sizeof(PVXRunArray));
}

// Makes `result` a block of at least `size` bytes; its contents are lost.
bool Prepare(PVXRunArray*& result, int64_t size, const PVXMemRecord* memory)
{
    if (size <= int64_t(PVXPtrSize(result)))
        return true;
    if (size > INT32_MAX)
        return false;
    // The new block comes before the old one goes, so a failure leaves the caller's result as it
    // was.
    void* block = PVXNewPtr(memory, size_t(size));
    if (!block)
        return false;
    PVXDeletePtr(memory, result);
    result = static_cast<PVXRunArray*>(block);
    return true;
}

void CutToRectangle(const PVXRunArray& runs, const PVXRect16& rect, PVXRunArray& result)
{
    SpanWriter writer(result, rect.y0);
    const int16_t* row = FindRunRow(runs, rect.y0);
    for (int32_t y = rect.y0; y < rect.y1; ++y, row = NextRunRow(row))
        writer.EndRow(CutRow(row, rect.x0, rect.x1, writer.Pairs()));
    writer.Finish();
}

// Merges two rows, each a pair count followed by ascending pairs, and returns the end of what it
// wrote. The pair that ends first can meet nothing further and is dropped: 2-10 against 0-4 and
// 6-12 gives 2-4, then 6-10. When both end together b moves on, and the rest of a's pair yields
// nothing.
int16_t* IntersectRows(const int16_t* a, const int16_t* b, int16_t* out)
{
    const int16_t* aEnd = NextRunRow(a++);
    const int16_t* bEnd = NextRunRow(b++);
    while (a < aEnd && b < bEnd) {
        const int16_t x0 = std::max(a[0], b[0]), x1 = std::min(a[1], b[1]);
        if (x0 < x1) {
            *out++ = x0;
            *out++ = x1;
        }
        if (a[1] < b[1])
            a += 2;
        else
            b += 2;
    }
    return out;
}

void IntersectSpans(const PVXRunArray& a, const PVXRunArray& b, const PVXRect16& common, PVXRunArray& result)
{
    SpanWriter writer(result, common.y0);
    const int16_t* rowA = FindRunRow(a, common.y0);
    const int16_t* rowB = FindRunRow(b, common.y0);
    for (int32_t y = common.y0; y < common.y1; ++y, rowA = NextRunRow(rowA), rowB = NextRunRow(rowB))
        writer.EndRow(IntersectRows(rowA, rowB, writer.Pairs()));
    writer.Finish();
}

// Sets the bits from `from` up to but not including `to`, the highest bit of a byte being the
// leftmost pixel. For 3 to 13 the head is 0x1F in byte 0 and the tail 0xF8 in byte 1.
void SetBits(uint8_t* bits, int32_t from, int32_t to)
{
    const uint8_t head = uint8_t(0xFF >> (from & 7)), tail = uint8_t(~(0xFF >> (to & 7)));
    const int32_t first = from >> 3, last = to >> 3;
    if (first == last) {
        bits[first] |= head & tail;
        return;
    }
    bits[first] |= head;
    std::memset(bits + first + 1, 0xFF, size_t(last - first - 1));
    // With `to` a multiple of 8 the tail is 0, and byte `last` may already lie behind the row, so
    // it must not be touched.
    if (tail)
        bits[last] |= tail;
}

// Reads a set of any kind row by row, as bits from a given column.
class BitRowReader {
public:
    // The part must lie within the bounds of the set, and Next may be called once for each of its
    // rows: the offsets into bitmap and alpha rows are not checked. For a rectangle `row` stays
    // null, which makes Next fill the whole width.
    BitRowReader(const PVXRunArray& runs, const PVXRect16& part) : runs(runs), part(part), y(part.y0)
    {
        if (runs.kind == kSpanRuns && !runs.IsRectangle())
            row = FindRunRow(runs, y);
    }

    // Into bytes that are 0.
    void Next(uint8_t* bits)
    {
        if (runs.kind == kBitmapRuns)
            CopyBits(bits);
        else if (runs.kind == kAlphaRuns)
            TestAlpha(bits);
        else if (row)
            CopySpans(bits);
        else
            SetBits(bits, 0, part.Width());
        ++y;
    }

private:
    void CopySpans(uint8_t* bits)
    {
        const int16_t* pair = row + 1;
        row = NextRunRow(row);
        for (; pair < row; pair += 2) {
            const int32_t x0 = std::max(pair[0], part.x0), x1 = std::min(pair[1], part.x1);
            if (x0 < x1)
                SetBits(bits, x0 - part.x0, x1 - part.x0);
        }
    }
    void CopyBits(uint8_t* bits) const
    {
        const uint8_t* from = runs.Bits() + int64_t(y - runs.bounds.y0) * runs.extent;
        const uint8_t* end = from + runs.extent;
        const int32_t offset = part.x0 - runs.bounds.x0;
        from += offset >> 3;
        const int shift = offset & 7;
        const int32_t bytes = (part.Width() + 7) >> 3;
        // Each byte is put together from two neighbours. At offset 11 one byte is skipped and the
        // shift is 3, so the low five bits of a byte are followed by the top three of the next.
        // The test against `end` keeps the last byte from reading beyond its row.
        for (int32_t i = 0; i < bytes; ++i)
            bits[i] = uint8_t(from[i] << shift | (shift && from + i + 1 < end ? from[i + 1] >> (8 - shift) : 0));
        // Pixels right of the part came along with the last byte; left in, they would make
        // AnyBitIn report a hit outside it.
        if (part.Width() & 7)
            bits[bytes - 1] &= uint8_t(~(0xFF >> (part.Width() & 7)));
    }
    void TestAlpha(uint8_t* bits) const
    {
        const uint8_t* from =
            runs.Alpha() + int64_t(y - runs.bounds.y0) * runs.bounds.Width() + (part.x0 - runs.bounds.x0);
        for (int32_t i = 0; i < part.Width(); ++i)
            bits[i >> 3] |= uint8_t((from[i] >= kOpaqueFrom) << (7 - (i & 7)));
    }

    const PVXRunArray& runs;
    const PVXRect16 part;
    int32_t y;
    const int16_t* row = nullptr;
};

// Rows are rounded up to whole groups of 4 bytes: 33 pixels take 8.
int32_t BitRowBytes(const PVXRect16& rect)
{
    return (rect.Width() + 31) / 32 * 4;
}

void IntersectBits(const PVXRunArray& a, const PVXRunArray& b, const PVXRect16& common, PVXRunArray& result)
{
    const int32_t rowBytes = BitRowBytes(common);
    // This fits int32_t because Prepare has already refused anything larger.
    const int32_t size = rowBytes * common.Height();
    result.kind = kBitmapRuns;
    result.bounds = common;
    result.extent = rowBytes;
    result.size = int32_t(sizeof(PVXRunArray)) + size;
    std::memset(result.Bits(), 0, size_t(size));

    uint8_t other[(2 * kDeviceLimit + 31) / 32 * 4];
    BitRowReader readA(a, common), readB(b, common);
    // The row of a is read straight into the result, which was cleared above; that of b needs a
    // buffer cleared every time, since the reader mostly adds bits to what is there.
    for (uint8_t *row = result.Bits(), *end = row + size; row < end; row += rowBytes) {
        readA.Next(row);
        std::memset(other, 0, size_t(rowBytes));
        readB.Next(other);
        for (int32_t i = 0; i < rowBytes; ++i)
            row[i] &= other[i];
    }
}

bool AnyBitIn(const PVXRunArray& runs, const PVXRect16& part)
{
    uint8_t bits[(2 * kDeviceLimit + 31) / 32 * 4];
    const int32_t rowBytes = BitRowBytes(part);
    BitRowReader reader(runs, part);
    for (int32_t y = part.y0; y < part.y1; ++y) {
        std::memset(bits, 0, size_t(rowBytes));
        reader.Next(bits);
        if (std::any_of(bits, bits + rowBytes, [](uint8_t byte) { return byte != 0; }))
            return true;
    }
    return false;
}

bool AnySpanIn(const PVXRunArray& runs, const PVXRect16& part)
{
    const int16_t* row = FindRunRow(runs, part.y0);
    for (int32_t y = part.y0; y < part.y1; ++y) {
        const int16_t* pair = row + 1;
        row = NextRunRow(row);
        // Pairs ascend, so the first one that ends right of part.x0 decides the row. For a part
        // from 5 to 8, the pair 0-5 is passed over and 8-12 starts too late.
        while (pair < row && pair[1] <= part.x0)
            pair += 2;
        if (pair < row && pair[0] < part.x1)
            return true;
    }
    return false;
}

} // namespace

const int16_t* FindRunRow(const PVXRunArray& runs, int32_t y)
{
    const int16_t* row = runs.SpanRows();
    const int32_t above = y - runs.bounds.y0;
    // When every row has the most pairs, the way to row y is a multiplication.
    const int32_t rowLength = 1 + 2 * runs.extent;
    // `extent` is the largest pair count of a row, so the sizes agree only when no row is shorter.
    // With an extent of 2 a row takes 5 values, 10 bytes, and 4 rows must come to 40; otherwise
    // the rows are walked from the top.
    if (RowsSize(runs) == int64_t(runs.bounds.Height()) * rowLength * int64_t(sizeof(int16_t)))
        return row + int64_t(above) * rowLength;
    for (int32_t i = 0; i < above; ++i)
        row = NextRunRow(row);
    return row;
}

bool PVXIntersectRuns(const PVXRunArray& a, const PVXRunArray& b, PVXRunArray*& result, const PVXMemRecord* memory)
{
    PVXRect16 common;
    const bool meet = IntersectRects(a.bounds, b.bounds, common);
    if (!meet || (a.IsRectangle() && b.IsRectangle())) {
        if (!Prepare(result, sizeof(PVXRunArray), memory))
            return false;
        result->SetRectangle(common);
        return true;
    }
    if (a.kind != kSpanRuns || b.kind != kSpanRuns) {
        if (!Prepare(result, sizeof(PVXRunArray) + int64_t(BitRowBytes(common)) * common.Height(), memory))
            return false;
        IntersectBits(a, b, common, *result);
        return true;
    }
    // A row of the result has no more pairs than both rows together.
    if (!Prepare(result, int64_t(sizeof(PVXRunArray)) + RowsSize(a) + RowsSize(b), memory))
        return false;
    if (a.IsRectangle())
        CutToRectangle(b, common, *result);
    else if (b.IsRectangle())
        CutToRectangle(a, common, *result);
    else
        IntersectSpans(a, b, common, *result);
    return true;
}

bool RunsMeetRect(const PVXRunArray& runs, const PVXRect16& rect)
{
    PVXRect16 common;
    if (!IntersectRects(runs.bounds, rect, common))
        return false;
    // A rectangle fills its bounds, so their overlap is already the answer.
    if (runs.IsRectangle())
        return true;
    return runs.kind == kSpanRuns ? AnySpanIn(runs, common) : AnyBitIn(runs, common);
}

bool OffsetRuns(PVXRunArray& runs, int32_t dx, int32_t dy)
{
    const int64_t x0 = int64_t(runs.bounds.x0) + dx, x1 = int64_t(runs.bounds.x1) + dx;
    const int64_t y0 = int64_t(runs.bounds.y0) + dy, y1 = int64_t(runs.bounds.y1) + dy;
    // Tested in 64 bits and before anything is written, so a refused shift leaves the set
    // unchanged.
    if (x0 < -kDeviceLimit || y0 < -kDeviceLimit || x1 > kDeviceLimit || y1 > kDeviceLimit)
        return false;
    // Only pairs hold absolute columns. Bitmap and alpha rows count from bounds.x0, and no row
    // stores its y, so moving the bounds is enough for them and for dy.
    if (runs.kind == kSpanRuns && !runs.IsRectangle() && dx != 0) {
        int16_t* row = runs.SpanRows();
        for (int32_t y = runs.bounds.y0; y < runs.bounds.y1; ++y) {
            // The end is worked out while `row` is still at the pair count, which must not be
            // shifted; the inner loop then stops at the count of the next row.
            int16_t* pairsEnd = row + 1 + 2 * row[0];
            for (++row; row < pairsEnd; ++row)
                *row = int16_t(*row + dx);
        }
    }
    runs.bounds = {int16_t(x0), int16_t(y0), int16_t(x1), int16_t(y1)};
    return true;
}
