/*
 * Keeps colours sorted by the bytes of their names, so that a binary search finds both an entry
 * and the place for a new one. Add marks an entry whose values it changes with kColorChanged.
 * UpdateColors then carries the values of marked entries into the attributes, and the marks stay
 * until ClearFlags removes them.
 */
#include "App/Art/Paint/CCDict.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/System/SortArray.h"

#include <algorithm>
#include <cstring>

CCDict* CCDict::Clone() const
{
    std::unique_ptr<CCDict> copy(new CCDict);
    if (!copy || copy->entries.Reserve(entries.Count()))
        return nullptr;
    for (const ColorValue* color : entries) {
        std::unique_ptr<ColorValue> cloned(color->Clone());
        if (!cloned || copy->entries.Append(cloned.get()))
            return nullptr;
        cloned.release();
    }
    return copy.release();
}

static const char* NameOf(const void* entry)
{
    return (*static_cast<const ColorValue* const*>(entry))->NameOrEmpty();
}

static int CompareNames(const void* entry, const void* key)
{
    return std::strcmp(NameOf(entry), NameOf(key));
}

int32_t CCDict::FindPlace(const ColorValue& color, bool& found) const
{
    const ColorValue* const key = &color;
    int order = 1;
    const int32_t place =
        BinarySearch(entries.begin(), entries.Count(), sizeof(ColorValue*), CompareNames, &key, order);
    // A place alone is no match: it may be the entry before the missing name, or -1 before the
    // first.
    found = place >= 0 && order == 0;
    return place;
}

int32_t CCDict::Find(const ColorValue& color) const
{
    bool found = false;
    // A colour without a name would compare as an empty one, so it is not looked up at all.
    const int32_t place = color.GetName() ? FindPlace(color, found) : -1;
    return found ? place : -1;
}

void CCDict::InsertBehind(int32_t place, ColorValue* color)
{
    StoreNew(age, color, [this, place](ColorValue* kept) {
        // `kept` may be a longer-lasting copy of `color`, so the change is made here. Entries hold
        // the full strength; tints belong to the colours that use them.
        kept->tint = 1;
        entries.SetCursor(place);
        return entries.InsertAfterCursor(kept);
    });
}

void CCDict::InsertSorted(ColorValue* color)
{
    bool found;
    InsertBehind(FindPlace(*color, found), color);
}

int CCDict::Add(ColorValue* color, bool replace)
{
    bool found;
    const int32_t place = FindPlace(*color, found);
    if (!found) {
        // A mark brought along from elsewhere would make UpdateColors treat the new entry as
        // changed.
        color->flags &= ~kColorChanged;
        InsertBehind(place, color);
        return 0;
    }
    ColorValue& entry = *entries[place];
    if (!entry.SameComponents(*color)) {
        if (!replace)
            return 1;
        entry.TakeComponents(*color);
        entry.flags |= kColorChanged;
    }
    // The entry already has these values, so the colour taken over is no longer needed.
    delete color;
    return 0;
}

void CCDict::ClearFlags(uint16_t bits)
{
    for (ColorValue* color : entries)
        color->flags &= ~bits;
}

bool CCDict::UpdateColor(ColorValue& color) const
{
    const int32_t place = Find(color);
    if (place < 0 || !(entries[place]->flags & kColorChanged))
        return false;
    // Kind, name and tint stay: a use at tint 0.5 remains at half strength of the new values.
    color.TakeComponents(*entries[place]);
    return true;
}

void CCDict::UpdateColors(DocumentWindow* document, PaintAttributeTable& attributes) const
{
    const auto isChanged = [](const ColorValue* color) { return (color->flags & kColorChanged) != 0; };
    // Without a marked entry no attribute is opened for editing.
    if (std::none_of(entries.begin(), entries.end(), isChanged))
        return;
    for (int32_t i = 0; i < attributes.Count(); ++i) {
        PaintAttribute& attribute = attributes.Edit(i);
        UpdateColor(attribute.fillColor);
        UpdateColor(attribute.strokeColor);
        UpdateColor(attribute.shadeColor);
    }
    // Comes after the loop, so that whatever is shown anew finds the attributes up to date.
    if (ShowChangedColors)
        ShowChangedColors(document, *this);
}
