/*
 * Tests rays against one node of a tree of bounding boxes and passes those that meet its box on to
 * its children. Activate must run before the first ray, since it derives the camera-space box and
 * the extent that Intersect reads. Intersect rejects by box, expands what is pending, then asks
 * the children in turn, with the nearest hit so far as the limit for the rest. A child that cannot
 * be activated leaves a null slot, which the loops over the children skip.
 */
#include "PlugIns/Raster/Library/Rays/BoxNode.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Rays/RaySegment.h"
#include "PlugIns/Raster/Library/Scan/PrimitiveEntry.h"
#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"

#include <ranges>

namespace {

constexpr float kRoundingMargin = 1e-4f; // of the extent

NiStatus AddChild(NiPrimitive& node, NiPrimitive& child, const NiBox*)
{
    // Intersect calls this entry without a check, so a child lacking it is refused here.
    if (!child.primClass->Intersect)
        return NOT_SUPPORTED;
    return node.DataAs<NiBoxNodeData>().children.Append(&child) ? NI_OK : NO_MEMORY;
}

NiStatus ForEachChild(NiPrimitive& node, NiChildProc visit, void* data)
{
    for (NiPrimitive* child : std::views::reverse(node.DataAs<NiBoxNodeData>().children))
        if (NiStatus status = child ? visit(*child, data) : NI_OK)
            return status;
    return NI_OK;
}

NiStatus Activate(NiRenderer&, NiPrimitive& primitive, NiStateMatrices matrices)
{
    auto& node = primitive.DataAs<NiBoxNodeData>();
    // The transform works on a copy, so `bound` stays as it was given and another activation
    // starts from it again.
    node.worldBound = node.bound;
    if (NiStatus status = NiXformBounds(matrices.transform, node.worldBound))
        return status;
    const NiStatus status = NiBoundExtent(node.worldBound, node.extent);
    // The extent is taken before the box grows, so the margin is not part of it: an extent of 200
    // gives a margin of 0.02 on each axis.
    node.worldBound.box = NiBoxGrown(node.worldBound.box, NiVector{1, 1, 1} * (node.extent * kRoundingMargin));
    return status;
}

// What is expanded may add to both lists.
NiStatus ExpandPending(NiRenderer& renderer, NiBoxNodeData& node)
{
    while (!node.pending.empty()) {
        // The container leaves the list before it is expanded, because expansion may append to
        // `pending` and move its storage. The local reference keeps it meanwhile. One that fails
        // is not tried again.
        const NiRef<NiPrimitive> container = std::move(node.pending.back());
        node.pending.RemoveLast();
        if (NiStatus status = NiExpandPrimitive(renderer, *container))
            return status;
    }
    return NI_OK;
}

bool Ignores(const NiRayQuery& query, const NiPrimitive& child)
{
    const NiPrimitive* source = query.ray.source;
    return ((query.flags & RAY_SHADOW) && child.Has(PRIM_CASTS_NO_SHADOW)) ||
           ((query.flags & RAY_REFLECTED) && child.Has(PRIM_NO_SELF_REFLECTION) && source &&
            source->objectId == child.objectId);
}

NiStatus Intersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& nearest)
{
    auto& node = primitive.DataAs<NiBoxNodeData>();
    NiRenderer& renderer = *environment.renderer;
    if (node.worldBound.kind == NiBoundKind::Box &&
        !NiRaySegment(query.ray.origin, query.ray.direction).ClipTo(node.worldBound.box))
        return NI_OK;
    // Only a ray that passed the box test pays for expansion. It has to come before the loop,
    // which reads the number of children once.
    if (NiStatus status = ExpandPending(renderer, node))
        return status;

    for (size_t i = node.children.size(); i-- > 0;) {
        NiPrimitive* child = node.children[i];
        if (!child || Ignores(query, *child))
            continue;
        if (NiStatus failure = NiPrimEnsureActive(renderer, *child)) {
            if (NiStatus stop = NiReport(renderer, failure))
                return stop;
            // The slot is cleared, not removed, so the indices still to come hold and later rays
            // skip it.
            node.children[i] = nullptr;
            continue;
        }
        // The best distance so far becomes the child's limit: after a hit at 12, the remaining
        // children are asked for something nearer than 12.
        NiRayQuery inner = {query.ray, query.flags, node.extent, nearest ? nearest->t : query.maxDistance};
        NiHit hit;
        if (NiStatus status = NiRayToleranceScale(renderer, *child, query.ray, inner.tolerance, query.flags))
            return status;
        if (NiStatus status = child->primClass->Intersect(environment, *child, inner, hit))
            return status;
        if (hit && (!nearest || hit->t < nearest->t))
            nearest = hit;
    }
    return NI_OK;
}

NiStatus Print(NiPrimitive& primitive)
{
    const auto& node = primitive.DataAs<NiBoxNodeData>();
    const auto& [min, max] = node.bound.box;
    if (node.bound.kind == NiBoundKind::Infinite)
        fputs("bBox: infinite extent kids:\n", stderr);
    else if (node.bound.kind == NiBoundKind::Box)
        fprintf(stderr, "bBox: min %.1f %.1f %.1f max %.1f %.1f %.1f kids:\n", min.x, min.y, min.z, max.x, max.y,
                max.z);
    else if (node.bound.kind == NiBoundKind::Sphere)
        fprintf(stderr, "bBox: pos %f %f %f rad %f\n", min.x, min.y, min.z, node.bound.Radius());
    else
        fputs("bBox: unknown bound type!!\n", stderr);
    if (std::ranges::any_of(node.pending, [](NiPrimitive* each) { return !each->Has(PRIM_EXPANDED); }))
        fputs("Some unexpanded eles\n", stderr);
    return ForEachChild(
        primitive, [](NiPrimitive& child, void*) { return child.primClass->Print(child); }, nullptr);
}

} // namespace

constinit const NiPrimClass kNiBoxNodeClass = {
    .id = CLASS_BOX_NODE,
    .Intersect = Intersect,
    .Traverse = NiAnswer<NI_OK>,
    .AddChild = AddChild,
    .ForEachChild = ForEachChild,
    .NewData = NiNewData<NiBoxNodeData>,
    .FreeData = NiFreeData<NiBoxNodeData>,
    .Print = Print,
    .Activate = Activate,
};

// The node's bound must already enclose the container, because Intersect tests the box before it
// expands anything.
NiStatus NiBoxNodeAddPending(NiPrimitive& node, NiPrimitive& container)
{
    return node.DataAs<NiBoxNodeData>().pending.Append(&container) ? NI_OK : NO_MEMORY;
}
