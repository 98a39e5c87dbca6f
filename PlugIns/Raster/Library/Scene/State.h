#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/Bound.h"
#include "PlugIns/Raster/Library/Core/Matrix.h"
#include "PlugIns/Raster/Library/Core/Object.h"

struct NiPrimitive;
struct NiProcList;
struct NiRenderer;
struct NiRTLightList;

enum NiStateFlag : uint32_t {
    STATE_BOUND_UNTRANSFORMED = 0x1,
    STATE_EMPTY = 0x2, // nothing was added yet: the passes skip it
    STATE_UNBOUNDED = 0x4,
    STATE_INSIDE = 0x8, // wholly in view, and so are its children
    STATE_BOUND_KNOWN = 0x10,
    STATE_BOUND_MERGED = 0x20,    // into its parent's
    STATE_BOUND_INHERITED = 0x40, // from its parent
    STATE_RAYS_ONLY = 0x80,
    STATE_DONE = 0x100, // the scan has passed it and taken it out of the tree
};

struct NiStateEntry {
    NiRef<NiPrimitive> primitive;
    NiBound bound;
};

// A node of the scene's tree: where its objects stand, what they look like and what lights them.
struct NiState : NiObject {
    NiState* parent = nullptr;
    NiRef<NiState> firstChild; // the one pushed last
    NiRef<NiState> nextSibling;
    NiMatrix transform; // into the camera's space
    NiMatrix normalMatrix;
    void* object = nullptr; // the application's
    NiRef<NiProcList> attributes;
    NiRef<NiProcList> lightDescriptors; // those declared here
    NiRef<NiRTLightList> lights;
    NiBound bound;
    uint32_t flags = 0;
    NiRenderer* renderer = nullptr;
    NiArray<NiStateEntry> primitives; // not yet drawn, in the order of their addition

    // Only during a render.
    NiState* previousSibling = nullptr;
    NiPrimitive* node = nullptr; // where rays find its primitives
    NiMatrix savedTransform;     // into the world, while a light's view replaces `transform`
};

// Null without memory.
NiState* NiStateNew(NiRenderer& renderer);

// Both walks call `visit(NiState&)` and stop at the first failure. Parents first:
template<class Visit>
NiStatus NiStateWalkPre(NiState& state, Visit&& visit)
{
    NiStatus status = visit(state);
    for (NiState* child = state.firstChild; child && !status; child = child->nextSibling)
        status = NiStateWalkPre(*child, visit);
    return status;
}

// Children first.
template<class Visit>
NiStatus NiStateWalkPost(NiState& state, Visit&& visit)
{
    for (NiState* child = state.firstChild; child; child = child->nextSibling)
        if (NiStatus status = NiStateWalkPost(*child, visit))
            return status;
    return visit(state);
}
