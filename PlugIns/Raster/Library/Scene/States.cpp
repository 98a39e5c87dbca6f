/*
 * Builds the tree of states while the application describes its scene. Setters change only the
 * current state, and PushState copies from it, so a later change to a parent does not reach
 * children already pushed. The two global lists belong to the renderer, not to a state.
 */
#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

static NiStatus Replace(NiRef<NiProcList>& list, NiDescriptors texts, std::span<const uint16_t> indices = {},
                        uint16_t kind = 0)
{
    // Built before the old list is let go, so without memory the old one stays.
    NiProcList* const built = NiProcListBuild(texts, indices, kind);
    if (!built)
        return NO_MEMORY | RENDER_ERROR;
    list = built;
    return NI_OK;
}

NiStatus NiRenderer::PushState()
{
    NiState* const state = NiStateNew(*this);
    if (!state)
        return NO_MEMORY | RENDER_ERROR;
    NiState& parent = *currentState;
    // The lists are shared, not copied; a setter in the child swaps its own reference and leaves
    // the parent's list alone.
    state->attributes = parent.attributes;
    state->lights = parent.lights;
    state->transform = parent.transform;
    state->normalMatrix = parent.normalMatrix;
    state->flags = STATE_EMPTY;
    state->parent = &parent;
    // The former first child has to move here before the new state takes its place. Pushing A,
    // popping and pushing B leaves B first, with A as its sibling.
    state->nextSibling = std::move(parent.firstChild);
    currentState = parent.firstChild = state;
    return NI_OK;
}

NiStatus NiRenderer::PopState()
{
    // At the root an extra pop changes nothing and still succeeds.
    if (currentState->parent)
        currentState = currentState->parent;
    return NI_OK;
}

NiStatus NiRenderer::SetTransform(const NiMatrix& matrix)
{
    // After calls with A and then B, points go through B, then A, then the parent's transform.
    currentState->transform = NiMatMultiply(matrix, currentState->transform);
    currentState->normalMatrix = NiMatNormalXform(currentState->transform);
    return NI_OK;
}

NiStatus NiRenderer::SetAttributes(NiDescriptors texts, std::span<const uint16_t> indices, uint16_t listKind)
{
    return Replace(currentState->attributes, texts, indices, listKind);
}

NiStatus NiRenderer::SetLights(NiDescriptors texts, std::span<const uint16_t> indices, uint16_t listKind)
{
    const NiStatus status = Replace(currentState->lightDescriptors, texts, indices, listKind);
    if (status || !(options & OPTION_IMMEDIATE))
        return status;
    return NiInCategory(NiRTLightsForState(*this, *currentState), RENDER_ERROR);
}

NiStatus NiRenderer::SetGlobalListA(NiDescriptors texts)
{
    // Cleared so that a procedure of the old texts is not used with the new list.
    globalProc = nullptr;
    return Replace(globalList, texts);
}

NiStatus NiRenderer::SetGlobalListB(NiDescriptors texts)
{
    environment.environment = nullptr;
    return Replace(environment.environmentList, texts);
}
