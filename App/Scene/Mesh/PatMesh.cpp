/*
 * Builds, copies and frees the grid of patches, and finds the slot for a place in it. New grids
 * come from SetGridSize with null slots, so a half-filled one can be deleted at any moment.
 * Patches are all made before they are linked, because a link may lead to one further on in the
 * array.
 */
#include "App/Scene/Mesh/PatMesh.h"

#include "App/Art/ObjectNames.h"
#include "App/PlanarMap/FaceRecordList.h"

#include <algorithm>
#include <limits>

namespace {

constexpr int32_t kOutside = -1;

// A column or a row, which may lie one step beyond the grid.
int32_t Wrap(int32_t index, int32_t count, bool closed)
{
    if (index >= 0 && index < count)
        return index;
    // With 4 columns, -1 becomes 3 and 4 becomes 0. With a single closed column both become 0, and
    // the patch is its own neighbour.
    return closed ? (index + count) % count : kOutside;
}

} // namespace

PatMesh::~PatMesh()
{
    DeletePatches();
    // The header merely declares this type; the include above completes it, so that its destructor
    // runs.
    delete regionCache;
}

void PatMesh::SetDefaultName(int number)
{
    SetName(DefaultObjectName(kNameOfPatchMesh, number).c_str());
}

PatMesh* PatMesh::CloneGeometry() const
{
    std::unique_ptr<PatMesh> copy(new PatMesh);
    if (!copy || copy->SetGridSize(columns, rows))
        return nullptr;
    for (int32_t i = 0; i < patchCount; i++)
        if (!(copy->patches[i] = patches[i]->Clone()))
            return nullptr;
    for (BezierPatch* patch : copy->Patches())
        patch->RelinkNeighbours(patchCount, copy->patches.get());
    CopySettingsTo(*copy);
    copy->extentU = extentU;
    copy->extentV = extentV;
    copy->iterIndex = iterIndex;
    return copy.release();
}

void PatMesh::DeletePatches()
{
    // Must come before the count is zeroed, as Patches() takes its length from it.
    for (BezierPatch* patch : Patches())
        delete patch;
    patches.reset();
    columns = rows = patchCount = 0;
}

int PatMesh::SetGridSize(int32_t columnCount, int32_t rowCount)
{
    DeletePatches();
    const int64_t count = int64_t{columnCount} * rowCount;
    // Two negative numbers have a positive product, so both are tested themselves. The product has
    // 64 bits because 70000 x 70000 would overflow an int32_t.
    if (columnCount < 0 || rowCount < 0 || count > std::numeric_limits<int32_t>::max())
        return 1;
    if (count > 0 && !(patches = AllocateArray<BezierPatch*>(static_cast<std::size_t>(count))))
        return 1;
    std::fill_n(patches.get(), count, nullptr);
    columns = columnCount;
    rows = rowCount;
    patchCount = static_cast<int32_t>(count);
    return 0;
}

int PatMesh::CreatePatches(int32_t columnCount, int32_t rowCount, bool closedInU, bool closedInV, uint32_t patchFlags)
{
    if (SetGridSize(columnCount, rowCount))
        return 1;
    for (int32_t i = 0; i < patchCount; i++) {
        if (!(patches[i] = BezierPatch::New())) {
            DeletePatches();
            return 1;
        }
    }
    const auto patchAt = [&](int32_t column, int32_t row) {
        column = Wrap(column, columns, closedInU);
        row = Wrap(row, rows, closedInV);
        return column == kOutside || row == kOutside ? nullptr : patches[row * columns + column];
    };
    // In an open grid of 4 x 3, patch 7 is at column 3, row 1. Its neighbours are 6 across U0, 11
    // across V1, 3 across V0 and null across U1; closed in u, the last would be 4.
    for (int32_t i = 0; i < patchCount; i++) {
        const int32_t column = i % columns, row = i / columns;
        BezierPatch& patch = *patches[i];
        patch.id = i;
        patch.flags = patchFlags;
        patch.paramOrigin = {static_cast<float>(column), static_cast<float>(row)};
        patch.neighbours[kEdgeU0] = patchAt(column - 1, row);
        patch.neighbours[kEdgeV1] = patchAt(column, row + 1);
        patch.neighbours[kEdgeU1] = patchAt(column + 1, row);
        patch.neighbours[kEdgeV0] = patchAt(column, row - 1);
    }
    extentU = static_cast<float>(columns);
    extentV = static_cast<float>(rows);
    return 0;
}

BezierPatch*& PatMesh::PatchSlotClamped(int32_t column, int32_t row) const
{
    return patches[std::clamp(row, 0, rows - 1) * columns + std::clamp(column, 0, columns - 1)];
}

BezierPatch*& PatMesh::PatchSlotAt(double u, double v) const
{
    const auto cellOf = [](double place, int32_t count) { // 0 for what is no number
        // With 4 columns, 2.7 gives 2, and 4.0 gives 3, so the far border belongs to the last
        // patch. The limit comes before the cast, which is undefined for a double too large for
        // the integer.
        return place >= 1 ? static_cast<int32_t>(std::min<double>(place, count - 1)) : 0;
    };
    return patches[cellOf(v, rows) * columns + cellOf(u, columns)];
}
