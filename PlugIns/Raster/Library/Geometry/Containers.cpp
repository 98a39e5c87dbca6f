/*
 * Defines three primitive classes that draw nothing themselves but give the renderer other
 * primitives when traversed. A list hands over its children, a marker asks the application for the
 * primitives of an object, and a lazy primitive runs its callback. Their GetBounds answers let a
 * caller judge them before that happens. A lazy primitive must be activated before it is
 * traversed, because its callback gets the matrices saved then.
 */
#include "PlugIns/Raster/Library/Geometry/Containers.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

#include <ranges>

namespace {

constexpr char kListText[] = "list prim\n";
constexpr char kMarkerText[] = "geom marker\n";
constexpr char kLazyText[] = "Lazy Object\n";

NiStatus ListAddChild(NiPrimitive& list, NiPrimitive& child, const NiBox* bound)
{
    // The box is copied, so the caller's need not outlive the call.
    const std::optional<NiBox> box = bound ? std::optional(*bound) : std::nullopt;
    return list.DataAs<NiListData>().nodes.Append({&child, box}) ? NI_OK : NO_MEMORY;
}

// Answers a box whatever kind is wanted. The first child that fails ends the search with its
// status and leaves `bound` as it was, so one child without a bound leaves the list without one.
NiStatus ListGetBounds(NiPrimitive& list, NiBoundKind, NiBound& bound)
{
    std::optional<NiBound> all;
    for (const auto& node : list.DataAs<NiListData>().nodes) {
        NiBound own = node.bound ? NiBound::OfBox(*node.bound) : NiBound();
        // A box given with the child takes precedence, and the child is then not asked.
        NiStatus status = node.bound ? NI_OK : node.child->primClass->GetBounds(*node.child, NiBoundKind::Box, own);
        if (!status && all)
            status = NiBoundUnion(*all, own, own, NiBoundKind::Box);
        if (status)
            return status;
        all = own;
    }
    // An empty list gets the default bound.
    bound = all.value_or(NiBound());
    return NI_OK;
}

NiStatus ListForEachChild(NiPrimitive& list, NiChildProc visit, void* data)
{
    for (const auto& node : list.DataAs<NiListData>().nodes)
        if (NiStatus status = visit(*node.child, data))
            return status;
    return NI_OK;
}

NiStatus ListTraverse(NiRenderer& renderer, NiPrimitive& list)
{
    for (const auto& node : std::views::reverse(list.DataAs<NiListData>().nodes)) {
        // The flag stays on the child after the traversal.
        node.child->flags |= PRIM_IN_OBJECT_SPACE;
        if (NiStatus status = renderer.AddPrimitive(*node.child, node.bound ? &*node.bound : nullptr))
            return status;
    }
    return NI_OK;
}

NiStatus MarkerGetBounds(NiPrimitive& marker, NiBoundKind wanted, NiBound& bound)
{
    const NiBound& own = marker.DataAs<NiMarkerData>().bound;
    if (own.kind == NiBoundKind::Infinite)
        return FAILURE;
    // The marker's own kind is not kept: a request for Own gets a box, converted if need be.
    return NiBoundConvert(own, bound, wanted == NiBoundKind::Own ? NiBoundKind::Box : wanted);
}

NiStatus MarkerTraverse(NiRenderer& renderer, NiPrimitive& marker)
{
    // Holds just while the application supplies primitives. The old value is put back before the
    // answer is looked at, so a refusal restores it too, and markers may be nested.
    const uint32_t before = std::exchange(renderer.partFlags, PRIM_IN_OBJECT_SPACE);
    const int32_t answer = renderer.supplyPrimitives(marker.DataAs<NiMarkerData>().object);
    renderer.partFlags = before;
    return answer == 0 ? NI_OK : TERMINATE;
}

NiStatus LazyGetBounds(NiPrimitive& lazy, NiBoundKind wanted, NiBound& bound)
{
    return NiAnswerBox(lazy.DataAs<NiLazyData>().box, wanted, bound);
}

NiStatus LazyActivate(NiRenderer&, NiPrimitive& lazy, NiStateMatrices matrices)
{
    auto& data = lazy.DataAs<NiLazyData>();
    // Traverse is not given the matrices, so they are kept here for LazyTraverse.
    data.transform = matrices.transform;
    data.normalMatrix = matrices.normalMatrix;
    return NI_OK;
}

NiStatus LazyTraverse(NiRenderer& renderer, NiPrimitive& lazy)
{
    const auto& data = lazy.DataAs<NiLazyData>();
    return data.callback(renderer, data.data, {data.transform, data.normalMatrix});
}

} // namespace

constinit const NiPrimClass kNiListClass = {
    .id = CLASS_LIST,
    .GetBounds = ListGetBounds,
    .Traverse = ListTraverse,
    .AddChild = ListAddChild,
    .ForEachChild = ListForEachChild,
    .NewData = NiNewData<NiListData>,
    .FreeData = NiFreeData<NiListData>,
    .Print = NiPrintText<kListText>,
};

constinit const NiPrimClass kNiMarkerClass = {
    .id = CLASS_MARKER,
    .GetBounds = MarkerGetBounds,
    .Traverse = MarkerTraverse,
    .NewData = NiNewData<NiMarkerData>,
    .FreeData = NiFreeData<NiMarkerData>,
    .Print = NiPrintText<kMarkerText>,
};

constinit const NiPrimClass kNiLazyClass = {
    .id = CLASS_LAZY,
    .GetBounds = LazyGetBounds,
    .Traverse = LazyTraverse,
    .NewData = NiNewData<NiLazyData>,
    .FreeData = NiFreeData<NiLazyData>,
    .Print = NiPrintText<kLazyText>,
    .Activate = LazyActivate,
};

NiStatus NiMakeMarker(NiContext& context, void* object, const NiBound& bound, NiRef<NiPrimitive>& marker)
{
    // `marker` may be used only if this succeeds.
    const NiStatus status = NiPrimitiveMake(context, CLASS_MARKER, marker);
    if (!status)
        marker->DataAs<NiMarkerData>() = {object, bound};
    return status;
}
