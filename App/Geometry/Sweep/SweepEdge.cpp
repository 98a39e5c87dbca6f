/*
 * Orders edges for the status and grows the boundaries of the result between partner edges. The
 * front of a chain follows the edge that holds it, the back follows the partner, which keeps the
 * area to the right all the way round. Chains are started with two edges, lengthened at either
 * end, and closed or tied together where two edges end.
 */
#include "App/Geometry/Sweep/SweepEdge.h"

#include "App/Geometry/Sweep/PathSet.h"

namespace {

void MakePartners(SweepEdge& a, SweepEdge& b)
{
    a.partner = &b;
    b.partner = &a;
}

void EmitBoundaryChain(VertexList& chain, PathSet& result)
{
    result.Add(new SweepContour(chain));
    chain.clear();
}

} // namespace

ItemOrder CompareSweepEdges(const SweepEdge& edge, const SweepEdge& other)
{
    int side = Orient(*edge.start, *other.start, *other.end);
    // A start on the other edge's line leaves the decision to the end; edges on one line are
    // equal.
    if (side == 0)
        side = Orient(*edge.end, *other.start, *other.end);
    return side > 0 ? kComesBefore : side < 0 ? kComesAfter : kComesEqual;
}

void StartBoundaryChain(SweepEdge& lower, SweepEdge& upper, const SweepVertex& point)
{
    MakePartners(lower, upper);
    // Both edges need `accepted` set by now. Area only between them gives 1 - 0 = 1 and the lower
    // one holds the chain; a gap between them gives -1 and the upper one does.
    lower.side = lower.accepted - upper.accepted;
    upper.side = -lower.side;
    if (lower.side != 0)
        (lower.side > 0 ? lower : upper).chain.push_back(point);
}

void AddChainVertex(SweepEdge& edge, const SweepVertex& point)
{
    if (edge.side > 0)
        edge.chain.push_front(point);
    else if (edge.side < 0)
        edge.partner->chain.push_back(point);
}

void JoinBoundaryChains(SweepEdge& lower, SweepEdge& upper, const SweepVertex& point, PathSet& result)
{
    if (lower.side == 0) {
        if (lower.partner != &upper)
            MakePartners(*lower.partner, *upper.partner);
        return;
    }
    SweepEdge& holder = lower.side > 0 ? lower : upper;
    SweepEdge& other = lower.side > 0 ? upper : lower;
    VertexList& chain = other.partner->chain;
    chain.push_back(point);
    if (other.partner == &holder) {
        EmitBoundaryChain(chain, result);
        return;
    }
    // The other chain now ends at the point, from where the holder's goes on with its front. The
    // two partners left over become the ends of the whole.
    chain.splice(chain.end(), holder.chain);
    MakePartners(*holder.partner, *other.partner);
}

void ExchangeBoundaryChains(SweepEdge& a, SweepEdge& b)
{
    if (a.partner != &b) {
        SweepEdge& partnerOfA = *a.partner;
        MakePartners(a, *b.partner);
        MakePartners(b, partnerOfA);
    }
    std::swap(a.side, b.side);
    a.chain.swap(b.chain);
}
