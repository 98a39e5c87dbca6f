/*
 * Handles the selection of a group, which lives in its children; the group's own selected and
 * fully selected bits sum it up. Select goes down the tree and ends in Recount, while a child's
 * change comes up through ChildSelectionChanged and goes on to the parent in the same mode. Saving
 * and copying walk the selected children, and treat what is fully selected as one piece.
 */
#include "App/Scene/Objects/Members.h"
#include "App/Scene/Objects/Object3DParts.h"

void GGroup::Select(int on, int toggle)
{
    // The children go first, since Recount reads their new state. The parent is not told here;
    // SelectInRect does that afterwards through ChildSelectionChanged.
    for (Object3D* child : children)
        child->Select(on, toggle);
    Recount();
}

void GGroup::Recount()
{
    RecountSelection(children);
}

void GGroup::DeselectAllBut(const BaseObject* child)
{
    for (Object3D* other : children)
        if (other != child)
            other->Select(0, 0);
}

void GGroup::KeepOnlySelected(const BaseObject* child)
{
    DeselectAllBut(child);
    SetFlags(kObjectSelected);
    ClearFlags(kObjectFullySelected);
}

int GGroup::ChildSelectionChanged(int mode, BaseObject* child)
{
    switch (mode) {
    case kModeSelectGroup:
        Select(1, 0);
        break;
    case kModeToggleGroup:
        // The child already has its new state, and the whole group takes it over: a child that is
        // now selected brings the others with it.
        Select(child ? child->IsSelected() : IsSelected(), 0);
        break;
    case kModeSelectSurface:
    case kModeSelectObject:
        KeepOnlySelected(child);
        break;
    case kModeRecount:
    case kModeToggleSurface:
    case kModeToggleObject:
        Recount();
        break;
    default:
        break;
    }
    return TellParentOfSelection(mode);
}

void GGroup::ToggleSelection()
{
    for (Object3D* child : children)
        child->ToggleSelection();
}

int GGroup::SaveSelection(Selection& selection)
{
    if (!IsSelected())
        return 0;
    // One entry without parts stands for a fully selected group; only a partly selected one needs
    // entries for its children.
    return IsFullySelected() ? AppendEntry(selection, nullptr) : SaveSelectionOfChildren(selection);
}

int GGroup::SaveSelectionOfChildren(Selection& selection)
{
    return AppendEntryOfParts(selection, children,
                              [](Object3D& child, Selection& saved) { return child.SaveSelection(saved); });
}

int GGroup::AddSelectionEntry(Selection& selection, uint32_t bits, bool onlySelected)
{
    // TestFlags looks into the children first, so a group in which none has the bits adds no
    // entry.
    if ((onlySelected && !IsSelected()) || !TestFlags(bits))
        return 0;
    return AppendEntryOfParts(selection, children, [=](Object3D& child, Selection& saved) {
        return child.AddSelectionEntry(saved, bits, onlySelected);
    });
}

void GGroup::ApplySelectionEntry(Selection& selection)
{
    ApplyEntryToParts(selection, children);
}

int GGroup::CollectSelected(PtrList<Object3D>& list)
{
    return FirstAnswer(children, [&](Object3D& child) { return child.IsSelected() ? child.CollectSelected(list) : 0; });
}

int GGroup::CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& surfaces)
{
    if (IsHidden())
        return 0;
    return FirstAnswer(children, [&](Object3D& child) { return child.CollectSelectedSurfaces(objects, surfaces); });
}

// Of a copy that is selected as a whole.
static void DeleteMembersUnlessFree(GGroup& group)
{
    // From the back, so that a removal does not shift the places still to be visited.
    for (int32_t i = group.children.Count() - 1; i >= 0; i--) {
        Object3D* const member = group.children[i];
        if (!HasFreeSelection(*member)) {
            group.children.SetCursor(i);
            delete group.RemoveChildAtCursor();
        } else if (GGroup* const inner = AsGroup(member)) {
            DeleteMembersUnlessFree(*inner);
        }
    }
}

int GGroup::CopySelectedInto(GGroup& target, bool onlyFree) const
{
    return FirstAnswer(children, [&](const Object3D& child) {
        if (onlyFree ? !HasFreeSelection(child) : !child.IsSelected())
            return 0;
        // Parts of a partly selected subgroup go into `target` directly, with no group around
        // them. If A is selected, and B but not C in a subgroup, `target` gets copies of A and B
        // side by side.
        if (!child.IsFullySelected())
            return child.CopySelectedInto(target, onlyFree);
        Object3D* const copy = child.Clone();
        if (GGroup* const group = AsGroup(copy); group && onlyFree)
            DeleteMembersUnlessFree(*group);
        // A failure ends the copying, but the copies made before it stay in `target`.
        return target.AddNewChild(copy);
    });
}

void GGroup::SelectNextSurface(bool backward)
{
    // With several children selected, the first in order decides where the step starts; the others
    // are deselected after it.
    Object3D* const first =
        FirstAnswer(children, [](Object3D& child) { return child.IsSelected() ? &child : nullptr; });
    if (!first)
        return;
    first->SelectNextSurface(backward);
    DeselectAllBut(first);
    ClearFlags(kObjectFullySelected);
}

Object3D* GGroup::FindSelectedLeaf(int type) const
{
    Object3D* found = nullptr;
    for (Object3D* child : children) {
        if (!child->IsSelected())
            continue;
        // A second selected child settles it, whatever its type: there is no single leaf.
        if (found)
            return nullptr;
        const GGroup* const group = AsGroup(child);
        if (group && (type != 0 || !group->extension))
            found = group->FindSelectedLeaf(type);
        else if (type == 0 || child->GetType() == type)
            found = child;
        // This child is selected but gave no match, so no later child could be the only selected
        // leaf.
        if (!found)
            return nullptr;
    }
    return found;
}
