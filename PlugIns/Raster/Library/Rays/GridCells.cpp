/*
 * Sorts records into equal cells and leads a ray through them from near to far. Build fills the
 * cells, then gives each crowded one a grid of its own; that inner grid is only filled, so nesting
 * goes one level deep. A NiGridWalk keeps the cell ahead and the cell last returned apart, and
 * PassageMask speaks of the latter, so it needs a successful NiGridNextCell before it.
 */
#include "PlugIns/Raster/Library/Rays/GridCells.h"

#include "PlugIns/Raster/Library/Core/Numbers.h"

namespace {

constexpr int kAxes = 3;
constexpr int kQuarters = 4;
constexpr float kNever = std::numeric_limits<float>::infinity();

// Sub-cell (1, 2, 3) is bit 57.
constexpr NiSubCellMask SubCellBit(int x, int y, int z)
{
    return NiSubCellMask(1) << ((z * kQuarters + y) * kQuarters + x);
}

// Also for what is no number.
int ClampedIndex(float position, int count)
{
    // The limit is applied before the conversion, since a float too large for an int has no
    // defined result. With a count of 4, 5.7 gives 3 and -2 gives 0.
    return position > 0 ? int(std::min(position, float(count - 1))) : 0;
}

// Unions of single points yield the larger minimum and the smaller maximum: 0 to 5 and 3 to 9 give
// 3 to 5.
NiBox Intersection(const NiBox& a, const NiBox& b)
{
    return {NiBoxUnion({a.min, a.min}, {b.min, b.min}).max, NiBoxUnion({a.max, a.max}, {b.max, b.max}).min};
}

} // namespace

bool NiGridCells::Build(std::span<const NiGridRecord> records, const NiBox& gridBox)
{
    NiArray<NiGridNode> all;
    if (!all.Resize(records.size()))
        return false;
    // Fill reads only the record index of its members, so the masks need no value here.
    for (uint32_t i = 0; i < all.size(); ++i)
        all[i].record = i;
    return Fill(records, {all.data(), all.size()}, gridBox) && Nest(records);
}

void NiGridCells::Divide(const NiBox& gridBox, size_t recordCount)
{
    box = gridBox;
    const NiVector extent = box.max - box.min;
    const float longest = std::max({extent.x, extent.y, extent.z});
    const float perSide = float(std::cbrt(double(recordCount)));
    for (int axis = 0; axis < kAxes; ++axis) {
        // The longest side gets about the cube root of the count, the others their share. For 100
        // records in a box of 10 x 5 x 1 the root is 4.64, which makes 5 x 3 x 1 cells.
        resolution[axis] = std::max(1, NiTruncate<int>(extent[axis] / longest * perSide + 1));
        cellSize[axis] = extent[axis] / resolution[axis];
        // On a flat axis the inverse is 0, so every position falls into its only cell.
        inverseCellSize[axis] = cellSize[axis] > 0 ? 1 / cellSize[axis] : 0;
    }
}

template<class Visit>
void NiGridCells::ForEachCell(const NiBox& touched, Visit visit)
{
    // Both ends are clamped and included, so a box that reaches out of the grid is entered in the
    // cells at its edge.
    const Index first = IndexOf(touched.min), last = IndexOf(touched.max);
    for (int z = first[2]; z <= last[2]; ++z)
        for (int y = first[1]; y <= last[1]; ++y)
            for (int x = first[0]; x <= last[0]; ++x)
                visit(Index{x, y, z});
}

// Counts first, so that the nodes of a cell lie side by side.
bool NiGridCells::Fill(std::span<const NiGridRecord> records, std::span<const NiGridNode> members, const NiBox& gridBox)
{
    Divide(gridBox, members.size());
    cells.Clear();
    if (!cells.Resize(size_t(resolution[0]) * resolution[1] * resolution[2]))
        return false;
    for (const NiGridNode& member : members)
        ForEachCell(records[member.record].box, [&](const Index& index) { ++At(index).nodeCount; });
    // Counts of 2, 0 and 3 become first nodes 0, 2 and 2. The count returns to 0 because the
    // second pass uses it as the place for the next node.
    size_t total = 0;
    for (NiGridCell& cell : cells) {
        cell.firstNode = uint32_t(total);
        total += std::exchange(cell.nodeCount, 0);
    }
    if (total > UINT32_MAX || !nodes.Resize(total))
        return false;

    for (const NiGridNode& member : members) {
        const NiBox& recordBox = records[member.record].box;
        ForEachCell(recordBox, [&](const Index& index) {
            NiGridCell& cell = At(index);
            const NiBox own = BoxOf(index), part = Intersection(recordBox, own);
            // The first part replaces the cell's box; later ones widen it. It may stay smaller
            // than the cell, which lets the walk skip rays that pass beside the contents.
            cell.box = cell.nodeCount ? NiBoxUnion(cell.box, part) : part;
            nodes[cell.firstNode + cell.nodeCount++] = {MaskOf(recordBox, own), member.record};
        });
    }
    return true;
}

bool NiGridCells::Nest(std::span<const NiGridRecord> records)
{
    for (NiGridCell& cell : cells) {
        // Exactly 200 nodes still stay in one list. A split cell keeps its own nodes, as the walk
        // takes a count of 0 for an empty cell.
        if (cell.nodeCount <= kSplitThreshold)
            continue;
        cell.nested.reset(NiNew<NiGridCells>());
        if (!cell.nested || !cell.nested->Fill(records, NodesOf(cell), cell.box))
            return false;
    }
    return true;
}

NiGridCells::Index NiGridCells::IndexOf(const NiVector& point) const
{
    const auto along = [&](int axis) {
        return ClampedIndex((point[axis] - box.min[axis]) * inverseCellSize[axis], resolution[axis]);
    };
    return {along(0), along(1), along(2)};
}

NiBox NiGridCells::BoxOf(const Index& index) const
{
    const auto corner = [&](int step) {
        return box.min +
               NiVector{(index[0] + step) * cellSize.x, (index[1] + step) * cellSize.y, (index[2] + step) * cellSize.z};
    };
    return {corner(0), corner(1)};
}

int NiGridCells::QuarterOf(float value, const NiBox& cellBox, int axis) const
{
    return ClampedIndex((value - cellBox.min[axis]) * inverseCellSize[axis] * kQuarters, kQuarters);
}

NiSubCellMask NiGridCells::MaskOf(const NiBox& recordBox, const NiBox& cellBox) const
{
    // A run of bits for each axis; their product sets every combination.
    const auto run = [&](int axis, int stride) {
        NiSubCellMask bits = 0;
        const int last = QuarterOf(recordBox.max[axis], cellBox, axis);
        for (int i = QuarterOf(recordBox.min[axis], cellBox, axis); i <= last; ++i)
            bits |= NiSubCellMask(1) << (i * stride);
        return bits;
    };
    // The strides 1, 4 and 16 keep the runs from carrying into each other. Quarters 1 to 2 in x, 0
    // to 1 in y and 3 in z set bits 49, 50, 53 and 54.
    return run(0, 1) * run(1, kQuarters) * run(2, kQuarters * kQuarters);
}

NiGridWalk::NiGridWalk(const NiGridCells& grid, const NiRaySegment& whole) : grid(grid), ray(whole), passage(whole)
{
    // A ray without direction would never leave its cell, so its walk is over before it begins.
    finished = !(ray.MovesAlong(0) || ray.MovesAlong(1) || ray.MovesAlong(2)) || !ray.ClipTo(grid.box);
    if (finished)
        return;
    ahead = grid.IndexOf(ray.At(ray.enter));
    for (int axis = 0; axis < kAxes; ++axis)
        boundaries[axis] = BoundaryAhead(axis);
}

float NiGridWalk::BoundaryAhead(int axis) const
{
    if (!ray.MovesAlong(axis))
        return kNever;
    // With cells of size 2 from 0, a ray in cell 3 leaves at 8 going up and at 6 going down. Each
    // plane comes from the index, so rounding does not add up over many steps.
    const float plane = grid.box.min[axis] + (ahead[axis] + (ray.direction[axis] > 0)) * grid.cellSize[axis];
    return (plane - ray.origin[axis]) * ray.inverse[axis];
}

// Through a corner it steps along several axes at once.
void NiGridWalk::Step()
{
    ray.enter = std::min({boundaries[0], boundaries[1], boundaries[2]});
    // Written as a negation so that a boundary that is no number ends the walk as well.
    finished = !(ray.enter <= ray.leave);
    const auto stepAlong = [&](int axis) {
        if (boundaries[axis] > ray.enter)
            return;
        ahead[axis] += ray.direction[axis] > 0 ? 1 : -1;
        finished |= ahead[axis] < 0 || ahead[axis] >= grid.resolution[axis];
        boundaries[axis] = BoundaryAhead(axis);
    };
    stepAlong(0);
    stepAlong(1);
    stepAlong(2);
}

const NiGridCell* NiGridWalk::NiGridNextCell(float limit)
{
    while (!finished && ray.enter <= limit) {
        const NiGridCell& cell = grid.At(current = ahead);
        // The walk moves on before the cell is judged; `current` remembers the one that is
        // returned.
        Step();
        if (cell.nodeCount == 0)
            continue;
        // The previous cell narrowed the passage, so it is reset before the clip.
        passage.enter = 0;
        passage.leave = limit;
        if (passage.ClipTo(cell.box))
            return &cell;
    }
    return nullptr;
}

NiSubCellMask NiGridWalk::PassageMask() const
{
    const NiBox cellBox = grid.BoxOf(current);
    const NiVector start = passage.At(passage.enter);
    int quarter[kAxes], step[kAxes];
    float boundary[kAxes], stride[kAxes];
    const auto begin = [&](int axis) {
        const float size = grid.cellSize[axis] / kQuarters;
        quarter[axis] = grid.QuarterOf(start[axis], cellBox, axis);
        step[axis] = passage.direction[axis] > 0 ? 1 : -1;
        const float plane = cellBox.min[axis] + (quarter[axis] + (step[axis] > 0)) * size;
        boundary[axis] = passage.MovesAlong(axis) ? (plane - passage.origin[axis]) * passage.inverse[axis] : kNever;
        stride[axis] = size * std::abs(passage.inverse[axis]);
    };
    begin(0);
    begin(1);
    begin(2);

    for (NiSubCellMask mask = 0;;) {
        // The bit is set before the end is tested, so the sub-cell where the passage starts is
        // always included. Unlike Step, a tie between axes is resolved one axis at a time.
        mask |= SubCellBit(quarter[0], quarter[1], quarter[2]);
        const int nearer = boundary[1] <= boundary[0] ? 1 : 0;
        const int axis = boundary[2] <= boundary[nearer] ? 2 : nearer;
        quarter[axis] += step[axis];
        if (boundary[axis] > passage.leave || quarter[axis] < 0 || quarter[axis] >= kQuarters)
            return mask;
        boundary[axis] += stride[axis];
    }
}
