#include "App/Commands/Solids/SurfaceHeirs.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/ObjectNames.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Commands/Solids/Lineage.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Geometry/Angles.h"
#include "App/Scene/Surfaces/FlatSurface.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace {

void InheritPaint(const Lineage& lineage, const PaintAttributeTable& attributes)
{
    for (std::ptrdiff_t i = 0; i < std::ssize(lineage.heirs); i++)
        lineage.heirs[i]->SetAttrIndex(&attributes, lineage.PaintOf(i).GetAttrIndex(), false);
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
void InheritNames(const Lineage& lineage)
{
    for (std::ptrdiff_t i = 0; i < std::ssize(lineage.old); i++)
        if (const std::ptrdiff_t heir = lineage.HeirOf(i);
            HasOwnName(*lineage.old[i]) && &lineage.PaintOf(heir) == lineage.old[i])
            lineage.heirs[heir]->SetName(lineage.old[i]->GetName());
}

// --- Mapped art. In between two surfaces it is in the units of artwork.

void LiftOff(ArtList& art, const Surface3D& surface, const Point2D& size, const Matrix4& matrix)
{
    if (surface.IsPatchMesh())
        return surface.MapParamsToArt(art, surface.GetMapMode(), &matrix);
    Matrix4 lift;
    lift.Translate(surface.GetMapOffset().x, surface.GetMapOffset().y, 0);
    lift.Scale(surface.GetMapScale().x * size.x, surface.GetMapScale().y * size.y, 1);
    art.TransformSelected(lift, false);
}

void LayOn(ArtList& art, Surface3D& surface, const Point2D& size, const Matrix4& matrix)
{
    if (surface.IsPatchMesh()) {
        if (&art == surface.artB[0]) // the other list is what its window opens
            return surface.MapShownArtToParams(art, surface.GetMapMode(), &matrix);
        return surface.MapArtToParams(art, surface.GetMapMode(), &matrix);
    }
    surface.SetMapScale({surface.GetMapExtent().x / size.x, surface.GetMapExtent().y / size.y});
    surface.SetMapOffset({});
}

// The art of a disc that a profile draws runs another way than that of a cap in the same place.
Matrix4 TurnBetween(const Surface3D& old, const Surface3D& heir)
{
    constexpr double kSamePlane = 0.999;
    Matrix4 turn;
    if (old.IsPatchMesh() || heir.IsPatchMesh())
        return turn;
    const auto &from = static_cast<const FlatSurface&>(old), &to = static_cast<const FlatSurface&>(heir);
    const Vector3 across = from.GetFrame().Across();
    const MapFrame frame = to.GetFrame();
    if (Dot(from.GetNormal(), to.GetNormal()) > kSamePlane)
        turn.RotateZ(90 * std::round(ToDegrees(std::atan2(Dot(across, frame.Up()), Dot(across, frame.Across()))) / 90));
    return turn;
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
    const Matrix4 turn = About(InSpace(from * 0.5), TurnBetween(old, heir));
    std::optional<Point2D> shift;
    for (ArtList* art : {heir.artB[0], heir.artC[0]}) {
        if (!art || art->IsEmpty())
            continue;
        LiftOff(*art, old, from, matrix);
        if (turn != Matrix4())
            art->TransformSelected(turn, false);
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

void InheritArt(const Lineage& lineage, const Matrix4& matrix)
{
    for (std::ptrdiff_t i = 0; i < std::ssize(lineage.heirs); i++) {
        const Surface3D* const model = lineage.ArtOf(i);
        if (!model) // a new cap keeps the picture or the pattern of its profile
            continue;
        Surface3D& heir = *lineage.heirs[i];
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
        TransferMappedArt(heir, *model, model->drawnAt ? *model->drawnAt : matrix);
    }
}

bool HasSurfaces(Object3D& solid)
{
    solid.ResetSurfaceIterator();
    return solid.NextSurface();
}

} // namespace

void InheritSurfaces(Object3D& rebuilt, Object3D& old, const PaintAttributeTable& attributes)
{
    const std::vector<Object3D*> parts = PartsOf(rebuilt), oldParts = PartsOf(old);
    if (parts.empty() || oldParts.empty())
        return;
    const Kinship kinship(parts, oldParts);
    const auto inherit = [&](std::ptrdiff_t part, std::ptrdiff_t model) {
        if (!HasSurfaces(*parts[part]) || !HasSurfaces(*oldParts[model]))
            return;
        const Lineage lineage(*parts[part], *oldParts[model]);
        if (kinship.models[part] == model)
            InheritPaint(lineage, attributes);
        if (kinship.successors[model] == part) {
            InheritNames(lineage);
            InheritArt(lineage, parts[part]->GetMatrix());
        }
    };
    // What has gone into another's successor leaves its art where that has none.
    for (std::ptrdiff_t i = 0; AsGroup(&rebuilt) && i < std::ssize(oldParts); i++)
        if (const std::ptrdiff_t part = kinship.successors[i]; part >= 0 && kinship.models[part] != i)
            inherit(part, i);
    for (std::ptrdiff_t i = 0; i < std::ssize(parts); i++)
        inherit(i, kinship.models[i]);
}

Surface3D& FindHeir(const Surface3D& surface, Object3D& old, Object3D& rebuilt)
{
    const Lineage lineage(rebuilt, old);
    return *lineage.heirs[lineage.HeirOf(std::ranges::find(lineage.old, &surface) - lineage.old.begin())];
}
