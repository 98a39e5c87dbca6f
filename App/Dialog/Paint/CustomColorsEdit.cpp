/*
 * Edits a clone of a document's colour dictionary, so the original stays as it was until Commit
 * swaps a copy of the edited entries into it. The constructor ties the original names to the
 * objects in the clone that began with them. Renaming and recolouring write into the same object,
 * so the tie outlasts both, and Delete cuts it. FindUnused and Commit follow the tie to learn
 * where an original colour stands now. Rows are places in a sorted dictionary, so an index may be
 * out of date once a colour is added, renamed or deleted.
 */
#include "App/Dialog/Paint/CustomColorsEdit.h"

#include "App/Commands/Paint/DeleteCustomColorsCommand.h"
#include "App/Framework/Services/UIStrings.h"

#include <algorithm>

constexpr int kHighestColorNumber = 9998;

CustomColorsEdit::CustomColorsEdit(CCDict& original) : original(original), colors(original.Clone())
{
    // The clone is tested first because Count would go through a null pointer without it.
    for (int32_t i = 0; colors && i < Count(); ++i)
        successors.emplace((*this)[i].NameOrEmpty(), &(*this)[i]);
}

int32_t CustomColorsEdit::IndexOf(const std::string& name) const
{
    ColorValue key;
    key.SetName(name.c_str());
    return colors->Find(key);
}

int32_t CustomColorsEdit::NewColor(const std::string& nameFormat)
{
    // With the names for 1 and 2 taken, the third pass settles on 3. When the last number is taken
    // as well, the answer is kNameTaken.
    for (int number = 1; number <= kHighestColorNumber; ++number) {
        const std::string name = FillInText(nameFormat, {std::to_string(number)});
        if (IndexOf(name) >= 0)
            continue;
        std::unique_ptr<ColorValue> color(new ColorValue);
        if (!color || color->SetName(name.c_str()))
            return kNoMemory;
        color->kind = kColorCustom;
        // The dictionary takes the colour over and chooses its place, hence the lookup by name
        // afterwards.
        colors->InsertSorted(color.release());
        return IndexOf(name);
    }
    return kNameTaken;
}

int32_t CustomColorsEdit::Rename(int32_t index, const std::string& name)
{
    ColorValue renamed = (*this)[index];
    // The name is cut before the lookup, so names that differ only after 31 characters clash. Room
    // is reserved while the colour is still in its row, since a failure after it was taken out
    // would lose it.
    if (renamed.SetName(name.substr(0, kLongestName).c_str()) || colors->entries.Reserve(1))
        return kNoMemory;
    if (const int32_t bearer = colors->Find(renamed); bearer >= 0)
        return bearer == index ? index : kNameTaken;
    if ((*this)[index].AssignFrom(renamed))
        return kNoMemory;
    // The same object moves to its new sorted place, so the pointers in successors still hold.
    colors->entries.SetCursor(index);
    colors->InsertSorted(colors->entries.RemoveAtCursor());
    return colors->Find(renamed);
}

void CustomColorsEdit::SetInks(int32_t index, ColorValue color)
{
    color.ToProcess();
    (*this)[index].TakeComponents(color);
}

void CustomColorsEdit::Delete(const std::vector<bool>& rows)
{
    // Going from the last row to the first keeps the rows still to come in place: with 1 and 3
    // marked, 3 goes first and 1 is still 1.
    for (int32_t row = Count() - 1; row >= 0; --row) {
        if (!rows[row])
            continue;
        colors->entries.SetCursor(row);
        const std::unique_ptr<ColorValue> color(colors->entries.RemoveAtCursor());
        // The entry goes before the colour is destroyed at the end of this pass, or the map would
        // keep a dangling pointer.
        std::erase_if(successors, [&](const auto& entry) { return entry.second == color.get(); });
    }
}

int32_t CustomColorsEdit::SuccessorOf(const ColorValue& originalColor) const
{
    const auto found = successors.find(originalColor.NameOrEmpty());
    return found == successors.end() ? -1 : colors->Find(*found->second);
}

std::vector<bool> CustomColorsEdit::FindUnused(const PaintAttributeTable& table, const IntList& used) const
{
    // A colour that NewColor added stays marked as unused, as no name in the original leads to it.
    std::vector<bool> isUnused(Count(), true);
    for (const int32_t index : used) {
        const PaintAttribute& paint = table[index];
        for (const ColorValue* color : {&paint.fillColor, &paint.strokeColor, &paint.shadeColor})
            if (const int32_t row = color->GetName() ? SuccessorOf(*color) : -1; row >= 0)
                isUnused[row] = false;
    }
    return isUnused;
}

Command* CustomColorsEdit::Commit(DocumentWindow* document, PaintAttributeTable& table) const
{
    std::unique_ptr<CCDict> other(colors->Clone()), removed(new CCDict);
    std::unique_ptr<NameList> changed(new NameList);
    // Whatever can fail comes before the swap below, so a null answer leaves the original
    // dictionary untouched.
    if (!other || !removed || !changed || removed->entries.Reserve(original.entries.Count()))
        return nullptr;
    other->ClearFlags(kColorChanged);

    for (const ColorValue* before : original.entries) {
        // The index is found in colors but used in other, which works because a clone has the same
        // order.
        const int32_t index = SuccessorOf(*before);
        if (index < 0) {
            ColorValue* const copy = before->Clone();
            if (!copy)
                return nullptr;
            removed->InsertSorted(copy);
        } else if (const ColorValue& now = *other->entries[index];
                   std::string_view(now.NameOrEmpty()) != before->NameOrEmpty() || !now.SameComponents(*before)) {
            // The entry holds the colour as it is now under the name it had before: one renamed
            // from A to B is filed under A.
            auto* const entry = new ChangedColor(now);
            if (entry)
                NameList::SetEntryName(*entry, before->GetName());
            if (changed->InsertSorted(entry))
                return nullptr;
        }
    }

    CCDict& edited = *other; // the command keeps it, and finds the colours of before in it
    Command* const command = new DeleteCustomColorsCommand(document, table, std::move(other), original,
                                                           std::move(removed), std::move(changed));
    if (command)
        original.entries.Swap(edited.entries);
    return command;
}
