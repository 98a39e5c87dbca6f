#pragma once

// What objects with parts have in common; included by their sources only.

#include "App/Geometry/Selection.h"
#include "App/Scene/Objects/Object3D.h"

#include <algorithm>
#include <iterator>

// Whether it is true of all parts. Changes run through the parts from the front, and each has its holder ask
// again: the exception is soonest found from the back.
template<class Part, class Test>
bool HoldsForAll(const PtrList<Part>& parts, Test test)
{
    return std::all_of(std::make_reverse_iterator(parts.end()), std::make_reverse_iterator(parts.begin()),
                       [&](const Part* part) { return test(*part); });
}

template<class Part>
void Object3D::RecountSelection(const PtrList<Part>& parts)
{
    ClearFlags(kObjectSelected | kObjectFullySelected);
    if (parts.IsEmpty())
        return;
    const auto isSelected = [](const Part& part) { return part.IsSelected(); };
    if (!isSelected(*parts[parts.Count() - 1]) && !FirstAnswer(parts, isSelected))
        return;
    SetFlags(kObjectSelected);
    if (HoldsForAll(parts, [](const Part& part) { return part.IsFullySelected(); }))
        SetFlags(kObjectFullySelected);
}

// Appends this object's entry, with what `save` records of each part below it.
template<class Part, class Save>
int Object3D::AppendEntryOfParts(Selection& selection, const PtrList<Part>& parts, Save save)
{
    std::unique_ptr<Selection> saved(new Selection);
    if (!saved || FirstAnswer(parts, [&](Part& part) { return save(part, *saved); }))
        return 1;
    return AppendEntry(selection, std::move(saved));
}

template<class Part>
void Object3D::ApplyEntryToParts(Selection& selection, const PtrList<Part>& parts)
{
    const SelectionState* const entry = selection.entries.Current();
    const bool isNamed = entry && entry->object == this;
    if (!isNamed || !entry->children) {
        Select(isNamed, 0);
        return;
    }
    Selection& saved = *entry->children;
    int32_t next = 0;
    for (Part* part : parts) {
        if (next < saved.entries.Count() && saved.entries[next]->object == part) {
            saved.entries.SetCursor(next++);
            part->ApplySelectionEntry(saved);
        } else {
            part->Select(0, 0);
        }
    }
    RecountSelection(parts);
}
