/*
 * Holds the view and the scene's root for a scan renderer, and finds where bounds lie on the
 * screen. After Make, the output must be set before NiViewSetCamera, which derives the matrices
 * and the view box from it. The environment points at those members, so it sees new values without
 * being told. In a frame, CompleteScene comes first, and Locate then works on the finished bounds.
 */
#include "PlugIns/Raster/Library/Scan/ScanRenderer.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

namespace {

NiMatrix TransposedRotation(const NiMatrix& matrix)
{
    NiMatrix result;
    // For a rotation the transpose is the inverse. The translation is left out, as directions have
    // none.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            result[row][column] = matrix[column][row];
    return result;
}

NiStatus AskForRootObject(NiRenderer& renderer)
{
    void* object = nullptr;
    NiReply reply = renderer.app.GetRoot(renderer.appData, object);
    // Having no root object is no error. Having no bound is none either: the object is then set
    // without one.
    if (reply != NiReply::Done)
        return reply == NiReply::Stop ? TERMINATE : NI_OK;
    NiBound bound = NiBound::OfBox({});
    reply = renderer.app.GetBound(renderer.appData, object, bound.box);
    if (reply == NiReply::Stop)
        return TERMINATE;
    return NiStateSetObject(renderer, object, reply == NiReply::None ? nullptr : &bound);
}

} // namespace

NiScanRenderer::NiScanRenderer()
{
    // The base keeps a function for this very type, so that the object is freed as what it is.
    destroy = NiObjectFree<NiScanRenderer>;
    addPrimitive = NiStateAddPrimitive;
    // These point into the object itself, so it must stay at its address.
    environment.viewBox = &viewBox;
    environment.pointMatrix = &cameraToWorld;
    environment.directionMatrix = &directionsToWorld;
}

NiScanRenderer::~NiScanRenderer()
{
    // The skeleton was built on this renderer, so it goes while the members are still there.
    skeleton.reset();
    environment.sceneRoot = nullptr;
    if (rootState)
        NiStateDropPending(*rootState);
    NiTimerReport("Finish");
}

NiStatus NiScanRenderer::Make(NiContext& context, NiRendererKind kind, uint32_t options, NiTableCache* tables,
                              NiOwned<NiScanRenderer>& renderer)
{
    renderer.reset(NiNew<NiScanRenderer>());
    if (!renderer)
        return NO_MEMORY;
    renderer->kind = kind;
    renderer->options = options;
    return NiRendererInit(context, *renderer, tables);
}

NiStatus NiScanRenderer::NiViewSetCamera(const NiCamera& view, const NiSampleGrid& grid)
{
    camera = view;
    if (NiStatus status = NiCameraViewMatrix(camera, viewMatrix))
        return status;
    const std::optional<NiMatrix> inverse = NiMatInvertAffine(viewMatrix);
    // Without an inverse there is no way from the camera back to the world.
    if (!inverse)
        return INVALID_ARGUMENT;
    normalMatrix = NiMatNormalXform(viewMatrix);
    cameraToWorld = *inverse;
    directionsToWorld = TransposedRotation(viewMatrix);
    environment.perspective = camera.IsPerspective();

    // A copy in samples; the caller's description keeps its pixels.
    RasterOutputDesc inSamples = *output;
    inSamples.width = int16_t(grid.width);
    inSamples.height = int16_t(grid.height);
    inSamples.centerX *= float(grid.columnStep);
    inSamples.centerY *= float(grid.step);
    NiViewPortSetup(viewBox, inSamples, camera);
    // Pixels at the picture's edge take from samples beyond it, which the view doesn't span.
    viewBox.scale.x *= float(output->width * grid.columnStep) / float(grid.width);
    // For 100 rows with step 2 and 3 taps there are 201 sample rows, and the factor is 200/201.
    viewBox.scale.y *= float(output->height * grid.step) / float(grid.height);
    return NI_OK;
}

NiStatus NiScanRenderer::CompleteScene()
{
    const NiStatus status = AskForRootObject(*this);
    currentState = rootState;
    // The root object may bring a bound, so the bounds are completed after it has been set.
    return status ? status : NiStateCompleteBounds(*rootState);
}

NiStatus NiScanRenderer::Locate(NiState& state, NiScreenExtent& extent)
{
    const NiStatus status = Locate(state.transform, state.bound, state.flags & STATE_INSIDE, extent);
    // The flag stays with the state and is handed to its children, whose bounds then need no test
    // against the sides of the view.
    if (extent.visibility == NiVisibility::Inside)
        state.flags |= STATE_INSIDE;
    return status;
}

NiStatus NiScanRenderer::Locate(const NiMatrix& transform, const NiBound& bound, bool knownInside,
                                NiScreenExtent& extent)
{
    // What is known to be inside needs just its range of rows.
    return NiReport(*this, (knownInside ? NiBoundYRange : NiBoundClassify)(viewBox, transform, bound, extent));
}
