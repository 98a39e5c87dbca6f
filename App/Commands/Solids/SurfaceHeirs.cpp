#include "App/Commands/Solids/SurfaceHeirs.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace {

using Surfaces = std::vector<Surface3D*>;

std::vector<Object3D*> PartsOf(Object3D& object)
{
    const GGroup* const group = AsGroup(&object);
    if (!group)
        return {&object};
    std::vector<Object3D*> parts(group->children.begin(), group->children.end());
    std::erase_if(parts, [=](const Object3D* part) { return IsGuest(*part, *group); });
    return parts;
}

Surfaces SurfacesOf(Object3D& object)
{
    Surfaces surfaces;
    object.ResetSurfaceIterator();
    while (Surface3D* const surface = object.NextSurface())
        surfaces.push_back(surface);
    return surfaces;
}

std::ptrdiff_t CountCaps(const Surfaces& surfaces)
{
    return std::ranges::count_if(surfaces, [](const Surface3D* surface) { return surface->flags & kSurfaceCap; });
}

// How much farther behind an old surface lies than its heir. Caps come first, and the newest of them before the
// others: the cut faces of a part of a turn before the ends of the profile.
std::ptrdiff_t ShiftToOld(const Surfaces& heirs, const Surfaces& old)
{
    return CountCaps(old) - CountCaps(heirs);
}

// New caps take the first surface's paint, and surfaces beyond the old ones the last one's.
void InheritPaint(const Surfaces& heirs, const Surfaces& old, const PaintAttributeTable& attributes)
{
    if (old.empty())
        return;
    std::ptrdiff_t next = ShiftToOld(heirs, old);
    for (Surface3D* heir : heirs)
        heir->SetAttrIndex(&attributes, old[std::clamp<std::ptrdiff_t>(next++, 0, std::ssize(old) - 1)]->GetAttrIndex(),
                           false);
}

// --- Mapped art. In between two surfaces it is in the units of artwork.

void LiftOff(ArtList& art, const Surface3D& surface, const Point2D& size, const Matrix4& matrix)
{
    if (surface.IsPatchMesh()) {
        for (Art* item : art)
            surface.MapParamsToArt(*item, surface.GetMapMode(), &matrix);
        art.DropBounds();
        return;
    }
    Matrix4 lift;
    lift.Translate(surface.GetMapOffset().x, surface.GetMapOffset().y, 0);
    lift.Scale(surface.GetMapScale().x * size.x, surface.GetMapScale().y * size.y, 1);
    art.TransformSelected(lift, false);
}

void LayOn(ArtList& art, Surface3D& surface, const Point2D& size, const Matrix4& matrix)
{
    if (surface.IsPatchMesh()) {
        for (Art* item : art)
            surface.MapArtToParams(*item, surface.GetMapMode(), &matrix);
        art.DropBounds();
        return;
    }
    surface.SetMapScale({surface.GetMapExtent().x / size.x, surface.GetMapExtent().y / size.y});
    surface.SetMapOffset({});
}

// Both lists move by as much as the first, so that they go on showing the same.
void TransferMappedArt(Surface3D& heir, const Surface3D& old, const Matrix4& matrix)
{
    const Point2D from = old.GetMapFrameRect(matrix, heir.GetMapMode()).MaxCorner();
    const Point2D to = heir.GetMapFrameRect(matrix, heir.GetMapMode()).MaxCorner();
    if (from.x == 0 || from.y == 0 || to.x == 0 || to.y == 0)
        return;
    std::optional<Point2D> shift;
    for (ArtList* art : {heir.artB[0], heir.artC[0]}) {
        if (!art || art->IsEmpty())
            continue;
        LiftOff(*art, old, from, matrix);
        if (!shift) {
            Rect2D bounds;
            art->GetBounds(bounds, false, nullptr);
            const Point2D centre = bounds.GetCenter();
            shift = Point2D(centre.x / from.x * to.x, centre.y / from.y * to.y) - centre;
        }
        art->TranslateSelected(*shift, false);
        LayOn(*art, heir, to, matrix);
    }
}

void InheritArt(Object3D& part, const Surfaces& old)
{
    const Surfaces heirs = SurfacesOf(part);
    const std::ptrdiff_t shift = ShiftToOld(heirs, old);
    for (std::ptrdiff_t i = std::max<std::ptrdiff_t>(shift, 0);
         i < std::min(std::ssize(heirs) + shift, std::ssize(old)); i++) {
        if (!old[i]->GetEffectiveArt(0)) // a new cap keeps the picture or the pattern of its profile
            continue;
        Surface3D& heir = *heirs[i - shift];
        heir.SetArtB(nullptr, 0);
        heir.SetArtC(nullptr, 0);
        heir.artB[0] = old[i]->artB[0] ? old[i]->artB[0]->Clone() : nullptr;
        heir.artC[0] = old[i]->artC[0] ? old[i]->artC[0]->Clone() : nullptr;
        if (!heir.IsPatchMesh()) { // whose art has the place in itself
            heir.SetMapOffset(old[i]->GetMapOffset());
            heir.SetMapScale(old[i]->GetMapScale());
        }
        TransferMappedArt(heir, *old[i], part.GetMatrix());
    }
}

} // namespace

void InheritSurfaces(Object3D& rebuilt, Object3D& old, const PaintAttributeTable& attributes)
{
    const std::vector<Object3D*> parts = PartsOf(rebuilt);
    const std::vector<Object3D*> oldParts = PartsOf(old);
    if (parts.empty() || oldParts.empty())
        return;
    for (std::size_t i = 0; i < parts.size(); i++)
        InheritPaint(SurfacesOf(*parts[i]), SurfacesOf(*oldParts[std::min(i, oldParts.size() - 1)]), attributes);
    // The last of fewer parts gets the art of all further ones in turn.
    for (std::size_t i = 0; i < (AsGroup(&rebuilt) ? oldParts.size() : 1); i++)
        InheritArt(*parts[std::min(i, parts.size() - 1)], SurfacesOf(*oldParts[i]));
}
