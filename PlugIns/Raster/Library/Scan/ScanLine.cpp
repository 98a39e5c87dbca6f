/*
 * Makes a scanline renderer from option text, an output description and a camera, and renders
 * frames with it. Creation checks the options and the output first, then sets the camera and at
 * last builds the skeleton, which needs the rest in place. For a frame, the scene's states are
 * walked several times with parents before children: for lights, for ray nodes if rays are traced,
 * and to mark the primitives for the scan. The skeleton then scans what was marked, and is cleaned
 * whether or not that succeeded.
 */
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"
#include "PlugIns/Raster/Library/Rays/BoxNode.h"
#include "PlugIns/Raster/Library/Scan/AABlock.h"
#include "PlugIns/Raster/Library/Scan/PrimitiveEntry.h"
#include "PlugIns/Raster/Library/Scan/Renderers.h"
#include "PlugIns/Raster/Library/Scan/RunOutput.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"
#include "PlugIns/Raster/Tables/Options.h"

#include <numbers>
#include <ranges>

namespace {

constexpr int kGreatestRayFilterType = 3;
constexpr float kOtherObjects = 0.001f;

// The initial values are the defaults. Inter tolerances are for rays between different objects,
// intra ones for rays within the same object.
struct Options {
    NiStatus Parse(const char* text)
    {
        const NiOptionRecord table[] = {
            {"flags", &flags, PT_INT},
            {"rayTreeDepth", &rayTreeDepth, PT_INT},
            {"rayTracePruningThreshold", &pruningThreshold, PT_FLOAT},
            {"rayTraceMapFilterScale", &mapFilterScale, PT_FLOAT},
            {"rayTraceInterReflectScale", &inter.reflect, PT_FLOAT},
            {"rayTraceInterRefractScale", &inter.refract, PT_FLOAT},
            {"rayTraceIntraReflectScale", &intra.reflect, PT_FLOAT},
            {"rayTraceIntraRefractScale", &intra.refract, PT_FLOAT},
            {"rayTraceInterShadowScale", &inter.shadow, PT_FLOAT},
            {"rayTraceIntraShadowScale", &intra.shadow, PT_FLOAT},
            {"aaaContrastTolerance", &contrastTolerance, PT_FLOAT},
            {},
        };
        const NiStatus status = NiParseOptions(table, text);
        // Of the given flags the low 16 bits count. They are cut before the next line derives
        // further flags from them.
        flags &= UINT16_MAX;
        // Ray cones mean nothing without rays; dropping the flag also keeps ApplyOptions from
        // setting a cone angle.
        flags = TracesRays() ? flags | OPTION_LAZY_RAY_STRUCTURE : flags & ~OPTION_RAY_CONES;
        return status;
    }

    bool TracesRays() const { return flags & OPTION_RAY_TRACING; }

    uint32_t flags = 0;
    int32_t rayTreeDepth = 4;
    float pruningThreshold = 0;
    float mapFilterScale = 1;
    NiRayTolerances inter = {kOtherObjects, kOtherObjects, kOtherObjects};
    NiRayTolerances intra;
    float contrastTolerance = 0.01f;
};

float ConeAnglePerPixel(const NiCamera& camera, const RasterOutputDesc& output, float filterScale)
{
    constexpr double kTwoDiagonals = 2.828;
    constexpr double kParallelSpread = 23166.976;
    // The shorter side decides. A view angle of 45 degrees on 480 pixels at scale 1 gives about
    // 0.0046 radians; a parallel view has no angle, so its spread depends on the picture size
    // alone.
    const double perPixel = double(filterScale) / std::min(output.width, output.height);
    return float(camera.IsPerspective() ? camera.viewAngle * perPixel * kTwoDiagonals * std::numbers::pi / 180
                                        : perPixel * kParallelSpread);
}

// A state whose bound is its parent's shares its node too.
NiStatus NiScanlineRayNode(NiRenderer& renderer, NiState& state)
{
    if (state.flags & STATE_BOUND_INHERITED) {
        // The walk visits parents first, so the parent's node is there already.
        state.node = state.parent->node;
        return NI_OK;
    }
    NiRef<NiPrimitive> node;
    if (NiStatus status = NiPrimitiveMake(*renderer.environment.context, CLASS_BOX_NODE, node))
        return status;
    // The bound is copied, so CompleteScene must have finished the bounds before these nodes are
    // made.
    node->DataAs<NiBoxNodeData>().bound = state.bound;
    node->state = &state;
    state.node = node;
    if (state.parent)
        return node->primClass->AddChild(*state.parent->node, *node, nullptr);
    renderer.environment.sceneRoot = node;
    return NI_OK;
}

NiStatus MarkEntry(NiScanRenderer& renderer, NiState& state, const NiStateEntry& entry, NiScreenExtent extent)
{
    NiPrimitive& primitive = *entry.primitive;
    NiStatus status = NiPrimReset(primitive); // the application may have kept it from an earlier render
    if (!status)
        status = NiPrimInheritState(primitive, state);
    // The extent arrives as a copy of the state's. A primitive without a finite bound keeps that
    // one, and narrowing it for one primitive leaves the next unaffected.
    if (!status && extent.visibility != NiVisibility::Outside && entry.bound.kind != NiBoundKind::Infinite)
        status = renderer.Locate(state.transform, entry.bound, state.flags & STATE_INSIDE, extent);
    return status ? status : NiMarkPrimitive(renderer, primitive, extent);
}

NiStatus NiScanlineStatePass(NiScanRenderer& renderer, NiState& state)
{
    // This comes before the return for states without primitives, because their children take
    // these flags from them in turn.
    if (state.parent)
        state.flags |= state.parent->flags & (STATE_INSIDE | STATE_RAYS_ONLY);
    if (state.primitives.empty())
        return NI_OK;
    // Taking the entries out leaves the state empty, so that they aren't marked again; they live
    // until this function returns, even after an error.
    const NiArray<NiStateEntry> entries = std::move(state.primitives);
    // A state for rays alone is never located and stays Outside, so it gets no end mark; its
    // primitives still go through MarkEntry.
    NiScreenExtent extent = {NiVisibility::Outside};
    if (NiStatus status = state.flags & STATE_RAYS_ONLY ? NI_OK : renderer.Locate(state, extent))
        return status;
    for (const NiStateEntry& entry : std::views::reverse(entries))
        if (NiStatus status = MarkEntry(renderer, state, entry, extent))
            return status;
    return extent.visibility == NiVisibility::Outside ? NI_OK : NiMarkStateEnd(renderer, state, extent.yMin);
}

NiStatus PrepareFrame(NiScanRenderer& renderer)
{
    // The nodes belong to one frame; NiScanlineRayNode sets a new root when rays are traced.
    renderer.environment.sceneRoot = nullptr;
    NiState& root = *renderer.rootState;
    NiStatus status = renderer.CompleteScene();
    if (!status)
        status = NiRTLightsGlobal(renderer);
    if (!status)
        status = NiStateWalkPre(root, [&](NiState& state) { return NiRTLightsForState(renderer, state); });
    if (!status && (renderer.options & OPTION_SHADOW_VOLUMES))
        status = STUBBED_OUT;
    if (!status && (renderer.options & OPTION_RAY_TRACING))
        status = NiStateWalkPre(root, [&](NiState& state) { return NiScanlineRayNode(renderer, state); });
    return status ? status : NiStateWalkPre(root, [&](NiState& state) { return NiScanlineStatePass(renderer, state); });
}

NiStatus NiScanlineRender(NiRenderer& base)
{
    NiScanRenderer& renderer = NiScanRendererOf(base);
    NiStatus status = PrepareFrame(renderer);
    if (!status)
        status = renderer.skeleton->NiScanFrame();
    // Also needed when PrepareFrame failed, since it may have marked some primitives by then.
    renderer.skeleton->NiSkeletonClean();
    return status;
}

void ApplyOptions(NiRenderer& renderer, const Options& options)
{
    if (options.TracesRays()) {
        renderer.interTolerances = options.inter;
        renderer.intraTolerances = options.intra;
    }
    // Reads the camera and the output, which must both be set in the renderer by now.
    if (options.flags & OPTION_RAY_CONES)
        renderer.coneAngle = ConeAnglePerPixel(renderer.camera, *renderer.output, options.mapFilterScale);
    renderer.environment.maxRayDepth = options.rayTreeDepth;
    renderer.environment.pruningWeight = options.pruningThreshold;
}

bool NiSkeletonNew(NiScanRenderer& renderer, const NiSampleGrid& grid, float contrastTolerance)
{
    NiTimerReport("newOutputDesc");
    renderer.skeleton.reset(NiNew<NiSkeleton>(renderer, grid));
    NiSkeleton* skeleton = renderer.skeleton.get();
    // The outputs get the skeleton's own grid: NiRunOutput keeps a reference to it, and the
    // caller's grid is a local variable that is soon gone. A skeleton that could not be allocated
    // ends the test at once.
    const bool made =
        skeleton &&
        (grid.supersampled ? skeleton->Init<NiAABlock>(renderer, skeleton->grid, contrastTolerance) != nullptr
                           : skeleton->Init<NiRunOutput>(renderer, skeleton->grid, *renderer.output) != nullptr);
    NiTimerReport("initOutputDesc");
    return made;
}

NiStatus MakeRenderer(NiContext& context, NiOwned<NiScanRenderer>& renderer, RasterOutputDesc& output,
                      const NiCamera& camera, NiTableCache* tables, const char* optionText)
{
    Options options;
    if (NiStatus status = options.Parse(optionText))
        return status;
    // This overrides what the application set, so without rays no value there is refused by the
    // next check.
    if (!options.TracesRays())
        output.rayFilterType = 1;
    if (output.rayFilterType < 1 || output.rayFilterType > kGreatestRayFilterType)
        return INVALID_RAY_TRACE_FILTER_TYPE;
    NiSampleGrid grid;
    // Done before the renderer is made, so a bad description fails without anything to undo.
    if (NiStatus status = grid.NiOutputDescInit(output))
        return status;

    if (NiStatus status = NiScanRenderer::Make(context, NiRendererKind::Scanline, options.flags, tables, renderer))
        return status;
    renderer->Render = NiScanlineRender;
    // The renderer keeps the address, so the description must outlive it. NiViewSetCamera on the
    // next line already reads it.
    renderer->output = &output;
    if (NiStatus status = renderer->NiViewSetCamera(camera, grid))
        return status;
    // The root begins with the view matrix, so the states' transforms lead into camera space.
    renderer->rootState->transform = renderer->viewMatrix;
    renderer->rootState->normalMatrix = renderer->normalMatrix;
    ApplyOptions(*renderer, options);
    return NiSkeletonNew(*renderer, grid, options.contrastTolerance) ? NI_OK : NO_MEMORY;
}

} // namespace

NiStatus NiScanlineRendererNew(NiContext& context, NiRenderer*& renderer, void* appData, RasterOutputDesc& output,
                               const NiCamera& camera, NiTableCache* tables, const char* options)
{
    NiTimerReport("Start");
    // The caller sees null unless everything succeeds. A half-made renderer is freed by its owner
    // here; after release it belongs to the caller.
    renderer = nullptr;
    NiOwned<NiScanRenderer> made;
    if (NiStatus status = MakeRenderer(context, made, output, camera, tables, options))
        return status | RENDER_ERROR;
    made->appData = appData;
    renderer = made.release();
    return NI_OK;
}
