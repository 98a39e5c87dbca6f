/*
 * Carries out what happens when the sweep line reaches a point: two edges enter the status, one
 * goes on as its successor, two change places or leave together, or a query is located. Every
 * change of neighbours follows one pattern: crossings queued for pairs that part are cancelled,
 * and pairs that become neighbours are tested. Region masks and boundary chains are brought up to
 * date in the same step, so that later events can build on them.
 */
#include "App/Geometry/Sweep/SweepEvent.h"

#include "App/Geometry/Sweep/BooleanSweep.h"

namespace {

void LinkEdge(ComingEdge& edge, const SweepEvent& other, int32_t handle)
{
    // Compares addresses, not coordinates, because different vertices may lie at the same point.
    if (edge.far == &other.vertex)
        edge.farEvent = handle;
}

} // namespace

// --- A vertex at which two edges begin

void SweepStartEvent::LinkTo(const SweepEvent& other, int32_t handle)
{
    LinkEdge(lower, other, handle);
    LinkEdge(upper, other, handle);
}

void SweepStartEvent::Handle(BooleanSweep& sweep)
{
    SweepEdge* const lowerEdge = new SweepEdge(vertex, *lower.far, lower.id);
    sweep.InsertEdge(lowerEdge);
    SweepEdge* const upperEdge = new SweepEdge(vertex, *upper.far, upper.id);
    sweep.status.InsertAbove(upperEdge, lowerEdge);
    sweep.AttachEdgeToEvent(lower.farEvent, lowerEdge);
    sweep.AttachEdgeToEvent(upper.farEvent, upperEdge);

    SweepEdge* const below = lowerEdge->below;
    SweepEdge* const above = upperEdge->above;
    sweep.CheckOrder(below, vertex, above);
    // Going up across an edge flips the bit of its contour. Above a region with mask 2, a lower
    // edge with bit 1 gives 3, and an upper edge of the same contour gives 2 again.
    sweep.SetRegion(*lowerEdge, (below ? below->mask : 0) ^ lowerEdge->Bit());
    sweep.SetRegion(*upperEdge, lowerEdge->mask ^ upperEdge->Bit());
    StartBoundaryChain(*lowerEdge, *upperEdge, vertex);

    sweep.CancelEdgeCrossing(below, above);
    sweep.TestEdgeCrossing(below, lowerEdge);
    sweep.TestEdgeCrossing(upperEdge, above);
    // Edges that share both ends need the event that ends them together.
    if (lower.far == upper.far)
        sweep.TestEdgeCrossing(lowerEdge, upperEdge);
}

// --- A point to be located

void SweepQueryEvent::Handle(BooleanSweep& sweep)
{
    // At the same point, edges that start are already in the status and those that end are still
    // there, so the query meets both.
    query.flags = sweep.Locate(query);
}

// --- A vertex at which one edge ends and the next begins

void SweepContinueEvent::LinkTo(const SweepEvent& other, int32_t handle)
{
    LinkEdge(next, other, handle);
}

void SweepContinueEvent::Handle(BooleanSweep& sweep)
{
    if (!incoming)
        return;
    SweepEdge& edge = *incoming;
    sweep.CheckOrder(edge.below, vertex, edge.above);
    sweep.CancelEdgeCrossing(edge.below, &edge);
    sweep.CancelEdgeCrossing(&edge, edge.above);
    // The same object goes on as the next edge and keeps its place, mask and chain. The crossings
    // found with the old ends had to be cancelled first.
    edge.start = edge.end;
    edge.end = next.far;
    edge.id = next.id;
    sweep.status.NoteNewEnds(&edge);
    sweep.AttachEdgeToEvent(next.farEvent, &edge);
    AddChainVertex(edge, vertex);
    sweep.TestEdgeCrossing(edge.below, &edge);
    sweep.TestEdgeCrossing(&edge, edge.above);
}

// --- Where two neighbours cross, or end together

void SweepCrossingEvent::Handle(BooleanSweep& sweep)
{
    lower.crossAbove = upper.crossBelow = 0;
    // The ends are pointers, so this asks for the same vertex, not merely for equal coordinates.
    if (lower.end == upper.end)
        EndBoth(sweep);
    else
        Cross(sweep);
}

void SweepCrossingEvent::EndBoth(BooleanSweep& sweep)
{
    // The chains are joined while both edges still have their partners, and the neighbours are
    // read before the edges leave the status.
    JoinBoundaryChains(lower, upper, point, sweep.result);
    SweepEdge* const below = lower.below;
    SweepEdge* const above = upper.above;
    sweep.CheckOrder(below, *lower.end, above);
    sweep.CancelEdgeCrossing(below, &lower);
    sweep.CancelEdgeCrossing(&upper, above);
    sweep.TestEdgeCrossing(below, above);
    sweep.status.Delete(&lower);
    sweep.status.Delete(&upper);
}

void SweepCrossingEvent::Cross(BooleanSweep& sweep)
{
    sweep.NoteHandledPair(lower, upper);
    PassBoundaries(sweep);

    // Read before the swap, after which the order is below, upper, lower, above.
    SweepEdge* const below = lower.below;
    SweepEdge* const above = upper.above;
    sweep.CancelEdgeCrossing(below, &lower);
    sweep.CancelEdgeCrossing(&upper, above);
    sweep.status.Swap(&lower, &upper);
    sweep.TestEdgeCrossing(below, &upper);
    sweep.TestEdgeCrossing(&lower, above);
}

// Of the four regions around the crossing, the one to the left ends here and the one to the right starts.
// When both lie in the area, or neither does, the boundaries turn and each goes on along the other edge.
void SweepCrossingEvent::PassBoundaries(BooleanSweep& sweep)
{
    // Beyond the crossing, the region in the middle lies just below `lower`, so it differs from
    // the one over both by that bit: with bits 1 and 2 and nothing below, 3 ^ 1 = 2.
    const uint32_t rightMask = upper.mask ^ lower.Bit();
    const bool left = lower.accepted;
    const bool right = sweep.IsAccepted(rightMask);
    const bool under = sweep.IsAccepted(lower.mask ^ lower.Bit());
    const bool over = upper.accepted;

    const bool regionEndsOrStarts = under == over && (left || right);
    if (regionEndsOrStarts) {
        JoinBoundaryChains(lower, upper, point, sweep.result);
    } else {
        // A boundary gets a vertex only where it turns. With just the region under both accepted,
        // the boundary on `lower` gets the point and then goes on along `upper`.
        if (right == left && over != left)
            AddChainVertex(upper, point);
        if (right == left && under != left)
            AddChainVertex(lower, point);
        ExchangeBoundaryChains(lower, upper);
    }
    // This reads upper.mask before it is replaced below.
    lower.mask = upper.mask;
    lower.accepted = over;
    upper.mask = rightMask;
    upper.accepted = right;
    // The edges are passed the other way round, as `upper` is the one below from here on, and only
    // now do they carry the new `accepted` values that decide the sides.
    if (regionEndsOrStarts)
        StartBoundaryChain(upper, lower, point);
}
