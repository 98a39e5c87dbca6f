/*
 * Carries a change of the custom colours, which the dictionary already shows when Do is called,
 * over to the paint attributes and the palette. Paint with a removed colour gets a plain one, and
 * paint with an edited or renamed colour follows it. The former dictionary entries and the
 * replaced attributes are kept in the command, and each step trades them for those in use. So Undo
 * makes the same exchanges again, while Redo searches the table anew.
 */
#include "App/Commands/Paint/DeleteCustomColorsCommand.h"

#include "App/Art/UserInterface.h"

#include <algorithm>

namespace {

constexpr ColorSlot kSlots[] = {kFillSlot, kStrokeSlot, kShadeSlot};
constexpr float kLightGray = 0.75f;

ColorValue& ColorIn(PaintAttribute& paint, ColorSlot slot)
{
    return slot == kFillSlot ? paint.fillColor : slot == kStrokeSlot ? paint.strokeColor : paint.shadeColor;
}

// Only named colours can be in the lists of removed or changed ones, so other attributes need not
// be copied.
bool HasNamedColor(const PaintAttribute& paint)
{
    return paint.fillColor.GetName() || paint.strokeColor.GetName() || paint.shadeColor.GetName();
}

} // namespace

bool HaveSameColors(const CCDict& dictionary, const CCDict& other)
{
    // Equals alone is not enough here: the components are compared too. The order of the entries
    // counts as well.
    const auto areSame = [](const ColorValue* a, const ColorValue* b) {
        return a->Equals(*b) && a->SameComponents(*b);
    };
    return std::ranges::equal(dictionary.entries, other.entries, areSame);
}

DeleteCustomColorsCommand::DeleteCustomColorsCommand(DocumentWindow* document, PaintAttributeTable& table,
                                                     std::unique_ptr<CCDict> before, CCDict& dictionary,
                                                     std::unique_ptr<CCDict> removed, std::unique_ptr<NameList> changed)
    : NamedCommand(kUndoCustomColors, kCmdUndoable | kCmdMaterialsChanged),
      document(document),
      table(table),
      dictionary(dictionary),
      otherColors(std::move(before)),
      removed(std::move(removed)),
      changed(std::move(changed))
{
}

int DeleteCustomColorsCommand::Do()
{
    const bool isNew = !HaveSameColors(dictionary, *otherColors);
    // The colours are copied before UpdateAttributes reads them. That comes last because it
    // changes the table only if it succeeds, so going back means no more than swapping the
    // dictionary.
    if (!isNew || KeepChangedColors() || UpdateAttributes()) {
        dictionary.entries.Swap(otherColors->entries);
        userInterface->RefreshCustomColors();
        return isNew ? 1 : kCommandRefused;
    }
    const PaintAttribute* const material = workspace->GetPaletteMaterial();
    // Has to be copied before UpdatePalette changes the colours in place.
    oldPaletteMaterial = material ? *material : table[table.currentIndex];
    UpdatePalette();
    Show();
    return 0;
}

int DeleteCustomColorsCommand::Undo()
{
    dictionary.entries.Swap(otherColors->entries);
    ExchangeAttributes();
    if (PaintAttribute* const material = workspace->GetPaletteMaterial()) {
        *material = *oldPaletteMaterial;
        for (const ColorSlot slot : kSlots)
            workspace->PaletteColorChanged(slot);
    }
    Show();
    return 0;
}

int DeleteCustomColorsCommand::Redo()
{
    // What can fail goes first, so that a failure leaves the dictionary as it was. The new colours
    // come from the command's own copies, so the swap may wait.
    if (UpdateAttributes())
        return 1;
    dictionary.entries.Swap(otherColors->entries);
    UpdatePalette();
    Show();
    return 0;
}

// Those in the dictionary may be edited and deleted by the next change.
int DeleteCustomColorsCommand::KeepChangedColors()
{
    if (!changed)
        return 0;
    // With the room made beforehand, no copy can get lost between Clone and Append.
    if (changedColors.Reserve(changed->Count()))
        return 1;
    for (ChangedColor* entry : *changed) {
        ColorValue* const copy = entry->color->Clone();
        if (!copy)
            return 1;
        changedColors.Append(copy);
        // From now on the entry points to the command's copy, and UpdateColor reads that.
        entry->color = copy;
    }
    return 0;
}

// All or none.
int DeleteCustomColorsCommand::UpdateAttributes()
{
    // What a former run left here is out of use: after Undo these are the repainted copies, and
    // Redo makes new ones.
    otherAttributes.DeleteAll();
    indexes.Clear();
    for (int32_t i = 0; i < table.Count(); i++) {
        if (!HasNamedColor(table[i]))
            continue;
        std::unique_ptr<PaintAttribute> copy(table[i].Clone());
        Outcome outcome = copy ? kUnchanged : kNoMemory;
        for (const ColorSlot slot : kSlots)
            if (outcome != kNoMemory)
                outcome = std::max(outcome, UpdateColor(ColorIn(*copy, slot), slot));
        if (outcome == kUnchanged)
            continue;
        // Until the release below, the copy is freed on each way out. The table is still
        // untouched, for the exchange waits until all copies are there.
        if (outcome == kNoMemory || indexes.Append(i) || otherAttributes.Append(copy.get()))
            return 1;
        copy.release();
    }
    ExchangeAttributes();
    return 0;
}

void DeleteCustomColorsCommand::UpdatePalette()
{
    PaintAttribute* const material = workspace->GetPaletteMaterial();
    for (const ColorSlot slot : kSlots)
        if (material && UpdateColor(ColorIn(*material, slot), slot) != kUnchanged)
            workspace->PaletteColorChanged(slot);
}

DeleteCustomColorsCommand::Outcome DeleteCustomColorsCommand::UpdateColor(ColorValue& color, ColorSlot slot) const
{
    // Removal is looked up first and wins over a change. A fill becomes gray 0.75, a shade gray 0,
    // and a stroke a default ColorValue.
    if (removed && removed->Find(color) >= 0) {
        color = slot == kStrokeSlot ? ColorValue() : ColorValue::Gray(slot == kFillSlot ? kLightGray : 0);
        return kChanged;
    }
    const int32_t index = changed ? changed->FindByEntryName(color) : -1;
    if (index < 0)
        return kUnchanged;
    const ChangedColor& entry = *(*changed)[index];
    color.TakeComponents(*entry.color);
    // The name is set only for a renamed entry, and only that can fail here.
    return !entry.formerName.empty() && color.SetName(entry.color->GetName()) ? kNoMemory : kChanged;
}

// Another window's Undo may have shortened the table meanwhile.
void DeleteCustomColorsCommand::ExchangeAttributes()
{
    // The indexes were gathered upwards, so the first one past the end finishes the loop: with 2,
    // 5 and 9 and a table of 8, only 2 and 5 are exchanged. Calling it again puts the former
    // attributes back.
    for (int32_t i = 0; i < indexes.Count() && indexes[i] < table.Count(); i++)
        otherAttributes[i] = table.Exchange(indexes[i], otherAttributes[i]);
}

void DeleteCustomColorsCommand::Show() const
{
    workspace->RefreshPaintedViews(document);
    userInterface->RefreshCustomColors();
}
