#pragma once

#include "App/Geometry/Sweep/SweepStatus.h"
#include "App/Geometry/Sweep/VertexList.h"
#include "App/System/ItemOrder.h"
#include "App/System/Pooled.h"

class PathSet;

// At most this many contours take part in a combination of areas, each with a bit of the region masks.
constexpr int32_t kMostSweepContours = 15;

// An edge of a contour that the combining sweep crosses at the moment. Where the area of the result lies
// on one side of it only, it belongs to a boundary. The two edges between which a boundary has been followed
// so far are partners, and the one with the area above it holds its vertices.
class SweepEdge : public Pooled<SweepEdge, 100, 1000, StatusEdge<SweepEdge>> {
public:
    SweepEdge(const SweepVertex& start, const SweepVertex& end, int32_t id) : Pooled(start, end), id(id) {}

    uint32_t Bit() const { return 1u << id % kMostSweepContours; }

    int32_t id;            // kMostSweepContours x the index of the vertex at which it begins + its contour
    uint32_t mask = 0;     // inside which contours the region above lies
    bool accepted = false; // whether that region belongs to the result
    int side = 0;          // +1: the area lies above, -1: below, 0: not a boundary
    SweepEdge* partner = nullptr;
    VertexList chain;
};

// Where an edge that starts here belongs, seen from one in the status.
ItemOrder CompareSweepEdges(const SweepEdge& edge, const SweepEdge& other);

// Makes partners of two edges that start at the point, `lower` being the one below.
void StartBoundaryChain(SweepEdge& lower, SweepEdge& upper, const SweepVertex& point);
void AddChainVertex(SweepEdge& edge, const SweepVertex& point);
// Ends both edges at the point; a boundary that closes there goes to the result.
void JoinBoundaryChains(SweepEdge& lower, SweepEdge& upper, const SweepVertex& point, PathSet& result);
// The boundaries that have led to the edges go on along the respective other one.
void ExchangeBoundaryChains(SweepEdge& a, SweepEdge& b);
