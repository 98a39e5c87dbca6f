#pragma once

#include "App/Geometry/Sweep/SweepEdge.h"
#include "App/Geometry/Sweep/SweepEvent.h"
#include "App/System/SweepHeap.h"

#include <functional>
#include <unordered_set>

class SweepContour;

// Whether a region belongs to the result. Bit i of the mask tells whether it lies inside the i-th
// contour. Where two contours cross, at most one of the four regions may be accepted.
using RegionClassifier = std::function<bool(uint32_t mask)>;

// What the flags of a located vertex tell, counting all contours by the even-odd rule.
enum SweepLocation : uint32_t { kLocatedOnEdge = 0, kLocatedInside = 1, kLocatedOutside = 2 };

// Appends the outlines of the accepted regions to `result`, with the area to the right of every edge
// (y up), locates the queries, and answers how often edges of the two operands cross. Operand b and the
// queries may be null. Outlines on which no attempt succeeds wholly come out as the last one left them. To be
// run inside a FailureTrap.
int32_t SweepCombine(const PathSet& a, const PathSet* b, const RegionClassifier& classifier, PathSet& result,
                     VertexList* queries);

// The sweep behind it: a vertical line moves from left to right over the vertices and the crossings it
// finds on the way. Between two neighbours of its status lies one region.
class BooleanSweep {
public:
    // `vertexCount` is that of all contours and queries, `size` their farthest coordinate.
    BooleanSweep(int32_t vertexCount, double size, const RegionClassifier& classifier, PathSet& result);
    ~BooleanSweep();

    void BuildContourEvents(const SweepContour& contour);
    void SortContourEvents() { heap.Heapify(CompareSweepEvents); } // when those of all contours are there
    void AddQuery(SweepVertex& query);
    void Run();
    int32_t MixedCrossings() const { return mixedCrossings; }
    // False when edges got out of order or stayed in the status: boundaries are wrong or missing then.
    bool HasSucceeded() const { return inOrder && status.IsEmpty(); }

    // --- For the events

    void InsertEdge(SweepEdge* edge);
    void AttachEdgeToEvent(int32_t handle, SweepEdge* edge);
    bool IsAccepted(uint32_t mask) const { return classifier(mask); }
    void SetRegion(SweepEdge& edge, uint32_t mask) const;
    SweepLocation Locate(const SweepVertex& point);

    // Queues the crossing of two edges that have become neighbours, and takes it back. Either may be null.
    void TestEdgeCrossing(SweepEdge* lower, SweepEdge* upper);
    void CancelEdgeCrossing(SweepEdge* lower, SweepEdge* upper);
    void NoteHandledPair(const SweepEdge& a, const SweepEdge& b);
    // Notes when the vertex does not lie between the edges that it should. Either may be null.
    void CheckOrder(const SweepEdge* below, const SweepVertex& vertex, const SweepEdge* above);

    SweepStatus<SweepEdge> status;
    PathSet& result;

private:
    void LinkContourEvents(int32_t first, int32_t second);
    uint32_t MarkCrossing(const SweepEdge& lower, const SweepEdge& upper, uint32_t flags);

    SweepHeap<SweepEvent*> heap;
    std::unordered_set<uint64_t> handledPairs; // edges whose crossing is behind the line
    const RegionClassifier& classifier;
    const double tolerance; // how far rounding may put a vertex beyond an edge
    bool inOrder = true;
    int32_t contours = 0;
    int32_t mixedCrossings = 0;
};
