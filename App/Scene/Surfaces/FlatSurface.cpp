/*
 * Handles artwork mapped onto flat surfaces: where it lies in space, which part of it shows, and
 * how it is drawn. A MapFrame, made of an origin and the tips of its up and across sides, sets the
 * plane, and Placement adds the surface's scale and offset. DrawMappedArt works on a copy moved
 * into view space, clips to its outlines and walks the art tree, skipping whatever lies outside
 * the window.
 */
#include "App/Scene/Surfaces/FlatSurface.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/ViewGfxPort.h"
#include "App/System/BusyTicker.h"

namespace {

// The artwork's point (x, y) lands at origin + x u + y v.
struct Placement {
    explicit Placement(const FlatSurface& surface)
    {
        const MapFrame frame = surface.GetFrame();
        u = frame.Across() * surface.mapScale.x;
        v = frame.Up() * surface.mapScale.y;
        // The offset is in artwork units, as u and v are already scaled. With scale 0.5 and offset
        // 1, the artwork's x = 1 lands at (1 + 1) * 0.5, the far end of the across side.
        origin = frame.origin + u * surface.mapOffset.x + v * surface.mapOffset.y;
    }

    Vector3 u, v, origin;
};

} // namespace

bool FacesAway(const Camera& camera, const Vector3& normal, const Vector3& point)
{
    // In perspective the eye is the origin, so the direction to the point matters; otherwise the
    // view runs along z. Both arguments must be in view space. A face seen edge-on counts as
    // facing away.
    return (camera.IsPerspective() ? Dot(normal, point) : normal.z) >= 0;
}

// --- The frame

MapFrame MapFrame::Transformed(const Matrix4& matrix) const
{
    return {TransformPoint3(origin, matrix), TransformPoint3(up, matrix), TransformPoint3(across, matrix)};
}

MapFrame::Measures MapFrame::GetMeasures() const
{
    const Vector3 u = Across();
    const Vector3 v = Up();
    const double uu = Dot(u, u), uv = Dot(u, v), vv = Dot(v, v);
    const double squaredArea = uu * vv - uv * uv;
    // A frame collapsed to a line or a point has no inverse.
    if (!(squaredArea > 0))
        return {};
    // Each measure is perpendicular to the other side and gives 1 along its own, so skewed frames
    // work too. For u = (2, 0, 0) and v = (1, 1, 0), the one along across is (0.5, -0.5, 0).
    return {u * (vv / squaredArea) - v * (uv / squaredArea), v * (uu / squaredArea) - u * (uv / squaredArea)};
}

Point2D MapFrame::PointToMap(const Vector3& point) const
{
    const Measures measures = GetMeasures();
    const Vector3 step = point - origin;
    // The origin maps to (0, 0) and the tips of the two sides to (1, 0) and (0, 1). Any distance
    // from the plane drops out.
    return {static_cast<float>(Dot(step, measures.alongAcross)), static_cast<float>(Dot(step, measures.alongUp))};
}

Rect2D FlatSurface::GetMapFrameRect(const Matrix4& matrix, MapMode) const
{
    const MapFrame frame = GetFrame().Transformed(matrix);
    return {0, 0, static_cast<float>(frame.Across().Length()), static_cast<float>(frame.Up().Length())};
}

double FlatSurface::MapAspect(const Matrix4& matrix) const
{
    const MapFrame frame = GetFrame().Transformed(matrix);
    const double height = frame.Up().Length();
    // A frame without height counts as square, which avoids a division by zero.
    return height > 0 ? frame.Across().Length() / height : 1;
}

ArtPath* FlatSurface::NewFrameGuide(const Point2D& corner)
{
    std::unique_ptr<ArtPath> guide(new ArtPath);
    if (!guide || guide->SetRectangle(0, 0, corner.x, corner.y))
        return nullptr;
    guide->SetFlags(kArtOfMapFrame);
    return guide.release();
}

uint32_t FlatSurface::FacingMark(bool facesAway)
{
    return facesAway ? kPathSideMark2 : kPathSideMark1;
}

Vector3 FlatSurface::PointOfPlaneUnder(const Camera& camera, const Vector3 (&corners)[3], const Point2D& point)
{
    const Plane seen(camera.Project(corners[0]), camera.Project(corners[1]), camera.Project(corners[2]));
    // The depth is that of the projected plane, so the result is in projected space, like the
    // point given.
    return {point.x, point.y, static_cast<float>(seen.SolveZ(point.x, point.y))};
}

// --- Mapped artwork

Rect2D FlatSurface::GetArtWindow() const
{
    const Rect2D area = GetMapArea();
    // The inverse of Placement: with scale 0.5 and offset 1, the frame's 1 goes back to 1 / 0.5 -
    // 1 = 1.
    const auto inArtwork = [this](const Point2D& p) { return Point2D(p.x / mapScale.x, p.y / mapScale.y) - mapOffset; };
    Rect2D window(inArtwork(area.MinCorner())); // a negative scale, which mirrors the artwork, has its far corner below
    window.Extend(inArtwork(area.MaxCorner()));
    return window;
}

Art* FlatSurface::ProjectMappedPath(const Camera& camera, bool, int, const Path2D& contour)
{
    if (!HasFrame())
        return nullptr;
    const Placement place(*this);
    PathOwner* const picture = contour.ProjectFromPlane(camera, place.u, place.v, place.origin);
    return picture ? static_cast<Art*>(&picture->GetObject()) : nullptr;
}

int FlatSurface::ProjectMappedPathClipped(GfxPort& port, const Camera& camera, bool, int, const Path2D& contour)
{
    if (!HasFrame())
        return 0;
    const Placement place(*this);
    return contour.OutlineFromPlaneClipped(camera, port, place.u, place.v, place.origin);
}

int32_t FlatSurface::CountMappedArt(const Camera&, uint32_t, const ShadeContext&)
{
    // One unit for the surface itself and one for each leaf of its artwork.
    return progressUnits = 1 + (artB[0] ? artB[0]->CountLeavesAll(0) : 0);
}

int FlatSurface::DrawMappedArt(CameraMapping& view, uint32_t drawFlags) const
{
    if (!(drawFlags & kDrawMappedArt) || !artB[0] || artB[0]->IsEmpty() || !HasFrame())
        return 0;
    GetFrame(); // one that is yet to be found is found here, not in view space
    const std::unique_ptr<FlatSurface> seen(static_cast<FlatSurface*>(CloneSharingArt()));
    const ViewGfxPort opened(view);
    GfxPort* const port = opened.Get();
    if (!seen || !port)
        return 1;
    // Only the copy moves into view space; this surface keeps its place in the model.
    seen->TransformPoints(view.camera.GetViewMatrix());

    PVXNewPath(port->port);
    if (seen->EmitOutlines(view.camera, *port))
        return 1;
    // The surface's outlines become the clip, so they must be emitted before any artwork, and the
    // path is then begun anew.
    PVXClip(port->port);
    PVXNewPath(port->port);
    const Rect2D window = GetArtWindow();
    const int answer =
        artB[0]->FirstAnswer([&](const Art& art) { return DrawArtInRect(*port, *seen, view.camera, art, window); });
    PVXSetGray(port->port, 0);
    PVXSetLineWidth(port->port, 0);
    port->StrokePath();
    return answer;
}

// Strokes reach over an edge. What is only filled and ends there would leave a line on the other side: PostScript
// paints each pixel that a path touches.
bool TouchesWindow(const Art& art, const Rect2D& window)
{
    constexpr float kBeside = 0.001f, kShareBeside = 1e-4f; // in documents of the first versions, the unit is the side
    const Rect2D bounds = art.Bounds();
    const Point2D size = window.MaxCorner() - window.MinCorner();
    Rect2D inside = window;
    // For a side of 1 the margin is 0.0001, for a side of 500 it is 0.001; the two limits meet at
    // a side of 10.
    inside.Inset(std::min(kBeside, kShareBeside * size.x), std::min(kBeside, kShareBeside * size.y));
    return bounds.Intersects(inside) || (bounds.Intersects(window) && (art.GetFlagsDeep() & kArtStroked));
}

int DrawArtInRect(GfxPort& port, Surface3D& surface, const Camera& camera, const Art& art, const Rect2D& window)
{
    // Polled for every object, groups included, so a long drawing can be stopped midway. A nonzero
    // answer ends the walk.
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    // Asked before descending, so a group that lies outside is skipped with all its children.
    if (!TouchesWindow(art, window))
        return 0;
    if (const ArtComplex* const container = AsInnerContainer(&art))
        return container->children.FirstAnswer(
            [&](const Art& child) { return DrawArtInRect(port, surface, camera, child, window); });
    return static_cast<const ArtPath&>(art).PassPathTo(surface, camera, port);
}
