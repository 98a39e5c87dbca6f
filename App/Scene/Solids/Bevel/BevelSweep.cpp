/*
 * Turns one contour of the profile and the runs of an outline into surfaces of a solid, and traces
 * the paths from which its caps can be made. The constructor cuts the contour into pieces once;
 * each pair of a piece and a run then gives one surface. Every point comes from a station of the
 * outline, which places a point of the profile in space. Sides and caps share this placing, so
 * they agree along their common edges when both are given the same runs.
 */
#include "App/Scene/Solids/Bevel/BevelSweep.h"

#include "App/Art/UserInterface.h"
#include "App/Scene/Solids/SolidAssembly.h"
#include "App/System/Flags.h"

BevelSweep::BevelSweep(const BevelProfile& profile, Path2D& contour)
    : profile(profile),
      contour(contour),
      pieces(CutIntoPieces(contour))
{
}

void BevelSweep::SweepContour(const std::vector<OutlineRun>& runs, SolidAssembly& solid) const
{
    for (const ContourPiece& piece : pieces) {
        for (const OutlineRun& run : runs) {
            userInterface->SpinBusyCursor();
            if (piece.straight && run.piece.straight)
                MakeQuad(piece, run, solid);
            else
                MakeMesh(piece, run, solid);
        }
    }
}

// Straight both ways, the surface needs only its four corners. A straight piece counts as one
// segment, from anchor `first` to the next.
void BevelSweep::MakeQuad(const ContourPiece& piece, const OutlineRun& run, SolidAssembly& solid) const
{
    const Point2D &a = contour.GetAnchor(piece.first), &b = contour.GetAnchor(piece.first + 1);
    solid.AddQuad({run.Start().Place(a, profile), run.Start().Place(b, profile), run.End().Place(b, profile),
                   run.End().Place(a, profile)},
                  SmoothSurfaceFlags(run.piece, kEdgeU0));
}

void BevelSweep::MakeMesh(const ContourPiece& piece, const OutlineRun& run, SolidAssembly& solid) const
{
    const int32_t columns = static_cast<int32_t>(run.curves.size());
    // Otherwise the seam stays a border, which the smooth edges hide.
    const bool closedInU = run.piece.isLoop && columns == run.piece.count && !piece.straight;
    uint32_t patchFlags = SmoothPatchFlags(run.piece, kEdgeU0);
    SetFlag(patchFlags, kPatchStraightV, piece.straight);
    SetFlag(patchFlags, kPatchStraightU, run.piece.straight);

    auto mesh = std::make_unique<PatMesh>();
    mesh->CreatePatches(columns, piece.count, closedInU, false, patchFlags);
    mesh->flags |= kSurfaceMapExtruded | SmoothSurfaceFlags(run.piece, kEdgeU0);
    SetFlag(mesh->flags, kSurfaceStraightAlongV, piece.straight);
    for (BezierPatch* patch : mesh->Patches()) {
        // Patches count along the run first: with 3 columns, patch 7 takes curve 1 of the run and
        // segment `piece.first + 2`.
        const SweepCurve& stations = run.curves[patch->id % columns];
        const Bezier2D curve = CubicOf(contour, piece.first + patch->id / columns);
        SetControlPoints(
            *patch, [&](int row, int column) { return stations[row].Place(ControlPoint(curve, column), profile); });
    }
    solid.AddSide(std::move(mesh));
}

void BevelSweep::TraceFrontCap(const std::vector<OutlineRun>& runs, Path3D& cap) const
{
    TraceCap(runs, pieces.front(), contour.start, cap);
}

void BevelSweep::TraceBackCap(const std::vector<OutlineRun>& runs, Path3D& cap) const
{
    TraceCap(runs, pieces.back(), contour.GetEndPoint(), cap);
}

// The knots are the edges of the surfaces swept from that piece.
void BevelSweep::TraceCap(const std::vector<OutlineRun>& runs, const ContourPiece& piece, const Point2D& point,
                          Path3D& cap) const
{
    const auto place = [&](const SweepStation& station) { return station.Place(point, profile); };
    // There must be a run, and each must begin where the one before ends, since only this first
    // start is placed.
    cap.start = place(runs.front().Start());
    for (const OutlineRun& run : runs) {
        // The same test as in SweepContour, so that a cap has a line where a quad ends, and curves
        // where a mesh does.
        if (piece.straight && run.piece.straight) {
            cap.AppendLine(place(run.End()));
            continue;
        }
        for (const SweepCurve& curve : run.curves)
            cap.AppendCurve(place(curve[1]), place(curve[2]), place(curve[3]));
    }
}
