#include "App/Commands/Solids/SurfaceHeirs.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/ObjectNames.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace {

using Surfaces = std::vector<Surface3D*>;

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

std::vector<BBox3D> BoundsOf(const Surfaces& surfaces)
{
    std::vector<BBox3D> bounds;
    for (const Surface3D* surface : surfaces)
        bounds.push_back(surface->GetBounds());
    return bounds;
}

// As parts of the whole, from 0 to 1 along each axis.
std::vector<BBox3D> Relative(const std::vector<BBox3D>& bounds)
{
    BBox3D whole = bounds.front();
    for (const BBox3D& box : bounds)
        whole.Union(box);
    const auto relative = [&](const Vector3& point) {
        Vector3 share;
        for (const int axis : {0, 1, 2})
            if (const float size = whole.max[axis] - whole.min[axis]; size > 0)
                share[axis] = (point[axis] - whole.min[axis]) / size;
        return share;
    };
    std::vector<BBox3D> places;
    for (const BBox3D& box : bounds)
        places.emplace_back(relative(box.min), relative(box.max));
    return places;
}

bool HasBevel(const std::vector<BBox3D>& places, std::ptrdiff_t firstSide)
{
    constexpr float kWholeDepth = 0.999f;
    return std::any_of(places.begin() + firstSide, places.end(),
                       [](const BBox3D& side) { return side.max.z - side.min.z < kWholeDepth; });
}

// Of extruded solids. How deep a side reaches tells a bevel from the wall, and counts most.
float Likeness(const BBox3D& a, const BBox3D& b)
{
    constexpr float kWeightOfPlace = 0.1f;
    const float common = std::min(a.max.z, b.max.z) - std::max(a.min.z, b.min.z);
    const float both = std::max(a.max.z, b.max.z) - std::min(a.min.z, b.min.z);
    const Vector3 apart = a.GetCenter() - b.GetCenter();
    return (both > 0 ? common / both : 0) - kWeightOfPlace * std::hypot(apart.x, apart.y);
}

// Which old surface, by number, each heir follows. Caps come first, and the newest of them before the others: the cut
// faces of a part of a turn before the ends of the profile. Sides follow one another in order, and where the profile
// has got or lost a point, those on either side of it stay what they were. With a bevel, which has sides all around,
// each follows the one that is most like it.
class Lineage {
public:
    Lineage(const Surfaces& heirs, const Surfaces& old, bool isExtruded)
        : old(old),
          oldSides(CountCaps(old)),
          sides(CountCaps(heirs)),
          growth(std::ssize(heirs) - std::ssize(old)),
          end(std::ssize(heirs))
    {
        const std::vector<BBox3D> bounds = BoundsOf(heirs), oldBounds = BoundsOf(old);
        const auto isSame = [&](std::ptrdiff_t heir, std::ptrdiff_t of) {
            return bounds[heir].NearlyEqual(oldBounds[of]);
        };
        changed = sides;
        while (changed < end && OldOf(changed) < std::ssize(old) && isSame(changed, OldOf(changed)))
            changed++;
        while (end > changed && end - growth > OldOf(changed) && isSame(end - 1, end - 1 - growth))
            end--;
        if (isExtruded && growth != sides - oldSides && !heirs.empty() && !old.empty()) {
            places = Relative(bounds);
            oldPlaces = Relative(oldBounds);
            followsPlace = HasBevel(places, sides) || HasBevel(oldPlaces, oldSides);
        }
    }

    // New caps take the first surface's paint, and more sides than there were that of the last.
    const Surface3D& PaintOf(std::ptrdiff_t heir) const
    {
        std::ptrdiff_t number = OldOf(heir);
        if (IsChanged(heir))
            number = followsPlace && HasOldChanged() ? MostLike(places[heir], oldPlaces, OldOf(changed), end - growth)
                                                     : std::max(std::min(number, end - growth - 1), oldSides);
        return *old[std::clamp<std::ptrdiff_t>(number, 0, std::ssize(old) - 1)];
    }

    // Null where there is none.
    const Surface3D* ArtOf(std::ptrdiff_t heir) const
    {
        return followsPlace && IsChanged(heir) ? ArtInPlaceOf(heir) : ArtInOrderOf(heir);
    }

    // The other way round.
    std::ptrdiff_t HeirOf(std::ptrdiff_t number) const
    {
        if (number >= end - growth)
            return number + growth;
        const std::ptrdiff_t inOrder = number - oldSides + sides;
        if (inOrder < changed || !HasChanged())
            return std::max<std::ptrdiff_t>(inOrder, 0);
        return followsPlace ? MostLike(oldPlaces[number], places, changed, end) : std::min(inOrder, end - 1);
    }

private:
    std::ptrdiff_t OldOf(std::ptrdiff_t heir) const { return heir < end ? heir - sides + oldSides : heir - growth; }
    bool IsChanged(std::ptrdiff_t heir) const { return heir >= changed && heir < end; }
    bool HasChanged() const { return changed < end; }
    bool HasOldChanged() const { return OldOf(changed) < end - growth; }

    const Surface3D* ArtInPlaceOf(std::ptrdiff_t heir) const
    {
        for (std::ptrdiff_t number = OldOf(changed); number < end - growth; number++)
            if (old[number]->GetEffectiveArt(0) && MostLike(oldPlaces[number], places, changed, end) == heir)
                return old[number];
        return nullptr;
    }

    // The last of fewer sides takes what the others have left.
    const Surface3D* ArtInOrderOf(std::ptrdiff_t heir) const
    {
        const std::ptrdiff_t first = OldOf(heir);
        const std::ptrdiff_t last = IsChanged(heir) && heir == end - 1 ? end - growth - 1 : first;
        for (std::ptrdiff_t number = std::max<std::ptrdiff_t>(first, 0); number <= last; number++)
            if (number < std::ssize(old) && old[number]->GetEffectiveArt(0))
                return old[number];
        return nullptr;
    }

    static std::ptrdiff_t MostLike(const BBox3D& place, const std::vector<BBox3D>& places, std::ptrdiff_t first,
                                   std::ptrdiff_t end)
    {
        const auto likeness = [&](const BBox3D& other) { return Likeness(place, other); };
        return std::ranges::max_element(places.begin() + first, places.begin() + end, {}, likeness) - places.begin();
    }

    const Surfaces& old;
    const std::ptrdiff_t oldSides, sides; // where they begin, behind the caps
    const std::ptrdiff_t growth;
    std::ptrdiff_t changed, end; // the sides that are not as they were
    bool followsPlace = false;
    std::vector<BBox3D> places, oldPlaces; // then
};

bool IsExtruded(const Object3D& solid)
{
    return solid.extension && solid.extension->kind == kGeneratorExtrude;
}

void InheritPaint(Object3D& part, const Surfaces& old, const PaintAttributeTable& attributes)
{
    if (old.empty())
        return;
    const Surfaces heirs = SurfacesOf(part);
    const Lineage lineage(heirs, old, IsExtruded(part));
    for (std::ptrdiff_t i = 0; i < std::ssize(heirs); i++)
        heirs[i]->SetAttrIndex(&attributes, lineage.PaintOf(i).GetAttrIndex(), false);
}

// Of the three kinds, each is named after itself and a number until somebody gives it a name.
bool HasOwnName(const Surface3D& surface)
{
    const std::string_view name = surface.NameOrEmpty();
    const char* const number = name.data() + (name.find_last_not_of("0123456789") + 1); // or the end
    const int type = surface.GetType();
    const int kind = type == kTypePatMesh ? kNameOfPatchMesh : type == kTypePolygon3D ? kNameOfPolygon : kNameOfRegion;
    return !name.empty() && name != DefaultObjectName(kind, static_cast<int>(std::strtol(number, nullptr, 10)));
}

// A surface of which several have come, or one that has gone into another, leaves its name to none or one of them.
void InheritNames(Object3D& part, const Surfaces& old)
{
    const Surfaces heirs = SurfacesOf(part);
    if (heirs.empty() || old.empty())
        return;
    const Lineage lineage(heirs, old, IsExtruded(part));
    for (std::ptrdiff_t i = 0; i < std::ssize(old); i++) {
        const std::ptrdiff_t heir = HasOwnName(*old[i]) ? lineage.HeirOf(i) : std::ssize(heirs);
        if (heir < std::ssize(heirs) && &lineage.PaintOf(heir) == old[i])
            heirs[heir]->SetName(old[i]->GetName());
    }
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
    Point2D from = old.GetMapFrameRect(matrix, heir.GetMapMode()).MaxCorner();
    Point2D to = heir.GetMapFrameRect(matrix, heir.GetMapMode()).MaxCorner();
    if (from.x == 0 || from.y == 0 || to.x == 0 || to.y == 0)
        return;
    const Point2D scale = old.GetMapScale();
    if (!old.IsPatchMesh() && !heir.IsPatchMesh() && scale.x != 0 && scale.y != 0) { // the art keeps its own units
        const Point2D drawn(1 / scale.x, 1 / scale.y);
        to = {to.x * drawn.x / from.x, to.y * drawn.y / from.y};
        from = drawn;
    }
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
    const Lineage lineage(heirs, old, IsExtruded(part));
    for (std::ptrdiff_t i = 0; i < std::ssize(heirs); i++) {
        const Surface3D* const model = lineage.ArtOf(i);
        if (!model) // a new cap keeps the picture or the pattern of its profile
            continue;
        Surface3D& heir = *heirs[i];
        heir.SetArtB(nullptr, 0);
        heir.SetArtC(nullptr, 0);
        heir.artB[0] = model->artB[0] ? model->artB[0]->Clone() : nullptr;
        heir.artC[0] = model->artC[0] ? model->artC[0]->Clone() : nullptr;
        heir.drawnAt = model->drawnAt;
        if (!heir.IsPatchMesh()) { // whose art has the place in itself
            heir.SetMapOffset(model->GetMapOffset());
            heir.SetMapScale(model->GetMapScale());
        }
        // In the measures that it was drawn in, strokes stay as wide as their outlines.
        TransferMappedArt(heir, *model, model->drawnAt ? *model->drawnAt : part.GetMatrix());
    }
}

} // namespace

// A part follows the old one that was built from the same path, or else the one in its position.
void InheritSurfaces(Object3D& rebuilt, Object3D& old, const PaintAttributeTable& attributes)
{
    const std::vector<Object3D*> parts = PartsOf(rebuilt);
    const std::vector<Object3D*> oldParts = PartsOf(old);
    if (parts.empty() || oldParts.empty())
        return;
    const std::vector<Object3D*> heirs = FindHeirs(oldParts, parts);
    const auto isHeir = [&](const Object3D* part) { return std::ranges::count(heirs, part) > 0; };

    for (std::size_t i = 0; i < parts.size(); i++)
        if (!isHeir(parts[i]))
            InheritPaint(*parts[i], SurfacesOf(*oldParts[std::min(i, oldParts.size() - 1)]), attributes);
    // The last of fewer parts gets the art of all further ones in turn.
    for (std::size_t i = 0; i < oldParts.size(); i++) {
        Object3D* const inPosition = parts[std::min(i, parts.size() - 1)];
        if (heirs[i])
            InheritPaint(*heirs[i], SurfacesOf(*oldParts[i]), attributes);
        if (heirs[i] || ((i == 0 || AsGroup(&rebuilt)) && !isHeir(inPosition))) {
            InheritNames(heirs[i] ? *heirs[i] : *inPosition, SurfacesOf(*oldParts[i]));
            InheritArt(heirs[i] ? *heirs[i] : *inPosition, SurfacesOf(*oldParts[i]));
        }
    }
}

Surface3D& FindHeir(const Surface3D& surface, Object3D& old, Object3D& rebuilt)
{
    const Surfaces heirs = SurfacesOf(rebuilt), before = SurfacesOf(old);
    const auto number = std::ranges::find(before, &surface) - before.begin();
    const std::ptrdiff_t heir = Lineage(heirs, before, IsExtruded(rebuilt)).HeirOf(number);
    return *heirs[std::min(heir, std::ssize(heirs) - 1)];
}
