/*
 * Cuts the target polyline where contours of the cutting set cross it and appends the pieces as
 * paths, in the target's direction. A sweep goes over the segments of all the polylines by growing
 * x, then y: its constructor queues a start and an end for each segment, and the events, handled
 * in order, keep the edges being crossed sorted from bottom to top and test new neighbours for
 * crossings. Points where cutters meet the target collect in its segments, so Run must finish
 * before BuildSplitPieces walks those segments and cuts them.
 */
#include "App/Geometry/SplitPolyline.h"

#include "App/Geometry/LineSegment2D.h"
#include "App/Geometry/Path2D.h"
#include "App/Geometry/PathSet.h"
#include "App/Geometry/SweepStatus.h"
#include "App/System/SweepHeap.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <memory>
#include <unordered_set>
#include <vector>

namespace {

constexpr double kSameEventPoint = 1e-7;

struct SplitEdge;

struct SplitSegment {
    SweepVertex end1; // not after end2 in the order of events
    SweepVertex end2;
    bool isTarget;
    bool swapped; // the polyline runs from end2 to end1
    // Position in the sweep's list. It makes the keys of pairs and settles which of two segments
    // is intersected first.
    uint32_t index;
    SplitEdge* edge = nullptr;          // while the sweep crosses it
    std::vector<SweepVertex> crossings; // of a target segment with cutters
};

// A segment that the sweep crosses at the moment.
struct SplitEdge : Pooled<SplitEdge, 100, 1000, StatusEdge<SplitEdge>> {
    explicit SplitEdge(SplitSegment& segment) : Pooled(segment.end1, segment.end2), segment(segment) {}

    SplitSegment& segment;
};

class SplitSweep;

class SweepEvent2 {
public:
    // The values give the order of handling at one point. A segment that starts there goes in
    // before one that ends there is taken out, so the two can still be tested against each other.
    enum Type { kStart, kCrossing, kEnd };

    explicit SweepEvent2(const SweepVertex& point) : point(point) {}
    virtual ~SweepEvent2() = default;

    virtual Type GetType() const = 0;
    virtual void Handle(SplitSweep& sweep) = 0;

    const SweepVertex point;
};

class SweepStartEvent2 final : public Pooled<SweepStartEvent2, 100, 1000, SweepEvent2> {
public:
    explicit SweepStartEvent2(SplitSegment& segment) : Pooled(segment.end1), segment(segment) {}

    Type GetType() const override { return kStart; }
    void Handle(SplitSweep& sweep) override;

private:
    SplitSegment& segment;
};

class SweepEndEvent2 final : public Pooled<SweepEndEvent2, 100, 1000, SweepEvent2> {
public:
    explicit SweepEndEvent2(SplitSegment& segment) : Pooled(segment.end2), segment(segment) {}

    Type GetType() const override { return kEnd; }
    void Handle(SplitSweep& sweep) override;

private:
    SplitSegment& segment;
};

class SweepCrossingEvent2 final : public Pooled<SweepCrossingEvent2, 100, 1000, SweepEvent2> {
public:
    SweepCrossingEvent2(const SweepVertex& point, SplitEdge& lower, SplitEdge& upper)
        : Pooled(point),
          lower(lower),
          upper(upper)
    {
    }

    Type GetType() const override { return kCrossing; }
    void Handle(SplitSweep& sweep) override;

private:
    SplitEdge& lower;
    SplitEdge& upper;
};

ItemOrder ComparePoints(const SweepVertex& a, const SweepVertex& b)
{
    // With a at (1, 5) and b at (1.00000005, 2), x differs by less than the tolerance, so y
    // decides and a comes after b.
    if (a.x + kSameEventPoint < b.x)
        return kComesBefore;
    if (b.x + kSameEventPoint < a.x)
        return kComesAfter;
    if (a.y + kSameEventPoint < b.y)
        return kComesBefore;
    return b.y + kSameEventPoint < a.y ? kComesAfter : kComesEqual;
}

ItemOrder CompareSplitEvents(const SweepEvent2* a, const SweepEvent2* b)
{
    const ItemOrder points = ComparePoints(a->point, b->point);
    if (points != kComesEqual)
        return points;
    const int types = a->GetType() - b->GetType();
    return types < 0 ? kComesBefore : types > 0 ? kComesAfter : kComesEqual;
}

// An edge that starts on another one meets it there, and the crossing exchanges the two. So it is put on
// the side that it comes from.
ItemOrder CompareSplitEdges(const SplitEdge& edge, const SplitEdge& other)
{
    int side = Orient(*edge.start, *other.start, *other.end);
    if (side == 0)
        side = -Orient(*edge.end, *other.start, *other.end);
    // Both ends lie on the other's line, so only the starts can order the two. Equal starts give
    // kComesEqual, which InsertEdge treats as not above.
    if (side == 0)
        return ComparePoints(*edge.start, *other.start);
    return side > 0 ? kComesBefore : kComesAfter;
}

class SplitSweep {
public:
    SplitSweep(const PathSet& cuttingSet, const SweepContour& target);
    ~SplitSweep();

    void Run();
    void BuildSplitPieces(const SweepContour& target, OwningList<Path2D>& pieces);

    // --- For the events

    void InsertEdge(SplitEdge* edge);
    void TestSegmentCrossing(SplitEdge* lower, SplitEdge* upper);
    void CancelSegmentCrossing(SplitEdge* lower, SplitEdge* upper);
    void NoteHandledPair(const SplitSegment& a, const SplitSegment& b) { handledPairs.insert(PairKey(a, b)); }

    SweepStatus<SplitEdge> status;

private:
    static int32_t Capacity(const PathSet& cuttingSet, const SweepContour& target);
    static uint64_t PairKey(const SplitSegment& a, const SplitSegment& b);
    void AddPolylineSegments(const SweepContour& polyline, bool isTarget);

    SweepHeap<SweepEvent2*> heap;
    std::unordered_set<uint64_t> handledPairs;
    // A deque, because events and edges keep references to the segments, and adding at its end
    // leaves those valid.
    std::deque<SplitSegment> segments; // the target's first
};

// Two events for every segment and one for every two neighbours.
int32_t SplitSweep::Capacity(const PathSet& cuttingSet, const SweepContour& target)
{
    int32_t vertices = target.Count() + 1;
    for (const SweepContour* cutter : cuttingSet)
        vertices += cutter->Count() + 1;
    // A target of 3 vertices and a cutter of 2 give 4 + 3 = 7, so 21 places; their 3 segments take
    // 6 for starts and ends.
    return 3 * vertices;
}

SplitSweep::SplitSweep(const PathSet& cuttingSet, const SweepContour& target) : heap(Capacity(cuttingSet, target))
{
    // The target has to go first: BuildSplitPieces stops at the first segment of a cutter, and
    // TestSegmentCrossing expects the target's to have the lower index.
    AddPolylineSegments(target, true);
    for (const SweepContour* cutter : cuttingSet)
        AddPolylineSegments(*cutter, false);
    // The events were appended unsorted, so this must come before the first Top, Insert or Remove.
    heap.Heapify(CompareSplitEvents);
}

SplitSweep::~SplitSweep()
{
    while (const int32_t handle = heap.Top()) {
        delete heap.ItemOf(handle);
        heap.Remove(handle, [](const SweepEvent2*, const SweepEvent2*) { return kComesEqual; });
    }
}

void SplitSweep::AddPolylineSegments(const SweepContour& polyline, bool isTarget)
{
    // The polyline is open: nothing joins its last vertex to its first, and a single vertex gives
    // no segment.
    for (int32_t i = 1; i < polyline.Count(); ++i) {
        // From (5, 0) to (2, 0) the second vertex comes first, so end1 is (2, 0) and swapped is
        // true. Equal points keep their direction.
        const bool swapped = ComparePoints(polyline[i], polyline[i - 1]) == kComesBefore;
        const SweepVertex& end1 = polyline[swapped ? i : i - 1];
        const SweepVertex& end2 = polyline[swapped ? i - 1 : i];
        const auto index = static_cast<uint32_t>(segments.size());
        SplitSegment& segment = segments.emplace_back(SplitSegment{end1, end2, isTarget, swapped, index, nullptr, {}});
        heap.AppendUnsorted(new SweepEndEvent2(segment));
        heap.AppendUnsorted(new SweepStartEvent2(segment));
    }
}

void SplitSweep::Run()
{
    while (const int32_t handle = heap.Top()) {
        // The event leaves the heap before it is handled, since handling inserts and removes
        // others, and is deleted at the end of the round.
        const std::unique_ptr<SweepEvent2> event(heap.ItemOf(handle));
        heap.Remove(handle, CompareSplitEvents);
        event->Handle(*this);
    }
}

void SweepStartEvent2::Handle(SplitSweep& sweep)
{
    SplitEdge* const edge = new SplitEdge(segment);
    sweep.InsertEdge(edge);
    segment.edge = edge;
    // The new edge parts these two. Should they become neighbours again, they are tested anew.
    sweep.CancelSegmentCrossing(edge->below, edge->above);
    sweep.TestSegmentCrossing(edge->below, edge);
    sweep.TestSegmentCrossing(edge, edge->above);
}

// An edge beside a crossing still to come stays for the rest of the run, and so does one whose start is
// so close to its end that it comes later.
void SweepEndEvent2::Handle(SplitSweep& sweep)
{
    SplitEdge* const edge = segment.edge;
    if (!edge)
        return;
    SplitEdge* const below = edge->below;
    SplitEdge* const above = edge->above;
    // The waiting crossing event holds a reference to this edge, which must therefore outlive it.
    if ((below && below->crossAbove) || (above && above->crossBelow))
        return;
    sweep.status.Delete(edge);
    sweep.TestSegmentCrossing(below, above);
}

void SweepCrossingEvent2::Handle(SplitSweep& sweep)
{
    // Run has already removed this event, so its handle must not be used again.
    lower.crossAbove = upper.crossBelow = 0;
    // Noted so that a later test of the same two doesn't find this crossing again and swap them
    // back.
    sweep.NoteHandledPair(lower.segment, upper.segment);
    // The outer neighbours are read before the swap, which changes the links.
    SplitEdge* const below = lower.below;
    SplitEdge* const above = upper.above;
    sweep.CancelSegmentCrossing(below, &lower);
    sweep.CancelSegmentCrossing(&upper, above);
    sweep.status.Swap(&lower, &upper);
    sweep.TestSegmentCrossing(below, &upper);
    sweep.TestSegmentCrossing(&lower, above);
}

void SplitSweep::InsertEdge(SplitEdge* edge)
{
    const auto liesAbove = [edge](const SplitEdge& other) { return CompareSplitEdges(*edge, other) == kComesAfter; };
    int32_t passed = 0;
    status.InsertBelow(edge, status.FirstNotPassed(*edge->start, liesAbove, passed));
}

uint64_t SplitSweep::PairKey(const SplitSegment& a, const SplitSegment& b)
{
    // Segments 7 and 3 give 3 in the high half and 7 in the low one, whichever comes first.
    return uint64_t{std::min(a.index, b.index)} << 32 | std::max(a.index, b.index);
}

// The crossing of a pair is always computed the same way round, so that finding it again gives the same points.
void SplitSweep::TestSegmentCrossing(SplitEdge* lower, SplitEdge* upper)
{
    if (!lower || !upper)
        return;
    SplitSegment* first = &lower->segment;
    SplitSegment* second = &upper->segment;
    if (first->index > second->index)
        std::swap(first, second);
    SweepVertex from;
    SweepVertex to;
    if (!SegmentIntersectCopies(first->end1, first->end2, second->end1, second->end2, from, to))
        return;
    if (handledPairs.contains(PairKey(*first, *second)))
        return;

    if (first->isTarget && !second->isTarget) { // the target's segments come first
        first->crossings.push_back(from);
        // Segments that cover each other share a stretch, and the target is cut at both its ends.
        if (!SamePlace(from, to))
            first->crossings.push_back(to);
    }
    // Both edges hold the same handle, 0 meaning none, and the two fields are set and cleared
    // together. Crossings that cut nothing are queued too, to keep the order of the edges right.
    lower->crossAbove = upper->crossBelow =
        heap.Insert(new SweepCrossingEvent2(from, *lower, *upper), CompareSplitEvents);
}

void SplitSweep::CancelSegmentCrossing(SplitEdge* lower, SplitEdge* upper)
{
    if (!lower || !upper || !upper->crossBelow)
        return;
    // Fetched while the handle is still valid, and deleted only after the heap has let go of it.
    const std::unique_ptr<SweepEvent2> event(heap.ItemOf(upper->crossBelow));
    heap.Remove(upper->crossBelow, CompareSplitEvents);
    upper->crossBelow = lower->crossAbove = 0;
}

// --- The pieces

Point2D ToPoint(const SweepVertex& vertex)
{
    return {static_cast<float>(vertex.x), static_cast<float>(vertex.y)};
}

void AppendLine(Path2D& path, const SweepVertex& end, uint32_t flags)
{
    LineSegment2D* const line = new LineSegment2D(ToPoint(end));
    line->flags |= flags;
    path.AppendNew(line);
}

void AppendPiece(std::unique_ptr<Path2D> piece, OwningList<Path2D>& pieces)
{
    // Append answers 0 when the list has taken the piece, and only then is it released. A piece
    // without segments, or one not taken, is deleted here.
    if (!piece->segments.IsEmpty() && pieces.Append(piece.get()) == 0)
        piece.release();
}

void SplitSweep::BuildSplitPieces(const SweepContour& target, OwningList<Path2D>& pieces)
{
    if (target.Count() == 0)
        return;
    std::unique_ptr<Path2D> piece(new Path2D(ToPoint(target[0])));
    for (SplitSegment& segment : segments) {
        if (!segment.isTarget)
            break;
        const SweepVertex& far = segment.swapped ? segment.end1 : segment.end2;
        // All crossings lie along one segment, so the sum of both differences orders them as the
        // true distance would.
        const auto distance = [&far](const SweepVertex& p) { return std::fabs(p.x - far.x) + std::fabs(p.y - far.y); };
        // Farthest from the far end first, which is the polyline's own direction. From (0, 0) to
        // (10, 0) with crossings at x = 7 and 3, the distances are 3 and 7, so the cut at 3 comes
        // first, then the one at 7.
        std::sort(segment.crossings.begin(), segment.crossings.end(),
                  [distance](const SweepVertex& a, const SweepVertex& b) { return distance(a) > distance(b); });
        for (const SweepVertex& crossing : segment.crossings) {
            AppendLine(*piece, crossing, 0);
            AppendPiece(std::move(piece), pieces);
            // The pointer was moved from, so it needs a new path before the next line, beginning
            // where the last piece ended.
            piece.reset(new Path2D(ToPoint(crossing)));
        }
        AppendLine(*piece, far, far.flags & kVertexCorner ? uint32_t{kSegBuilder} : 0);
    }
    // What follows the last cut, or the whole target when nothing crossed it.
    AppendPiece(std::move(piece), pieces);
}

} // namespace

void SplitPolylineAtCrossings(const PathSet& cuttingSet, const SweepContour& target, OwningList<Path2D>& pieces)
{
    SplitSweep sweep(cuttingSet, target);
    sweep.Run();
    sweep.BuildSplitPieces(target, pieces);
}
