#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/BlockPool.h"
#include "PlugIns/Raster/Library/Scan/Edges.h"

struct NiSkeleton;

// An edge where it crosses a row.
struct NiEdgeTracker {
    NiFixed X() const { return NiFixed(x); }

    NiEdge* edge;
    double x;    // an NiFixed and its fraction, so that thousands of steps lead to the edge's end
    double step; // to the next row
    int32_t lastRow;
    int32_t entry; // the order in which new ones have come
};

// The edges of a frame, and those among them that cross the current row, from left to right.
class NiEdgeList {
public:
    explicit NiEdgeList(NiSkeleton& skeleton) : skeleton(skeleton) {}

    // Each makes an edge between two projected vertices, if that crosses a row still to come, and lets it wait for the
    // first such row.
    NiStatus NiMakePEN(NiPrimitive& polygon, const NiFixed* from, const NiFixed* to);
    NiStatus NiMakeLEN(NiPrimitive& polygon, const NiFixed* from, const NiFixed* to);

    // The steps of a row.
    void NiTrackersAdvance(int row);
    NiStatus NiTrackersMerge(); // those that have entered

    std::span<const NiEdgeTracker> Active() const { return {active.data(), active.size()}; }

    // From now on edges are kept, with their polygons, when the scan has passed them.
    void KeepPassed() { keepsPassed = true; }
    void DropPassedAbove(int row); // those that end there

    void Clear();

private:
    NiBlockPool* NiPENPoolSelect(int vertexSize); // made at its first use; null without memory
    static constexpr int kChunk = 20;

    // Where a rising edge has just ended.
    struct EndedEdge {
        NiFixedPoint end;
        NiVector normal;
        int32_t surfaceId;
    };

    static NiStatus Enter(NiSkeleton& skeleton, void* edge);
    NiStatus Wait(NiEdge& edge, int row);
    void Pass(NiEdge& edge);
    void Free(NiEdge& edge);
    bool Bump(NiEdgeTracker& tracker, int row);
    void NoteEnd(const PEN& edge);
    void JoinSurfaceAbove(const PEN& edge);

    NiSkeleton& skeleton;
    NiRef<NiBlockPool> polygonPools[kNiMaxVertexSize + 1]; // by the number of variables
    NiPool<LEN> linePool{kChunk, kChunk};
    NiArray<NiEdgeTracker> active, entered;
    NiArray<EndedEdge> ended;
    bool keepsPassed = false;
    NiEdge *firstPassed = nullptr, *lastPassed = nullptr; // from the top row down
};
