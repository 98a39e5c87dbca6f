/*
 * Finds the procedure that shades a primitive and works out which variables it needs.
 * NiPrimVertexFormat runs the whole path: it checks the vertex layout, resolves the surface,
 * derives the vertex format from the needs and checks that the two agree. Failures go through
 * NiReport, where a nonzero answer stops the render and zero lets it go on with the error
 * procedure.
 */
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"

#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

constexpr NiNeeds kNeedsOfDepthMaps = PROC_WIREFRAME | PROC_ONE_SIDED;

// The procedure that runs after every surface changes the results in place, and has none of its own.
NiStatus ResolveGlobalProc(NiRenderer& renderer)
{
    if (!renderer.globalList || renderer.globalProc)
        return NI_OK;
    NiProcInstance* instance = nullptr;
    NiStatus status = NiGetProcInstance(renderer.globalList, renderer.environment, 0, kNiFirstOfGroup, instance);
    if (!status && instance->resultType != PT_NONE) {
        // The instance is still stored below, so it is not looked up again; the mark makes
        // NiPrimVarMask leave out its needs.
        instance->state |= PROC_FAILED;
        status = INVALID_GLOBAL_AFTER;
    }
    renderer.globalProc = instance;
    return NiReport(renderer, status, ATTR_ERROR);
}

} // namespace

NiStatus NiReport(const NiRenderer& renderer, NiStatus status, NiStatus category)
{
    // A status that already carries TERMINATE goes back as it is, without asking the application.
    if (!status || (status & TERMINATE))
        return status;
    return NiHandleError(status | category, *renderer.environment.context);
}

NiStatus NiResolvePrimProc(NiRenderer& renderer, const NiProcList* list, int attribute, NiRef<NiProcInstance>& surface)
{
    NiProcInstance* instance = nullptr;
    const NiStatus status = NiGetProcInstance(list, renderer.environment, attribute, kNiFirstOfGroup, instance);
    if (NiStatus stop = NiReport(renderer, status, ATTR_ERROR))
        return stop;
    // A nonzero status here means that the application chose to go on.
    surface = status ? renderer.errorProc.get() : instance;
    return NI_OK;
}

NiStatus NiPrimVarMask(NiRenderer& renderer, NiPrimitive& primitive, int attribute)
{
    // A surface that is set marks the work as done for this view; ForgetView clears it.
    if (primitive.surface)
        return NI_OK;
    const NiState* state = primitive.state;
    NiRef<NiProcInstance> surface;
    if (NiStatus status = NiResolvePrimProc(renderer, state ? state->attributes.get() : nullptr, attribute, surface))
        return status;
    if (NiStatus status = ResolveGlobalProc(renderer))
        return status;

    NiNeeds needs = surface->needs;
    if (state && state->lights)
        needs |= state->lights->needs;
    if (renderer.globalProc && !renderer.globalProc->HasFailed())
        needs |= renderer.globalProc->needs;
    primitive.variableMask = renderer.kind == NiRendererKind::Depth ? needs & kNeedsOfDepthMaps : needs;
    // Set last, so that a failure above leaves the primitive unresolved.
    primitive.surface = std::move(surface);
    return NI_OK;
}

NiStatus NiPrimCheckProcVars(NiRenderer& renderer, NiPrimitive& primitive, NiVertexFormat& format)
{
    if (renderer.kind == NiRendererKind::Depth || primitive.surface == renderer.errorProc)
        return NI_OK;
    const NiParamType expected = primitive.Has(PRIM_OVERLAY) ? PT_NONE : PT_COLOR_SAMPLE_ARRAY;
    NiStatus status = NI_OK;
    if (primitive.surface->resultType != expected)
        status = RETURN_TYPE_MISMATCH;
    else if (primitive.variableMask & ~format.mask)
        status = INFO_MISSING;
    else
        return NI_OK;

    if (NiStatus stop = NiReport(renderer, status, ATTR_ERROR))
        return stop;
    // These three change together: with the error procedure nothing is needed, so the vertices
    // carry no variables.
    primitive.surface = renderer.errorProc;
    primitive.variableMask = 0;
    format = {};
    return NI_OK;
}

NiStatus NiPrimVertexFormat(NiRenderer& renderer, NiPrimitive& primitive, int attribute, const NiVertexArray& vertices,
                            NiVertexFormat& format)
{
    if (!vertices.HoldsItsLayout())
        return BAD_NUM_VARS;
    if (NiStatus status = NiPrimVarMask(renderer, primitive, attribute))
        return status;
    // The size depends on variableMask, so the surface must be resolved before this.
    format = NiVertexSize(vertices, primitive.variableMask);
    return NiPrimCheckProcVars(renderer, primitive, format);
}

std::span<NiLightRecord> NiLightsOf(const NiPrimitive& primitive)
{
    // The span looks into the list that the state holds and is valid only as long as that list.
    const NiRTLightList* lights = primitive.state ? primitive.state->lights.get() : nullptr;
    return lights ? std::span(lights->records.data(), lights->records.size()) : std::span<NiLightRecord>();
}
