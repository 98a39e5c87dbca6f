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
#include <ranges>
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

using Outline = std::optional<Rect2D>; // of the path behind a solid; none for one that doesn't know it

Outline OutlineOf(const Object3D& solid)
{
    const Art* const path = PathBehind(solid);
    return path ? Outline(path->Bounds()) : std::nullopt;
}

bool IsSame(const Rect2D& a, const Rect2D& b)
{
    constexpr float kRounding = 0.05f; // points, of a file and of strokes that are outlined again
    return std::abs(a.x0 - b.x0) < kRounding && std::abs(a.y0 - b.y0) < kRounding &&
           std::abs(a.x1 - b.x1) < kRounding && std::abs(a.y1 - b.y1) < kRounding;
}

bool HasMovedBy(const Point2D& shift, Outline old, const Outline& now)
{
    if (old)
        old->Offset(shift);
    return old && now && IsSame(*old, *now);
}

// By how much the outline has moved; none when it is another.
std::optional<Point2D> ShiftBetween(const Outline& old, const Outline& now)
{
    const Point2D shift = old && now ? now->MinCorner() - old->MinCorner() : Point2D();
    return HasMovedBy(shift, old, now) ? std::optional(shift) : std::nullopt;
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
        const Outline outline = OutlineOf(old);
        const auto fits = [&](const Solid& solid) { return HasMovedBy(shift, outline, solid.outline); };
        auto found = std::find_if(solids.begin() + next, solids.end(), fits);
        if (found == solids.end())
            found = std::find_if(solids.begin(), solids.end(), fits);
        if (found == solids.end())
            return nullptr;
        next = found - solids.begin() + 1;
        found->outline.reset();
        return found->object;
    }

    // None when that one is taken.
    Outline First() const { return solids.front().outline; }
    Outline Last() const { return solids.back().outline; }

private:
    struct Solid {
        Object3D* object;
        Outline outline; // none once it is taken
    };

    std::vector<Solid> solids;
    std::ptrdiff_t next = 0;
};

// How many solids at the beginning of both rows have moved on together.
std::ptrdiff_t CountMoved(const auto& old, const auto& rebuilt)
{
    const std::optional<Point2D> shift = ShiftBetween(OutlineOf(*old.front()), OutlineOf(*rebuilt.front()));
    const auto hasMoved = [&](const Object3D* before, const Object3D* now) {
        return shift && HasMovedBy(*shift, OutlineOf(*before), OutlineOf(*now));
    };
    return std::ranges::mismatch(old, rebuilt, hasMoved).in1 - old.begin();
}

// Where letters were typed or deleted in one place, and the word was moved at most: the others go by their order, since
// equal ones may lie where another one did. Empty when more has changed.
std::vector<Object3D*> FindAroundTyped(const std::vector<Object3D*>& old, const std::vector<Object3D*>& rebuilt)
{
    const std::ptrdiff_t growth = std::ssize(rebuilt) - std::ssize(old);
    const std::ptrdiff_t before = CountMoved(old, rebuilt);
    const std::ptrdiff_t behind = CountMoved(old | std::views::reverse, rebuilt | std::views::reverse);
    if (growth == 0 || before + behind < std::min(std::ssize(old), std::ssize(rebuilt)))
        return {};
    std::vector<Object3D*> heirs(old.size());
    for (std::ptrdiff_t i = 0; i < std::ssize(old); i++)
        if (i < before || i + growth >= before)
            heirs[i] = rebuilt[i < before ? i : i + growth];
    return heirs;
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
    const std::ptrdiff_t found = std::ssize(old) - std::ranges::count(heirs, nullptr);
    if (found == std::min(std::ssize(old), std::ssize(rebuilt)))
        return heirs;
    if (std::vector<Object3D*> aroundTyped = FindAroundTyped(old, rebuilt); !aroundTyped.empty())
        return aroundTyped;

    const auto takeWith = [&](std::size_t number, const Outline& now) { // what has moved as that one has
        const Outline before = heirs[number] ? std::nullopt : OutlineOf(*old[number]);
        if (const std::optional<Point2D> shift = ShiftBetween(before, now))
            for (std::size_t i = 0; i < old.size(); i++)
                if (!heirs[i])
                    heirs[i] = solids.Take(*old[i], *shift);
    };
    takeWith(old.size() - 1, solids.Last());
    takeWith(0, solids.First());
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
