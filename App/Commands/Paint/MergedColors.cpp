#include "App/Commands/Paint/MergedColors.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/UserInterface.h"

#include <algorithm>

int MergedColors::Reserve(int32_t count)
{
    return table.dictionary && (table.dictionary->entries.Reserve(count) || others.Reserve(count));
}

void MergedColors::Merge(OwningList<ColorValue>& colors)
{
    if (!table.dictionary || colors.IsEmpty())
        return;
    table.dictionary->ClearFlags(kColorChanged);
    while (ColorValue* const color = colors.PopFront())
        if (table.dictionary->Add(color, false)) {
            ExchangeValues(*color);
            others.Append(color);
        }
    Show();
}

void MergedColors::Exchange()
{
    if (others.IsEmpty())
        return;
    table.dictionary->ClearFlags(kColorChanged);
    std::reverse(others.begin(), others.end()); // a name that came with several values goes back the way it came
    for (ColorValue* color : others)
        ExchangeValues(*color);
    Show();
}

// Another window may have deleted or renamed the colour meanwhile.
void MergedColors::ExchangeValues(ColorValue& color) const
{
    const int32_t place = table.dictionary->Find(color);
    if (place < 0)
        return;
    ColorValue& entry = *table.dictionary->entries[place];
    ColorValue shown;
    shown.TakeComponents(entry);
    entry.TakeComponents(color);
    color.TakeComponents(shown);
    entry.flags |= kColorChanged;
}

void MergedColors::Show() const
{
    table.dictionary->UpdateColors(document, table);
    userInterface->RefreshCustomColors();
}
