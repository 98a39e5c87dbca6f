/*
 * Finds the rectangle of the page that the painted surfaces and artwork of a scene cover through a
 * camera. Each visited object sets its matrix in the camera, and its shapes are then taken to view
 * space as curves and patches. These are halved while their hulls reach beyond the rectangle found
 * so far. The rectangle is shared by all objects, so a later one that lies inside it needs no
 * halving.
 */
#include "App/Scene/ShownArea.h"

#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <array>
#include <span>

namespace {

constexpr float kNarrow = 0.01f;  // points; what reaches beyond the area by less needs no closer look
constexpr int kMostHalvings = 10; // of a curve, and of a patch in both directions

// A surface lies within the hull of its control points, and so does its picture. Only where a hull reaches beyond what
// has been found is the surface halved, so that hardly anything of a scene is looked at closely.
class ShownArea {
public:
    explicit ShownArea(const Camera& seenBy) : camera(seenBy) {}

    void AddSurface(const Surface3D& surface);
    void AddArtwork(const ArtGObject& placed, const PaintAttributeTable& attributes);

    Camera camera; // with the matrix of what is added
    std::optional<Rect2D> area;

private:
    // Only kBeyond calls for halving. It also stands for hulls that cross the near plane, and for
    // everything while no area has been found.
    enum class Place { kInside, kBeyond, kUnseen };

    Place PlaceOf(std::span<const Vector3> hull) const;
    Bezier3D InView(const Bezier3D& curve) const;
    void AddEdges(std::span<const Vector3> corners); // of a closed outline
    void AddOutline(const Path3D& outline);

    // In view space
    void AddWhatIsSeenOf(const Bezier3D& curve);
    void AddPoint(const Vector3& point);
    void AddCurve(const Bezier3D& curve, int halvings);
    void AddPatch(const std::array<Bezier3D, 4>& rows, int halvings);
};

std::array<Vector3, 4> PointsOf(const Bezier3D& curve)
{
    return {curve.p0, curve.p1, curve.p2, curve.p3};
}

Bezier3D ShownArea::InView(const Bezier3D& curve) const
{
    return {camera.ToViewSpace(curve.p0), camera.ToViewSpace(curve.p1), camera.ToViewSpace(curve.p2),
            camera.ToViewSpace(curve.p3)};
}

ShownArea::Place ShownArea::PlaceOf(std::span<const Vector3> hull) const
{
    const auto isUnseen = [this](const Vector3& point) { return point.z <= camera.GetNear(); };
    if (std::ranges::all_of(hull, isUnseen))
        return Place::kUnseen;
    // With an area from x = 0 to 100, a point at 100.005 still counts as inside and one at 100.02
    // does not. A single point that is not beyond the near plane rules out kInside, since its
    // projection tells nothing.
    const auto isInside = [&](const Vector3& point) {
        const Vector3 seen = camera.Project(point);
        return !isUnseen(point) && seen.x > area->x0 - kNarrow && seen.x < area->x1 + kNarrow &&
               seen.y > area->y0 - kNarrow && seen.y < area->y1 + kNarrow;
    };
    // `area` is checked first because isInside dereferences it.
    return area && std::ranges::all_of(hull, isInside) ? Place::kInside : Place::kBeyond;
}

void ShownArea::AddPoint(const Vector3& point)
{
    // Curves arrive clipped, but patches do not. Their corners nearer than the near plane are
    // dropped here, and halving works its way towards the cut.
    if (point.z < camera.GetNear())
        return;
    const Point2D onPage = Point2DFromPoint3D(camera.Project(point));
    if (area)
        area->Extend(onPage);
    else
        area = Rect2D(onPage);
}

void ShownArea::AddWhatIsSeenOf(const Bezier3D& curve)
{
    // A cubic crosses a plane at most three times, which leaves no more than four parts.
    Bezier3D parts[4];
    const int count = ClipCurveAtNear(curve, camera.GetNear(), parts);
    for (int i = 0; i < count; i++)
        AddCurve(parts[i], kMostHalvings);
}

void ShownArea::AddCurve(const Bezier3D& curve, int halvings)
{
    // The ends are added before the hull is judged. A straight edge with both ends beyond the near
    // plane therefore lies inside at once and is never halved.
    AddPoint(curve.p0);
    AddPoint(curve.p3);
    // Ten halvings go down to 1/1024 of the parameter range, which bounds the work for curves that
    // stay kBeyond.
    if (halvings == 0 || PlaceOf(PointsOf(curve)) != Place::kBeyond)
        return;
    Bezier3D first, second;
    curve.SplitHalf(first, second);
    AddCurve(first, halvings - 1);
    AddCurve(second, halvings - 1);
}

// Halved across its rows, it comes back with its columns as rows, so that it is halved in turn.
void ShownArea::AddPatch(const std::array<Bezier3D, 4>& rows, int halvings)
{
    // As with curves, adding the corners first may already enlarge the area enough to hold the
    // whole hull.
    for (const Vector3& corner : {rows[0].p0, rows[0].p3, rows[3].p0, rows[3].p3})
        AddPoint(corner);
    std::array<Vector3, 16> hull;
    for (auto out = hull.begin(); const Bezier3D& row : rows)
        out = std::ranges::copy(PointsOf(row), out).out;
    if (halvings == 0 || PlaceOf(hull) != Place::kBeyond)
        return;
    // All four rows are split at the same parameter, so each half is again a patch of four rows.
    std::array<Bezier3D, 4> first, second;
    for (int i = 0; i < 4; i++)
        rows[i].SplitHalf(first[i], second[i]);
    for (const auto& half : {first, second}) {
        // Gathers the same control point from each row of the half. The four columns p0 to p3
        // become the rows of the next call, which thus splits in the other direction.
        const auto column = [&half](Vector3 Bezier3D::*point) {
            return Bezier3D(half[0].*point, half[1].*point, half[2].*point, half[3].*point);
        };
        AddPatch({column(&Bezier3D::p0), column(&Bezier3D::p1), column(&Bezier3D::p2), column(&Bezier3D::p3)},
                 halvings - 1);
    }
}

void ShownArea::AddEdges(std::span<const Vector3> corners)
{
    for (std::size_t i = 0; i < corners.size(); i++) {
        const Vector3& from = corners[i];
        const Vector3& to = corners[(i + 1) % corners.size()];
        // A straight edge as a curve, with its handles on its ends, so that edges share the
        // clipping and halving of curves.
        AddWhatIsSeenOf(InView({from, from, to, to}));
    }
}

void ShownArea::AddOutline(const Path3D& outline)
{
    // Follows the knots alone; an open outline is not closed here.
    for (int32_t i = 0; i < outline.knots.Count(); i++)
        AddWhatIsSeenOf(InView(outline.GetCurve(i)));
}

void ShownArea::AddSurface(const Surface3D& surface)
{
    // Regions and polygons are measured by their outlines alone. A patch can bulge beyond its
    // edges, so its inside is examined too. Other types add nothing.
    switch (surface.GetType()) {
    case kTypePatMesh:
        // The directions take turns, so twice the halvings give ten along the rows and ten along
        // the columns.
        for (const BezierPatch* const patch : static_cast<const PatMesh&>(surface).Patches())
            AddPatch({InView(patch->Row(0)), InView(patch->Row(1)), InView(patch->Row(2)), InView(patch->Row(3))},
                     2 * kMostHalvings);
        break;
    case kTypeRegion3D:
        AddOutline(static_cast<const Region3D&>(surface).outline);
        break;
    case kTypePolygon3D:
        AddEdges(static_cast<const Polygon3D&>(surface).Vertices());
        break;
    }
}

// With masks, the rectangle around all that they leave counts. Only the prepared art has the outlines of strokes, and
// patterns as far more paths than their area needs.
void ShownArea::AddArtwork(const ArtGObject& placed, const PaintAttributeTable& attributes)
{
    const ArtList* const art = placed.GetEffectiveArt();
    if (!art || placed.IsPoint())
        return;
    // One mask anywhere in the artwork is enough to measure all of it by its bounds.
    if (art->GetFlagsUnion() & kArtMask) {
        const auto [x0, y0, x1, y1] = ShownBoundsOf(*art, attributes);
        // The `||` lets a rectangle without width or height through, such as x0 = x1 = 5 with y
        // from 0 to 8. Its corners lie in the plane z = 0 of the object and are projected one by
        // one, so a tilted artwork is measured as it appears.
        if (x0 < x1 || y0 < y1)
            AddEdges(std::array<Vector3, 4>{{{x0, y0, 0}, {x0, y1, 0}, {x1, y1, 0}, {x1, y0, 0}}});
        return;
    }
    const auto addPath = [this](Art& part) {
        // Raster art is measured by its path, too. Hidden parts and guides add nothing, also when
        // addStroke passes them on.
        const bool isPath = part.GetType() == kTypeArtPath || part.GetType() == kTypeRasterArt;
        if (isPath && !(part.flags & (kArtHidden | kArtGuide))) {
            Path3D outline;
            outline.FromPath2D(static_cast<ArtPath&>(part).path);
            AddOutline(outline);
        }
        return 0;
    };
    // The effective art has been measured by its paths already, so the prepared art contributes
    // only its stroke outlines.
    const auto addStroke = [&](Art& part) { return part.flags & kArtStrokeOutline ? addPath(part) : 0; };
    for (Art* const part : *art)
        part->ForEachOfType(addPath, 0);
    if (const ArtList* const prepared = placed.GetArt())
        for (Art* const part : *prepared)
            part->ForEachOfType(addStroke, 0);
}

} // namespace

std::optional<Rect2D> ShownAreaOf(Scene3D& scene, const Camera& camera, bool selectedOnly)
{
    ShownArea shown(camera);
    // A surface counts if it has a list of art that is not empty, or else a fill. One with neither
    // does not enlarge the area.
    const auto isPainted = [&](const Surface3D& surface) {
        const ArtList* const art = surface.GetArtB(0);
        return (art && !art->IsEmpty()) || (*scene.attributeTable)[surface.GetAttrIndex()].fillColor.kind != kColorNone;
    };
    const auto add = [&](Object3D& object) {
        // Must come before the shapes are added, as InView relies on it. `shown` has its own copy
        // of the camera, so the caller's keeps its matrix.
        shown.camera.SetModelMatrix(object.GetMatrix());
        if (object.GetType() == kTypeArtGObject)
            shown.AddArtwork(static_cast<const ArtGObject&>(object), *scene.attributeTable);
        else if (object.GetType() == kTypeGObject)
            for (const Surface3D* const surface : static_cast<const GObject&>(object).surfaces)
                if (isPainted(*surface))
                    shown.AddSurface(*surface);
        return 0;
    };
    scene.Visit(add, {.onlySelected = selectedOnly, .skipHidden = true});
    // Stays without a value when nothing painted lies beyond the near plane.
    return shown.area;
}
