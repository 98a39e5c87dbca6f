/*
 * Decides when a primitive is drawn, and whether as itself or through its parts. NiMarkPrimitive
 * offers it to rays and lets it wait in the y-sort for its first row, where NiEnterPrimitive
 * projects or expands it. During an expansion NiAddPrimitiveExpanding stands in as the renderer's
 * procedure for parts: a part inherits from renderer.expanding, is offered to rays and then waits
 * for a row of its own. From there it goes to NiEnterScanConvert or, if it is not drawn directly,
 * back to NiExpandPrimitive.
 */
#include "PlugIns/Raster/Library/Scan/PrimitiveEntry.h"

#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"
#include "PlugIns/Raster/Library/Rays/BoxNode.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

namespace {

bool TracesRays(const NiRenderer& renderer)
{
    return renderer.kind == NiRendererKind::Scanline && (renderer.options & OPTION_RAY_TRACING);
}

bool IsDrawnDirectly(const NiRenderer& renderer, const NiPrimitive& primitive)
{
    // When rays are traced, a primitive that they cannot intersect is expanded even if it could be
    // scanned.
    return primitive.primClass->ScanConvert && (primitive.primClass->Intersect || !TracesRays(renderer));
}

const void* ReadBehind(const NiPrimitive& primitive)
{
    return primitive.data;
}

const void* ReadBehind(const NiState& state)
{
    return state.parent;
}

// The element holds a count of the object until `enter` has run.
template<class Object, NiStatus (*enter)(NiScanRenderer&, Object&)>
NiStatus Mark(NiScanRenderer& renderer, Object& object, float y)
{
    const auto release = [](NiSkeleton&, void* data) { NiRelease(static_cast<Object*>(data)); };
    const auto enterAndRelease = [](NiSkeleton& skeleton, void* data) {
        // The status is kept while the count is given up, as the object may go with it.
        const NiStatus status = enter(skeleton.renderer, *static_cast<Object*>(data));
        NiRelease(static_cast<Object*>(data));
        return status;
    };
    const NiYSortElement element = {enterAndRelease, release, NiRetain(&object), ReadBehind(object)};
    return NiReport(renderer, renderer.skeleton->ySort.NiYSortAdd(element, NiFirstRowBelow(NiToFixed(y))));
}

// Rays meet the first primitive that can be intersected in place of all its parts. What cannot waits to be expanded.
NiStatus OfferToRays(NiRenderer& renderer, NiPrimitive& primitive)
{
    if (!TracesRays(renderer))
        return NI_OK;
    const bool intersects = primitive.primClass->Intersect;
    // The first that can be intersected becomes its own source, and Inherit passes this on to its
    // parts.
    if (intersects && !primitive.sourceOwner && !primitive.Has(PRIM_IS_GRID))
        primitive.sourceOwner = &primitive;
    // A part of something already offered has its owner from Inherit. Adding it again would let
    // rays meet both the whole and the part.
    if (primitive.rayOwner)
        return NI_OK;
    NiPrimitive& node = *primitive.state->node;
    if (!intersects)
        return NiBoxNodeAddPending(node, primitive);
    // The owner is set only after success, because a set owner keeps the primitive and its parts
    // from being offered again.
    const NiStatus status = node.primClass->AddChild(node, primitive, nullptr);
    if (!status)
        primitive.rayOwner = &primitive;
    return status;
}

NiStatus NiEnterScanConvert(NiScanRenderer& renderer, NiPrimitive& primitive)
{
    const NiStatus status = NiPrimEnsureActive(renderer, primitive);
    return NiReport(renderer, status ? status : primitive.primClass->ScanConvert(renderer, primitive));
}

NiStatus NiEnterExpand(NiScanRenderer& renderer, NiPrimitive& primitive)
{
    return NiExpandPrimitive(renderer, primitive);
}

// Lets the primitive wait for the row in which it really begins.
NiStatus NiProjectPrimitive(NiScanRenderer& renderer, NiPrimitive& primitive)
{
    const NiPrimClass& primClass = *primitive.primClass;
    const NiStateMatrices matrices = NiPrimMatrices(primitive);
    // GetYMax fills in only the height, so the visibility must already say Inside for primitives
    // that skip Classify.
    NiScreenExtent extent = {NiVisibility::Inside};
    if (NiStatus failure = primitive.Has(PRIM_INSIDE) || (primitive.state->flags & STATE_INSIDE)
                               ? primClass.GetYMax(primitive, renderer.viewBox, matrices, extent.yMax)
                               : primClass.Classify(primitive, renderer.viewBox, matrices, extent))
        return NiReport(renderer, failure);
    if (extent.visibility == NiVisibility::Outside)
        return NI_OK;
    if (extent.visibility == NiVisibility::Inside)
        primitive.flags |= PRIM_INSIDE;
    return IsDrawnDirectly(renderer, primitive)
               ? Mark<NiPrimitive, NiEnterScanConvert>(renderer, primitive, extent.yMax)
               : Mark<NiPrimitive, NiEnterExpand>(renderer, primitive, extent.yMax);
}

NiStatus NiEnterPrimitive(NiScanRenderer& renderer, NiPrimitive& primitive)
{
    return IsDrawnDirectly(renderer, primitive) ? NiProjectPrimitive(renderer, primitive)
                                                : NiExpandPrimitive(renderer, primitive);
}

NiStatus Inherit(NiPrimitive& part, const NiPrimitive& whole)
{
    if (part.state != whole.state) {
        NiStatus status = NiPrimReset(part);
        if (status || (status = NiPrimInheritState(part, *whole.state)))
            return status;
    }
    if (!part.Has(PRIM_IN_OBJECT_SPACE))
        part.flags |= PRIM_IN_CAMERA_SPACE;
    // A part of a whole that lies inside needs no test of its own, and NiProjectPrimitive asks
    // only for its height.
    part.flags |= whole.flags & (PRIM_IN_CAMERA_SPACE | PRIM_INSIDE);
    if (!part.rayOwner)
        part.rayOwner = whole.rayOwner;
    if (!part.sourceOwner)
        part.sourceOwner = whole.sourceOwner;
    return NI_OK;
}

NiStatus NiAddPrimitiveExpanding(NiRenderer& base, NiPrimitive& part, const NiBox* bound)
{
    NiScanRenderer& renderer = NiScanRendererOf(base);
    const NiRef<NiPrimitive> held = &part;
    if (renderer.kind == NiRendererKind::Depth && part.Has(PRIM_NOT_IN_DEPTH_MAPS))
        return NI_OK;
    part.flags |= renderer.partFlags;
    NiShareIdWithOutline(renderer, part);
    // Must come before OfferToRays, which reads the state and the owners that the part gets here.
    if (NiStatus status = Inherit(part, *renderer.expanding))
        return status;
    if (NiStatus status = OfferToRays(renderer, part))
        return status;
    if (part.state->flags & STATE_RAYS_ONLY)
        return NI_OK;

    // A part whose bound lies outside is dropped with NI_OK, but only after it has been offered to
    // rays.
    if (bound && !part.Has(PRIM_INSIDE)) {
        NiScreenExtent extent;
        const NiStatus status = renderer.Locate(NiPrimMatrices(part).transform, NiBound::OfBox(*bound), false, extent);
        if (status || extent.visibility == NiVisibility::Outside)
            return status;
    }
    return NiProjectPrimitive(renderer, part);
}

NiStatus NiStateEndEnter(NiScanRenderer&, NiState& state)
{
    NiStateDetach(state);
    return NI_OK;
}

} // namespace

NiStatus NiMarkPrimitive(NiRenderer& renderer, NiPrimitive& primitive, const NiScreenExtent& extent)
{
    // Comes before the test of the extent, since rays can meet what the screen does not show.
    const NiStatus status = OfferToRays(renderer, primitive);
    if (status || extent.visibility == NiVisibility::Outside)
        return status;
    if (extent.visibility == NiVisibility::Inside)
        primitive.flags |= PRIM_INSIDE;
    return Mark<NiPrimitive, NiEnterPrimitive>(NiScanRendererOf(renderer), primitive, extent.yMax);
}

NiStatus NiMarkStateEnd(NiRenderer& renderer, NiState& state, float yMin)
{
    // The state waits until the scan is one row below its lowest point: with yMin 5.5, for the
    // first row below 4.5. Under 1 that height would be negative, and nothing is marked.
    return yMin >= 1 ? Mark<NiState, NiStateEndEnter>(NiScanRendererOf(renderer), state, yMin - 1) : NI_OK;
}

NiStatus NiExpandPrimitive(NiRenderer& base, NiPrimitive& primitive)
{
    if (primitive.Has(PRIM_EXPANDED))
        return NI_OK;
    // Set before Traverse, so that a second call finds nothing left to do, even one made during
    // the expansion. It stays set after a failure as well.
    primitive.flags |= PRIM_EXPANDED;
    NiScanRenderer& renderer = NiScanRendererOf(base);
    if (NiStatus failure = primitive.primClass->Traverse ? NiPrimEnsureActive(renderer, primitive) : PRIM_BAD_PRIMITIVE)
        return NiReport(renderer, failure);

    // The old values are put back below, so that an expansion within another leaves the outer one
    // as it was. Storing the status of Traverse first makes this happen after a failure too.
    NiPrimitive* const outer = std::exchange(renderer.expanding, &primitive);
    const NiAddPrimitiveProc add = std::exchange(renderer.addPrimitive, NiAddPrimitiveExpanding);
    const NiStatus status = primitive.primClass->Traverse(renderer, primitive);
    renderer.addPrimitive = add;
    renderer.expanding = outer;
    return NiReport(renderer, status);
}
