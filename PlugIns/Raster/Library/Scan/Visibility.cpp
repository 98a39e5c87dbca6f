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
    return a.key > b.key || (a.key == b.key && a.slope > b.slope);
}

bool NiVisInFront(const NiSpan& a, const NiSpan& b)
{
    return std::max(a.leftZ, a.rightZ) < std::min(b.leftZ, b.rightZ);
}

// Where `b` comes out in front of `a`; its right end if it never does.
NiFixed NiVisCrossing(const NiSpan& a, const NiSpan& b, NiFixed start)
{
    if (b.slope >= a.slope || std::min(b.key, b.rightZ) >= std::max(a.key, a.rightZ))
        return b.rightX;
    const double overhang = double(a.rightX) - b.rightX;
    const NiSpan& longer = overhang > 0 ? a : b;
    const double lead = double(a.rightZ) - b.rightZ - (longer.slope ? std::trunc(overhang * longer.floatSlope) : 0);
    if (lead < 1)
        return b.rightX;
    const double ahead = std::trunc((double(a.key) - b.key) / (double(b.floatSlope) - a.floatSlope));
    return NiFixed(std::min<double>(start + std::max(ahead, 0.0) + kPastCrossing, b.rightX));
}

} // namespace

NiStatus NiVisibilityStage::NiVisAddSpan(NiSpan& span)
{
    if (span.rightX <= start) {
        pool.Delete(&span);
        return NI_OK;
    }
    while (front && end <= span.leftX) {
        if (NiStatus status = CloseSegmentAt(end)) {
            pool.Delete(&span);
            return status;
        }
        NiVisSegmentEnd();
    }
    if (!front) {
        NiVisInsert(span);
        start = span.leftX;
        end = span.rightX;
        return NI_OK;
    }

    const Cover covered = settings.dropsHiddenSpans ? NiVisHidden(span) : Cover::None;
    NiStatus status = NI_OK;
    if (covered == Cover::Whole) {
        pool.Delete(&span);
    } else if (covered == Cover::AtItsStart) {
        NiVisInsert(span);
    } else if (span.leftX <= start) {
        NiVisInsert(span);
        UpdateSegmentEnd(span);
    } else {
        status = CloseSegmentAt(span.leftX);
        NiVisInsert(span);
        NiVisSegmentEnd();
    }
    return status;
}

NiStatus NiVisibilityStage::NiVisEndRow()
{
    NiStatus status = NI_OK;
    while (front && !status) {
        status = CloseSegmentAt(end);
        NiVisSegmentEnd();
    }
    NiVisBeginRow();
    return status;
}

void NiVisibilityStage::NiVisBeginRow()
{
    for (NiSpan** list : {&front, &finished})
        while (*list)
            pool.Delete(std::exchange(*list, (*list)->next));
    withNewNeighbor = cover = nullptr;
    index.Clear();
    start = 0;
    end = kNoEnd;
}

NiVisibilityStage::Cover NiVisibilityStage::NiVisHidden(const NiSpan& span) const
{
    for (const NiSpan* other = front; other && NiVisInFront(*other, span); other = other->next)
        if (other->IsOpaque())
            return other->rightX >= span.rightX ? Cover::Whole : Cover::AtItsStart;
    return Cover::None;
}

void NiVisibilityStage::NiVisInsert(NiSpan& span)
{
    if (settings.givesSurfaceIds)
        NiSurfaceId(span);
    const float slope = float((double(span.rightZ) - span.leftZ) / (double(span.rightX) - span.leftX));
    span.floatSlope = std::abs(slope) <= kSteepestSlope ? slope : 0;
    span.slope = NiFixed(span.floatSlope * kNiFixedOne);
    span.key = span.leftZ;
    span.eventX = span.rightX;

    NiSpan* const before = PlaceFor(span);
    LinkBehind(before, span);
    NoteNewNeighbor(span.next);
    if (before)
        NoteNewNeighbor(&span);
}

// Answers the last span that is nearer, or null. A long walk leaves an index behind for the spans that follow at the
// same place; without memory for that, they walk too.
NiSpan* NiVisibilityStage::PlaceFor(NiSpan& span)
{
    const auto isNearer = [&](const NiSpan* other) { return LiesBehind(span, *other); };
    if (!index.empty() && index.Append(&span)) {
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
        if (!index.Append(other) || (other == before && !index.Append(&span))) {
            index.Clear();
            break;
        }
    }
    return before;
}

NiStatus NiVisibilityStage::CloseSegmentAt(NiFixed x)
{
    const NiPiece piece = {std::max(start, settings.left), std::min(x, settings.right)};
    const NiStatus status = piece.x0 < piece.x1 ? output->Segment(*front, piece) : NI_OK;
    NiVisAdvance(x);
    return status;
}

// NiVisSegmentEnd must follow: it finds the spans with new neighbours by their flags.
void NiVisibilityStage::NiVisAdvance(NiFixed x)
{
    start = x;
    index.Clear();
    for (NiSpan *span = front, *next; span; span = next) {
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
    span.eventX = crossing < span.rightX ? crossing : kNoEnd;
    span.hiddenBy = coverNumber;
}

void NiVisibilityStage::NiVisSegmentEnd()
{
    withNewNeighbor = nullptr;
    end = kNoEnd;
    NiSpan* span = front;
    for (bool isCovered = false; span && !isCovered; span = span->next) {
        if (span->Has(SPAN_NEW_NEIGHBOR) || span->hiddenBy)
            RenewEvent(*span);
        end = std::min(end, span->eventX);
        isCovered = settings.dropsHiddenSpans && span->IsOpaque();
        if (isCovered && span != cover) {
            cover = span;
            ++coverNumber;
        }
    }
    for (; span; span = span->next) {
        if (span->hiddenBy != coverNumber)
            RenewHiddenEvent(*span);
        end = std::min(end, span->eventX);
    }
}

// The same after insertions alone, without a walk over all spans unless the earliest event has been put off, or there
// is another cover.
void NiVisibilityStage::UpdateSegmentEnd(NiSpan& added)
{
    if (cover && LiesBehind(added, *cover)) {
        RenewHiddenEvent(added);
        end = std::min(end, added.eventX);
        return;
    }
    if (cover || (settings.dropsHiddenSpans && added.IsOpaque()))
        return NiVisSegmentEnd();
    NiFixed earliest = std::min(end, front->eventX);
    for (; withNewNeighbor; withNewNeighbor = withNewNeighbor->nextWithNewNeighbor) {
        const NiFixed before = withNewNeighbor->eventX;
        RenewEvent(*withNewNeighbor);
        if (before == end && withNewNeighbor->eventX > end)
            return NiVisSegmentEnd();
        earliest = std::min(earliest, withNewNeighbor->eventX);
    }
    end = earliest;
}

void NiVisibilityStage::NoteNewNeighbor(NiSpan* span)
{
    if (!span || span->Has(SPAN_NEW_NEIGHBOR))
        return;
    span->flags |= SPAN_NEW_NEIGHBOR;
    span->nextWithNewNeighbor = std::exchange(withNewNeighbor, span);
}

void NiVisibilityStage::Unlink(NiSpan& span)
{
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
    if (settings.givesSurfaceIds)
        span.next = std::exchange(finished, &span);
    else
        pool.Delete(&span);
}

// A polygon without an id takes that of a span that ends where its own begins, if both face the same way.
void NiVisibilityStage::NiSurfaceId(NiSpan& span)
{
    int32_t& id = span.primitive->WorldAs<NiWorldPolygon>()->surfaceId;
    const NiFixed x = span.edgeX;
    const bool backFacing = span.Has(SPAN_BACK_FACING);
    for (NiSpan** link = &finished; id == 0 && *link;) {
        const NiSpan& other = **link;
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
