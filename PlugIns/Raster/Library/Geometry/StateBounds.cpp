#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"

namespace {

bool Knows(const NiState& state)
{
    return state.flags & STATE_BOUND_KNOWN;
}

// From the two transforms as they stand, since any number of them may have been applied to either state.
NiStatus Carry(const NiState& from, const NiState& to, NiBound& bound)
{
    bound = from.bound;
    if (from.transform == to.transform)
        return NI_OK;
    const std::optional<NiMatrix> back = NiMatInvert(to.transform);
    if (!back)
        bound = {};
    return back ? NiXformBounds(NiMatMultiply(from.transform, *back), bound) : NI_OK;
}

NiStatus MergeIntoParent(NiState& child)
{
    NiState& parent = *child.parent;
    NiBound bound;
    NiStatus status = Carry(child, parent, bound);
    if (!status && Knows(parent))
        status = NiBoundUnion(parent.bound, bound, bound, NiBoundKind::Box);
    parent.bound = bound;
    parent.flags = (parent.flags | STATE_BOUND_KNOWN) & ~(STATE_BOUND_MERGED | STATE_BOUND_INHERITED);
    child.flags |= STATE_BOUND_MERGED;
    return status;
}

// Children first: what is known goes upward.
NiStatus NiStateBoundsDown(NiState& state)
{
    if (state.flags & STATE_BOUND_INHERITED) // in an earlier render
        state.flags &= ~STATE_BOUND_KNOWN;
    state.flags &= ~(STATE_INSIDE | STATE_BOUND_MERGED | STATE_BOUND_INHERITED);

    for (NiState *child = state.firstChild, *before = nullptr; child; before = child, child = child->nextSibling) {
        child->previousSibling = before;
        if (!Knows(state) && !Knows(*child))
            state.flags |= child->flags & STATE_UNBOUNDED;
    }
    if (!Knows(state) && (state.flags & STATE_UNBOUNDED))
        return NI_OK;
    for (NiState* child = state.firstChild; child; child = child->nextSibling)
        if (NiStatus status = Knows(*child) ? MergeIntoParent(*child) : NI_OK)
            return status;
    return NI_OK;
}

// Parents first. The bound that an application gives an object covers its children; one that was accumulated from
// primitives says nothing about a child's.
NiStatus NiStateBoundsUp(NiState& state)
{
    if (Knows(state))
        return NI_OK;
    const NiState* parent = state.parent;
    const bool holdsNothing = !(state.flags & STATE_UNBOUNDED);
    state.bound = {};
    state.flags |= STATE_BOUND_KNOWN;
    if (!parent || !(holdsNothing || parent->object || (parent->flags & STATE_BOUND_INHERITED)))
        return NI_OK;
    state.flags |= STATE_BOUND_INHERITED;
    return Carry(*parent, state, state.bound);
}

// Children first: those that have turned out larger than their parents thought.
NiStatus NiStateBoundsMerge(NiState& state)
{
    const bool accountedFor = !state.parent || (state.flags & (STATE_BOUND_MERGED | STATE_BOUND_INHERITED));
    return accountedFor ? NI_OK : MergeIntoParent(state);
}

} // namespace

NiStatus NiStateCompleteBounds(NiState& root)
{
    if (NiStatus status = NiStateWalkPost(root, NiStateBoundsDown))
        return status;
    if (NiStatus status = NiStateWalkPre(root, NiStateBoundsUp))
        return status;
    return NiStateWalkPost(root, NiStateBoundsMerge);
}
