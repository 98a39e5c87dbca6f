/*
 * Small helpers that set whole groups of menu items at once. The hiding and locking items follow
 * one pattern: a census of the flag tells which objects have it, and an item is enabled only if it
 * would change something.
 */
#include "App/Views/Editor/MenuEnabling.h"

#include "Resources/MenuCommandId.h"

void Enable(Menu& menu, std::initializer_list<uint16_t> items, bool enable)
{
    for (const uint16_t item : items)
        menu.EnableItem(item, enable);
}

// The items must have consecutive ids. A chosen index outside the count, such as -1, leaves them
// all unchecked.
void OfferChoice(Menu& menu, int firstItem, int count, int chosen)
{
    for (int index = 0; index < count; ++index) {
        menu.EnableItem(static_cast<uint16_t>(firstItem + index), true);
        menu.CheckItem(static_cast<uint16_t>(firstItem + index), index == chosen);
    }
}

void Withdraw(Menu& menu, int firstItem, int lastItem)
{
    for (int item = firstItem; item <= lastItem; ++item) {
        menu.EnableItem(static_cast<uint16_t>(item), false);
        menu.CheckItem(static_cast<uint16_t>(item), false);
    }
}

void EnableHidingItems(Menu& menu, const FlagCensus& hidden, bool edits)
{
    menu.EnableItem(kMenuHideSelection, edits && hidden.selectedWithout);
    // Needs something visible on both sides: with two visible objects, both selected, there are no
    // others to hide.
    menu.EnableItem(kMenuHideOthers, edits && hidden.selectedWithout && hidden.otherWithout);
    menu.EnableItem(kMenuShowSelection, edits && hidden.AnySelected());
    menu.EnableItem(kMenuShowAll, edits && hidden.Any());
}

void EnableLockingItems(Menu& menu, const FlagCensus& locked, bool edits)
{
    menu.EnableItem(kMenuLockSelection, edits && locked.selectedWithout);
    menu.EnableItem(kMenuLockOthers, edits && locked.selectedWithout && locked.otherWithout);
    // One locked object in the selection is enough, even among unlocked ones.
    menu.EnableItem(kMenuUnlockSelection, edits && locked.AnySelected());
    menu.EnableItem(kMenuUnlockAll, edits && locked.Any());
}
