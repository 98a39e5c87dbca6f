/*
 * Hands the custom colours of newly appended paint to the document's dictionary, then has the
 * appended entries take the values found there. Reserve comes before Merge, and Redo needs only
 * Follow.
 */
#include "App/Commands/Paint/MergedColors.h"

#include "App/Art/UserInterface.h"

int MergedColors::Reserve(int32_t count)
{
    const CCDict* const known = paint.table.dictionary;
    return known && paint.table.dictionary->entries.Reserve(count);
}

void MergedColors::Merge(OwningList<ColorValue>& colors)
{
    CCDict* const known = paint.table.dictionary;
    if (!known || colors.IsEmpty())
        return;
    // A colour that Add turns down still belongs to this loop, so it is deleted here.
    while (ColorValue* const color = colors.PopFront())
        if (known->Add(color, false))
            delete color;
    Follow();
    userInterface->RefreshCustomColors();
}

void MergedColors::Follow()
{
    const CCDict* const known = paint.table.dictionary;
    // Without a dictionary the loop does not start.
    for (int32_t i = 0; known && i < paint.Count(); i++) {
        PaintAttribute& entry = paint.table.Edit(paint.First() + i);
        for (ColorValue* const color : {&entry.fillColor, &entry.strokeColor, &entry.shadeColor})
            if (const int32_t place = color->kind == kColorCustom ? known->Find(*color) : -1; place >= 0)
                color->TakeComponents(*known->entries[place]);
    }
}
