#include "App/Scene/Objects/GGroup.h"
#include "App/Scene/Objects/Object3DParts.h"

void GGroup::Select(int on, int toggle)
{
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
    return IsFullySelected() ? AppendEntry(selection, nullptr) : SaveSelectionOfChildren(selection);
}

int GGroup::SaveSelectionOfChildren(Selection& selection)
{
    return AppendEntryOfParts(selection, children,
                              [](Object3D& child, Selection& saved) { return child.SaveSelection(saved); });
}

int GGroup::AddSelectionEntry(Selection& selection, uint32_t bits, bool onlySelected)
{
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

int GGroup::CopySelectedInto(GGroup& target, bool skipLocked) const
{
    return FirstAnswer(children, [&](const Object3D& child) {
        if (child.IsFullySelected())
            return skipLocked && child.IsLocked() ? 0 : target.AddNewChild(child.Clone());
        return child.IsSelected() ? child.CopySelectedInto(target, skipLocked) : 0;
    });
}

void GGroup::SelectNextSurface(bool backward)
{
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
        if (found)
            return nullptr;
        const GGroup* const group = AsGroup(child);
        if (group && (type != 0 || !group->extension))
            found = group->FindSelectedLeaf(type);
        else if (type == 0 || child->GetType() == type)
            found = child;
        if (!found)
            return nullptr;
    }
    return found;
}
