#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/BlockPool.h"
#include "PlugIns/Raster/Library/Scan/Edges.h"

class NiVisibilityStage;
struct NiSkeleton;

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
    NiStatus NiTrackersMerge();                        // those that have entered
    NiStatus MakeSpans(NiVisibilityStage& visibility); // EdgePairing.cpp

    void Clear();

private:
    NiBlockPool* NiPENPoolSelect(int vertexSize); // made at its first use; null without memory
    static constexpr int kChunk = 20;
    static constexpr int32_t kNone = -1;

    struct NiEdgeTracker {
        NiEdge* edge;
        NiFixed x;
        int32_t link =
            kNone; // while the row is paired: its partner, or the next edge of its polygon that waits for one
    };

    // The edges of a polygon that have no partner yet; they all run the same way.
    struct OpenEdges {
        uint32_t stamp = 0; // of the row for which the slot is in use
        uint32_t polygonId = 0;
        int32_t first = kNone, last = kNone;
    };

    // Where a rising edge has just ended.
    struct EndedEdge {
        NiFixedPoint end;
        NiVector normal;
        int32_t surfaceId;
    };

    static NiStatus Enter(NiSkeleton& skeleton, void* edge);
    NiStatus Wait(NiEdge& edge, int row);
    void Free(NiEdge& edge);
    bool Bump(NiEdgeTracker& tracker, int row);
    void NoteEnd(const PEN& edge);
    void JoinSurfaceAbove(const PEN& edge);

    bool FindPartners();
    OpenEdges& OpenEdgesOf(uint32_t polygonId);
    NiStatus NiReconsPEN(size_t index, NiVisibilityStage& visibility);
    NiStatus NiReconsLEN(LEN& line, NiVisibilityStage& visibility);
    void CarryOver(size_t index, const PEN& right, NiFixed leftX);

    NiSkeleton& skeleton;
    NiRef<NiBlockPool> polygonPools[kNiMaxVertexSize + 1]; // by the number of variables
    NiPool<LEN> linePool{kChunk, kChunk};
    NiArray<NiEdgeTracker> active, entered;
    NiArray<EndedEdge> ended;
    NiArray<OpenEdges> openEdges; // a hash table
    uint32_t stamp = 0;
};
