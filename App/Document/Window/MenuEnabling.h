#pragma once

#include "App/Art/Command.h"
#include "App/Commands/CommandNames.h"
#include "App/Framework/Services/Menu.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/StringIds.h"

#include <initializer_list>

// What the windows of documents and of objects both do to the menus.

// How the objects of the top level stand to one flag.
struct FlagCensus {
    void Count(bool isSelected, bool hasFlag)
    {
        (isSelected ? hasFlag ? selectedWith : selectedWithout : hasFlag ? otherWith : otherWithout) = true;
    }
    bool Any() const { return selectedWith || otherWith; }
    bool All() const { return !selectedWithout && !otherWithout; }

    bool selectedWith = false, selectedWithout = false;
    bool otherWith = false, otherWithout = false;
};

inline void Enable(Menu& menu, std::initializer_list<uint16_t> items, bool enable)
{
    for (const uint16_t item : items)
        menu.EnableItem(item, enable);
}

// Without a command it is gray.
inline void NameHistoryItem(Menu& menu, uint16_t item, int format, const Command* command)
{
    const std::string name = command ? LoadUIString(kStringsUndo, CommandNameText(command->GetNameId())) : "";
    menu.EnableItem(item, command);
    menu.SetItemText(item, FillInText(LoadUIString(kStringsUndo, format), {name}));
}

inline void OfferChoice(Menu& menu, int firstItem, int count, int chosen)
{
    for (int index = 0; index < count; ++index) {
        menu.EnableItem(static_cast<uint16_t>(firstItem + index), true);
        menu.CheckItem(static_cast<uint16_t>(firstItem + index), index == chosen);
    }
}
