/*
 * Copies, relinks, reverses, moves and measures a patch through its control points. Methods that
 * change those points clear kPatchCoeffsValid, so that the next evaluation rebuilds the
 * coefficients. That rebuild also calls UpdateEdgeFlags, which is const and can write because the
 * flags are mutable.
 */
#include "App/Scene/Mesh/BezierPatch.h"

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Rect2D.h"
#include "App/System/Flags.h"

#include <algorithm>

namespace {

bool IsPoint(const Bezier3D& curve)
{
    return curve.p1 == curve.p0 && curve.p2 == curve.p0 && curve.p3 == curve.p0;
}

// Null when there is none.
BezierPatch* FindPatch(int32_t id, int32_t count, BezierPatch* const* patches)
{
    // A patch stored in the slot of its id is found at once; the search serves arrays in another
    // order.
    if (id >= 0 && id < count && patches[id] && patches[id]->id == id)
        return patches[id];
    const auto found = std::find_if(patches, patches + count, [id](const BezierPatch* p) { return p && p->id == id; });
    return found != patches + count ? *found : nullptr;
}

} // namespace

BezierPatch* BezierPatch::Clone() const
{
    return new BezierPatch(*this);
}

// The ids are read through the old pointers, so the old neighbours must still exist. A neighbour
// without a match keeps its old pointer.
void BezierPatch::RelinkNeighbours(int32_t count, BezierPatch* const* patches)
{
    for (BezierPatch*& neighbour : neighbours)
        if (BezierPatch* const match = neighbour ? FindPatch(neighbour->id, count, patches) : nullptr)
            neighbour = match;
}

Bezier3D BezierPatch::Row(int row) const
{
    return {ControlPoint(row, 0), ControlPoint(row, 1), ControlPoint(row, 2), ControlPoint(row, 3)};
}

Bezier3D BezierPatch::Column(int column) const
{
    return {ControlPoint(0, column), ControlPoint(1, column), ControlPoint(2, column), ControlPoint(3, column)};
}

Bezier3D BezierPatch::Edge(PatchEdge edge) const
{
    // For example, kEdgeV1 gives Column(3), the curve t = 1.
    const int index = edge == kEdgeU0 || edge == kEdgeV0 ? 0 : kOrder - 1;
    return edge == kEdgeU0 || edge == kEdgeU1 ? Row(index) : Column(index);
}

void BezierPatch::Flip()
{
    for (int column = 0; column < kOrder; column++) {
        std::swap(ControlPoint(0, column), ControlPoint(3, column));
        std::swap(ControlPoint(1, column), ControlPoint(2, column));
    }
    std::swap(neighbours[kEdgeU0], neighbours[kEdgeU1]);
    // Saved first, because the next line overwrites that flag. The two column edges keep their
    // neighbours and smooth flags, since only s is reversed. The collapsed flags need no swap:
    // they are found anew with the coefficients.
    const bool startedSmooth = flags & kPatchEdgeSmooth0;
    SetFlag(flags, kPatchEdgeSmooth0, flags & kPatchEdgeSmooth2);
    SetFlag(flags, kPatchEdgeSmooth2, startedSmooth);
    flags &= ~kPatchCoeffsValid;
}

void BezierPatch::TransformPoints(const Matrix4& matrix)
{
    for (Vector3& point : controlPoints)
        point = TransformPoint3(point, matrix);
    flags &= ~kPatchCoeffsValid;
}

void BezierPatch::TranslatePoints(const Vector3& vector)
{
    for (Vector3& point : controlPoints)
        point += vector;
    flags &= ~kPatchCoeffsValid;
}

// A Bezier surface lies within the hull of its control points, so the box encloses the patch but
// may be larger than it.
void BezierPatch::GetBounds(BBox3D& box) const
{
    box.SetPoint(controlPoints[0]);
    for (const Vector3& point : controlPoints)
        box.Extend(point);
}

void BezierPatch::AddParamCell(Rect2D& rect) const
{
    rect.Extend(paramOrigin);
    rect.Extend(paramOrigin + Point2D(1, 1));
}

void BezierPatch::UpdateEdgeFlags() const
{
    for (PatchEdge edge : kPatchEdges)
        SetFlag(flags, PatchEdgeFlag(kPatchEdgeCollapsed0, edge), IsPoint(Edge(edge)));
}
