/*
 * Sweeps a row from left to right and cuts it into segments within which the visible order of the
 * spans holds. The list from `front` is sorted by depth at `start`, the left end of the open
 * segment. A new span first closes the segments that end before it, then is dropped if hidden or
 * else linked in by depth. Closing a segment hands the list to the output and moves `start` on,
 * which retires ended spans and sorts the others again. The end of a segment is worked out on
 * demand and forgotten when the list changes in a way that matters.
 */
#include "PlugIns/Raster/Library/Scan/Visibility.h"

#include "PlugIns/Raster/Library/Geometry/Polygon.h"

namespace {

constexpr int kLongWalk = 32; // spans
constexpr float kSteepestSlope = 32767;
constexpr NiFixed kPastCrossing = 128; // a segment ends this far behind a crossing, where the order has surely changed
constexpr NiFixed kPostponement = 256; // of a crossing that has not changed the order yet

// Whether `a` is the farther one where the segment starts, or just after.
bool LiesBehind(const NiSpan& a, const NiSpan& b)
{
    // At equal depth the steeper one falls behind right after the start.
    return a.key > b.key || (a.key == b.key && a.slope > b.slope);
}

bool NiVisInFront(const NiSpan& a, const NiSpan& b)
{
    return std::max(a.leftZ, a.rightZ) < std::min(b.leftZ, b.rightZ);
}

// Where `b` comes out in front of `a`; its right end if it never does.
NiFixed NiVisCrossing(const NiSpan& a, const NiSpan& b, NiFixed start)
{
    // Without a smaller slope `b` gains nothing on `a`. Past this line the slopes differ, so the
    // division below has no zero divisor.
    if (b.slope >= a.slope || std::min(b.key, b.rightZ) >= std::max(a.key, a.rightZ))
        return b.rightX;
    // Compares the depths where the shorter span ends. If `a` ends at x 1000 with depth 500 and
    // slope 0.5, and `b` at 800 with depth 350, `a` has 400 at 800 and `b` leads by 50.
    const double overhang = double(a.rightX) - b.rightX;
    const NiSpan& longer = overhang > 0 ? a : b;
    const double lead = double(a.rightZ) - b.rightZ - (longer.slope ? std::trunc(overhang * longer.floatSlope) : 0);
    if (lead < 1)
        return b.rightX;
    // With keys 100 and 300 and slopes 0.5 and -0.5 they meet 200 after the start.
    const double ahead = std::trunc((double(a.key) - b.key) / (double(b.floatSlope) - a.floatSlope));
    return NiFixed(std::min<double>(start + std::max(ahead, 0.0) + kPastCrossing, b.rightX));
}

} // namespace

// Takes over the span on every path: it is either deleted or linked into the list, even when an
// error is returned.
NiStatus NiVisibilityStage::NiVisAddSpan(NiSpan& span)
{
    if (span.rightX <= start) {
        pool.Delete(&span);
        return NI_OK;
    }
    while (front && span.leftX > start && NiVisSegmentEnd() <= span.leftX) {
        if (NiStatus status = CloseSegmentAt(end)) {
            pool.Delete(&span);
            return status;
        }
    }
    // Nothing is open, so the gap before the span is skipped without output.
    if (!front)
        start = span.leftX;

    const Cover covered = NiVisHidden(span);
    if (covered == Cover::Whole) {
        pool.Delete(&span);
        return NI_OK;
    }
    // A span that is hidden where it begins changes nothing visible there, so it needs no cut.
    const NiStatus status = covered == Cover::None && span.leftX > start ? CloseSegmentAt(span.leftX) : NI_OK;
    NiVisInsert(span);
    // Such a span cannot come out before one of those that hide it ends, and the known end allows
    // for that.
    endIsKnown &= covered == Cover::AtItsStart;
    return status;
}

NiStatus NiVisibilityStage::NiVisEndRow()
{
    NiStatus status = NI_OK;
    while (front && !status)
        status = CloseSegmentAt(NiVisSegmentEnd());
    // Also releases the spans that are left when the output has failed.
    NiVisBeginRow();
    return status;
}

void NiVisibilityStage::NiVisBeginRow()
{
    for (NiSpan** list : {&front, &finished})
        while (*list)
            pool.Delete(std::exchange(*list, (*list)->next));
    cover = nullptr;
    endIsKnown = false;
    index.Clear();
    start = 0;
}

// Looks at the spans through which something shows. Where the segment's end is known, others may have ended unnoticed.
NiVisibilityStage::Cover NiVisibilityStage::NiVisHidden(const NiSpan& span) const
{
    if (!settings.dropsHiddenSpans)
        return Cover::None;
    // The first counts all nearer spans and only ends the search; the second counts those that
    // stay in front over their whole length, and alone can prove the span hidden. Two that let
    // 0.001 through leave 0.000001, which is less than kNiNothing.
    float shown = 1, shownForSure = 1;
    NiFixed coveredTo = kNoEnd;
    for (const NiSpan* other = front; other && other->key < span.leftZ && shown >= kNiNothing; other = other->next) {
        shown *= other->letsThrough;
        if (other->letsThrough == 1 || !NiVisInFront(*other, span))
            continue;
        shownForSure *= other->letsThrough;
        coveredTo = std::min(coveredTo, other->rightX);
        if (shownForSure < kNiNothing)
            return coveredTo >= span.rightX ? Cover::Whole : Cover::AtItsStart;
    }
    return Cover::None;
}

void NiVisibilityStage::NiVisInsert(NiSpan& span)
{
    if (settings.givesSurfaceIds)
        NiSurfaceId(span);
    const float slope = float((double(span.rightZ) - span.leftZ) / (double(span.rightX) - span.leftX));
    // A slope that is too steep, or not finite for want of width, becomes 0; the span then keeps
    // its left depth.
    span.floatSlope = std::abs(slope) <= kSteepestSlope ? slope : 0;
    span.slope = NiFixed(span.floatSlope * kNiFixedOne);
    span.key = span.leftZ;
    span.eventX = span.rightX;

    span.flags |= SPAN_NEW_NEIGHBOR;
    LinkBehind(PlaceFor(span), span);
    if (span.next)
        span.next->flags |= SPAN_NEW_NEIGHBOR;
}

// Answers the last span that is nearer, or null. A long walk leaves an index behind for the spans that follow at the
// same place; without memory for that, they walk too.
NiSpan* NiVisibilityStage::PlaceFor(NiSpan& span)
{
    const auto isNearer = [&](const NiSpan* other) { return LiesBehind(span, *other); };
    if (!index.empty() && index.Append(&span)) {
        // The span was appended just to make room. It belongs before the first entry that is not
        // nearer, so the entries from there on move up by one.
        NiSpan** place = std::partition_point(index.begin(), index.end() - 1, isNearer);
        std::copy_backward(place, index.end() - 1, index.end());
        *place = &span;
        return place == index.begin() ? nullptr : place[-1];
    }
    index.Clear();

    NiSpan* before = nullptr;
    int steps = 0;
    for (NiSpan* other = front; other && isNearer(other); other = other->next, ++steps)
        before = other;
    for (NiSpan* other = front; other && steps > kLongWalk; other = other->next) {
        // The span is not linked yet, so it is put into the index by hand, right behind `before`.
        if (!index.Append(other) || (other == before && !index.Append(&span))) {
            index.Clear();
            break;
        }
    }
    return before;
}

NiStatus NiVisibilityStage::CloseSegmentAt(NiFixed x)
{
    // Outside the limits nothing is put out, but the sweep still moves on.
    const NiPiece piece = {std::max(start, settings.left), std::min(x, settings.right)};
    const NiStatus status = piece.x0 < piece.x1 ? output->Segment(*front, piece) : NI_OK;
    NiVisAdvance(x);
    return status;
}

void NiVisibilityStage::NiVisAdvance(NiFixed x)
{
    start = x;
    endIsKnown = false;
    index.Clear();
    for (NiSpan *span = front, *next; span; span = next) {
        // Read first, because the span may be deleted or moved below.
        next = span->next;
        if (span->rightX <= x) {
            Unlink(*span);
            Retire(*span);
            continue;
        }
        if (span->slope != 0)
            span->key = NiTruncate<NiFixed>((double(x) - span->leftX) * span->floatSlope + span->leftZ);
        if (span->previous && LiesBehind(*span->previous, *span))
            MoveForward(*span);
        else if (span->eventX == x)
            span->eventX = NiFixed(std::min<int64_t>(int64_t(x) + kPostponement, kNoEnd));
    }
}

void NiVisibilityStage::MoveForward(NiSpan& span)
{
    NiSpan* before = span.previous;
    while (before && LiesBehind(*before, span))
        before = before->previous;
    Unlink(span);
    LinkBehind(before, span);
    span.flags |= SPAN_NEW_NEIGHBOR;
    // There is a next one, as the span has passed at least its former predecessor.
    span.next->flags |= SPAN_NEW_NEIGHBOR;
}

void NiVisibilityStage::RenewEvent(NiSpan& span) const
{
    span.flags &= ~SPAN_NEW_NEIGHBOR;
    span.hiddenBy = 0;
    span.eventX = span.previous ? NiVisCrossing(*span.previous, span, start) : span.rightX;
}

// Its own end shows nothing.
void NiVisibilityStage::RenewHiddenEvent(NiSpan& span) const
{
    const NiFixed crossing = NiVisCrossing(*cover, span, start);
    // A crossing at the right end means that the span never comes out in front of the cover.
    span.eventX = crossing < span.rightX ? crossing : kNoEnd;
    span.hiddenBy = coverNumber;
}

// Only when it is asked for, as many spans may have begun in one place.
NiFixed NiVisibilityStage::NiVisSegmentEnd()
{
    if (std::exchange(endIsKnown, true))
        return end;
    end = kNoEnd;
    NiSpan* span = front;
    NiSpan* last = nullptr;
    for (float letThrough = 1; span && letThrough >= kNiNothing; span = span->next) {
        // An event reckoned against a cover does not hold for a span that can be seen again; it
        // needs its neighbour's.
        if (span->Has(SPAN_NEW_NEIGHBOR) || span->hiddenBy)
            RenewEvent(*span);
        end = std::min(end, span->eventX);
        if (settings.dropsHiddenSpans)
            letThrough *= span->letsThrough;
        // Ends up as the span at which the light runs out, or null if some gets through them all.
        last = letThrough < kNiNothing ? span : nullptr;
    }
    if (cover != last) {
        cover = last;
        // Makes the events of all hidden spans out of date at once, without a visit to each.
        ++coverNumber;
    }
    for (; span; span = span->next) {
        if (span->hiddenBy != coverNumber)
            RenewHiddenEvent(*span);
        end = std::min(end, span->eventX);
    }
    return end;
}

void NiVisibilityStage::Unlink(NiSpan& span)
{
    // Forgetting it forces a new cover number, even if the same span or address becomes the cover
    // again.
    if (&span == cover)
        cover = nullptr;
    (span.previous ? span.previous->next : front) = span.next;
    if (span.next) {
        span.next->previous = span.previous;
        span.next->flags |= SPAN_NEW_NEIGHBOR;
    }
}

// Behind nothing is at the front.
void NiVisibilityStage::LinkBehind(NiSpan* before, NiSpan& span)
{
    span.previous = before;
    span.next = std::exchange(before ? before->next : front, &span);
    if (span.next)
        span.next->previous = &span;
}

void NiVisibilityStage::Retire(NiSpan& span)
{
    // Ended spans wait in a list of their own, where NiSurfaceId looks for one to continue.
    if (settings.givesSurfaceIds)
        span.next = std::exchange(finished, &span);
    else
        pool.Delete(&span);
}

// A polygon without an id takes that of a span that ends where its own begins, if both face the same way.
void NiVisibilityStage::NiSurfaceId(NiSpan& span)
{
    // A reference into the polygon, so an id given in one row holds for its spans in later rows.
    int32_t& id = span.primitive->WorldAs<NiWorldPolygon>()->surfaceId;
    const NiFixed x = span.edgeX;
    const bool backFacing = span.Has(SPAN_BACK_FACING);
    for (NiSpan** link = &finished; id == 0 && *link;) {
        const NiSpan& other = **link;
        // With x at 1000, a span that ended at 880 is 120 behind and is let go.
        if (int64_t(x) - other.rightX > kNiSamePlace) {
            pool.Delete(std::exchange(*link, other.next));
            continue;
        }
        if (other.rightX == x && other.rightZ == span.leftZ && NiIsBackSurface(other.surfaceId) == backFacing)
            id = other.surfaceId;
        link = &(*link)->next;
    }
    if (id == 0)
        id = backFacing ? nextBackId-- : nextFrontId++;
    span.surfaceId = id;
}
