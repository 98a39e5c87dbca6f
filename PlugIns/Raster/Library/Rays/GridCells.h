#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Rays/RaySegment.h"

#include <array>

// A primitive of a grid, or one element of it.
struct NiGridRecord {
    NiBox box;            // with its pad
    uint32_t child;       // of the grid
    uint32_t element;     // from 1; 0 for the whole primitive
    int64_t mailbox = -1; // the id of the last ray that missed it
};

// A cell has 4 x 4 x 4 sub-cells; (x, y, z) is bit z * 16 + y * 4 + x.
using NiSubCellMask = uint64_t;

struct NiGridNode {
    NiSubCellMask mask; // those that the record's box touches
    uint32_t record;
};

class NiGridCells;

struct NiGridCell {
    NiBox box; // of its records, as far as they lie in it
    uint32_t firstNode = 0;
    uint32_t nodeCount = 0;
    NiOwned<NiGridCells> nested; // of a crowded cell
};

// Space cut into equal cells, about as many as there are records.
class NiGridCells {
public:
    static constexpr uint32_t kSplitThreshold = 200; // a cell with more records gets cells of its own

    // False without memory.
    bool Build(std::span<const NiGridRecord> records, const NiBox& box);

    const std::array<int, 3>& Resolution() const { return resolution; }
    std::span<const NiGridCell> Cells() const { return {cells.data(), cells.size()}; }
    std::span<NiGridNode> NodesOf(const NiGridCell& cell) const { return {&nodes[cell.firstNode], cell.nodeCount}; }

private:
    friend class NiGridWalk;
    using Index = std::array<int, 3>;

    bool Fill(std::span<const NiGridRecord> records, std::span<const NiGridNode> members, const NiBox& box);
    bool Nest(std::span<const NiGridRecord> records);
    void Divide(const NiBox& box, size_t recordCount);
    template<class Visit>
    void ForEachCell(const NiBox& box, Visit visit);
    Index IndexOf(const NiVector& point) const;
    NiBox BoxOf(const Index& index) const;
    NiGridCell& At(const Index& index) const
    {
        return cells[(size_t(index[2]) * resolution[1] + index[1]) * resolution[0] + index[0]];
    }
    int QuarterOf(float value, const NiBox& cellBox, int axis) const;
    NiSubCellMask MaskOf(const NiBox& recordBox, const NiBox& cellBox) const;

    NiBox box = {};
    Index resolution = {};
    NiVector cellSize = {}, inverseCellSize = {};
    NiArray<NiGridCell> cells; // x runs fastest
    NiArray<NiGridNode> nodes;
};

// The way of one ray through the cells.
class NiGridWalk {
public:
    NiGridWalk(const NiGridCells& grid, const NiRaySegment& ray);

    // The next cell in which the ray may meet something nearer than `limit`, or null.
    const NiGridCell* NiGridNextCell(float limit);
    // The ray within that cell's box, and the sub-cells that it passes there.
    const NiRaySegment& Passage() const { return passage; }
    NiSubCellMask PassageMask() const;

private:
    float BoundaryAhead(int axis) const;
    void Step();

    const NiGridCells& grid;
    NiRaySegment ray; // from the cell ahead on
    NiRaySegment passage;
    NiGridCells::Index ahead = {}, current = {};
    float boundaries[3] = {}; // where the ray leaves the cell ahead, by axis
    bool finished;
};
