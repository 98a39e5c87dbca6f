/*
 * Keeps child objects and lets them answer for the group: searching, measuring, moving and
 * rendering all go down to the children in their order. Whatever adds or takes out a child ends in
 * FollowChildren, which reports the changed bounds and brings the locked and hidden flags up to
 * date. The group's box is united from the children's when it is needed, and is then kept for as
 * long as it is marked valid.
 */
#include "App/Scene/Objects/GGroup.h"

#include "App/Art/FreeObjects.h"
#include "App/Scene/Objects/GObject.h"

#include <algorithm>
#include <utility>

namespace {

// What the renderer's work is estimated at.
constexpr int32_t kUnitsOfPatchMesh = 16;
constexpr int32_t kUnitsOfPolygon = 1;
constexpr int32_t kUnitsOfRegion = 6;
constexpr int32_t kUnitsOfPlacedArt = 6;

int32_t RenderUnitsOf(const Object3D& object)
{
    if (object.GetType() == kTypeArtGObject)
        return kUnitsOfPlacedArt;
    // Groups count nothing themselves, since CountRenderUnits visits their children one by one.
    if (object.GetType() != kTypeGObject)
        return 0;
    int32_t units = 0;
    for (const Surface3D* surface : static_cast<const GObject&>(object).surfaces) {
        const int type = surface->GetType();
        // Two polygons and a region make 1 + 1 + 6 = 8; a surface of any further type counts as a
        // polygon.
        units += type == kTypePatMesh ? kUnitsOfPatchMesh : type == kTypeRegion3D ? kUnitsOfRegion : kUnitsOfPolygon;
    }
    return units;
}

} // namespace

// --- Children

int GGroup::AddChild(Object3D* object)
{
    return children.Append(object) ? 1 : Adopt(*object);
}

int GGroup::InsertChildAfterCursor(Object3D* object)
{
    return children.InsertAfterCursor(object) ? 1 : Adopt(*object);
}

int GGroup::AddNewChild(Object3D* object)
{
    // The object is taken over in any case: it is deleted on failure, where AddChild leaves it
    // with the caller. Null counts as a failure, so the answer of Clone can be passed straight in.
    if (object && AddChild(object) == 0)
        return 0;
    delete object;
    return 1;
}

int GGroup::Adopt(Object3D& child)
{
    child.parent = this;
    FollowChildren();
    return 0;
}

Object3D* GGroup::RemoveFirstChild()
{
    Object3D* const child = children.PopFront();
    FollowChildren();
    return child;
}

Object3D* GGroup::RemoveChildAtCursor()
{
    Object3D* const child = children.RemoveAtCursor();
    FollowChildren();
    return child;
}

// After children have come or gone.
void GGroup::FollowChildren()
{
    Changed(kBoundsChanged);
    // UpdateBounds passes over a group without children, so the old box would stay.
    if (children.IsEmpty())
        bounds = {}; // whatever lay in it last
    UpdateParentFlags(kObjectLocked);
    UpdateParentFlags(kObjectHidden);
}

bool GGroup::Contains(const Object3D* object)
{
    const auto found = std::find(children.begin(), children.end(), object);
    if (found == children.end())
        return false;
    // RemoveChildAtCursor and InsertChildAfterCursor can go on from here; when nothing is found,
    // the cursor stays where it was.
    children.SetCursor(static_cast<int32_t>(found - children.begin()));
    return true;
}

bool GGroup::CloneChildrenInto(GGroup& copy) const
{
    return copy.children.Reserve(children.Count()) == 0 &&
           FirstAnswer(children, [&](const Object3D& child) { return copy.AddNewChild(child.Clone()); }) == 0;
}

GGroup* GGroup::Clone() const
{
    std::unique_ptr<GGroup> copy(new GGroup);
    return copy && CloneChildrenInto(*copy) && CopyBasicsTo(*copy) ? copy.release() : nullptr;
}

Object3D* GGroup::FindByName(const char* name)
{
    return Object3D::FindByName(name) ? this : FindAmongChildren(name);
}

Object3D* GGroup::FindAmongChildren(const char* name) const
{
    return FirstAnswer(children, [&](Object3D& child) { return child.FindByName(name); });
}

int GGroup::Visit(const ObjectVisitor& visitor, const VisitFilter& filter)
{
    if (!Passes(filter))
        return 0;
    int answer = visitor(*this);
    if (answer != kVisitParts)
        return answer;
    // Only kVisitStop ends the walk over the siblings; as it is also answered, it ends the walks
    // in the groups above.
    for (int32_t i = 0; i < children.Count() && answer != kVisitStop; i++)
        answer = children[i]->Visit(visitor, filter);
    return answer;
}

// --- Geometry

void GGroup::UniteChildBounds(BBox3D& out, bool selectedOnly) const
{
    bool isFirst = true;
    for (const Object3D* child : children) {
        if (selectedOnly && !child->IsSelected())
            continue;
        BBox3D box;
        child->GetBounds(box, selectedOnly);
        // The first box replaces `out`, which may hold an older one that a union could only
        // enlarge. Without a selected child, `out` stays untouched.
        if (std::exchange(isFirst, false))
            out = box;
        else
            out.Union(box);
    }
}

void GGroup::UpdateBounds() const
{
    if (HasValidBounds() || children.IsEmpty())
        return;
    UniteChildBounds(bounds, false);
    state |= kObjectBoundsValid;
}

void GGroup::GetBounds(BBox3D& out, bool selectedOnly) const
{
    if (!selectedOnly || IsFullySelected())
        Object3D::GetBounds(out, false);
    else if (IsSelected())
        UniteChildBounds(out, true);
}

Matrix4 GGroup::GetMatrix() const
{
    // While there are children, the first one speaks for the group, and the group's own matrix is
    // not looked at.
    return children.IsEmpty() ? matrix : children[0]->GetMatrix();
}

std::shared_ptr<const ObjectMotion> GGroup::GetMotion() const
{
    return children.IsEmpty() ? motion : children[0]->GetMotion();
}

void GGroup::Transform(const Matrix4& by, bool onlySelected)
{
    if (!IsTaken(*this, onlySelected))
        return;
    for (Object3D* child : children)
        if (IsTaken(*child, onlySelected))
            child->Transform(by, onlySelected);
    // Otherwise UpdateBounds could find the box still marked valid and keep the one from before
    // the move.
    state = 0;
    UpdateBounds();
}

void GGroup::Translate(const Vector3& vector, bool onlySelected)
{
    if (!IsTaken(*this, onlySelected))
        return;
    for (Object3D* child : children)
        if (IsTaken(*child, onlySelected))
            child->Translate(vector, onlySelected);
    state = 0;
    UpdateBounds();
}

void GGroup::FreezeTransform(const Matrix4& by)
{
    // The box must be up to date before the children move; united afterwards, it would contain
    // `by` already and get it a second time.
    UpdateBounds();
    bounds.Transform(by);
    for (Object3D* child : children)
        child->FreezeTransform(by);
}

// --- Rendering

int GGroup::CollectVisible(PtrList<Object3D>& list, uint32_t renderFlags)
{
    if (Passes({.onlySelected = (renderFlags & kOnlySelectedObjects) != 0, .skipHidden = true}))
        for (Object3D* child : children)
            child->CollectVisible(list, renderFlags);
    return 0;
}

int32_t GGroup::CountRenderUnits(bool onlySelected)
{
    int32_t units = 0;
    const auto count = [&](const Object3D& object) {
        // A hidden object adds nothing, but the walk still goes on to its parts, each of which is
        // judged by its own flag.
        units += object.IsHidden() ? 0 : RenderUnitsOf(object);
        return kVisitParts;
    };
    Visit(count, {.onlySelected = onlySelected});
    return units;
}
