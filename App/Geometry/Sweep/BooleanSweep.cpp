#include "App/Geometry/Sweep/BooleanSweep.h"

#include "App/Geometry/Sweep/PathSet.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <memory>
#include <vector>

namespace {

int32_t CountVertices(const PathSet& set)
{
    int32_t count = 0;
    for (const SweepContour* contour : set)
        count += contour->Count();
    return count;
}

// The next vertex that lies elsewhere, `index` itself when there is none.
int32_t NextDistinctVertex(const SweepContour& contour, int32_t index)
{
    int32_t next = index;
    do
        next = next + 1 < contour.Count() ? next + 1 : 0;
    while (next != index && SamePlace(contour[next], contour[index]));
    return next;
}

// Once around the contour. Where vertices creep on by less than the tolerance, the way around may leave
// out the vertex it began at; it then begins anew with one that it comes back to.
std::vector<int32_t> DistinctVertices(const SweepContour& contour)
{
    std::vector<int32_t> round;
    if (contour.Count() == 0)
        return round;
    round.reserve(static_cast<std::size_t>(contour.Count()));
    int32_t index = NextDistinctVertex(contour, NextDistinctVertex(contour, 0));
    do {
        round.clear();
        do {
            round.push_back(index);
            index = NextDistinctVertex(contour, index);
        } while (index != round.front() && static_cast<int32_t>(round.size()) < contour.Count());
    } while (index != round.front());
    return round;
}

// The event of a vertex between its neighbours; null where two edges end, which is a crossing to come.
SweepEvent* NewContourEvent(const SweepVertex& vertex, const ComingEdge& previous, const ComingEdge& next)
{
    const bool startsBehindPrevious = PointBefore(*previous.far, vertex);
    if (startsBehindPrevious && PointBefore(vertex, *next.far))
        return new SweepContinueEvent(vertex, next);
    if (startsBehindPrevious)
        return nullptr;
    if (PointBefore(*next.far, vertex))
        return new SweepContinueEvent(vertex, previous);
    if (Orient(*next.far, vertex, *previous.far) > 0)
        return new SweepStartEvent(vertex, next, previous);
    return new SweepStartEvent(vertex, previous, next);
}

uint64_t PairKey(const SweepEdge& a, const SweepEdge& b)
{
    return static_cast<uint64_t>(std::min(a.id, b.id)) << 32 | static_cast<uint32_t>(std::max(a.id, b.id));
}

constexpr double kRounding = 1e-6; // how far it may put a vertex beyond an edge, of the size of the operands

double FarthestCoordinate(const PathSet& set)
{
    double farthest = 0;
    for (const SweepContour* contour : set)
        for (const SweepVertex& vertex : *contour)
            farthest = std::max({farthest, std::fabs(vertex.x), std::fabs(vertex.y)});
    return farthest;
}

// One sweep over both operands. False when its result is wrong: where several edges cover each other, or nearly do,
// their order may break.
bool SweepOnce(const PathSet& a, const PathSet* b, double size, const RegionClassifier& classifier, PathSet& result,
               VertexList* queries, int32_t& mixedCrossings)
{
    const int32_t queryCount = queries ? static_cast<int32_t>(queries->size()) + 1 : 0;
    BooleanSweep sweep(CountVertices(a) + (b ? CountVertices(*b) : 0) + queryCount, size, classifier, result);
    const auto buildEvents = [&sweep](const SweepContour& contour) { sweep.BuildContourEvents(contour); };
    a.ForEach(buildEvents);
    if (b)
        b->ForEach(buildEvents);
    sweep.SortContourEvents();
    if (queries)
        for (SweepVertex& query : *queries)
            sweep.AddQuery(query);
    sweep.Run();
    mixedCrossings = sweep.MixedCrossings();
    return sweep.HasSucceeded();
}

// --- Vertices moved by next to nothing, each its own way, so that edges don't cover each other any more

constexpr int kMostShakes = 7;
constexpr double kWeakestShake = 1e-8; // of the size of the operands; every further one is four times as strong

// The distinct vertices of every contour, each as `move` answers it.
template<class Move>
void AddMoved(PathSet& moved, const PathSet& set, Move move)
{
    for (const SweepContour* contour : set) {
        VertexList vertices;
        for (const int32_t index : DistinctVertices(*contour))
            vertices.push_back(move((*contour)[index]));
        moved.Add(new SweepContour(vertices));
    }
}

// Appends the outlines of the accepted regions.
int32_t SweepUntilSuccess(const PathSet& a, const PathSet* b, double size, const RegionClassifier& classifier,
                          PathSet& result, VertexList* queries)
{
    PathSet outlines;
    int32_t mixedCrossings = 0;
    bool succeeded = SweepOnce(a, b, size, classifier, outlines, queries, mixedCrossings);
    int32_t moved = 0;
    for (int strength = 0; !succeeded && strength < kMostShakes; ++strength) {
        const double distance = std::ldexp(kWeakestShake * size, 2 * strength);
        const auto shake = [distance, &moved](const SweepVertex& vertex) {
            constexpr double kGoldenAngle = 2.399963229728653; // its multiples never come near each other
            const double angle = kGoldenAngle * ++moved;
            return SweepVertex(vertex.x + distance * std::cos(angle), vertex.y + distance * std::sin(angle),
                               vertex.flags);
        };
        PathSet shakenA;
        PathSet shakenB;
        AddMoved(shakenA, a, shake);
        if (b)
            AddMoved(shakenB, *b, shake);
        outlines.DeleteAll();
        succeeded = SweepOnce(shakenA, b ? &shakenB : nullptr, size, classifier, outlines, queries, mixedCrossings);
    }
    while (!outlines.IsEmpty())
        result.Add(outlines.PopFront());
    return mixedCrossings;
}

// --- Small operands, such as art on the parameters of a surface. The sweep's tolerances are made for pages.

constexpr double kPageSize = 64;

// A power of two, so that nothing is rounded.
double EnlargementFor(double size)
{
    return size > 0 && size < kPageSize ? std::ldexp(1, std::ilogb(kPageSize) - std::ilogb(size)) : 1;
}

SweepVertex Scaled(const SweepVertex& vertex, double factor)
{
    return {vertex.x * factor, vertex.y * factor, vertex.flags};
}

} // namespace

int32_t SweepCombine(const PathSet& a, const PathSet* b, const RegionClassifier& classifier, PathSet& result,
                     VertexList* queries)
{
    const double size = std::max(FarthestCoordinate(a), b ? FarthestCoordinate(*b) : 0);
    const double factor = EnlargementFor(size);
    if (factor == 1)
        return SweepUntilSuccess(a, b, size, classifier, result, queries);

    const auto enlarge = [factor](const SweepVertex& vertex) { return Scaled(vertex, factor); };
    const auto reduce = [factor](const SweepVertex& vertex) { return Scaled(vertex, 1 / factor); };
    PathSet largeA;
    PathSet largeB;
    PathSet outlines;
    AddMoved(largeA, a, enlarge);
    if (b)
        AddMoved(largeB, *b, enlarge);
    if (queries)
        std::ranges::transform(*queries, queries->begin(), enlarge);
    const int32_t mixedCrossings =
        SweepUntilSuccess(largeA, b ? &largeB : nullptr, size * factor, classifier, outlines, queries);
    if (queries)
        std::ranges::transform(*queries, queries->begin(), reduce);
    for (const SweepContour* outline : outlines) {
        VertexList vertices;
        std::ranges::transform(*outline, std::back_inserter(vertices), reduce);
        result.Add(new SweepContour(vertices));
    }
    return mixedCrossings;
}

// The queue never holds more than an event for every vertex and query and one for every two neighbours.
BooleanSweep::BooleanSweep(int32_t vertexCount, double size, const RegionClassifier& classifier, PathSet& result)
    : result(result),
      heap(2 * vertexCount),
      classifier(classifier),
      tolerance(kRounding * size)
{
}

BooleanSweep::~BooleanSweep()
{
    while (const int32_t handle = heap.Top()) {
        delete heap.ItemOf(handle);
        heap.Remove(handle, [](const SweepEvent*, const SweepEvent*) { return kComesEqual; });
    }
}

void BooleanSweep::BuildContourEvents(const SweepContour& contour)
{
    if (contours == kMostSweepContours)
        return;
    const int32_t group = contours++;
    const std::vector<int32_t> round = DistinctVertices(contour);
    if (round.size() < 3)
        return;

    std::vector<int32_t> handles;
    handles.reserve(round.size());
    int32_t previous = round.back();
    for (std::size_t i = 0; i < round.size(); ++i) {
        const int32_t index = round[i];
        const int32_t next = i + 1 < round.size() ? round[i + 1] : round.front();
        const ComingEdge toPrevious = {&contour[previous], kMostSweepContours * previous + group};
        const ComingEdge toNext = {&contour[next], kMostSweepContours * index + group};
        if (SweepEvent* event = NewContourEvent(contour[index], toPrevious, toNext))
            handles.push_back(heap.AppendUnsorted(event));
        previous = index;
    }
    for (std::size_t i = 0; i < handles.size(); ++i)
        LinkContourEvents(handles[i ? i - 1 : handles.size() - 1], handles[i]);
}

void BooleanSweep::LinkContourEvents(int32_t first, int32_t second)
{
    heap.ItemOf(first)->LinkTo(*heap.ItemOf(second), second);
    heap.ItemOf(second)->LinkTo(*heap.ItemOf(first), first);
}

void BooleanSweep::AddQuery(SweepVertex& query)
{
    heap.Insert(new SweepQueryEvent(query), CompareSweepEvents);
}

void BooleanSweep::Run()
{
    while (const int32_t handle = heap.Top()) {
        const std::unique_ptr<SweepEvent> event(heap.ItemOf(handle));
        heap.Remove(handle, CompareSweepEvents);
        event->Handle(*this);
    }
}

void BooleanSweep::InsertEdge(SweepEdge* edge)
{
    const auto liesAbove = [edge](const SweepEdge& other) { return CompareSweepEdges(*edge, other) == kComesAfter; };
    int32_t passed = 0;
    status.InsertBelow(edge, status.FirstNotPassed(*edge->start, liesAbove, passed));
}

// The handle may have been released, and given to another event since.
void BooleanSweep::AttachEdgeToEvent(int32_t handle, SweepEdge* edge)
{
    SweepEvent* const event = heap.ItemOf(handle);
    if (event && event->GetType() == SweepEvent::kContinue)
        static_cast<SweepContinueEvent*>(event)->incoming = edge;
}

void BooleanSweep::SetRegion(SweepEdge& edge, uint32_t mask) const
{
    edge.mask = mask;
    edge.accepted = IsAccepted(mask);
}

SweepLocation BooleanSweep::Locate(const SweepVertex& point)
{
    const auto liesAbove = [&point](const SweepEdge& edge) { return Orient(point, *edge.start, *edge.end) < 0; };
    int32_t passed = 0;
    const SweepEdge* const edge = status.FirstNotPassed(point, liesAbove, passed);
    if (edge && Orient(point, *edge->start, *edge->end) == 0)
        return kLocatedOnEdge;
    return passed % 2 ? kLocatedInside : kLocatedOutside;
}

void BooleanSweep::TestEdgeCrossing(SweepEdge* lower, SweepEdge* upper)
{
    if (!lower || !upper)
        return;
    const bool converge = CrossDet(*lower->end, *lower->start, *upper->end, *upper->start) <= 0;
    if (!converge)
        return;
    SweepVertex first;
    SweepVertex last;
    if (!SegmentIntersectCopies(*lower->start, *lower->end, *upper->start, *upper->end, first, last))
        return;
    if (handledPairs.contains(PairKey(*lower, *upper)))
        return;
    SweepVertex point = lower->end == upper->end ? last : first;
    point.flags = MarkCrossing(*lower, *upper, point.flags);
    lower->crossAbove = upper->crossBelow =
        heap.Insert(new SweepCrossingEvent(point, *lower, *upper), CompareSweepEvents);
}

// A crossing within one operand belongs to it; one of both counts.
uint32_t BooleanSweep::MarkCrossing(const SweepEdge& lower, const SweepEdge& upper, uint32_t flags)
{
    constexpr uint32_t kBoth = kVertexOfRegion | kVertexOfArt;
    if (lower.start->flags & lower.end->flags & upper.start->flags & kBoth)
        return (flags & ~kBoth) | (lower.start->flags & kVertexOfRegion ? kVertexOfRegion : kVertexOfArt);
    ++mixedCrossings;
    return flags | kBoth;
}

void BooleanSweep::CancelEdgeCrossing(SweepEdge* lower, SweepEdge* upper)
{
    if (!lower || !upper || !upper->crossBelow)
        return;
    const std::unique_ptr<SweepEvent> event(heap.ItemOf(upper->crossBelow));
    heap.Remove(upper->crossBelow, CompareSweepEvents);
    upper->crossBelow = lower->crossAbove = 0;
}

void BooleanSweep::NoteHandledPair(const SweepEdge& a, const SweepEdge& b)
{
    handledPairs.insert(PairKey(a, b));
}

void BooleanSweep::CheckOrder(const SweepEdge* below, const SweepVertex& vertex, const SweepEdge* above)
{
    const auto isBeyond = [this](double det, const SweepEdge& edge) {
        return det > 0 && det > tolerance * std::hypot(edge.end->x - edge.start->x, edge.end->y - edge.start->y);
    };
    if ((below && isBeyond(OrientDet(vertex, *below->start, *below->end), *below)) ||
        (above && isBeyond(-OrientDet(vertex, *above->start, *above->end), *above)))
        inOrder = false;
}
