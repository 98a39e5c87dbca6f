/*
 * Turns a patch into a short list of Bézier curves, and uses such lists to draw it, to mark its
 * points and to test it against a point or a rectangle on the page. With `skipShared`, an edge
 * that two patches have in common is left to one of them. The hit tests skip in this way too, so
 * whoever asks about a whole mesh must go through all its patches.
 */
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Paths/CurveInView.h"
#include "App/Scene/ScenePreferences.h"
#include "App/System/BusyTicker.h"

#include <algorithm>

namespace {

constexpr double kInnerLines[] = {1.0 / 3, 2.0 / 3};

// Curves of a patch's wireframe, in the order of drawing.
class Wires {
public:
    explicit Wires(const BezierPatch& patch) : patch(patch) {}

    Wires& AddBorders(bool skipShared)
    {
        // The neighbour across V1 or U1 has the same curve as its own V0 or U0, which isn't
        // skipped. So a shared edge comes up once, even across the seam of a closed mesh.
        for (PatchEdge edge : kPatchEdges) {
            const bool belongsToNeighbour = (edge == kEdgeV1 || edge == kEdgeU1) && patch.neighbours[edge];
            if (!(skipShared && belongsToNeighbour))
                curves[count++] = patch.Edge(edge);
        }
        return *this;
    }

    Wires& AddInnerLines()
    {
        if (!ShowsInnerPatchLines())
            return *this;
        if (!(patch.flags & kPatchStraightV))
            for (double t : kInnerLines)
                curves[count++] = patch.IsoCurveV(static_cast<float>(patch.paramOrigin.y + t), nullptr);
        for (double s : kInnerLines)
            curves[count++] = patch.IsoCurveU(static_cast<float>(patch.paramOrigin.x + s), nullptr);
        return *this;
    }

    const Bezier3D* begin() const { return curves; }
    const Bezier3D* end() const { return curves + count; }

private:
    const BezierPatch& patch;
    // Room for 4 borders and 2 + 2 inner lines, 8 in all. Nothing checks the count, so neither Add
    // method may run twice on one object.
    Bezier3D curves[kPatchEdgeCount + 2 * std::size(kInnerLines)];
    int count = 0;
};

Wires Wireframe(const BezierPatch& patch, bool skipShared)
{
    return Wires(patch).AddBorders(skipShared).AddInnerLines();
}

bool CurveMeetsRect(const Camera& camera, const Bezier3D& curve, const Rect2D& rect)
{
    Bezier3D pieces[4];
    const int count = SplitForProjection(curve, camera.IsPerspective(), pieces);
    return std::any_of(pieces, pieces + count,
                       [&](const Bezier3D& piece) { return rect.BezierHits(OnPage(camera, piece)); });
}

} // namespace

void BezierPatch::DrawWireframe(CameraMapping& mapping, bool skipShared) const
{
    for (const Bezier3D& curve : Wireframe(*this, skipShared))
        mapping.DrawCurve3D(curve);
}

int BezierPatch::DrawMarks(CameraMapping& mapping, bool locked) const
{
    if (const int stop = BusyTickerPoll())
        return stop;
    DrawPointMark(mapping, ControlPoint(0, 0), locked);
    DrawPointMark(mapping, ControlPoint(0, 3), locked);
    // With a neighbour there, the corner is marked from the other side: as (3, 0) of that patch,
    // or as (0, 0) of the one diagonally across.
    if (!neighbours[kEdgeV1])
        DrawPointMark(mapping, ControlPoint(3, 3), locked);
    if (!neighbours[kEdgeU1])
        DrawPointMark(mapping, ControlPoint(3, 0), locked);

    // Needs a name: the loop runs over a reference to it, and before C++23 a temporary would be
    // gone by then.
    Wires inner(*this);
    for (const Bezier3D& curve : inner.AddInnerLines()) {
        DrawPointMark(mapping, curve.p0, locked);
        DrawPointMark(mapping, curve.p3, locked);
    }
    return 0;
}

bool BezierPatch::HitTest(const CameraMapping& mapping, const Point2D& pagePoint, Vector3& hitPoint) const
{
    // The first wire that is hit wins, in the order of drawing, not the nearest.
    return std::ranges::any_of(Wireframe(*this, true), [&](const Bezier3D& curve) {
        return HitTestCurve(mapping, curve, pagePoint, hitPoint);
    });
}

bool BezierPatch::IntersectsRect(const CameraMapping& mapping, const Rect2D& pageRect) const
{
    const Camera& camera = mapping.camera;
    for (int row : {0, 3})
        for (int column : {0, 3})
            if (pageRect.Contains(OnPage(camera, ControlPoint(row, column))))
                return true;
    return std::ranges::any_of(Wireframe(*this, true),
                               [&](const Bezier3D& curve) { return CurveMeetsRect(camera, curve, pageRect); });
}
