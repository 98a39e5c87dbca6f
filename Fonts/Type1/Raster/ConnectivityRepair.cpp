/*
 * Closes the gaps that a thin stroke leaves where it passes between pixel centres. ConnectRow goes
 * over the spans of a row and follows their edges to the row below or back to the same row;
 * FillExtremumTips then lengthens strokes towards their leftmost and rightmost points. Both find
 * where the outline passes the centre of each missing column, choose a row there and set the pixel
 * in the shared rows. Later steps see those pixels, and all of them draw on one allowance of
 * columns.
 */
#include "Fonts/Type1/Raster/ConnectivityRepair.h"

namespace {

constexpr int32_t kMostColumns = 20000; // no letter needs as many repairs; a damaged one could ask for millions

enum class Insertion { refused, allowed };

// The part of a contour from one of its records to the next crossing that way.
struct Stretch {
    EdgeRecord* from;
    Along way;
};

// Where a stretch passes the centre line of a column.
struct Passage {
    Fixed y;
    bool goesRight;
};

Fixed CentreOf(int32_t column)
{
    return column * kFixedOne + kFixedHalf;
}

int32_t ChooseGapRow(Fixed oneEdge, Fixed otherEdge)
{
    // The row that holds the middle of the stroke: edges at 4.2 and 4.6 give 4.4, so row 4.
    return FixedFloor((oneEdge + otherEdge) >> 1);
}

class Repair {
public:
    explicit Repair(SpanRows& rows) : rows(rows), pool(rows.pool) {}

    void ConnectRow(int32_t row)
    {
        for (Span span = rows.FirstSpan(row); span; span = rows.NextSpan(span)) {
            for (EdgeRecord* const crossing : {span.start, span.end}) {
                if (crossing->flags & (kNextIsLower | kPreviousIsLower))
                    ConnectSpans(span, {crossing, crossing->flags & kNextIsLower ? kForward : kBackward});
                if (crossing->flags & kNextIsToTheRight)
                    ConnectHorizontal(span, {crossing, kForward});
                if (crossing->flags & kPreviousIsToTheRight)
                    ConnectHorizontal(span, {crossing, kBackward});
            }
        }
    }

    void FillExtremumTips(const Extrema& extrema)
    {
        for (EdgeRecord* const tip : extrema.minima) {
            // A tip exactly on a centre line only touches it. Moving it by the smallest 16.16
            // step, inwards, keeps that column out of the loop below.
            tip->x += tip->x == CentreOf(FixedFloor(tip->x));
            // Columns are missing only before the nearer of the two spans. With a tip at 3.4 and
            // spans from 6 and 7, columns 5, 4 and 3 are tried, outwards, so that each pixel can
            // extend the one before.
            const int32_t reached = std::min(SpanBeside(tip, kBackward).First(), SpanBeside(tip, kForward).First());
            for (int32_t column = reached - 1; column >= RoundToInteger(tip->x) && MayGoOn(); --column)
                FixTipColumn(tip, column);
        }
        for (EdgeRecord* const tip : extrema.maxima) {
            tip->x -= tip->x == CentreOf(FixedFloor(tip->x));
            const int32_t reached = std::max(SpanBeside(tip, kBackward).End(), SpanBeside(tip, kForward).End());
            for (int32_t column = reached; column < RoundToInteger(tip->x) && MayGoOn(); ++column)
                FixTipColumn(tip, column);
        }
    }

private:
    // Counts every column tried in the whole glyph. Once it has reached 0 it stays there, and all
    // the loops stop.
    bool MayGoOn() { return columnsLeft > 0 && --columnsLeft > 0; }

    Span SpanBeside(EdgeRecord* record, Along way) const { return rows.SpanOf(pool.CrossingBeside(record, way)); }

    // The edge leads from the span to one of the row below.
    void ConnectSpans(const Span& span, const Stretch& edge)
    {
        const EdgeRecord* const below = pool.CrossingBeside(edge.from, edge.way);
        // End is one past the last pixel, so a crossing there still touches by a corner. For
        // pixels 5 to 8, crossings from 5 to 9 need no repair.
        if (below->pixel < span.First() || below->pixel > span.End())
            FillGap(span, rows.SpanOf(below), edge);
    }

    // The edge turns back before the next row, to a span further right.
    void ConnectHorizontal(const Span& span, const Stretch& edge)
    {
        FillGap(span, SpanBeside(edge.from, edge.way), edge);
    }

    void FillGap(const Span& one, const Span& other, const Stretch& edge)
    {
        // Pixels 2 to 4 and 9 to 11 leave columns 5 to 8. Spans that overlap give a first column
        // beyond the last, and nothing is added.
        AddColumnPixels(edge, std::min(one.End(), other.End()), std::max(one.First(), other.First()) - 1);
    }

    // The spans on both sides grow towards one another, so that few new ones are needed.
    void AddColumnPixels(const Stretch& edge, int32_t first, int32_t last)
    {
        // First the left span grows until a column would need a new one. The rest is done from the
        // right, starting with that side's span, and may insert; the refused column gets its turn
        // there too.
        while (first <= last && MayGoOn() && FixColumn(edge, first, Insertion::refused))
            ++first;
        for (; last >= first && MayGoOn(); --last)
            FixColumn(edge, last, Insertion::allowed);
    }

    // False when a span would have to be inserted, and may not.
    bool FixColumn(const Stretch& edge, int32_t column, Insertion insertion)
    {
        const int32_t row = edge.from->Row(), side = pool.SideOf(edge.from, edge.way);
        // One pixel in either of the rows that the edge runs between is enough for this column.
        if (rows.IsSet(column, row + side) || rows.IsSet(column, row))
            return true;
        const std::optional<Passage> passage = FindPassage(edge, column);
        if (!passage)
            return true;
        // Left as seen when travelling along the edge. An edge that starts a span and is followed
        // downwards has its ink on that side; if it passes the column to the right, the stroke's
        // other edge lies above, and so the side is 1.
        const bool hasInkOnItsLeft = bool(edge.from->flags & kStartsSpan) == (side < 0);
        const Fixed opposite = OppositeEdge(row, column, passage->y, hasInkOnItsLeft == passage->goesRight ? 1 : -1);
        return SetPixel(column, ChooseGapRow(passage->y, opposite), insertion);
    }

    void FixTipColumn(EdgeRecord* tip, int32_t column)
    {
        const std::optional<Passage> in = FindPassage({tip, kBackward}, column),
                                     out = FindPassage({tip, kForward}, column);
        // The tip covers the column only if both its sides pass the centre; the pixel goes between
        // them.
        if (in && out)
            SetPixel(column, ChooseGapRow(in->y, out->y), Insertion::allowed);
    }

    std::optional<Passage> FindPassage(const Stretch& stretch, int32_t column) const
    {
        const Fixed x = CentreOf(column);
        for (EdgeRecord *from = stretch.from, *to;; from = to) {
            to = pool.Step(from, stretch.way);
            // A point exactly on the centre counts as right of it. So a joint there is not taken
            // twice, and the divisor below is never 0.
            if ((from->x < x) != (to->x < x)) {
                const bool goesRight = from->x < x;
                const EdgeRecord &left = goesRight ? *from : *to, &right = goesRight ? *to : *from;
                // From (2, 1) to (4, 2), the centre 2.5 is passed at 1 + 1 * 0.5 / 2 = 1.25. The
                // product of two 16.16 numbers needs the 64 bits.
                return Passage{Fixed(left.y + int64_t{right.y - left.y} * (x - left.x) / (right.x - left.x)),
                               goesRight};
            }
            // The stretch includes the piece that leads to the next crossing, and ends there.
            if (!(to->flags & kIsNoCrossing))
                return std::nullopt;
        }
    }

    // The height of the stroke's other edge, which lies above (1) or below (-1). A stroke that sets no pixel in the
    // column is thinner than one; without such an edge it counts as a line.
    Fixed OppositeEdge(int32_t row, int32_t column, Fixed y, int side)
    {
        Fixed thickness = kFixedOne;
        for (Span span = rows.FirstSpan(row); span; span = rows.NextSpan(span)) {
            if (span.start->flags & kWasInserted)
                continue;
            for (const Stretch& edge : {Stretch{span.start, kForward}, Stretch{span.start, kBackward},
                                        Stretch{span.end, kForward}, Stretch{span.end, kBackward}}) {
                // Of all edges on the wanted side, the nearest counts.
                if (const auto passage = FindPassage(edge, column); passage && side * (passage->y - y) > 0)
                    thickness = std::min(thickness, side * (passage->y - y));
            }
        }
        // For y = 4.2 and an edge 0.4 above, this is 4.6. With nothing nearer than a pixel it is y
        // itself, and the gap pixel goes into the row of y.
        return thickness < kFixedOne ? y + side * thickness : y;
    }

    bool SetPixel(int32_t column, int32_t row, Insertion insertion)
    {
        // False is returned only for a refused insertion. A row outside the raster counts as done,
        // and widening a span is tried before a new one is made.
        if (!rows.HasRow(row) || rows.IsSet(column, row) || ExtendAdjacentSpan(column, row))
            return true;
        if (insertion == Insertion::allowed)
            rows.InsertGapPixel(column, row);
        return insertion == Insertion::allowed;
    }

    bool ExtendAdjacentSpan(int32_t column, int32_t row)
    {
        for (Span span = rows.FirstSpan(row); span; span = rows.NextSpan(span)) {
            // Only the pixel of the crossing moves. Its x and y stay on the outline, so
            // FindPassage finds the same passages afterwards. A span of pixels 3 to 5 can take
            // column 6 or 2.
            if (span.End() == column)
                ++span.end->pixel;
            else if (span.First() == column + 1)
                --span.start->pixel;
            else
                continue;
            rows.ExtendBounds(column, row);
            return true;
        }
        return false;
    }

    SpanRows& rows;
    const EdgePool& pool;
    int32_t columnsLeft = kMostColumns;
};

} // namespace

void RepairConnectivity(SpanRows& rows, const Extrema& extrema)
{
    Repair repair(rows);
    for (int32_t row = rows.bounds.yMax - 1; row >= rows.bounds.yMin; --row)
        repair.ConnectRow(row);
    // Last, because it measures from the spans as the rows' repairs have left them.
    repair.FillExtremumTips(extrema);
}
