/*
 * Renders the depth maps that lights ask for. NiDepthRender completes the scene, builds the lights
 * and walks the states; RenderViewsOf asks each light for one view after another, and RenderView
 * scans the whole scene for it and stores the result under the light's name. The views share the
 * renderer and the states with the application's own set-up, which a ViewGuard keeps and puts back
 * after each view. An error ends the walk.
 */
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"
#include "PlugIns/Raster/Library/Scan/DepthOutput.h"
#include "PlugIns/Raster/Library/Scan/PrimitiveEntry.h"
#include "PlugIns/Raster/Library/Scan/Renderers.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"
#include "PlugIns/Raster/Tables/Options.h"
#include "PlugIns/Raster/Tables/TableCache.h"

#include <ranges>

namespace {

// With one of these set the rows are not drawn, but the views are still run and their tables
// written.
constexpr uint32_t kOptionsThatDrawNothing = OPTION_NO_FRAME | OPTION_NO_VISIBILITY | OPTION_NO_SHADING;

// Between the views of the lights, the states' transforms lead into the world and the renderer has the application's
// camera and output.
class ViewGuard {
public:
    ViewGuard(NiScanRenderer& renderer, RasterOutputDesc& output)
        : renderer(renderer),
          camera(renderer.camera),
          ownOutput(std::exchange(renderer.output, &output))
    {
        // Each view starts from these copies, so that the views do not pile up in the transforms.
        NiStateWalkPre(*renderer.rootState, [](NiState& state) {
            state.savedTransform = state.transform;
            return NI_OK;
        });
    }
    ViewGuard(const ViewGuard&) = delete;

    // Runs on every way out of RenderView once the guard is made, errors included. The normal
    // matrices were not saved, so they are derived from the restored transforms, and STATE_INSIDE
    // is cleared so that it does not carry over into the next view.
    ~ViewGuard()
    {
        renderer.skeleton.reset();
        renderer.camera = camera;
        renderer.output = ownOutput;
        NiStateWalkPre(*renderer.rootState, [](NiState& state) {
            state.transform = state.savedTransform;
            state.normalMatrix = NiMatNormalXform(state.transform);
            state.flags &= ~STATE_INSIDE;
            return NI_OK;
        });
    }

private:
    NiScanRenderer& renderer;
    NiCamera camera;
    RasterOutputDesc* ownOutput;
};

// The primitives stay with their state, for the next view.
NiStatus NiDepthStatePass(NiScanRenderer& renderer, NiState& state)
{
    state.transform = NiMatMultiply(state.savedTransform, renderer.viewMatrix);
    state.normalMatrix = NiMatNormalXform(state.transform);
    // The walk must reach the parent first, as its flag for this view is handed down here.
    if (state.parent)
        state.flags |= state.parent->flags & STATE_INSIDE;
    NiScreenExtent extent;
    NiStatus status = state.primitives.empty() ? NI_OK : renderer.Locate(state, extent);
    for (const NiStateEntry& entry : std::views::reverse(state.primitives)) {
        // After a failure the remaining primitives are passed over, so the first error is the one
        // returned.
        if (status || entry.primitive->Has(PRIM_NOT_IN_DEPTH_MAPS))
            continue;
        // The primitive may have served an earlier view, so it is reset before it is marked again.
        status = NiPrimReset(*entry.primitive);
        if (!status)
            status = NiMarkPrimitive(renderer, *entry.primitive, extent);
    }
    return status;
}

NiStatus RenderView(NiScanRenderer& renderer, const NiCamera& camera, RasterOutputDesc& output, const char* name,
                    NiTableCache* cache)
{
    if (!*name)
        return INVALID_SHADOW_MAP_FILE_NAME;
    output.filterType = NiSampleGrid::kLeastFilterType;
    // Has to come before the view's camera and transforms are set, or it would keep those instead
    // of the application's.
    const ViewGuard guard(renderer, output);
    NiSampleGrid grid;
    NiStatus status = grid.NiOutputDescInit(output);
    if (status || (status = renderer.NiViewSetCamera(camera, grid)))
        return status;
    renderer.skeleton.reset(NiNew<NiSkeleton>(renderer, grid));
    // The map comes from the skeleton, which the guard drops on return, so it has to be written
    // before that.
    const NiDepthOutput* map =
        renderer.skeleton ? renderer.skeleton->Init<NiDepthOutput>(renderer.viewBox, camera) : nullptr;
    if (!map)
        return NO_MEMORY;
    renderer.skeleton->drawsRows = !(renderer.options & kOptionsThatDrawNothing);

    status = NiStateWalkPre(*renderer.rootState, [&](NiState& state) { return NiDepthStatePass(renderer, state); });
    if (!status)
        status = renderer.skeleton->NiScanFrame();
    return status ? status : map->NiDepthTableWrite(*renderer.environment.context, name, cache);
}

NiStatus RenderViewsOf(NiScanRenderer& renderer, NiProcInstance& light)
{
    const NiStatus begun = light.slots.BeginShadowViews(light);
    // A stop fails the whole pass, while a light without views is just passed over.
    if (begun == kNiStopShadowViews || begun == kNiNoShadowView)
        return begun == kNiStopShadowViews ? FAILURE : NI_OK;
    uint32_t flags = 0;
    if (NiStatus status = light.slots.GetLightFlags(light, flags))
        return status;
    NiTableCache* const cache = flags & LIGHT_MAP_IN_CACHE ? renderer.environment.tableCache : nullptr;

    // Goes on until the light has no further view, and even then Reserved16 can turn the end into
    // a failure. The name is zeroed each time, so a light that leaves it alone gets
    // INVALID_SHADOW_MAP_FILE_NAME from RenderView.
    for (;;) {
        NiCamera camera;
        RasterOutputDesc output;
        char name[kNiShadowMapNameSize] = {};
        NiStatus status = light.slots.NextShadowView(light, camera, output, name, renderer.camera, renderer.output);
        if (status == kNiNoShadowView)
            return light.slots.Reserved16(light) == kNiStopShadowViews ? FAILURE : NI_OK;
        if (status || (status = RenderView(renderer, camera, output, name, cache)))
            return status;
    }
}

NiStatus NiDepthShadowPass(NiScanRenderer& renderer, NiState& state)
{
    if (state.lights)
        for (NiLightRecord& light : state.lights->records)
            if (NiStatus status = RenderViewsOf(renderer, *light.instance))
                return status;
    return NI_OK;
}

NiStatus NiDepthRender(NiRenderer& base)
{
    NiScanRenderer& renderer = NiScanRendererOf(base);
    NiState& root = *renderer.rootState;
    NiStatus status = renderer.CompleteScene();
    if (!status)
        status = NiLightsBuild(renderer);
    if (!status)
        status = NiStateWalkPre(root, [&](NiState& state) { return NiLocalLightsBuild(renderer, state); });
    // Each view walks the whole tree within this walk, and its changes are undone before the walk
    // goes on.
    if (!status)
        status = NiStateWalkPost(root, [&](NiState& state) { return NiDepthShadowPass(renderer, state); });
    // Done after a failure too, unlike the copy between the caches below.
    NiStateDropPending(root);
    if (!status && renderer.appTableCache)
        status = NfTableCacheCopy(renderer.environment.tableCache, renderer.appTableCache);
    return status;
}

} // namespace

// The caller's pointer stays null unless every step succeeds; until then the owner frees the
// renderer. The output is kept by address, so it has to outlive the rendering.
NiStatus NiDepthRendererNew(NiContext& context, NiRenderer*& renderer, void* appData, RasterOutputDesc& output,
                            const NiCamera& camera, NiTableCache* tables, const char* options)
{
    renderer = nullptr;
    uint32_t flags = 0;
    const NiOptionRecord table[] = {{"flags", &flags, PT_INT}, {}};
    NiOwned<NiScanRenderer> made;
    NiStatus status = NiParseOptions(table, options);
    if (status || (status = NiScanRenderer::Make(context, NiRendererKind::Depth, flags, tables, made)))
        return status | RENDER_ERROR;
    made->Render = NiDepthRender;
    made->appData = appData;
    made->output = &output;
    made->camera = camera;
    made->environment.perspective = camera.IsPerspective();
    made->viewMatrix = made->normalMatrix = NiMatIdentity();
    renderer = made.release();
    return NI_OK;
}
