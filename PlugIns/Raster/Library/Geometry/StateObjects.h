#pragma once

#include "PlugIns/Raster/Library/Scene/Renderer.h"

// The objects of the states: how they get there, and the bounds that follow from them.

NiStatus NiStateDestroy(NiObject& state);

// Into the current state: a renderer's AddPrimitive while nothing is being expanded.
NiStatus NiStateAddPrimitive(NiRenderer& renderer, NiPrimitive& primitive, const NiBox* bound);

// A hole takes the id of the primitive before it.
void NiShareIdWithOutline(NiRenderer& renderer, NiPrimitive& primitive);

// Primitives hold their states, so a tree goes only after this.
void NiStateDropPending(NiState& root);

// Takes the state, and with it its children, out of the tree.
void NiStateDetach(NiState& state);

// Gives every state a bound, in its own space, that holds its children too (StateBounds.cpp).
NiStatus NiStateCompleteBounds(NiState& root);

// Asks the application for an object, its geometry and its children, each of which gets a state of its own
// (AppTraversal.cpp). `visit`, unless null, sees every state that has received primitives.
enum class NiTraversalState { Pushed, Current };
using NiStateProc = NiStatus (*)(NiRenderer& renderer, NiState& state, void* data);
NiStatus NiAppTraverse(NiRenderer& renderer, void* object, const NiBox* bound, NiTraversalState where,
                       NiStateProc visit = nullptr, void* data = nullptr);
