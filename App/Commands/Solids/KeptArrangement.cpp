#include "App/Commands/Solids/KeptArrangement.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Art/RefExtension.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Objects/ObjectMotion.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

// It lies behind the axis of a revolved one.
const Art* PathBehind(const Object3D& solid)
{
    const ObjectExtension* const record = solid.GetType() == kTypeGObject ? solid.extension.get() : nullptr;
    const ArtList* path = nullptr;
    if (record && record->kind == kGeneratorExtrude)
        path = static_cast<const RefExtension*>(record)->artList.get();
    else if (record && record->kind == kGeneratorRevolve)
        path = static_cast<const ArtExtension*>(record)->profile.get();
    return path && !path->IsEmpty() ? (*path)[path->Count() - 1] : nullptr;
}

namespace {

std::optional<Rect2D> OutlineOf(const Object3D& solid)
{
    const Art* const path = PathBehind(solid);
    return path ? std::optional(path->Bounds()) : std::nullopt;
}

bool IsSame(const Rect2D& a, const Rect2D& b)
{
    constexpr float kRounding = 0.05f; // points, of a file and of strokes that are outlined again
    return std::abs(a.x0 - b.x0) < kRounding && std::abs(a.y0 - b.y0) < kRounding &&
           std::abs(a.x1 - b.x1) < kRounding && std::abs(a.y1 - b.y1) < kRounding;
}

// Each solid is found once, and mostly right behind the one before it.
class Rebuilt {
public:
    explicit Rebuilt(const std::vector<Object3D*>& objects)
    {
        for (Object3D* solid : objects)
            solids.push_back({solid, OutlineOf(*solid)});
    }

    // The one whose outline is that of the old solid, moved by the shift.
    Object3D* Take(const Object3D& old, const Point2D& shift = {})
    {
        std::optional<Rect2D> outline = OutlineOf(old);
        if (!outline)
            return nullptr;
        outline->Offset(shift);
        const auto fits = [&](const Solid& solid) { return solid.outline && IsSame(*solid.outline, *outline); };
        auto found = std::find_if(solids.begin() + next, solids.end(), fits);
        if (found == solids.end())
            found = std::find_if(solids.begin(), solids.end(), fits);
        if (found == solids.end())
            return nullptr;
        next = found - solids.begin() + 1;
        found->outline.reset();
        return found->object;
    }

    // By how much the last solid lies farther on than the old one; none when it is another, or taken.
    std::optional<Point2D> ShiftOfLast(const Object3D& old) const
    {
        std::optional<Rect2D> outline = OutlineOf(old);
        if (!outline || solids.empty() || !solids.back().outline)
            return std::nullopt;
        const Point2D shift = solids.back().outline->MinCorner() - outline->MinCorner();
        outline->Offset(shift);
        return IsSame(*outline, *solids.back().outline) ? std::optional(shift) : std::nullopt;
    }

private:
    struct Solid {
        Object3D* object;
        std::optional<Rect2D> outline; // none once it is taken
    };

    std::vector<Solid> solids;
    std::ptrdiff_t next = 0;
};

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
    const std::optional<Rect2D> before = OutlineOf(old), now = OutlineOf(solid);
    if (!before || !now || IsSame(*before, *now) || old.GetMatrix() == common.GetMatrix())
        return solid.TakePlaceOf(old);
    Vector3 shift = InSpace(now->GetCenter() - before->GetCenter());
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
    const Rect2D before = *OutlineOf(old), now = *OutlineOf(heir);
    const bool hasMoved = !IsSame(before, now);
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

std::vector<Object3D*> FindHeirs(const std::vector<Object3D*>& old, const std::vector<Object3D*>& rebuilt)
{
    Rebuilt solids(rebuilt);
    std::vector<Object3D*> heirs;
    for (const Object3D* solid : old)
        heirs.push_back(solids.Take(*solid));
    if (heirs.empty() || heirs.back())
        return heirs;
    if (const std::optional<Point2D> shift = solids.ShiftOfLast(*old.back()))
        for (std::size_t i = 0; i < old.size(); i++)
            if (!heirs[i])
                heirs[i] = solids.Take(*old[i], *shift);
    return heirs;
}

Object3D* FindHeir(Object3D& old, Object3D& rebuilt)
{
    const std::vector<Object3D*> parts = PartsOf(rebuilt);
    if (parts.empty())
        return nullptr;
    Object3D* const heir = FindHeirs({&old}, parts).front();
    return heir ? heir : parts.front();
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
    Rebuilt solids(ChildrenOf(rebuilt));
    std::vector<Object3D*> heirs;
    for (const Object3D* child : old.children)
        heirs.push_back(solids.Take(*child));
    if (std::ranges::none_of(heirs, [](const Object3D* heir) { return heir; })) // nothing is recognised
        return;

    OwningList<Object3D> unused;
    unused.Swap(rebuilt.children);
    for (std::size_t i = 0; i < heirs.size(); i++) {
        const Object3D& model = *old.children[static_cast<int32_t>(i)];
        if (!heirs[i] || !IsFree(model)) {
            rebuilt.AddNewChild(model.Clone());
            continue;
        }
        unused.RemoveAll(heirs[i]);
        heirs[i]->TakePlaceOf(model);
        StandFor(*heirs[i], model, old);
        rebuilt.AddNewChild(heirs[i]);
    }
    rebuilt.FollowChildren();
}

void KeepPlaces(GGroup& rebuilt, GGroup& old)
{
    const std::vector<Object3D*> solids = PartsOf(old);
    if (solids.empty())
        return;
    const std::vector<Object3D*> made = ChildrenOf(rebuilt);
    const std::vector<Object3D*> heirs = FindHeirs(solids, made);
    const Object3D& common = CommonlyPlaced(solids);
    const bool isInOrder = made.size() == solids.size(); // such as the same word in another font
    for (std::size_t i = 0; i < made.size(); i++)
        PlaceLike(*made[i], isInOrder ? *solids[i] : common, common);
    for (std::size_t i = 0; i < heirs.size(); i++) {
        if (!heirs[i])
            continue;
        std::unique_ptr<Object3D> kept = IsFree(*solids[i]) ? nullptr : CopyMovedOn(*solids[i], *heirs[i]);
        Object3D& heir = kept ? *kept : *heirs[i];
        PlaceLike(heir, *solids[i], common);
        StandFor(heir, *solids[i], old);
        if (kept)
            Replace(rebuilt, *heirs[i], kept.release());
    }
    rebuilt.FollowChildren();
}
