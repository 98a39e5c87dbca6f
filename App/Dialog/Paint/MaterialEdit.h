#pragma once

#include "App/Commands/Paint/ApplyMaterialCommand.h"
#include "App/Commands/Workspace.h"
#include "App/Dialog/Items/Ink.h"

// The colour palette's working copy of the selection's material. It knows in what the selected parts differ, and what
// the user has changed; only the latter is applied.
class MaterialEdit {
public:
    MaterialEdit() { material.SetDefaultColors(); }
    // Without indexes it shows the table's current attribute.
    MaterialEdit(const PaintAttributeTable& table, const IntList& selected, bool canBePainted = true);

    const ColorValue& ColorIn(ColorSlot slot) const;
    void SetColor(ColorSlot slot, const ColorValue& color);
    void SetInk(ColorSlot slot, Ink ink, float strength);
    void NoteChanged(MaterialField field) { changedMask |= field; } // of `material`

    // Mixed: the parts differ in it, and the user has not set it.
    bool IsMixed(MaterialField field) const { return mixedMask & ~changedMask & field; }
    bool IsInkMixed(ColorSlot slot, Ink ink) const;
    bool IsColorUnknown(ColorSlot slot) const; // mixed, or custom without a name
    bool IsChanged(MaterialField field) const { return changedMask & field; }

    bool CanBeShown() const; // on a ball
    bool CanBeApplied() const;
    ApplyMaterialCommand* NewCommand(CommandTarget target, PaintAttributeTable& table) const; // null without memory

    PaintAttribute material;

private:
    ColorValue& ColorToEdit(ColorSlot slot) { return const_cast<ColorValue&>(ColorIn(slot)); }
    bool IsUntouchedMixture() const { return mixedMask && !changedMask; }

    void CollectSelectionColors(const PaintAttributeTable& table, const IntList& selected);
    void MergeColor(ColorSlot slot, const ColorValue& next);
    void MergeShading(const PaintAttribute& next);

    bool canBePainted = false; // what is selected
    bool areAlike = true;      // the selected parts, also in what the palette does not show
    int32_t attrIndex = 0;     // that it was loaded from
    // Both have MaterialField, and between its bits five for the inks of each colour.
    uint32_t mixedMask = 0;
    uint32_t changedMask = 0;
};
