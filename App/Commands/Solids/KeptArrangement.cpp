#include "App/Commands/Solids/KeptArrangement.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/RefExtension.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Objects/ObjectMotion.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

static const ArtList* DrawingBehind(const Object3D& solid)
{
    const ObjectExtension* const record = solid.GetType() == kTypeGObject ? solid.extension.get() : nullptr;
    if (record && record->kind == kGeneratorExtrude)
        return static_cast<const RefExtension*>(record)->artList.get();
    if (record && record->kind == kGeneratorRevolve)
        return static_cast<const ArtExtension*>(record)->profile.get();
    return nullptr;
}

// It lies behind the axis of a revolved one.
const Art* PathBehind(const Object3D& solid)
{
    const ArtList* const drawing = DrawingBehind(solid);
    return drawing && !drawing->IsEmpty() ? (*drawing)[drawing->Count() - 1] : nullptr;
}

namespace {

// Adds what gives a solid: not masks, guides, clicks that the pen has left behind, and what is hidden or locked.
void AddTo(std::optional<Outline>& outline, const PtrList<Art>& drawing)
{
    for (const Art* art : drawing) {
        if (ClipsOthers(*art) || (art->flags & (kArtGuide | kArtLockedOrHidden)) || IsLoneAnchor(*art))
            continue;
        if (const PtrList<Art>* const members = MembersOf(*art)) {
            AddTo(outline, *members);
            continue;
        }
        if (!outline)
            outline = {art->Bounds()};
        outline->Union(art->Bounds());
        if (art->GetType() == kTypeArtPath) {
            outline->area += SignedAreaWithinCurves(static_cast<const ArtPath*>(art)->path);
            outline->paths++;
        }
    }
}

// Empty when the solid doesn't know it. One by itself knows the whole drawing.
Outline OutlineOf(const Object3D& solid)
{
    std::optional<Outline> outline;
    if (const ArtList* const drawing = DrawingBehind(solid))
        AddTo(outline, *drawing);
    return outline.value_or(Outline());
}

std::vector<Object3D*> ChildrenOf(const GGroup& group)
{
    return {group.children.begin(), group.children.end()};
}

// One that lies where most of them do: what was moved by itself does not take along what comes to the group.
const Object3D& CommonlyPlaced(const std::vector<Object3D*>& solids)
{
    const auto countLike = [&](const Object3D* model) {
        return std::ranges::count_if(solids,
                                     [=](const Object3D* solid) { return solid->GetMatrix() == model->GetMatrix(); });
    };
    return **std::ranges::max_element(solids, {}, countLike);
}

Matrix4 StartOf(const Object3D& solid) // of a sequence
{
    return solid.GetMotion() ? solid.GetMotion()->start : solid.GetMatrix();
}

// An outline that has moved on takes along what was done to the old solid, such as a turn about its own middle.
void PlaceLike(Object3D& solid, const Object3D& old, const Object3D& common)
{
    const Outline before = OutlineOf(old), now = OutlineOf(solid);
    if (before == Rect2D() || IsInPlace(before, now) || old.GetMatrix() == common.GetMatrix())
        return solid.TakePlaceOf(old);
    Vector3 shift = InSpace(now.GetCenter() - before.GetCenter());
    if (solid.extension->kind == kGeneratorRevolve) // its outline has moved off the axis, or towards it
        shift.x = 0;
    solid.TakePlaceOf(old, Translation(-shift));
    solid.MoveOn(TransformVector3(shift, StartOf(common)), TransformVector3(shift, common.GetMatrix()));
}

// A number behind the name of the group is no name that somebody has given.
void StandFor(Object3D& heir, const Object3D& old, const GGroup& oldGroup)
{
    heir.SetFlags(old.flags & kObjectHiddenOrLocked);
    const std::string_view name = old.NameOrEmpty();
    if (!name.empty() && !name.starts_with(oldGroup.NameOrEmpty() + std::string("-")))
        heir.SetName(old.GetName());
}

// The old solid as it is, farther on where the path of its heir has moved. Null for a revolved one that has: it gets
// another shape.
std::unique_ptr<Object3D> CopyMovedOn(const Object3D& old, const Object3D& heir)
{
    const Outline before = OutlineOf(old), now = OutlineOf(heir);
    const bool hasMoved = !IsInPlace(before, now);
    if (hasMoved && old.extension->kind != kGeneratorExtrude)
        return nullptr;
    std::unique_ptr<Object3D> copy(old.Clone());
    copy->SetName(heir.GetName());
    if (hasMoved) {
        const Point2D shift = now.GetCenter() - before.GetCenter();
        copy->SetMatrix({});
        copy->FreezeTransform(Translation(InSpace(shift)));
        static_cast<RefExtension&>(*copy->extension).artList->TranslateSelected(shift, false);
    }
    return copy;
}

void Replace(GGroup& group, Object3D& child, Object3D* by)
{
    by->parent = &group;
    *std::ranges::find(group.children, &child) = by;
    delete &child;
}

} // namespace

std::vector<Object3D*> PartsOf(Object3D& object)
{
    const GGroup* const group = AsGroup(&object);
    if (!group)
        return {&object};
    std::vector<Object3D*> parts = ChildrenOf(*group);
    std::erase_if(parts, [=](const Object3D* part) { return IsGuest(*part, *group); });
    return parts;
}

Outlines OutlinesOf(const std::vector<Object3D*>& solids)
{
    Outlines outlines;
    for (const Object3D* const solid : solids)
        outlines.push_back(OutlineOf(*solid));
    return outlines;
}

Object3D* FindHeir(Object3D& old, Object3D& rebuilt)
{
    const std::vector<Object3D*> parts = PartsOf(rebuilt);
    return parts.empty() ? nullptr : parts[FindHeirs({OutlineOf(old)}, OutlinesOf(parts)).front()];
}

Vector3 ShiftOf(Object3D& old, const GGroup& builtAgain)
{
    constexpr double kRounding = 0.01; // points, of a file
    std::optional<Vector3> corner;
    old.ResetSurfaceIterator();
    while (const Surface3D* const surface = old.NextSurface()) {
        const Vector3 least = surface->GetBounds().min;
        corner = corner ? Vector3(std::min(corner->x, least.x), std::min(corner->y, least.y), 0) : least;
    }
    if (!corner || builtAgain.children.IsEmpty())
        return {};
    Vector3 shift = *corner - builtAgain.children[0]->Bounds().min;
    shift.z = 0;
    return shift.Length() < kRounding ? Vector3() : shift;
}

void TakeInGuests(GGroup& rebuilt, const GGroup& old)
{
    for (const Object3D* child : old.children)
        if (IsGuest(*child, old))
            rebuilt.AddNewChild(child->Clone());
}

void KeepArrangement(GGroup& rebuilt, const GGroup& old)
{
    const std::vector<Object3D*> made = ChildrenOf(rebuilt);
    const Heirs heirs = FindInPlace(OutlinesOf(ChildrenOf(old)), OutlinesOf(made));
    if (std::ranges::count(heirs, -1) == std::ssize(heirs)) // nothing is recognised
        return;

    OwningList<Object3D> unused;
    unused.Swap(rebuilt.children);
    for (std::size_t i = 0; i < heirs.size(); i++) {
        const Object3D& model = *old.children[static_cast<int32_t>(i)];
        if (heirs[i] < 0 || !IsFree(model)) {
            rebuilt.AddNewChild(model.Clone());
            continue;
        }
        Object3D* const heir = made[heirs[i]];
        unused.RemoveAll(heir);
        heir->TakePlaceOf(model);
        StandFor(*heir, model, old);
        rebuilt.AddNewChild(heir);
    }
    rebuilt.FollowChildren();
}

void KeepPlaces(GGroup& rebuilt, GGroup& old)
{
    const std::vector<Object3D*> solids = PartsOf(old);
    if (solids.empty())
        return;
    const std::vector<Object3D*> made = ChildrenOf(rebuilt);
    const Outlines before = OutlinesOf(solids), now = OutlinesOf(made);
    const Heirs heirs = FindHeirs(before, now);
    const Object3D& common = CommonlyPlaced(solids);
    for (Object3D* solid : made)
        solid->TakePlaceOf(common);
    for (std::size_t i = 0; i < heirs.size(); i++) {
        if (heirs[i] < 0)
            continue;
        Object3D& built = *made[heirs[i]];
        const bool isSame = HasSameSize(before[i], now[heirs[i]]);
        std::unique_ptr<Object3D> kept = isSame && !IsFree(*solids[i]) ? CopyMovedOn(*solids[i], built) : nullptr;
        Object3D& heir = kept ? *kept : built;
        PlaceLike(heir, *solids[i], common);
        if (isSame || HasSameFoot(before[i], now[heirs[i]]))
            StandFor(heir, *solids[i], old);
        if (kept)
            Replace(rebuilt, built, kept.release());
    }
    rebuilt.FollowChildren();
}
