#include "App/Commands/Solids/SurfaceHeirs.h"

#include "App/Art/Lists/ArtList.h"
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

// Which old surface, by number, each heir follows. Caps come first, and the newest of them before the others: the cut
// faces of a part of a turn before the ends of the profile. Sides follow one another in order, and where the profile
// has got or lost a point, those on either side of it stay what they were.
class Lineage {
public:
    Lineage(const Surfaces& heirs, const Surfaces& old)
        : old(old),
          bounds(BoundsOf(heirs)),
          oldBounds(BoundsOf(old)),
          oldSides(CountCaps(old)),
          sides(CountCaps(heirs)),
          growth(std::ssize(heirs) - std::ssize(old)),
          end(std::ssize(heirs))
    {
        const auto isSame = [&](std::ptrdiff_t heir, std::ptrdiff_t of) {
            return bounds[heir].NearlyEqual(oldBounds[of]);
        };
        changed = sides;
        while (changed < end && OldOf(changed) < std::ssize(old) && isSame(changed, OldOf(changed)))
            changed++;
        while (end > changed && end - growth > OldOf(changed) && isSame(end - 1, end - 1 - growth))
            end--;
    }

    // New caps take the first surface's paint, and more sides than there were that of the last.
    const Surface3D& PaintOf(std::ptrdiff_t heir) const { return *old[NumberForPaint(heir)]; }

    // A letter with other sides than the old one is painted alike on its bevel, and alike between.
    const Surface3D& PaintInDepthOf(std::ptrdiff_t heir) const
    {
        const std::ptrdiff_t number = NumberForPaint(heir);
        return *old[IsChanged(heir) ? NearestInDepth(heir, number) : number];
    }

    // Null where there is none. The last of fewer sides takes what the others have left.
    const Surface3D* ArtOf(std::ptrdiff_t heir) const
    {
        const std::ptrdiff_t first = OldOf(heir);
        const std::ptrdiff_t last = IsChanged(heir) && heir == end - 1 ? end - growth - 1 : first;
        for (std::ptrdiff_t number = std::max<std::ptrdiff_t>(first, 0); number <= last; number++)
            if (number < std::ssize(old) && old[number]->GetEffectiveArt(0))
                return old[number];
        return nullptr;
    }

private:
    std::ptrdiff_t OldOf(std::ptrdiff_t heir) const { return heir < end ? heir - sides + oldSides : heir - growth; }

    bool IsChanged(std::ptrdiff_t heir) const { return heir >= changed && heir < end; }

    std::ptrdiff_t NumberForPaint(std::ptrdiff_t heir) const
    {
        std::ptrdiff_t number = OldOf(heir);
        if (IsChanged(heir))
            number = std::max(std::min(number, end - growth - 1), oldSides);
        return std::clamp<std::ptrdiff_t>(number, 0, std::ssize(old) - 1);
    }

    std::ptrdiff_t NearestInDepth(std::ptrdiff_t heir, std::ptrdiff_t number) const
    {
        const std::ptrdiff_t first = OldOf(changed), count = end - growth - first;
        for (std::ptrdiff_t distance = 0; distance < count; distance++)
            for (const std::ptrdiff_t near : {number - distance, number + distance})
                if (near >= first && near < first + count && IsAsDeep(bounds[heir], oldBounds[near]))
                    return near;
        return number;
    }
    static bool IsAsDeep(const BBox3D& a, const BBox3D& b)
    {
        constexpr float kRounding = 0.01f; // points
        return std::abs(a.min.z - b.min.z) < kRounding && std::abs(a.max.z - b.max.z) < kRounding;
    }

    const Surfaces& old;
    const std::vector<BBox3D> bounds, oldBounds;
    const std::ptrdiff_t oldSides, sides; // where they begin, behind the caps
    const std::ptrdiff_t growth;
    std::ptrdiff_t changed, end; // the sides that are not as they were
};

void InheritPaint(Object3D& part, Object3D& oldPart, const PaintAttributeTable& attributes)
{
    const Surfaces heirs = SurfacesOf(part), old = SurfacesOf(oldPart);
    if (old.empty())
        return;
    const Lineage lineage(heirs, old);
    const bool isExtruded = part.extension && part.extension->kind == kGeneratorExtrude;
    for (std::ptrdiff_t i = 0; i < std::ssize(heirs); i++) {
        const Surface3D& model = isExtruded ? lineage.PaintInDepthOf(i) : lineage.PaintOf(i);
        heirs[i]->SetAttrIndex(&attributes, model.GetAttrIndex(), false);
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
    const Lineage lineage(heirs, old);
    for (std::ptrdiff_t i = 0; i < std::ssize(heirs); i++) {
        const Surface3D* const model = lineage.ArtOf(i);
        if (!model) // a new cap keeps the picture or the pattern of its profile
            continue;
        Surface3D& heir = *heirs[i];
        heir.SetArtB(nullptr, 0);
        heir.SetArtC(nullptr, 0);
        heir.artB[0] = model->artB[0] ? model->artB[0]->Clone() : nullptr;
        heir.artC[0] = model->artC[0] ? model->artC[0]->Clone() : nullptr;
        if (!heir.IsPatchMesh()) { // whose art has the place in itself
            heir.SetMapOffset(model->GetMapOffset());
            heir.SetMapScale(model->GetMapScale());
        }
        TransferMappedArt(heir, *model, part.GetMatrix());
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
            InheritPaint(*parts[i], *oldParts[std::min(i, oldParts.size() - 1)], attributes);
    // The last of fewer parts gets the art of all further ones in turn.
    for (std::size_t i = 0; i < oldParts.size(); i++) {
        Object3D* const inPosition = parts[std::min(i, parts.size() - 1)];
        if (heirs[i])
            InheritPaint(*heirs[i], *oldParts[i], attributes);
        if (heirs[i] || ((i == 0 || AsGroup(&rebuilt)) && !isHeir(inPosition)))
            InheritArt(heirs[i] ? *heirs[i] : *inPosition, SurfacesOf(*oldParts[i]));
    }
}
