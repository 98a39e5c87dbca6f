/*
 * Saves the selection of a tree of objects as a tree of entries, and restores it. An entry without
 * children stands for an object selected as a whole, and one with children names the parts that
 * count. Saving and restoring both go down through the children, in the order of the list.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Selection.h"

#include <memory>

// Adds an entry for the object with the selected parts; without any it stands for the whole object.
static int AppendEntry(ArtComplex& owner, Selection& selection, std::unique_ptr<Selection> parts)
{
    SelectionState* const entry = new SelectionState(&owner);
    if (!entry)
        return 1;
    Rect2D place;
    owner.GetBounds(place, false, GetShownAttributes ? GetShownAttributes() : nullptr);
    entry->bounds = BBox3D(place);
    entry->children = parts.release();
    return selection.AppendNew(entry);
}

// The same, where `save` records what counts of each child.
template<class Save>
static int AppendParts(ArtComplex& owner, Selection& selection, Save save)
{
    std::unique_ptr<Selection> parts(new Selection);
    // If saving a child fails, the parts gathered so far are dropped and no entry is added for the
    // owner.
    if (!parts || owner.children.FirstAnswer([&](Art& child) { return save(child, *parts); }))
        return 1;
    return AppendEntry(owner, selection, std::move(parts));
}

int ArtList::SaveSelection(ArtComplex& owner, Selection& selection)
{
    if (!CountSelected())
        return 0;
    if (AllSelected() && owner.GetType() != kTypeArtwork) // which stands for its children only
        return AppendEntry(owner, selection, nullptr);
    return AppendParts(owner, selection, [](Art& child, Selection& parts) { return child.SaveSelection(parts); });
}

int ArtList::AddSelectionEntries(ArtComplex& owner, Selection& selection, uint32_t bits, bool selectedOnly)
{
    // Without a selected object, where one is asked for, or if the flag test fails, no entry is
    // made, which counts as success.
    if ((selectedOnly && !CountSelected()) || !TestFlagsAll(bits))
        return 0;
    return AppendParts(owner, selection, [=](Art& child, Selection& parts) {
        return child.SaveSelectionFlagged(parts, bits, selectedOnly);
    });
}

void ArtList::RestoreSelection(ArtComplex& owner, Selection& selection)
{
    const SelectionState* const entry = selection.entries.Current();
    const bool isNamed = entry && entry->object == &owner;
    if (!isNamed || !entry->children) {
        // No entry for this owner means that nothing in it was selected, while an entry without
        // children selects everything.
        SelectAll(isNamed);
        return;
    }
    Selection& parts = *entry->children;
    parts.entries.SetCursor(0);
    // Children and entries are followed side by side, so the entries must be in list order. With
    // entries for A and C, the children A, B, C are restored, deselected and restored.
    for (Art* child : *this) {
        const SelectionState* const part = parts.entries.Current();
        if (part && part->object == child) {
            // The child reads its entry at the cursor of `parts`, so the cursor may move on only
            // after this call.
            child->RestoreSelection(parts);
            parts.entries.StepCursor();
        } else {
            child->Select(0, 0);
        }
    }
    CountSelection();
}
