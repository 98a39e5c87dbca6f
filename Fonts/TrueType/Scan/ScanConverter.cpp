/*
 * Turns a glyph's outline into a bitmap of one bit per pixel. The contours are walked into two
 * tables that record where the outline crosses the lines through pixel centres, one for rows and
 * one for columns. The rows then become runs of set bits. Dropout control afterwards looks through
 * both tables for places where the outline slips between two centres; it reads the bitmap and adds
 * to it, so it has to come last.
 */
#include "Fonts/TrueType/Scan/ScanConverter.h"

#include "Fonts/GlyphImage.h"

namespace {

// Merges the two lists by position, which relies on both being in ascending order. A run lasts
// while the winding is not zero, whichever way the contour turns: on at 2 and 4, off at 6 and 9
// give windings 1, 2, 1, 0 and one run from 2 to 9.
void FillRow(const CrossingList& crossings, int32_t xMin, uint8_t* row)
{
    const std::span<const int16_t> on = crossings.On(), off = crossings.Off();
    int32_t winding = 0, start = 0;
    for (size_t i = 0, j = 0; i < on.size() || j < off.size();) {
        const bool isOn = j == off.size() || (i < on.size() && on[i] <= off[j]);
        const int32_t pixel = isOn ? on[i++] : off[j++];
        if (winding == 0)
            start = pixel;
        winding += isOn ? 1 : -1;
        if (winding == 0)
            SetBitRun(row, start - xMin, pixel - xMin);
    }
}

// Looks along `lines`, the rows or the columns; `across` are the others.
class DropoutSearch {
public:
    DropoutSearch(CrossingTable& lines, CrossingTable& across, Dropouts mode) : lines(lines), across(across), mode(mode)
    {
    }

    // `pixelAt(line, place)` answers the pixel's byte and its bit there.
    template<class PixelAt>
    void Fill(PixelAt pixelAt)
    {
        for (int32_t line = lines.first; line < lines.end; ++line) {
            const CrossingList crossings = lines[line];
            for (const int32_t place : crossings.On()) {
                if (!IsDropout(crossings, line, place))
                    continue;
                // The dropout lies between pixels place - 1 and place. At the end of the range the
                // second is outside the bitmap and must not be read; at its start the clamp below
                // turns place - 1 into the first pixel.
                if (place > across.first && place < across.end) {
                    if (const auto [byte, bit] = pixelAt(line, place); *byte & bit)
                        continue;
                }
                const auto [byte, bit] = pixelAt(line, std::clamp(place - 1, across.first, across.end - 1));
                *byte |= bit;
            }
        }
    }

private:
    bool IsDropout(const CrossingList& crossings, int32_t line, int32_t place)
    {
        // An on and an off at the same place enclose no centre.
        const std::span<const int16_t> off = crossings.Off();
        return std::ranges::find(off, place) != off.end() &&
               (mode == Dropouts::filled || (GoesOn(line + 1, line + 1, place) && GoesOn(line - 1, line, place)));
    }

    // Both of its edges lead into the next line, or out to the sides on the way there.
    bool GoesOn(int32_t nextLine, int32_t border, int32_t place)
    {
        const auto count = [](CrossingTable& table, int32_t line, int32_t at) {
            return table.Has(line) ? table[line].CountCrossingsAt(at) : 0;
        };
        // What leaves row 5 upwards between two rows crosses a column at 6, and what leaves it
        // downwards crosses at 5. Fewer than two edges going on make a stub.
        return count(lines, nextLine, place) + count(across, place - 1, border) + count(across, place, border) >= 2;
    }

    CrossingTable &lines, &across;
    const Dropouts mode;
};

} // namespace

void ScanConverter::ScanConvertGlyph(const Zone& glyph, const GlyphBitmapInfo& info, RowBand band, Dropouts dropouts,
                                     uint8_t* bitmap)
{
    if (band.IsEmpty())
        return;
    if (info.xMin == info.xMax || info.yMin == info.yMax) { // thinner than the grid, it still shows as a line
        for (int32_t row = 0; row < band.Height(); ++row) {
            std::fill_n(bitmap + row * info.RowBytes(), info.RowBytes(), 0);
            SetBitRun(bitmap + row * info.RowBytes(), 0, std::max(info.xMax - info.xMin, 1));
        }
        return;
    }
    rows.SetUpCrossingLists(band.low, band.high, info.rowCapacity);
    columns.SetUpCrossingLists(info.xMin, dropouts == Dropouts::ignored ? info.xMin : info.xMax, info.columnCapacity);
    for (const ZoneContour& contour : glyph.contours) {
        if (contour.start < contour.end)
            WalkContour(glyph.PointsOf(contour));
    }
    FillBitmapRows(info, bitmap);
    if (dropouts != Dropouts::ignored)
        ApplyDropoutControl(info, dropouts, bitmap);
}

void ScanConverter::FillBitmapRows(const GlyphBitmapInfo& info, uint8_t* bitmap)
{
    std::fill_n(bitmap, size_t(rows.end - rows.first) * info.RowBytes(), 0);
    // The bitmap begins with the highest row.
    for (int32_t y = rows.end - 1; y >= rows.first; --y, bitmap += info.RowBytes())
        FillRow(rows[y], info.xMin, bitmap);
}

// Of the two pixels beside a dropout the left or lower one is set, unless the other is.
void ScanConverter::ApplyDropoutControl(const GlyphBitmapInfo& info, Dropouts dropouts, uint8_t* bitmap)
{
    const auto pixelAt = [&](int32_t x, int32_t y) {
        // With xMin at -3, x = 7 is column 10: byte 1, bit 0x20. Rows count down from yMax, so the
        // bitmap has to begin with the glyph's top row.
        const int32_t column = x - info.xMin;
        return std::pair(bitmap + (info.yMax - 1 - y) * info.RowBytes() + column / 8, uint8_t(0x80 >> column % 8));
    };
    DropoutSearch(rows, columns, dropouts).Fill([&](int32_t y, int32_t x) { return pixelAt(x, y); });
    // Sees the pixels that the search along the rows has just set.
    DropoutSearch(columns, rows, dropouts).Fill(pixelAt);
}
