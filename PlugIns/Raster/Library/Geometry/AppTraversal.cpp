/*
 * Walks the application's tree of objects through its callbacks and hands each object to the
 * renderer. NiAppTraverse sets transform and state, adds geometry, calls the visitor and then lets
 * TraverseChildren call it again for every child, so a parent comes before its children. A reply
 * of Stop or Abort turns into TERMINATE, and a status other than 0 ends the walk on all levels.
 */
#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/Containers.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"

namespace {

bool Stops(NiReply reply)
{
    return reply == NiReply::Stop || reply == NiReply::Abort;
}

// Skips only in immediate mode with the scanline renderer. If the bound cannot be classified, the
// object counts as visible.
bool IsOutOfView(const NiRenderer& renderer, const NiMatrix& local, const NiBound& bound)
{
    NiScreenExtent extent;
    // The current state still has the transform from before this object, so the local one is
    // multiplied in here.
    return (renderer.options & OPTION_IMMEDIATE) && renderer.kind == NiRendererKind::Scanline &&
           !NiBoundClassify(*renderer.environment.viewBox, NiMatMultiply(local, renderer.currentState->transform),
                            bound, extent) &&
           extent.visibility == NiVisibility::Outside;
}

// Its polygons, if it has any, and whatever the supply callback will give for it.
NiStatus AddGeometry(NiRenderer& renderer, void* object, const NiBox* bound)
{
    const NiReply reply = renderer.app.geometry.HasGeometry(renderer.appData, object);
    if (Stops(reply))
        return TERMINATE;
    // Both sources are asked: an object without geometry of its own still goes to AddDeferred.
    if (NiStatus status = reply == NiReply::Done ? renderer.AddCallbackObject(object, bound) : NI_OK)
        return status;
    return renderer.AddDeferred(object, bound);
}

// Gathers all children before the first is visited, so the walk below a child never calls
// NextChild in the middle of this loop.
NiStatus CollectChildren(NiRenderer& renderer, void* object, NiArray<void*>& children)
{
    NiReply reply = renderer.app.HasChildren(renderer.appData, object);
    void* child = nullptr;
    // A child that cannot be stored ends the walk with NO_MEMORY if it is the first. Later ones go
    // to NiReport, and if that answers 0 the child is left out and the loop goes on.
    while (reply == NiReply::Done && (reply = renderer.app.NextChild(renderer.appData, object, child)) == NiReply::Done)
        if (!children.Append(child))
            if (NiStatus stop = children.empty() ? NO_MEMORY : NiReport(renderer, NO_MEMORY))
                return stop;
    return Stops(reply) ? TERMINATE : NI_OK;
}

NiStatus TraverseChildren(NiRenderer& renderer, void* object, NiStateProc visit, void* data)
{
    NiArray<void*> children;
    if (NiStatus status = CollectChildren(renderer, object, children))
        return status;
    for (void* child : children) {
        NiBox box = {};
        const NiReply reply = renderer.app.GetBound(renderer.appData, child, box);
        if (Stops(reply))
            return TERMINATE;
        // Null says that no bound is known; the zeroed box would claim a single point at the
        // origin.
        const NiBox* bound = reply == NiReply::None ? nullptr : &box;
        if (NiStatus status = NiAppTraverse(renderer, child, bound, NiTraversalState::Pushed, visit, data))
            return status;
    }
    return NI_OK;
}

} // namespace

NiStatus NiAppTraverse(NiRenderer& renderer, void* object, const NiBox* box, NiTraversalState where, NiStateProc visit,
                       void* data)
{
    NiMatrix local;
    const NiReply transformed = renderer.app.GetTransform(renderer.appData, object, local);
    if (Stops(transformed))
        return TERMINATE;
    // Drops whatever the callback may have written without answering Done.
    if (transformed != NiReply::Done)
        local = {};
    const NiBound bound = NiBoundOf(box);
    // Leaves before children are asked for, so the box has to enclose them too, or visible ones
    // vanish with their parent.
    if (IsOutOfView(renderer, local, bound))
        return NI_OK;

    // Each later step runs only while status is 0, so the first failure is the one returned.
    NiStatus status = where == NiTraversalState::Pushed ? renderer.PushState() : NI_OK;
    if (!status)
        status = renderer.SetTransform(local);
    if (!status)
        status = NiStateSetObject(renderer, object, box ? &bound : nullptr);
    if (!status)
        status = AddGeometry(renderer, object, box);
    // Comes after the object's own geometry and before its children, while currentState is still
    // this object's; visit may be null.
    if (!status && visit)
        status = visit(renderer, *renderer.currentState, data);
    if (!status)
        status = TraverseChildren(renderer, object, visit, data);
    return status ? status : renderer.PopState();
}
