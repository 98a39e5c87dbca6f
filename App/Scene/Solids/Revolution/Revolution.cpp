/*
 * Revolves a profile about an upright axis. RevolveArt settles the axis and clones the art,
 * because a Revolution snaps, splits and orients the contours that it works on. Build rejects
 * unusable profiles, settles the parameters, sweeps the paths and adds the caps last. The
 * parameters also carry results back to the caller: state bits, attribute and number of arcs.
 */
#include "App/Scene/Solids/Revolution/Revolution.h"

#include "App/Art/UserInterface.h"
#include "App/Scene/Solids/CapArt.h"
#include "App/Scene/Solids/Revolution/RevolveProfile.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

constexpr float kFullTurn = 360;

} // namespace

void RevolveParams::SetAxis(const Point2D& p, const Point2D& q)
{
    axisStart = p;
    axisEnd = q;
    if (q.y < p.y)
        SwapPoints(axisStart, axisEnd);
}

GObject* RevolveParams::RevolveArt(const Art& art)
{
    if (angle == 0 || !std::isfinite(angle))
        return nullptr;
    // A slanted axis counts as upright through its middle: from x = 10 to x = 20 it stands at 15.
    // This has to be set before the Revolution is made, whose constructor copies it.
    axisX = Interpolate(axisStart, axisEnd, 0.5).x;
    return BuildInTrap([&] {
        const std::unique_ptr<Art> copy(art.Clone());
        return Revolution(*this, *copy).Build();
    });
}

Revolution::Revolution(RevolveParams& params, Art& art)
    : params(params),
      art(art),
      isCompound(art.GetType() == kTypeArtCompound),
      paths(PathsOf(art)),
      axisX(params.axisX),
      arcTable(params.angle, params.segments, axisX),
      warning(params.state, RevolveParams::ConfirmationAsked)
{
}

std::unique_ptr<GObject> Revolution::Build()
{
    if (paths.empty())
        return nullptr;
    // LiesOnAxis compares coordinates exactly, so the snapping has to come first.
    for (ArtPath* path : paths)
        SnapToAxis(path->path, axisX);
    if (LiesOnAxis()) {
        userInterface->FailureAlert(kFailureProfileOnAxis);
        params.state |= RevolveParams::ProfileOnAxis;
        return nullptr;
    }
    if (IsFullTurn())
        params.sideCaps = false;
    params.attrIndex = params.state & RevolveParams::DefaultAttribute ? 0 : PickAttrIndex(art);
    // Until here this was the number of arcs in a full turn, from which the table was made; now it
    // is the number in this sweep. For 90 degrees, 4 becomes 1.
    params.segments = arcTable.Count();
    // The first path decides for the whole solid, and is judged before it is split or oriented.
    if (IsClosedSolid(paths[0]->path))
        params.state |= RevolveParams::ClosedSolid;
    solid.closed = params.state & RevolveParams::ClosedSolid;

    for (ArtPath* path : paths)
        if (!RevolveProfile(path->path))
            return nullptr;
    if (params.endCaps || params.sideCaps)
        BuildRevolveCaps();
    return solid.FinishWithCenter(params.attrIndex);
}

// Either way round. Caps inside the solid would never be seen.
bool Revolution::IsFullTurn() const
{
    return std::fabs(params.angle) == kFullTurn;
}

bool Revolution::LiesOnAxis() const
{
    return std::ranges::all_of(paths, [this](const ArtPath* path) {
        const Rect2D& bounds = path->path.GetExactBounds();
        return bounds.x0 == axisX && bounds.x1 == axisX;
    });
}

bool Revolution::IsClosedSolid(const Path2D& outline) const
{
    // Either the ends and the sides are both shut, or a closed outline makes a full turn, as for a
    // ring. A half circle from axis to axis needs no end caps, but at 90 degrees it does need side
    // caps.
    const bool endsAreClosed = params.endCaps || (outline.start.x == axisX && outline.GetEndPoint().x == axisX);
    return (endsAreClosed && (params.sideCaps || IsFullTurn())) || (outline.EndsAtStart() && IsFullTurn());
}

bool Revolution::RevolveProfile(Path2D& contour)
{
    if (!SplitAtAxis(contour, axisX, pieces)) {
        OrientOutward(contour, axisX);
        return RevolvePath(contour);
    }
    // Set even when the build then fails, so that the caller can tell why a compound across the
    // axis gave nothing. For a single path, the first piece that is refused ends the sweep.
    params.state |= RevolveParams::CrossesAxis;
    return !isCompound && std::ranges::all_of(pieces, [this](Path2D* piece) { return RevolvePath(*piece); });
}

bool Revolution::RevolvePath(Path2D& contour)
{
    // Both checks come before this contour adds its first surface.
    if (!warning.PassesOutline(contour) || !PassesEndCaps(contour))
        return false;
    const bool left = LiesLeftOfAxis(contour.GetExactBounds(), axisX);
    // The bits add up: a profile that was split at the axis can set both.
    params.state |= left ? RevolveParams::LeftOfAxis : RevolveParams::RightOfAxis;
    // This can change the segments, so it has to come before the cut, whose pieces refer to them
    // by index.
    contour.SplitMonotonic(!left);
    for (const ContourPiece& piece : CutIntoPieces(contour))
        RevolvePiece(contour, piece);
    return true;
}
