/*
 * Holds what the kinds of renderer have in common: creation by kind, the first state and view, and
 * the start of a render. NfRenderNew hands over to the maker of the kind, and NfRender calls that
 * kind's work through the `Render` pointer. The table cache in the environment is remade for each
 * render and stays until the next one or the destructor.
 */
#include "PlugIns/Raster/Library/Scene/Renderer.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Scan/Renderers.h"
#include "PlugIns/Raster/Library/Scene/Procedure.h"
#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/TableCache.h"

constexpr const char* kTableCacheLabel = "Table Cache";

static void NiViewReset(NiRenderer& renderer)
{
    renderer.camera = {};
    // The view matrix comes first, as the normal matrix is derived from it.
    NiCameraViewMatrix(renderer.camera, renderer.viewMatrix);
    renderer.normalMatrix = NiMatNormalXform(renderer.viewMatrix);
}

static NiStatus NiStateInitRoot(NiRenderer& renderer)
{
    // Root and current state start as the same node, so PushState and the setters have a state to
    // work on from the beginning.
    renderer.currentState = renderer.rootState = NiStateNew(renderer);
    if (!renderer.rootState)
        return NO_MEMORY;
    renderer.rootState->flags = STATE_EMPTY;
    return NI_OK;
}

NiStatus NiRendererInit(NiContext& context, NiRenderer& renderer, NiTableCache* tables)
{
    NiSetClassRenderer(context, &renderer);
    renderer.appTableCache = tables;
    // Filled in before the error procedure is made: each instance keeps the address of this
    // environment and reports its errors through the context in it.
    renderer.environment.context = &context;
    renderer.environment.renderer = &renderer;
    NiViewReset(renderer);
    NiStatus status = NiStateInitRoot(renderer);
    if (!status)
        status = NiProcOfClass(renderer.environment, "errorShader", renderer.errorProc);
    if (!status)
        renderer.errorProc->state |= PROC_IS_ERROR_SHADER;
    return status;
}

// Procedures that still hold tables of the cache keep its empty shell alive.
NiRenderer::~NiRenderer()
{
    // The destructor's body runs before the members are released, so the renderer's own procedures
    // still exist at this point.
    NfTableCacheFree(std::exchange(environment.tableCache, nullptr));
    NiTimerReport(kTableCacheLabel);
}

NiStatus NfRenderNew(NiContext& context, NiRendererKind kind, NiRef<NiRenderer>& renderer, void* appData,
                     RasterOutputDesc* output, const NiCamera* camera, NiTableCache* tables, const char* options)
{
    constexpr int kKindsNotBuilt[] = {0, 4, 11, 12};
    renderer = nullptr;
    // Kind 4, for example, answers STUBBED_OUT, while 3 is in neither list and answers
    // UNKNOWN_RENDERER_TYPE.
    if (context.mode != 0 || std::ranges::count(kKindsNotBuilt, int(kind)))
        return STUBBED_OUT;
    if (kind != NiRendererKind::Scanline && kind != NiRendererKind::Depth)
        return UNKNOWN_RENDERER_TYPE;
    if (!output)
        return INVALID_ARGUMENT | RENDER_ERROR;
    NiRenderer* made = nullptr;
    const NiCamera view = camera ? *camera : NiCamera();
    const NiStatus status = kind == NiRendererKind::Scanline
                                ? NiScanlineRendererNew(context, made, appData, *output, view, tables, options)
                                : NiDepthRendererNew(context, made, appData, *output, view, tables, options);
    // Stored whatever the status is, so that anything a failing maker leaves in `made` has a
    // holder.
    renderer = made;
    return status;
}

NiStatus NfRender(NiRenderer& renderer)
{
    NiTableCache*& cache = renderer.environment.tableCache;
    // The pointer is emptied before the old cache is freed, so a failure here leaves null and not
    // a dangling pointer. The new cache starts without the old tables, which is why the
    // application's are copied in each time.
    NiStatus status = NfTableCacheFree(std::exchange(cache, nullptr));
    if (!status)
        status = NfTableCacheNew(cache);
    if (!status && renderer.appTableCache)
        status = NfTableCacheCopy(renderer.appTableCache, cache);
    NiTimerReport(kTableCacheLabel);
    return NiInCategory(status ? status : renderer.Render(renderer), RENDER_ERROR);
}

// Replaces all three together, and a null argument clears the earlier callback.
NiStatus NfSetProgressCallbacks(NiRenderer& renderer, NiOutputProc begin, NiOutputRowProc row, NiOutputProc end)
{
    renderer.outputBegin = begin;
    renderer.outputRow = row;
    renderer.outputEnd = end;
    return NI_OK;
}
