/*
 * Walks the finished spans of a glyph from the top row down and, where pixels of two strokes meet,
 * takes a pixel away or shifts it. Contacts finds the meeting places and weighs the two pixels
 * against one another; Strokes follows the contour to tell which neighbours are a pixel's own,
 * then changes the span's two records. Pixels, neighbour flags and kStartsSpan have to be set
 * beforehand. The kWasMoved marks and the count of contacts left carry over from one contact to
 * the next.
 */
#include "Fonts/Type1/Raster/PatternCorrection.h"

#include "Fonts/Type1/Hints/RasterTransform.h"
#include "Fonts/Type1/Raster/ContactPatterns.h"

namespace {

constexpr int kAbove = 1, kBelow = -1;
constexpr int32_t kMostContacts = 2000; // more than a small letter has pixels; a damaged one could have millions

struct Pixel {
    Span span;
    int32_t x;

    int32_t Row() const { return span.Row(); }
};

// Counted, a pixel given up at a marked end still shows in the pattern, so a stroke is judged by
// its former shape.
enum class RemovedPixels { ignored, counted };

bool WasInserted(const Span& span)
{
    return span.start->flags & kWasInserted;
}

bool WasMoved(const EdgeRecord* end)
{
    return end->flags & kWasMoved;
}

// Finds out what a pixel's neighbours in its own stroke are, and changes pixels.
class Strokes {
public:
    explicit Strokes(SpanRows& rows) : rows(rows), pool(rows.pool) {}

    // The crossing to which the contour leads from this one on that side: in the next row, or back in its own.
    EdgeRecord* Continuation(EdgeRecord* crossing, int side) const
    {
        // SideOf looks at the next record, vertex or crossing. If forward is not the wanted side,
        // backward is taken untested, so at a turning point the result may lie on the other side
        // as well.
        return pool.CrossingBeside(crossing, pool.SideOf(crossing, kForward) == side ? kForward : kBackward);
    }

    // None for a pixel that the repair has added, which nothing is known of and nothing may be done to.
    ContactPattern NeighbourPattern(const Pixel& pixel, RemovedPixels removed) const
    {
        if (WasInserted(pixel.span))
            return 0;
        ContactPattern pattern = NeighboursIn(pixel.span, pixel, removed);
        for (const int side : {kAbove, kBelow}) {
            const EdgeRecord* const fromStart = Continuation(pixel.span.start, side);
            const EdgeRecord* const fromEnd = Continuation(pixel.span.end, side);
            // An edge that turns back to another span leaves the stroke open to all that lies on that side.
            const bool forks =
                fromStart != pixel.span.end && (fromStart->Row() == pixel.Row() || fromEnd->Row() == pixel.Row());
            // A span here belongs to the stroke when it holds one of the two continuing crossings.
            // Repair pixels have no contour to follow, so they count whenever they touch.
            for (Span span = rows.FirstSpan(pixel.Row() + side); span; span = rows.NextSpan(span)) {
                const auto has = [&](const EdgeRecord* crossing) {
                    return crossing == span.start || crossing == span.end;
                };
                if (forks || WasInserted(span) || has(fromStart) || has(fromEnd))
                    pattern |= NeighboursIn(span, pixel, removed);
            }
        }
        return pattern;
    }

    // True ends the contact, even in the default case where nothing changes. The bounds are not
    // widened here, so a move must stay inside them.
    bool ApplyPixelAction(const Pixel& pixel, ContactPattern pattern, const PixelAction& action)
    {
        if (action.kind == PixelAction::kRemove)
            return RemovePixel(pixel);
        switch (action.direction) {
        case kUp:
            return pixel.Row() + 1 < rows.bounds.yMax && MoveToRow(pixel, pattern, kAbove);
        case kDown:
            return pixel.Row() > rows.bounds.yMin && MoveToRow(pixel, pattern, kBelow);
        case kRight:
            return pixel.x + 1 < rows.bounds.xMax && MoveInRow(pixel, 1);
        case kLeft:
            return pixel.x > rows.bounds.xMin && MoveInRow(pixel, -1);
        default:
            return true;
        }
    }

private:
    static ContactPattern NeighboursIn(const Span& span, const Pixel& pixel, RemovedPixels removed)
    {
        const bool counts = removed == RemovedPixels::counted;
        // A marked end is taken to have moved inwards by one: if the start is marked and now at 5,
        // counting begins at 4.
        const int32_t first = span.First() - (counts && WasMoved(span.start));
        const int32_t end = span.End() + (counts && WasMoved(span.end));
        ContactPattern pattern = 0;
        for (int32_t x = std::max(first, pixel.x - 1); x < std::min(end, pixel.x + 2); ++x) {
            if (x != pixel.x || span.Row() != pixel.Row())
                pattern |= 1 << DirectionTo(x - pixel.x, span.Row() - pixel.Row());
        }
        return pattern;
    }

    // Each end of a span gives way only once.
    static EdgeRecord* EndToMove(const Pixel& pixel)
    {
        if (pixel.x == pixel.span.First() && !WasMoved(pixel.span.start))
            return pixel.span.start;
        return pixel.x == pixel.span.End() - 1 && !WasMoved(pixel.span.end) ? pixel.span.end : nullptr;
    }

    static bool CanRemovePixel(const Pixel& pixel) { return EndToMove(pixel); }

    static bool RemovePixel(const Pixel& pixel)
    {
        EdgeRecord* const end = EndToMove(pixel);
        if (!end)
            return false;
        // A span of one pixel becomes empty, but its records stay linked, so the row can still be
        // walked and ExtendSpan can fill it again.
        end->pixel += end == pixel.span.start ? 1 : -1;
        end->flags |= kWasMoved;
        return true;
    }

    // Whether the pixel one step on is free, and the three behind that.
    bool HasRoom(const Pixel& pixel, int dx, int dy) const
    {
        // To the right from column 5 in row 3 this tests (6, 3), (7, 3), (7, 2) and (7, 4).
        const int32_t x = pixel.x + 2 * dx, y = pixel.Row() + 2 * dy;
        return !rows.IsSet(x - dx, y - dy) && !rows.IsSet(x, y) && !rows.IsSet(x - dy, y - dx) &&
               !rows.IsSet(x + dy, y + dx);
    }

    bool MoveInRow(const Pixel& pixel, int dx)
    {
        if (pixel.span.End() - pixel.span.First() != 1 || !HasRoom(pixel, dx, 0))
            return false;
        pixel.span.start->pixel += dx;
        pixel.span.end->pixel += dx;
        return true;
    }

    bool MoveToRow(const Pixel& pixel, ContactPattern pattern, int side)
    {
        const auto has = [&](int dx) { return pattern & 1 << DirectionTo(dx, side); };
        const int32_t row = pixel.Row() + side;
        // The tests come before ExtendSpan, because once it has set the new pixel RemovePixel must
        // succeed or the stroke would gain one. Going up from column 5, a span that ends at 5
        // grows to 6, or one that starts at 6 grows back to 5.
        return HasRoom(pixel, 0, side) && CanRemovePixel(pixel) &&
               ((has(-1) && ExtendSpanRight(pixel.x, row)) || (has(1) && ExtendSpanLeft(pixel.x, row))) &&
               RemovePixel(pixel);
    }

    bool ExtendSpanRight(int32_t x, int32_t row) { return ExtendSpan(row, &Span::end, &Span::start, x, x + 1); }
    bool ExtendSpanLeft(int32_t x, int32_t row) { return ExtendSpan(row, &Span::start, &Span::end, x + 1, x); }

    // An end that has given way does not come back, unless nothing was left of its span.
    bool ExtendSpan(int32_t row, EdgeRecord* Span::*end, EdgeRecord* Span::*otherEnd, int32_t from, int32_t to)
    {
        for (Span span = rows.FirstSpan(row); span; span = rows.NextSpan(span)) {
            EdgeRecord* const moving = span.*end;
            if (moving->pixel != from || (WasMoved(moving) && !span.IsEmpty()))
                continue;
            (span.*otherEnd)->flags |= moving->flags & kWasMoved;
            // The mark passes to the other end, so a span that was emptied and filled again still
            // has an end that will not give way.
            moving->flags &= ~kWasMoved;
            moving->pixel = static_cast<int16_t>(to);
            return true;
        }
        return false;
    }

    SpanRows& rows;
    const EdgePool& pool;
};

// Finds the places where strokes touch, and decides which gives way.
class Contacts {
public:
    Contacts(SpanRows& rows, const RasterTransform& transform) : rows(rows), transform(transform), strokes(rows) {}

    void SeparateTouchingSpans(int32_t row)
    {
        for (Span left = rows.FirstSpan(row), right; left && (right = rows.NextSpan(left)); left = right) {
            // The left record carries the flag when the contour goes on to a crossing further
            // right in this row; such a gap is a notch in one stroke. Otherwise spans 3 to 6 and 6
            // to 9 meet in columns 5 and 6.
            const bool areJoined = left.end->flags & (kNextIsToTheRight | kPreviousIsToTheRight);
            if (left.End() == right.First() && !areJoined && !left.IsEmpty() && !right.IsEmpty())
                ResolveContact({left, left.End() - 1}, {right, right.First()});
        }
    }

    // A contour that goes on to another crossing in its own row turns round above or below it, so
    // a stroke or a gap ends there. The spans in the row on that side may touch this one.
    void ExamineRow(int32_t row)
    {
        for (Span span = rows.FirstSpan(row); span; span = rows.NextSpan(span)) {
            if (WasInserted(span))
                continue;
            for (EdgeRecord* const crossing : {span.start, span.end}) {
                if (crossing->flags & kNextIsToTheRight)
                    ExamineNeighbourRow(span, rows.pool.SideOf(crossing, kForward));
                if (crossing->flags & kPreviousIsToTheRight)
                    ExamineNeighbourRow(span, rows.pool.SideOf(crossing, kBackward));
            }
            if (const Span next = rows.NextSpan(span); next && !WasInserted(next)) {
                ExamineAcrossGap(span.end, next);
                ExamineAcrossGap(next.start, span);
            }
        }
    }

private:
    // One of the two pixels of a contact.
    struct Party {
        Pixel pixel;
        ContactPattern pattern;
        PixelActionList actions;
        size_t tried = 0;
        int advantage = 0;

        // An advantage never lifts a zero, so a party that is out of actions stays out.
        int Priority() const { return actions[tried].priority ? actions[tried].priority + advantage : 0; }
    };

    void ExamineNeighbourRow(const Span& span, int side)
    {
        for (Span other = rows.FirstSpan(span.Row() + side); other; other = rows.NextSpan(other))
            ExamineRowPair(span, other);
    }

    // One side of a gap may, in the row below, reach what is the other side here.
    void ExamineAcrossGap(EdgeRecord* side, const Span& opposite)
    {
        if (side->flags & (kNextIsLower | kPreviousIsLower))
            ExamineRowPair(opposite, rows.SpanOf(strokes.Continuation(side, kBelow)));
    }

    void ExamineRowPair(const Span& one, const Span& other)
    {
        // Spans touch when they share one column or meet at a corner; a wider overlap is left
        // alone. For 2 to 5 and 5 to 8, first and end are both 5 and the pixels are 4 and 5.
        const int32_t first = std::max(one.First(), other.First()), end = std::min(one.End(), other.End());
        if (!one.IsEmpty() && !other.IsEmpty() && (end == first || end == first + 1))
            ResolveContact({one, std::min(first, one.End() - 1)}, {other, std::min(first, other.End() - 1)});
    }

    Party MakeParty(const Pixel& pixel, const Pixel& other) const
    {
        const ContactPattern pattern = strokes.NeighbourPattern(pixel, RemovedPixels::counted);
        // One neighbour with removed pixels and none without: the empty list keeps the last pixel
        // from going too.
        if (IsEndOfStroke(pattern) && strokes.NeighbourPattern(pixel, RemovedPixels::ignored) == 0)
            return {pixel, 0, {}}; // all that is left of its stroke
        return {pixel, pattern, PixelActions(pattern, DirectionTo(other.x - pixel.x, other.Row() - pixel.Row()))};
    }

    // The one gives way that is lower in the letter, or further right.
    Party& ContactTieBreak(Party& a, Party& b) const
    {
        const auto rank = [&](const Pixel& pixel) {
            const PVXPoint place = transform.ToCharacter({pixel.x * kFixedOne + kFixedHalf, pixel.span.start->y});
            return std::pair(-place.y, place.x);
        };
        return rank(a.pixel) > rank(b.pixel) ? a : b;
    }

    void ResolveContact(const Pixel& one, const Pixel& other)
    {
        if (contactsLeft == 0)
            return;
        --contactsLeft;
        Party a = MakeParty(one, other), b = MakeParty(other, one);
        while (a.Priority() || b.Priority()) {
            // The advantage stays with its party. From 3 against 3 the chosen one rises to 4 and
            // acts; if that fails and its next action has 2, it is at 3 again, is chosen again and
            // acts at 4.
            if (a.Priority() == b.Priority())
                ++ContactTieBreak(a, b).advantage;
            Party& acting = a.Priority() > b.Priority() ? a : b;
            if (strokes.ApplyPixelAction(acting.pixel, acting.pattern, acting.actions[acting.tried++]))
                return;
        }
    }

    SpanRows& rows;
    const RasterTransform& transform;
    Strokes strokes;
    int32_t contactsLeft = kMostContacts;
};

} // namespace

void CorrectPatterns(SpanRows& rows, const RasterTransform& transform)
{
    Contacts contacts(rows, transform);
    // Contacts inside the rows are settled first, so the comparison of neighbouring rows sees what
    // is left of the spans.
    for (int32_t row = rows.bounds.yMax - 1; row >= rows.bounds.yMin; --row)
        contacts.SeparateTouchingSpans(row);
    for (int32_t row = rows.bounds.yMax - 1; row >= rows.bounds.yMin; --row)
        contacts.ExamineRow(row);
}
