/*
 * Fills the renderer's current state with primitives and takes states out of their tree. Each way
 * of adding, whether a ready primitive, an old-style object or a marker for a deferred one, ends
 * in AddToCurrentState, which appends to the state's list and widens its bound. A current state
 * must be set before that. The bounds gathered here are what NiStateCompleteBounds later carries
 * between parents and children.
 */
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"

#include "PlugIns/Raster/Library/Geometry/Containers.h"
#include "PlugIns/Raster/Library/Geometry/OldInterface.h"

namespace {

// One primitive without a box makes the state unbounded for good: the boxes A, null, B leave an
// empty bound, and B is ignored.
void AccumulateBound(NiState& state, const NiBox* box)
{
    if (!box) {
        state.flags = (state.flags | STATE_UNBOUNDED) & ~STATE_BOUND_KNOWN;
        state.bound = {};
    } else if (state.flags & STATE_BOUND_KNOWN) {
        NiBoundUnion(state.bound, NiBound::OfBox(*box), state.bound, NiBoundKind::Box);
    } else if (!(state.flags & STATE_UNBOUNDED)) {
        state.bound = NiBound::OfBox(*box);
        state.flags |= STATE_BOUND_KNOWN;
    }
}

NiStatus AddToCurrentState(NiRenderer& renderer, NiPrimitive& primitive, const NiBox* bound)
{
    NiState& state = *renderer.currentState;
    // Appended before anything else changes, so that running out of memory leaves the flags and
    // the bound as they were.
    if (!state.primitives.Append({&primitive, NiBoundOf(bound)}))
        return NO_MEMORY;
    state.flags &= ~STATE_EMPTY;
    AccumulateBound(state, bound);
    return NiPrimInheritState(primitive, state);
}

NiStatus AddOldInterface(NiRenderer& renderer, NiOldIntfData data, const NiBox* bound)
{
    NiRef<NiPrimitive> primitive;
    const NiStatus status = NiMakeOldInterface(*renderer.environment.context, std::move(data), primitive);
    return status ? status : AddToCurrentState(renderer, *primitive, bound);
}

// In a loop: a chain of siblings may be longer than the stack is deep.
void ReleaseChildren(NiState& state)
{
    // Each child gives up its sibling link as the loop moves on, so letting go of one does not set
    // off the release of the rest. A child that something else still holds must not keep pointers
    // into this state.
    for (NiRef<NiState> child = std::move(state.firstChild); child; child = std::move(child->nextSibling))
        child->parent = child->previousSibling = nullptr;
}

} // namespace

NiState* NiStateNew(NiRenderer& renderer)
{
    NiState* state = NiNew<NiState>();
    if (state) {
        state->destroy = NiStateDestroy;
        state->renderer = &renderer;
    }
    return state;
}

NiStatus NiStateDestroy(NiObject& state)
{
    ReleaseChildren(static_cast<NiState&>(state));
    return NiObjectFree<NiState>(state);
}

void NiShareIdWithOutline(NiRenderer& renderer, NiPrimitive& primitive)
{
    // A hole leaves currentPrimitiveId alone, so an outline with id 7 and two holes after it all
    // share 7.
    if (primitive.Has(PRIM_HOLE))
        primitive.id = renderer.currentPrimitiveId;
    else
        renderer.currentPrimitiveId = primitive.id;
}

NiStatus NiStateAddPrimitive(NiRenderer& renderer, NiPrimitive& primitive, const NiBox* bound)
{
    NiShareIdWithOutline(renderer, primitive);
    return NiInCategory(AddToCurrentState(renderer, primitive, bound), PRIMITIVE_ERROR);
}

NiStatus NiRenderer::AddCallbackObject(void* object, const NiBox* bound)
{
    return AddOldInterface(*this, {object, nullptr}, bound);
}

NiStatus NiRenderer::AddObjectRef(NiPolyList& object, const NiBox* bound)
{
    return AddOldInterface(*this, {nullptr, &object}, bound);
}

NiStatus NiRenderer::AddDeferred(void* object, const NiBox* bound)
{
    NiRef<NiPrimitive> marker;
    const NiStatus status = NiMakeMarker(*environment.context, object, NiBoundOf(bound), marker);
    return status ? status : AddToCurrentState(*this, *marker, bound);
}

void NiStateDropPending(NiState& root)
{
    NiStateWalkPre(root, [](NiState& state) {
        state.primitives = {};
        return NI_OK;
    });
}

void NiStateDetach(NiState& state)
{
    if (!state.parent)
        return;
    // The whole subtree is marked, not just its top, since the children leave the tree along with
    // it.
    NiStateWalkPre(state, [](NiState& each) {
        each.flags |= STATE_DONE;
        return NI_OK;
    });

    // States that were pushed during the render lie at the head of the chain, and are not linked backwards.
    NiState* before = state.previousSibling;
    // Finds the reference that owns the state. Without a backward link the search starts at the
    // head: for a chain P, A, state it passes P and A and stops at A's nextSibling. The state must
    // be in its parent's chain, for the loop has no other end.
    NiRef<NiState>* link = before ? &before->nextSibling : &state.parent->firstChild;
    for (; link->get() != &state; link = &before->nextSibling)
        before = link->get();
    if (state.nextSibling)
        state.nextSibling->previousSibling = before;
    // Cleared before the last assignment, which drops the chain's reference to the state. That may
    // be the last one, so nothing may touch the state afterwards.
    state.parent = state.previousSibling = nullptr;
    *link = std::move(state.nextSibling);
}
