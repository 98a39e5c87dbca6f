/*
 * Builds the swept surfaces of a revolution and the flat rings that lie across its axis.
 * RevolvePiece sorts each piece of a profile: one along the axis yields nothing, a level straight
 * one a flat ring, any other a mesh of Bezier patches. Flat rings and end caps share NewRing,
 * which draws the outer rim and returns along the inner one. Every result is handed to `solid`, as
 * a side or as a cap.
 */
#include "App/Scene/Solids/Revolution/Revolution.h"
#include "App/System/Flags.h"

namespace {

void FrameFacingDown(Region3D& face)
{
    // The face is level, so the lowest y of its box is the height of all three frame points.
    const BBox3D box = face.GetBounds();
    face.SetFrame({box.min.x, box.min.y, box.max.z}, box.min, {box.max.x, box.min.y, box.max.z});
}

} // namespace

void Revolution::RevolvePiece(const Path2D& contour, const ContourPiece& piece)
{
    const Point2D &from = contour.GetAnchor(piece.first), &to = contour.GetAnchor(piece.first + piece.count);
    // Exact comparison works because SnapToAxis and the cutting in SplitAtAxis store axisX itself
    // in the ends they move.
    if (piece.straight && from.x == axisX && to.x == axisX)
        return;
    if (piece.straight && from.y == to.y)
        BuildFlatRing(from, to, piece);
    else
        RevolveRun(contour, piece);
}

// u goes around the axis, v along the profile.
void Revolution::RevolveRun(const Path2D& contour, const ContourPiece& run)
{
    auto mesh = std::make_unique<PatMesh>();
    mesh->CreatePatches(arcTable.Count(), run.count, IsFullTurn(), run.isLoop, SmoothPatchFlags(run, kEdgeV0));
    mesh->flags |= kSurfaceMapRevolved | SmoothSurfaceFlags(run, kEdgeV0);
    SetFlag(mesh->flags, kSurfaceStraightAlongV, run.straight);
    for (BezierPatch* patch : mesh->Patches()) {
        // Patches are numbered around the axis first, then along the profile. With 4 arcs, patch 6
        // is arc 2 of the run's second segment.
        const int32_t arc = patch->id % arcTable.Count();
        const int32_t segment = run.first + patch->id / arcTable.Count();
        const Bezier2D curve = CubicOf(contour, segment);
        SetControlPoints(
            *patch, [&](int row, int column) { return arcTable.RevolvePoint(ControlPoint(curve, column), arc, row); });
        SetFlag(patch->flags, kPatchStraightV, run.straight);
        SetFlag(patch->flags, kPatchCreaseEdges, contour.segments[segment]->flags & kSegBulge);
    }
    solid.AddSide(std::move(mesh));
}

// A profile that runs away from the axis is the underside of the solid.
void Revolution::BuildFlatRing(const Point2D& from, const Point2D& to, const ContourPiece& piece)
{
    const Rim first{from, piece.smoothStart}, last{to, piece.smoothEnd};
    // With the axis at 0, a step from x = 2 to x = 5 is an underside with its outer rim at 5; from
    // 5 to 2 it is a top, and the ring is reversed to face up.
    if (std::fabs(from.x - axisX) < std::fabs(to.x - axisX)) {
        std::unique_ptr<Region3D> ring = NewRing(last, first);
        FrameFacingDown(*ring);
        solid.AddSide(std::move(ring));
        return;
    }
    std::unique_ptr<Region3D> ring = Reversed(*NewRing(first, last));
    const BBox3D box = ring->GetBounds();
    ring->SetFrame({box.max.x, box.min.y, box.min.z}, box.min, box.max);
    solid.AddSide(std::move(ring));
}

void Revolution::BuildEndCap(const Point2D& end, bool facesUp)
{
    if (end.x == axisX)
        return;
    // The inner rim lies on the axis, so the ring becomes a full disc, or a sector for a partial
    // turn.
    std::unique_ptr<Region3D> cap = NewRing({end, false}, {{axisX, end.y}, false});
    if (facesUp) {
        cap = Reversed(*cap);
        const BBox3D box = cap->GetBounds();
        cap->SetFrame(box.min, {box.min.x, box.min.y, box.max.z}, {box.max.x, box.min.y, box.min.z});
    } else {
        FrameFacingDown(*cap);
    }
    solid.AddCap(std::move(cap));
}

std::unique_ptr<Region3D> Revolution::NewRing(const Rim& outer, const Rim& inner) const
{
    auto ring = std::make_unique<Region3D>(arcTable.AtStart(outer.point));
    Path3D& outline = ring->outline;
    arcTable.AppendArcKnots(outline, outer.point, outer.smooth);

    Path3D innerArc(arcTable.AtStart(inner.point)); // on the axis it stays a point
    arcTable.AppendArcKnots(innerArc, inner.point, inner.smooth);
    const std::unique_ptr<Path3D> wayBack(innerArc.Reversed());
    // A partial turn joins both rims into one outline. In a full turn each rim closes on itself,
    // so the inner one becomes a hole, unless it has shrunk to a point on the axis.
    if (!IsFullTurn()) {
        outline.AppendPath(*wayBack);
        outline.AppendLine(outline.start);
    } else if (inner.point.x != axisX) {
        AddEmptyHole(*ring, {}).TakeKnots(*wayBack);
    }
    return ring;
}
