/*
 * Holds what all scene objects share: the walk up the tree, matrix and bounds, and flags. The
 * bounds are a cache in scene coordinates: whatever changes the matrix either drops and recomputes
 * them or moves them by the same step. News of changed bounds, selection or flags climbs through
 * the parent pointers, each group passing it on. Motions are shared between objects and are
 * therefore replaced by changed copies, never altered in place.
 */
#include "App/Scene/Objects/Object3D.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/SelectObjectCommand.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/CloneOwned.h"

#include <cstring>

// Whatever program has 3D objects can select them by command.
[[maybe_unused]] static const bool isKnownToArt = [] {
    GetParent3D = [](BaseObject& object) -> BaseObject* { return static_cast<Object3D&>(object).parent; };
    ToggleSelection3D = [](BaseObject& object) { static_cast<Object3D&>(object).ToggleSelection(); };
    return true;
}();

// --- The tree

void Object3D::Changed(int code)
{
    if (code == kBoundsChanged || code == kBoundsChangedBack)
        state = 0;
    if (parent)
        parent->Changed(code);
}

GGroup* Object3D::GetRoot() const
{
    // The walk starts at the parent, so a topmost object, even a scene, answers null for itself.
    GGroup* root = parent;
    while (root && root->parent)
        root = root->parent;
    return root;
}

Scene3D* Object3D::GetScene() const
{
    GGroup* const root = GetRoot();
    return root && root->GetType() == kTypeScene3D ? static_cast<Scene3D*>(root) : nullptr;
}

Object3D* Object3D::FindByName(const char* name)
{
    return GetName() && std::strcmp(GetName(), name) == 0 ? this : nullptr;
}

int Object3D::Visit(const ObjectVisitor& visitor, const VisitFilter& filter)
{
    return Passes(filter) ? visitor(*this) : 0;
}

bool Object3D::Passes(const VisitFilter& filter) const
{
    return !(filter.onlySelected && !IsSelected()) && !(filter.skipHidden && IsHidden()) &&
           !(filter.skipLocked && IsLocked());
}

bool Object3D::CopyBasicsTo(Object3D& copy) const
{
    CopyPlaceAndFlagsTo(copy);
    return copy.CopyNameFrom(*this) && CloneOwned(copy.extension, extension);
}

void Object3D::CopyPlaceAndFlagsTo(Object3D& copy) const
{
    copy.bounds = bounds;
    // The valid bit goes along with the copied bounds; the plug-in mark stays with the original.
    copy.state = state & ~kObjectPlugInMark;
    copy.matrix = matrix;
    copy.motion = motion;
    copy.SetFlagWord(flags);
}

// --- Geometry

void Object3D::GetBounds(BBox3D& out, bool) const
{
    UpdateBounds();
    out = bounds;
}

BBox3D Object3D::Bounds() const
{
    BBox3D box;
    GetBounds(box, false);
    return box;
}

void Object3D::SetBounds(const BBox3D& box)
{
    bounds = box;
    state |= kObjectBoundsValid;
}

void Object3D::SetMatrix(const Matrix4& newMatrix)
{
    matrix = newMatrix;
    // Marks the old box as stale before UpdateBounds is asked for the one under the new matrix.
    state = 0;
    UpdateBounds();
}

void Object3D::TakePlaceOf(const Object3D& other, const Matrix4& within)
{
    // The left factor acts first: `within` leads into the other's coordinates, and its matrix from
    // there into the scene.
    SetMatrix(within * other.GetMatrix());
    motion = other.GetMotion();
    if (motion && within != Matrix4()) {
        const auto own = std::make_shared<ObjectMotion>(*motion);
        own->start = within * own->start;
        motion = own;
    }
}

void Object3D::MoveOn(const Vector3& atStart, const Vector3& now)
{
    Matrix4 moved = matrix;
    moved.TranslateByVector(now);
    SetMatrix(moved);
    if (motion) {
        const auto own = std::make_shared<ObjectMotion>(*motion);
        own->MoveOn(atStart, now);
        motion = own;
    }
}

void Object3D::ForgetMotion()
{
    Visit([](Object3D& object) {
        object.motion = nullptr;
        // Sends the walk on into children; with the default filter, hidden and locked objects lose
        // their motion too.
        return kVisitParts;
    });
}

void Object3D::Transform(const Matrix4& by, bool)
{
    if (IsFree(*this))
        MoveBy(by);
}

void Object3D::Translate(const Vector3& vector, bool)
{
    if (IsFree(*this))
        MoveBy(vector);
}

void Object3D::MoveBy(const Matrix4& by)
{
    // The box must be current under the old matrix; then box and matrix take the same step and the
    // cache stays valid.
    UpdateBounds();
    bounds.Transform(by);
    matrix *= by;
}

void Object3D::MoveBy(const Vector3& vector)
{
    UpdateBounds();
    bounds.Offset(vector);
    matrix.TranslateByVector(vector);
}

// --- In views

IntRect Object3D::GetScreenRect(const CameraMapping& view, bool selectedOnly) const
{
    BBox3D box;
    GetBounds(box, selectedOnly);
    return view.BoxToDeviceRect(box);
}

bool Object3D::IsLeftOutOfDrawing(uint32_t drawFlags) const
{
    // A partly selected object passes both tests and is drawn under either flag.
    return IsHidden() || ((drawFlags & kDrawSkipUnselected) && !IsSelected()) ||
           ((drawFlags & kDrawSkipFullySelected) && IsFullySelected());
}

// --- Selection

void Object3D::ToggleSelection()
{
    // A partly selected object counts as selected, so toggling deselects all of it.
    Select(!IsSelected(), 0);
    ChildSelectionChanged(kModeRecount, nullptr);
}

int Object3D::CollectSelectedSurfaces(PtrList<Object3D>&, PtrList<Surface3D>&)
{
    return 0;
}

int Object3D::TellParentOfSelection(int mode)
{
    return parent ? parent->ChildSelectionChanged(mode, this) : 0;
}

int Object3D::AppendEntry(Selection& selection, std::unique_ptr<Selection> parts)
{
    SelectionState* const entry = new SelectionState(this);
    if (!entry)
        return 1;
    entry->bounds = Bounds();
    // The entry takes over the parts; null is what marks the object as saved whole.
    entry->children = parts.release();
    return selection.AppendNew(entry);
}

// --- Flags

void Object3D::UpdateParentFlags(uint32_t bits)
{
    if (parent)
        parent->UpdateParentFlags(bits);
}

void Object3D::SetFlagsIfSelected(uint32_t bits)
{
    if (!IsSelected())
        return;
    SetFlags(bits);
    UpdateParentFlags(bits);
}

void Object3D::ClearFlagsIfSelected(uint32_t bits)
{
    // Where nothing would change, the groups above are spared the update.
    if (!TestFlagsIfSelected(bits))
        return;
    ClearFlags(bits);
    UpdateParentFlags(bits);
}

void Object3D::ClearFlagsAndSelect(uint32_t bits)
{
    // Asked before the bits go, as they decide what gets selected.
    if (!TestFlags(bits))
        return;
    Select(1, 0);
    ChildSelectionChanged(kModeRecount, nullptr);
    ClearFlags(bits);
    UpdateParentFlags(bits);
}
