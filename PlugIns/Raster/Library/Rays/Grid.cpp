/*
 * Gathers primitives as padded box records and finds the nearest hit of a ray among them. AddChild
 * appends records and marks the cells as outdated, Activate prepares the children and the way into
 * the grid's space, and the first ray after a change builds the cells. A Search then walks the
 * cells in the ray's order, and each nearer hit shortens the ray. Records refer to children by
 * index, so a child that fails is set to null and its slot stays.
 */
#include "PlugIns/Raster/Library/Rays/Grid.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/Containers.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

constexpr char kGridText[] = "SS Object\n";
constexpr size_t kFewNodes = 8;     // their boxes are tested sooner than the sub-cells on a ray's way are found
constexpr float kPadShare = 0.005f; // of a side plus 1: no rounding in the walk lets a ray slip past a box

// A side of 9 gets a pad of 0.05. The added 1 gives a flat box some thickness too: a side of 0
// gets 0.005.
NiVector PadOf(const NiBox& box)
{
    return (box.max - box.min + NiVector{1, 1, 1}) * kPadShare;
}

NiStatus NewData(NiContext& context, void*& data, const void* kind)
{
    if (kind && *static_cast<const NiGridKind*>(kind) != NiGridKind::Uniform)
        return FAILURE;
    return NiNewData<NiGrid>(context, data, nullptr);
}

// For the child that is about to be appended.
bool NiGridInsert(NiGrid& grid, uint32_t element, const NiBox& box)
{
    const NiVector pad = PadOf(box);
    // The first record replaces the box, since a union with the initial zero box would stretch the
    // grid to the origin.
    grid.box = grid.records.empty() ? box : NiBoxUnion(grid.box, box);
    // The union serves as a maximum for each axis: with 0.08 held and a new pad of 0.05, the
    // doubled 0.1 wins.
    grid.pad = NiBoxUnion({{}, grid.pad}, {{}, pad * 2}).max;
    grid.needsBuild = true;
    // The child's index is the present length of `children`, so its records must go in before the
    // child itself is appended.
    return grid.records.Append({NiBoxGrown(box, pad), uint32_t(grid.children.size()), element});
}

// Elements are numbered from 1, and NextElement overwrites the box for each of them. The box is
// passed by value so that the caller keeps the one for the whole child. On failure some records
// may already be in; the caller takes them out.
bool InsertRecords(NiGrid& grid, NiPrimitive& child, NiBox box)
{
    if (!child.HasElements())
        return NiGridInsert(grid, 0, box);
    for (uint32_t i = 0; child.primClass->NextElement(child, i, box); ++i)
        if (!NiGridInsert(grid, i + 1, box))
            return false;
    return true;
}

NiStatus AddChild(NiPrimitive& primitive, NiPrimitive& child, const NiBox*)
{
    auto& grid = primitive.DataAs<NiGrid>();
    NiRef<NiPrimitive> held = &child;
    if (!child.primClass->Intersect)
        return SPATIAL_SUBDIVIDE_ADD_ERROR;
    NiBound bound;
    NiBox box;
    if (NiStatus status = child.primClass->GetBounds(child, NiBoundKind::Box, bound))
        return status;
    if (NiStatus status = NiBoundToBox(bound, box))
        return status;

    const size_t recordsBefore = grid.records.size();
    if (InsertRecords(grid, child, box) && grid.children.Append({std::move(held), NiBoxGrown(box, PadOf(box))}))
        return NI_OK;
    // Records left behind would carry an index that the next child to be added takes over.
    while (grid.records.size() > recordsBefore)
        grid.records.RemoveLast();
    return NO_MEMORY;
}

NiStatus GetBounds(NiPrimitive& primitive, NiBoundKind wanted, NiBound& bound)
{
    return NiAnswerBox(primitive.DataAs<NiGrid>().box, wanted, bound);
}

NiStatus ForEachChild(NiPrimitive& primitive, NiChildProc visit, void* data)
{
    for (const NiGrid::Child& child : primitive.DataAs<NiGrid>().children)
        if (NiStatus status = child.primitive ? visit(*child.primitive, data) : NI_OK)
            return status;
    return NI_OK;
}

NiStatus Activate(NiRenderer& renderer, NiPrimitive& primitive, NiStateMatrices matrices)
{
    auto& grid = primitive.DataAs<NiGrid>();
    for (NiGrid::Child& child : grid.children) {
        if (!child.primitive)
            continue;
        // The camera-space flag reaches the children only if the grid itself has it.
        child.primitive->flags |= PRIM_IN_OBJECT_SPACE | (primitive.flags & PRIM_IN_CAMERA_SPACE);
        if (NiStatus failure = NiPrimEnsureActive(renderer, *child.primitive)) {
            if (NiStatus stop = NiReport(renderer, failure))
                return stop;
            child.primitive = nullptr;
        }
    }
    // A matrix without an inverse leaves the previous one in place.
    grid.inverse = NiMatInvert(matrices.transform).value_or(grid.inverse);
    grid.scale = NiBoxExtent(NiXformBox(matrices.transform, NiBoxGrown(grid.box, grid.pad)));
    return NI_OK;
}

NiStatus Traverse(NiRenderer& renderer, NiPrimitive& primitive)
{
    // A child that the renderer refuses is reported, and the loop goes on unless NiReport asks to
    // stop.
    for (const NiGrid::Child& child : primitive.DataAs<NiGrid>().children)
        if (child.primitive)
            if (NiStatus stop = NiReport(renderer, renderer.AddPrimitive(*child.primitive, &child.box)))
                return stop;
    return NI_OK;
}

// The search for the nearest hit of one ray. In the grid's space its direction is not normalized, so that distances
// along it are those of the camera's space.
class Search {
public:
    Search(NiShadeEnv& environment, NiGrid& grid, const NiRayQuery& query, NiHit& nearest)
        : environment(environment),
          grid(grid),
          query(query),
          nearest(nearest),
          ray(NiXformPoint(grid.inverse, query.ray.origin), NiXformDir(grid.inverse, query.ray.direction))
    {
        // A distance of 0 means no limit, so only the others can shorten the ray; with 50 and 0 it
        // ends at 50 at the latest.
        for (float distance : {query.maxDistance, query.ray.maxDistance})
            if (distance != 0)
                ray.leave = std::min(ray.leave, distance);
    }

    NiStatus Through(const NiGridCells& cells)
    {
        NiGridWalk walk(cells, ray);
        // The limit is read afresh for each cell, so a hit found in one cell ends the walk before
        // cells that begin beyond it. A nested grid shortens the same ray.
        while (const NiGridCell* cell = walk.NiGridNextCell(ray.leave))
            if (NiStatus status = cell->nested ? Through(*cell->nested) : Among(cells.NodesOf(*cell), walk))
                return status;
        return NI_OK;
    }

private:
    NiStatus Among(std::span<NiGridNode> nodes, const NiGridWalk& walk)
    {
        // With few nodes all bits are set, and the overlap test below does the sorting out alone.
        const NiSubCellMask passed = nodes.size() > kFewNodes ? walk.PassageMask() : ~NiSubCellMask(0);
        const NiBox window = walk.Passage().Box();
        NiGridNode* winner = nodes.data();
        for (NiGridNode& node : nodes) {
            if (!(node.mask & passed))
                continue;
            NiGridRecord& record = grid.records[node.record];
            // A record can lie in several cells. If this ray missed it in an earlier one it is
            // skipped, which holds because the limit only shrinks during a search. An id
            // overwritten by another ray merely costs a repeated test.
            if (record.mailbox == query.ray.id || !NiBoxesOverlap(record.box, window))
                continue;
            NiHit hit;
            if (NiStatus status = Test(record, hit))
                return status;
            if (!hit) {
                record.mailbox = query.ray.id;
            } else if (!nearest || hit->t < nearest->t) {
                nearest = hit;
                ray.leave = hit->t;
                winner = &node;
            }
        }
        // With C the winner, A B C D becomes C A B D. Without a winner the range is a single node
        // and nothing moves. It waits until the loop is done, as it reorders what the loop runs
        // over.
        std::rotate(nodes.data(), winner, winner + 1); // the next ray is likely to hit it too
        return NI_OK;
    }

    NiStatus Test(const NiGridRecord& record, NiHit& hit)
    {
        NiRenderer& renderer = *environment.renderer;
        NiPrimitive* child = grid.children[record.child].primitive;
        if (!child || ((query.flags & RAY_SHADOW) && child->Has(PRIM_CASTS_NO_SHADOW)))
            return NI_OK;
        // The child gets the original ray, not the one in the grid's space; both measure the same
        // distances, so the limit fits either.
        NiRayQuery inner = {query.ray, query.flags, grid.scale, nearest ? nearest->t : query.maxDistance,
                            record.element};
        if (NiStatus status = NiRayToleranceScale(renderer, *child, query.ray, inner.tolerance, query.flags))
            return status;
        // This catches children added after the grid was activated.
        if (NiStatus failure = NiPrimEnsureActive(renderer, *child))
            return NiReport(renderer, failure);
        return NiReport(renderer, child->primClass->Intersect(environment, *child, inner, hit), PRIMITIVE_ERROR);
    }

    NiShadeEnv& environment;
    NiGrid& grid;
    const NiRayQuery& query;
    NiHit& nearest;
    NiRaySegment ray; // ends at the nearest hit so far
};

NiStatus Intersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit)
{
    auto& grid = primitive.DataAs<NiGrid>();
    if (!(query.flags & RAY_NEAREST))
        return NOT_SUPPORTED;
    if (grid.records.empty())
        return NI_OK;
    // The box is grown by twice the largest pad, so that every padded record lies within the
    // cells. If memory runs out, `needsBuild` stays set and the next ray tries again.
    if (grid.needsBuild &&
        !grid.cells.Build({grid.records.data(), grid.records.size()}, NiBoxGrown(grid.box, grid.pad)))
        return NO_MEMORY;
    grid.needsBuild = false;
    return Search(environment, grid, query, hit).Through(grid.cells);
}

} // namespace

constinit const NiPrimClass kNiGridClass = {
    .id = CLASS_GRID,
    .Intersect = Intersect,
    .GetBounds = GetBounds,
    .Traverse = Traverse,
    .AddChild = AddChild,
    .ForEachChild = ForEachChild,
    .NewData = NewData,
    .FreeData = NiFreeData<NiGrid>,
    .Print = NiPrintText<kGridText>,
    .Activate = Activate,
};
