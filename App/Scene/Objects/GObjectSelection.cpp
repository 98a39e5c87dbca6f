/*
 * Keeps an object's selection flags in step with its surfaces, which are selected one by one.
 * Whatever changes them ends in RecountSelection, which derives both flags anew. Select stops at
 * this object; ChildSelectionChanged also passes the news up to the parent.
 */
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Object3DParts.h"

void GObject::Select(int on, int toggle)
{
    for (Surface3D* surface : surfaces)
        surface->Select(on, toggle);
    RecountSelection(surfaces);
}

int GObject::ChildSelectionChanged(int mode, BaseObject* surface)
{
    switch (mode) {
    case kModeSelectGroup:
    case kModeSelectObject:
        Select(1, 0);
        break;
    case kModeToggleGroup:
    case kModeToggleObject:
        // The surface's present state spreads to the whole object. Without a surface the object's
        // own decides, so a partly selected object becomes wholly selected.
        Select(surface ? surface->IsSelected() : IsSelected(), 0);
        break;
    case kModeSelectSurface:
        for (Surface3D* other : surfaces)
            if (other != surface)
                other->Select(0, 0);
        [[fallthrough]];
    default:
        RecountSelection(surfaces);
    }
    return TellParentOfSelection(mode);
}

int GObject::SaveSelection(Selection& selection)
{
    if (!IsSelected())
        return 0;
    if (IsFullySelected())
        return AppendEntry(selection, nullptr);
    return AppendEntryOfParts(selection, surfaces,
                              [](Surface3D& surface, Selection& saved) { return surface.AddSelectionEntry(saved); });
}

void GObject::ApplySelectionEntry(Selection& selection)
{
    ApplyEntryToParts(selection, surfaces);
}

int GObject::CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& selected)
{
    if (IsHidden())
        return 0;
    for (Surface3D* surface : surfaces) {
        if (!surface->IsSelected())
            continue;
        if (objects.Append(this))
            return 1;
        if (selected.Append(surface)) {
            // The object was appended just before; it is taken off again so that both lists stay
            // equally long.
            objects.SetCursor(objects.Count() - 1);
            objects.RemoveAtCursor();
            return 1;
        }
    }
    return 0;
}

void GObject::SelectNextSurface(bool backward)
{
    const int32_t count = surfaces.Count();
    if (count == 0)
        return;
    const auto found = std::find_if(surfaces.begin(), surfaces.end(), [](Surface3D* s) { return s->IsSelected(); });
    if (found != surfaces.end()) {
        // Going back is a step of count - 1, which keeps the remainder from turning negative: with
        // 4 surfaces, index 0 leads to (0 + 3) % 4 = 3. A wholly selected object starts at 0
        // either way.
        const int32_t step = backward ? count - 1 : 1;
        const int32_t next = IsFullySelected() ? 0 : (static_cast<int32_t>(found - surfaces.begin()) + step) % count;
        Select(0, 0);
        surfaces[next]->Select(1, 0);
    }
    ChildSelectionChanged(kModeRecount, nullptr);
}
