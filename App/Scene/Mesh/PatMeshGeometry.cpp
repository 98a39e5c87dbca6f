/*
 * Evaluates a mesh and moves, bounds, reverses and compares its control points, patch by patch.
 * Patches hold their own points, so those on a common border exist twice and must be changed
 * alike. Parameters are those of the whole mesh and go to the chosen patch as they are.
 */
#include "App/Scene/Mesh/PatMesh.h"

#include <algorithm>

namespace {

// A second look at a mesh, in which u or v may run backwards.
struct MirroredMesh {
    const Vector3& ControlPoint(int32_t column, int32_t row, int a, int b) const
    {
        // Both the patch and the place in it must turn: in 4 columns, point 0 of column 0 becomes
        // the last point of column 3.
        constexpr int kLast = BezierPatch::kOrder - 1;
        const BezierPatch& patch = *mesh.PatchSlotClamped(backwardsInU ? mesh.columns - 1 - column : column,
                                                          backwardsInV ? mesh.rows - 1 - row : row);
        return patch.ControlPoint(backwardsInU ? kLast - a : a, backwardsInV ? kLast - b : b);
    }

    const PatMesh& mesh;
    bool backwardsInU;
    bool backwardsInV;
};

bool HaveSamePoints(const PatMesh& mesh, const MirroredMesh& other)
{
    for (int32_t i = 0; i < mesh.patchCount; i++)
        for (int a = 0; a < BezierPatch::kOrder; a++)
            for (int b = 0; b < BezierPatch::kOrder; b++)
                if (mesh.PatchSlot(i)->ControlPoint(a, b) !=
                    other.ControlPoint(i % mesh.columns, i / mesh.columns, a, b))
                    return false;
    return true;
}

} // namespace

Vector3 PatMesh::PointAt(double u, double v) const
{
    return PatchSlotAt(u, v)->Evaluate(u, v);
}

void PatMesh::TransformPoints(const Matrix4& matrix)
{
    for (BezierPatch* patch : Patches())
        patch->TransformPoints(matrix);
}

void PatMesh::TranslatePoints(const Vector3& vector)
{
    for (BezierPatch* patch : Patches())
        patch->TranslatePoints(vector);
}

BBox3D PatMesh::GetBounds() const
{
    // Starts from a real point, since zero would pull the origin into the box. Without patches,
    // both corners are the default vector.
    Vector3 low = patchCount > 0 ? patches[0]->controlPoints[0] : Vector3(), high = low;
    for (const BezierPatch* patch : Patches()) {
        for (const Vector3& point : patch->controlPoints) {
            low = ComponentMin(low, point);
            high = ComponentMax(high, point);
        }
    }
    return {low, high};
}

int PatMesh::ReverseOrientation()
{
    for (int32_t first = 0; first < patchCount; first += columns)
        std::reverse(patches.get() + first, patches.get() + first + columns);
    for (int32_t i = 0; i < patchCount; i++) {
        BezierPatch& patch = *patches[i];
        patch.Flip();
        patch.id = i;
        // The origin is the low corner of a cell, hence the 1: with an extent of 4, the cell from
        // 0 to 1 becomes that from 3 to 4.
        patch.paramOrigin.x = extentU - patch.paramOrigin.x - 1;
    }
    return 0;
}

bool PatMesh::HasSeamAt(PatchEdge edge) const
{
    // The first patch lies in column 0 and row 0, so what it has across U0 or V0 comes from the
    // far end of the grid.
    const BezierPatch* const neighbour = patchCount > 0 ? patches[0]->neighbours[edge] : nullptr;
    return neighbour && neighbour->id >= 0;
}

bool PatMesh::IsSameSurface(const PatMesh& other) const
{
    // Must come first, as HaveSamePoints uses the columns of one mesh to find places in both.
    if (columns != other.columns || rows != other.rows)
        return false;
    for (bool backwardsInU : {false, true})
        for (bool backwardsInV : {false, true})
            if (HaveSamePoints(*this, {other, backwardsInU, backwardsInV}))
                return true;
    return false;
}
