/*
 * Copies a rectangle of pixels into a context, moved, stretched or mirrored, between depths of 1
 * and 32 bits, and combines it with the target through a raster operation. CopyPixels cuts the
 * target area to the clip and to what the source can supply, then goes through the pieces of the
 * clip row by row. For each row, SourceRows supplies the source in the target's depth and
 * position, and CombineBits or CombinePixels writes it. Pieces, rows and pixels go in an order
 * that keeps a move within one bitmap from overwriting what is still to be read.
 */
#include "Platform/Gdi/Pixels/PixelCopy.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace {

// Which source column belongs to each target column, or row to row.
class Mapping {
public:
    Mapping(int32_t from, int32_t fromEnd, int32_t to, int32_t toEnd)
        : from(from),
          fromSize(int64_t(fromEnd) - from),
          to(to),
          toSize(int64_t(toEnd) - to)
    {
    }

    // Sizes carry a sign, so a copy whose source and target are both reversed also counts as a
    // move.
    bool IsMove() const { return fromSize == toSize; }
    int32_t Distance() const { return from - to; } // of a move, from target to source
    int32_t operator[](int32_t place) const
    {
        // The middle of the target pixel, in half pixels.
        const int64_t at = (2 * (int64_t(place) - to) + 1) * fromSize, size = 2 * toSize;
        // Division rounds towards zero, but the place must round down. Mirroring 4 columns, from 4
        // to 0 onto 0 to 4, place 0 gives -4 / 8 = 0 with a rest, and the correction leads to
        // column 3. Stretching 2 columns to 4 needs none and gives 0, 0, 1, 1.
        const int64_t quotient = at / size;
        const bool isBelow = at % size != 0 && (at < 0) != (size < 0);
        return static_cast<int32_t>(from + quotient - isBelow);
    }

    // Cuts [low, high) down to the places whose source lies in [0, size).
    void Limit(int32_t& low, int32_t& high, int32_t size) const
    {
        const auto isOutside = [&](int32_t place) {
            const int32_t source = (*this)[place];
            return source < 0 || source >= size;
        };
        if (IsMove()) {
            low = std::max(low, -Distance());
            high = std::min(high, size - Distance());
            return;
        }
        // The mapping runs in one direction, so places without a source lie at the ends. When no
        // place has one, low meets high and the area is empty.
        while (low < high && isOutside(low))
            ++low;
        while (low < high && isOutside(high - 1))
            --high;
    }

private:
    int32_t from;
    int64_t fromSize;
    int32_t to;
    int64_t toSize;
};

// Hands out the source's rows in the target's form.
class SourceRows {
public:
    SourceRows(const ContextRecord& target, const PixelCopy& copy, const Mapping& columns, PixelRect area)
        : source(copy.source),
          columns(columns),
          white(copy.whiteColor),
          colors{PixelOf(target.state.textColor), PixelOf(target.state.backColor)}
    {
        // ShiftedBits reads one byte past those of the target to fill up the last one, and
        // WidenedBits writes whole octets that can stick out by up to 7 pixels at either end.
        if (target.Depth() == 1)
            bits.resize(BitBytes(area) + 2);
        else
            pixels.resize(area.Width() + 2 * 8);
        if (target.Depth() == 32 && source.depth == 1 && columns.IsMove())
            MakeOctets();
        if (!columns.IsMove()) {
            firstColumn = area.left;
            for (int32_t x = area.left; x < area.right; ++x)
                stretched.push_back(columns[x]);
        }
    }

    // Pixels for the target's x0 to x1. They may be the source's own.
    const uint32_t* Pixels(int32_t x0, int32_t x1, int32_t y)
    {
        // Here the source's memory itself is handed out, so source and target may overlap in
        // CombinePixels.
        if (source.depth == 32 && columns.IsMove())
            return source.Pixels(y) + x0 + columns.Distance();
        if (!octets.empty())
            return WidenedBits(x0, x1, source.Bits(y));
        uint32_t* out = pixels.data();
        if (source.depth == 32)
            EachColumn(x0, x1, [&, row = source.Pixels(y)](int32_t x) { *out++ = row[x]; });
        else
            EachColumn(x0, x1, [&, row = source.Bits(y)](int32_t x) { *out++ = colors[BitAt(row, x)]; });
        return pixels.data();
    }

    // Narrows x0 to x1 by the whole bytes of a 1-bit source at their ends that leave the target as it is. Marks that
    // are laid over a window are mostly such.
    void SkipWhatChangesNothing(int32_t& x0, int32_t& x1, int32_t y, const RasterOperation& operation) const
    {
        const auto isIdle = [&](uint32_t color) {
            // Raster operations work bit by bit, so a colour that keeps both a 0 and a 1 of the
            // target leaves every pixel as it is: with AND, white does so, with OR, black.
            return ((operation(color, 0u) | ~operation(color, ~0u)) & kColorBits) == 0;
        };
        if (octets.empty() || !(isIdle(colors[0]) || isIdle(colors[1])))
            return;
        const uint8_t idle = isIdle(colors[0]) ? 0x00 : 0xFF;
        const uint8_t* const row = source.Bits(y);
        int32_t first = (x0 + columns.Distance()) >> 3, end = (x1 + columns.Distance() + 7) >> 3;
        while (first < end && row[first] == idle)
            ++first;
        while (first < end && row[end - 1] == idle)
            --end;
        // Whole source bytes can begin before x0 or end after x1, hence the limits. When all are
        // idle, x0 ends up at or beyond x1, which the caller must test for.
        x0 = std::max(x0, first * 8 - columns.Distance());
        x1 = std::min(x1, end * 8 - columns.Distance());
    }

    // Bits for the whole bytes of the target that hold x0 to x1.
    const uint8_t* Bits(int32_t x0, int32_t x1, int32_t y)
    {
        if (source.depth == 1 && columns.IsMove())
            return ShiftedBits(x0, x1, source.Bits(y));
        // `put` only sets bits, so those of the row before must be cleared. The result starts with
        // the byte that holds x0: for x0 = 10, the first pixel goes to 0x20 of byte 0.
        std::fill(bits.begin(), bits.end(), uint8_t(0));
        int32_t at = x0 & 7;
        const auto put = [&](bool bit) {
            bits[at >> 3] |= static_cast<uint8_t>(bit << (7 - (at & 7)));
            ++at;
        };
        if (source.depth == 1)
            EachColumn(x0, x1, [&, row = source.Bits(y)](int32_t x) { put(BitAt(row, x)); });
        else
            EachColumn(x0, x1, [&, row = source.Pixels(y)](int32_t x) { put((row[x] & kColorBits) == white); });
        return bits.data();
    }

private:
    static size_t BitBytes(const PixelRect& area) { return size_t(((area.right + 7) >> 3) - (area.left >> 3)); }
    static bool BitAt(const uint8_t* row, int32_t x) { return row[x >> 3] >> (7 - (x & 7)) & 1; }

    template<class Visit>
    void EachColumn(int32_t x0, int32_t x1, Visit visit) const
    {
        if (columns.IsMove()) {
            for (int32_t x = x0 + columns.Distance(); x < x1 + columns.Distance(); ++x)
                visit(x);
        } else {
            std::for_each(stretched.begin() + (x0 - firstColumn), stretched.begin() + (x1 - firstColumn), visit);
        }
    }

    void MakeOctets()
    {
        octets.resize(256);
        for (int byte = 0; byte < 256; ++byte)
            for (int32_t x = 0; x < 8; ++x)
                octets[byte][x] = colors[byte >> (7 - x) & 1];
    }

    // Whole bytes of the source as colours.
    const uint32_t* WidenedBits(int32_t x0, int32_t x1, const uint8_t* row)
    {
        const int32_t first = x0 + columns.Distance(), end = x1 + columns.Distance();
        uint32_t* out = pixels.data();
        for (int32_t i = first >> 3; i <= (end - 1) >> 3; ++i, out += 8)
            std::copy(octets[row[i]].begin(), octets[row[i]].end(), out);
        return pixels.data() + (first & 7);
    }

    // Bytes of the source, moved so that each pixel has the place in its byte that it has in the target.
    const uint8_t* ShiftedBits(int32_t x0, int32_t x1, const uint8_t* row)
    {
        // `start` is the source column for the first pixel of the target's first byte. With x0 =
        // 10 and a distance of 3 it is 11, so the shift is 3 and each byte takes 5 bits from one
        // source byte and 3 from the next.
        const int32_t start = (x0 & ~7) + columns.Distance(), shift = start & 7;
        const int32_t first = std::max(start >> 3, 0), end = ((x1 - 1 + columns.Distance()) >> 3) + 1;
        // `start` can lie before the source's first column: at x0 = 3 with a distance of -3 it is
        // -3, in byte -1. The copy then begins at bits[1]; what bits[0] holds reaches only pixels
        // before x0, which CombineBits masks out.
        uint8_t* const copied = bits.data() + (first - (start >> 3));
        std::memcpy(copied, row + first, end - first);
        if (shift == 0)
            return bits.data();
        const int32_t count = ((x1 + 7) >> 3) - (x0 >> 3);
        for (int32_t i = 0; i < count; ++i)
            bits[i] = static_cast<uint8_t>(bits[i] << shift | bits[i + 1] >> (8 - shift));
        return bits.data();
    }

    const PixelBlock& source;
    const Mapping& columns;
    const uint32_t white;
    // Bit 0 takes the target's text colour and bit 1 its background colour.
    const uint32_t colors[2];                    // of a 1-bit source
    std::vector<std::array<uint32_t, 8>> octets; // what each byte of a 1-bit source stands for
    std::vector<uint32_t> pixels;
    std::vector<uint8_t> bits;
    std::vector<int32_t> stretched;
    int32_t firstColumn = 0;
};

void CombinePixels(uint32_t* target, const uint32_t* source, int32_t count, const RasterOperation& operation)
{
    if (operation.IsCopy()) {
        std::memmove(target, source, size_t(count) * sizeof *target);
        return;
    }
    // What a row takes from itself must not have changed yet.
    if (source < target && source + count > target) {
        // With the target 2 pixels to the right of the source, going forwards would read pixel 2
        // after it had been written.
        for (int32_t i = count - 1; i >= 0; --i)
            target[i] = operation(source[i], target[i]) & kColorBits;
        return;
    }
    using FourPixels = uint32_t __attribute__((vector_size(16)));
    int32_t i = 0;
    for (; i + 4 <= count; i += 4) {
        // The four pixels may lie at any alignment, hence memcpy. They are read before they are
        // written, which suits a source just to the right of the target.
        FourPixels from, to;
        std::memcpy(&from, source + i, sizeof from);
        std::memcpy(&to, target + i, sizeof to);
        to = operation(from, to) & kColorBits;
        std::memcpy(target + i, &to, sizeof to);
    }
    for (; i < count; ++i)
        target[i] = operation(source[i], target[i]) & kColorBits;
}

void CombineBits(uint8_t* row, const uint8_t* source, int32_t x0, int32_t x1, const RasterOperation& operation)
{
    uint8_t* target = row + (x0 >> 3);
    const int32_t last = ((x1 - 1) >> 3) - (x0 >> 3);
    const auto combine = [&](int32_t i, uint8_t mask) {
        target[i] = static_cast<uint8_t>((target[i] & ~mask) | (operation(source[i], target[i]) & mask));
    };
    // From x0 = 10 to x1 = 30 the masks are 0x3F and 0xFC, with one whole byte between. `target`
    // and `source` both count from the byte that holds x0.
    const uint8_t firstMask = static_cast<uint8_t>(0xFF >> (x0 & 7));
    const uint8_t lastMask = static_cast<uint8_t>(0xFF << (7 - ((x1 - 1) & 7)));
    if (last == 0)
        return combine(0, firstMask & lastMask);
    combine(0, firstMask);
    if (operation.IsCopy())
        std::memcpy(target + 1, source + 1, last - 1);
    else
        for (int32_t i = 1; i < last; ++i)
            target[i] = operation(source[i], target[i]);
    combine(last, lastMask);
}

// The clip's pieces of the area. Within one picture, none is written before the others have read there.
std::vector<PixelRect> OrderedPieces(ContextRecord& target, const PixelRect& area, PixelPoint toSource)
{
    std::vector<PixelRect> pieces;
    target.Clip().ForEach([&](const PixelRect& allowed) {
        const PixelRect piece = Intersection(allowed, area);
        if (!piece.IsEmpty())
            pieces.push_back(piece);
    });
    // In a move, the lower bands go first when the source lies above, and the pieces on the right
    // when it lies to the left: a piece is then written only after those that read from it.
    std::sort(pieces.begin(), pieces.end(), [&](const PixelRect& a, const PixelRect& b) {
        if (a.top != b.top)
            return toSource.y < 0 ? a.top > b.top : a.top < b.top;
        return toSource.x < 0 ? a.left > b.left : a.left < b.left;
    });
    return pieces;
}

} // namespace

void CopyPixels(ContextRecord& target, const PixelCopy& copy)
{
    const PixelRect& to = copy.to;
    // An empty target side would make Mapping divide by zero, and an empty source side has no
    // pixels to give.
    if (to.left == to.right || to.top == to.bottom || copy.from.left == copy.from.right ||
        copy.from.top == copy.from.bottom)
        return;
    const Mapping columns(copy.from.left, copy.from.right, to.left, to.right);
    const Mapping rows(copy.from.top, copy.from.bottom, to.top, to.bottom);
    PixelRect area = Intersection({std::min(to.left, to.right), std::min(to.top, to.bottom),
                                   std::max(to.left, to.right), std::max(to.top, to.bottom)},
                                  target.Clip().Bounds());
    columns.Limit(area.left, area.right, copy.source.size.width);
    rows.Limit(area.top, area.bottom, copy.source.size.height);
    if (area.IsEmpty())
        return;
    target.AddChanged(area);

    SourceRows source(target, copy, columns, area);
    const auto copyRow = [&](const PixelRect& piece, int32_t y) {
        const PixelBlock& pixels = target.Pixels();
        int32_t x0 = piece.left, x1 = piece.right;
        if (pixels.depth == 1)
            return CombineBits(pixels.Bits(y), source.Bits(x0, x1, rows[y]), x0, x1, copy.operation);
        source.SkipWhatChangesNothing(x0, x1, rows[y], copy.operation);
        if (x0 < x1)
            CombinePixels(pixels.Pixels(y) + x0, source.Pixels(x0, x1, rows[y]), x1 - x0, copy.operation);
    };
    const PixelPoint toSource = {columns.Distance(), rows.Distance()};
    for (const PixelRect& piece : OrderedPieces(target, area, toSource)) {
        // Rows within a piece follow the same rule: when moving down by 1, row 5 must read row 4
        // before row 4 is written.
        if (toSource.y < 0)
            for (int32_t y = piece.bottom - 1; y >= piece.top; --y)
                copyRow(piece, y);
        else
            for (int32_t y = piece.top; y < piece.bottom; ++y)
                copyRow(piece, y);
    }
}
