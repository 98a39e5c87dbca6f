/*
 * Turns one flat surface in view space into render items: it decides whether the surface shows at
 * all, gives it an outline, paint and warped art, and projects the result into the job's face
 * list. A caller asks IsPassedOver first, then uses NewItem, WarpMappedArt and HandOver in that
 * order, and cuts the item before HandOver, while it is still in view space. Progress runs through
 * the shared ClipProgress, which the constructor starts and HandOver shows, so one face has to be
 * finished before the next is begun.
 */
#include "App/Render/Flat/FlatFace.h"

#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Hidden/RCFList.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Render/Sides.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/FlatSurface.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kEdgeOn = 1e-6; // the sine of the angle between the face and the line of sight

// Raises both counters by the same units. HandOver later sets the user interface to
// ClipProgress.value, so units added to the interface alone would be lost again there.
void CountAsDone(int32_t units)
{
    userInterface->ProgressAdd(units);
    ClipProgress.Raise(units);
}

} // namespace

FlatFace::FlatFace(FlatSurface& surface, const RenderJob& job, const Vector3& point)
    : surface(surface),
      job(job),
      normal(OuterNormalOf(surface)),
      point(point),
      isPlacedArt(job.Has(kRenderPlacedArt)),
      isEdgeOn(IsEdgeOn(job.camera, normal, point)),
      facesAway(FacesAway(job.camera, normal, point)),
      showsEveryStep(ClipProgress.updatePeriod, 1)
{
    // The counting goes on from what the interface shows now: at 40, with a surface of 15 units,
    // the maximum becomes 55.
    ClipProgress.value = userInterface->ProgressGetValue();
    ClipProgress.maximum = ClipProgress.value + surface.progressUnits;
    ClipProgress.countdown = 0;
    ClipProgress.divider = 1;
}

bool FlatFace::IsPassedOver() const
{
    if (job.Has(kRenderOutline) && !isPlacedArt)
        return false;
    const bool isCulled = facesAway && job.Has(kRenderCullBack) && (surface.flags & kSurfaceSingleSided);
    if (!isEdgeOn && !isCulled)
        return false;
    CountAsDone(surface.progressUnits);
    return true;
}

Vector3 FlatFace::LitNormal() const
{
    return Normalized(facesAway ? -normal : normal);
}

PlanarItem FlatFace::NewItem(std::unique_ptr<Path3D> outline, BaseObject* source) const
{
    PlanarItem item(new PlanarRenderItem(PlaneOnPage(job.camera, normal, point)));
    item->SetOutline(outline.release());
    item->SetOutlineFlags(facesAway ? kOutlineBack : kOutlineFront);
    item->source = source;
    item->attrIndex = AddPaint();
    const bool isPainted = !isPlacedArt && job.Has(kRenderShade | kRenderFlat | kRenderOutline);
    item->flags = kItemNoRefit | (isPainted ? kItemPainted : 0u);
    return item;
}

int32_t FlatFace::AddPaint() const
{
    const ColorValue none;
    if (isPlacedArt) // with a fill it would count as hiding what lies behind it
        return job.attributes.AddFillStroke(none, none, 0);
    if (job.Has(kRenderOutline))
        return job.attributes.AddFillStroke(none, ColorValue::Gray(0), 0);

    const int32_t index = surface.attrIndex;
    const PaintAttribute& paint = job.shading.AttributeAt(index);
    const bool isLit = job.Has(kRenderShade) && !job.shading.IsUniformColor(index);
    return job.attributes.AddFillStroke(isLit ? job.shading.ColorAt(index, LitNormal()) : paint.fillColor,
                                        paint.strokeColor, paint.lineWidth);
}

std::unique_ptr<ArtGroup> FlatFace::WarpMappedArt(RenderItem& item) const
{
    const ArtList* const mapped = surface.GetArtB(0);
    if (!mapped || mapped->IsEmpty())
        return nullptr;
    if (!isPlacedArt)
        item.flags |= kItemHasArt | kItemClipsArt;

    std::unique_ptr<ArtGroup> group(new ArtGroup);
    const Rect2D window = surface.GetArtWindow();
    for (Art* art : *mapped) {
        if (!TouchesWindow(*art, window)) { // an empty group keeps its place
            group->AppendNew(new ArtGroup);
            CountAsDone(art->CountLeaves(0, false));
        } else if (Art* const warped = WarpWhatIsBeyondNear(*art)) {
            group->AppendNew(warped);
        }
    }
    return group->children.IsEmpty() ? nullptr : std::move(group);
}

// What lies behind the eye would be projected mirrored, over the rest. So art is cut first, half way to the near plane.
Art* FlatFace::WarpWhatIsBeyondNear(Art& art) const
{
    if (!job.camera.IsPerspective())
        return Warp(art);
    const MapFrame frame = surface.GetFrame();
    // The distance beyond a plane at half the near depth, for a point of the art once the map's
    // offset and scale have put it on the surface. It is linear in the point, so corners that are
    // all beyond prove it for the whole box, and a crossing on an edge can be found by proportion.
    const auto depthOf = [&](const Point2D& point) {
        const Point2D moved = point + surface.mapOffset;
        return frame.origin.z + frame.Across().z * moved.x * surface.mapScale.x +
               frame.Up().z * moved.y * surface.mapScale.y - job.camera.GetNear() / 2;
    };
    Rect2D around = art.Bounds();
    // A negative inset grows the box, by 2 on each side for a width of 200, so that the border of
    // the region does not shave art that touches its bounds.
    around.Inset(-(around.x1 - around.x0) / 100, -(around.y1 - around.y0) / 100);
    const Point2D corners[] = {around.MinCorner(), {around.x1, around.y0}, around.MaxCorner(), {around.x0, around.y1}};
    if (std::ranges::all_of(corners, [&](const Point2D& corner) { return depthOf(corner) > 0; }))
        return Warp(art);

    std::vector<Point2D> points;
    // Clips the box against that plane, starting from the last corner so that the closing edge is
    // included. With depths of -2 and 4 at the ends of an edge, the crossing lies at -2 / (-2 - 4)
    // = 1/3 of the way.
    for (Point2D from = corners[3]; const Point2D& to : corners) {
        if ((depthOf(from) > 0) != (depthOf(to) > 0))
            points.push_back(Interpolate(from, to, depthOf(from) / (depthOf(from) - depthOf(to))));
        if (depthOf(to) > 0)
            points.push_back(to);
        from = to;
    }
    if (points.empty())
        return nullptr;
    // Starts at the last point, so that the segments to each point in turn close the path.
    Path2D beyond(points.back());
    for (const Point2D& point : points)
        beyond.AppendNew(new LineSegment2D(point));
    const std::unique_ptr<Art> piece(art.ClipToRegion(beyond, nullptr, nullptr, false));
    return piece ? Warp(*piece) : nullptr;
}

Art* FlatFace::Warp(Art& art) const
{
    userInterface->SpinBusyCursor();
    const auto onMap = [this](const Point2D& point) {
        const Point2D moved = point + surface.mapOffset;
        return Point2D(moved.x * surface.mapScale.x, moved.y * surface.mapScale.y);
    };
    const Rect2D bounds = art.Bounds();
    art.SetMapBounds({onMap(bounds.MinCorner()), onMap(bounds.MaxCorner())});

    const bool isLit = !isPlacedArt && job.Has(kRenderShade) && job.Has(kRenderDropListB);
    const ScopedValue artCountsProgress(ClipProgress.active, true);
    return art.WarpThroughPatchMesh(surface, job.camera, &job.attributes, isLit ? &job.shading : nullptr);
}

void FlatFace::HandOver(PlanarItem item, std::vector<PlanarItem> pieces) const
{
    const auto add = [this](PlanarItem face) {
        face->Project(job.camera);
        job.faces.Add(std::move(face));
    };
    // Each piece gets its own clones of the art, as the item still holds the originals and is
    // destroyed on return.
    for (PlanarItem& piece : pieces) {
        piece->source = item->source;
        piece->flags = item->flags;
        piece->attrIndex = item->attrIndex;
        piece->SetOutlineFlags(item->outline->flags);
        for (const Art* art : item->mappedArt)
            piece->AddMappedArt(art->Clone());
        add(std::move(piece));
    }
    // An empty list of pieces means that nothing cut the item, so it goes in whole, unless it
    // would paint nothing.
    if (pieces.empty() && !item->IsUnpainted(job.attributes))
        add(std::move(item));
    userInterface->ProgressSetValue(ClipProgress.value);
    userInterface->ProgressIncrement();
}

bool IsEdgeOn(const Camera& camera, const Vector3& viewNormal, const Vector3& point)
{
    const Vector3 sight = camera.IsPerspective() ? point : Vector3(0, 0, 1);
    // Written as a negation so that a normal that is not a number counts as edge-on too. The limit
    // grows with the length of the sight, which need not be normalized then: at 500 units it is
    // 0.0005.
    return !(std::fabs(Dot(viewNormal, sight)) > kEdgeOn * sight.Length());
}

// Depth has a scale of its own on the page. The normal comes from a triangle that is large whatever the face's size, so
// that rounding plays no part.
Plane PlaneOnPage(const Camera& camera, const Vector3& viewNormal, const Vector3& point)
{
    const Vector3 normal = Normalized(viewNormal);
    // Of the x and y axes, the one less in line with the normal keeps the cross product well away
    // from zero. For a normal of (0, 0, 1) that is y, and the two directions become x and y.
    const Vector3 axis = std::fabs(normal.x) < std::fabs(normal.y) ? Vector3(1, 0, 0) : Vector3(0, 1, 0);
    // In perspective, half the depth keeps the other two corners in front of the eye: from a depth
    // of 100 they come no nearer than 50.
    const double side = camera.IsPerspective() ? point.z / 2 : camera.GetViewSize();
    const Vector3 along = Normalized(Cross(axis, normal)) * side;
    const Vector3 onPage = camera.Project(point);
    return {Plane(onPage, camera.Project(point + along), camera.Project(point + Cross(normal, along))).normal, onPage};
}

BaseObject* SourceOf(const Surface3D& copy, int32_t index)
{
    return static_cast<GObject*>(copy.owner)->surfaces[index];
}

void ShadeArtOnFlatFace(Art& art, int32_t surfaceAttrIndex, const Vector3& litNormal, ShadeContext& shading,
                        PaintAttributeTable& attributes)
{
    const PaintAttribute& paint = shading.AttributeAt(art.GetAttrIndex());
    const ColorValue lit = shading.ColorAtVertex(surfaceAttrIndex, paint.fillColor, litNormal);
    art.SetAttrIndex(&attributes, attributes.AddFromTemplate(lit, paint.strokeColor, paint), false);
}
