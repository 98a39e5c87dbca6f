/*
 * Keeps menus as records in one handle table and offers the calls that build, change and question
 * them. Most of these go through FindMenuItem, which turns a command id or a position into a
 * record and an index, so that the caller can read or edit the item in place. Submenus are held by
 * handle, and whoever follows one looks it up in the table again. Changes to items raise the count
 * in the record that holds them, by which an outdated layout can be told.
 */
#include "Platform/User/Menus/Menus.h"

#include "Platform/Gdi/HandleTable.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Menus/MenuRecord.h"
#include "Platform/User/Windows/WindowData.h"

#include <utility>

static HandleTable<MenuHandle, MenuRecord> menus;

MenuRecord* RecordOf(MenuHandle menu)
{
    return menus.Get(menu);
}

// Life.

MenuHandle CreatePopupMenu()
{
    return menus.Add(std::make_shared<MenuRecord>());
}

bool DestroyMenu(MenuHandle menu)
{
    // The record leaves the table before its submenus are visited, and the shared pointer keeps
    // its items alive for the loop. A handle without a record ends the recursion and answers
    // false.
    const std::shared_ptr<MenuRecord> record = menus.Remove(menu);
    if (record)
        for (const MenuItem& item : record->items)
            DestroyMenu(item.submenu);
    return record != nullptr;
}

// Items.

static MenuPlace FindCommand(MenuHandle menu, uint32_t id)
{
    MenuRecord* record = RecordOf(menu);
    const auto count = record ? static_cast<int32_t>(record->items.size()) : 0;
    for (int32_t i = 0; i < count; ++i) {
        const MenuItem& item = record->items[i];
        // An item with a submenu is not matched by its own id; its submenu is searched instead.
        // The search goes depth first, so of several items with the same id the first one in that
        // order wins.
        if (!item.Has(MF_POPUP)) {
            if (item.id == id)
                return {record, i};
        } else if (MenuPlace found = FindCommand(item.submenu, id); found.menu) {
            // Each level on the way back adds its own say: one disabled submenu item above the
            // command is enough to make it unreachable, even if the command itself is enabled.
            found.isReachable = found.isReachable && !item.IsDisabled();
            return found;
        }
    }
    return {};
}

MenuPlace FindMenuItem(MenuHandle menu, uint32_t item, uint32_t flags)
{
    // The record found here may be that of a submenu, so callers have to go on with the place's
    // menu and not with the handle they passed.
    if (!(flags & MF_BYPOSITION))
        return FindCommand(menu, item);
    MenuRecord* record = RecordOf(menu);
    // Positions are compared unsigned: a -1 cast by GetSubMenu or GetMenuItemID becomes 0xFFFFFFFF
    // and fails like any position past the end.
    return record && item < record->items.size() ? MenuPlace{record, static_cast<int32_t>(item)} : MenuPlace();
}

static bool Contains(MenuHandle menu, MenuHandle submenu)
{
    // A menu counts as containing itself, so CanHold also refuses to put a menu directly into
    // itself.
    if (menu == submenu)
        return true;
    const MenuRecord* record = RecordOf(menu);
    return record && std::any_of(record->items.begin(), record->items.end(),
                                 [&](const MenuItem& item) { return item.submenu && Contains(item.submenu, submenu); });
}

static MenuItem MakeItem(uint32_t flags, uintptr_t idOrMenu, const void* text)
{
    MenuItem item;
    // MF_BYPOSITION tells how an item was looked up, not what it is, so it must not stay among the
    // flags that GetMenuState returns.
    item.flags = flags & ~(MF_BYPOSITION | MF_END);
    // A command id keeps only its low half: 0x12345 is stored as 0x2345 and is found only by that
    // number.
    if (flags & MF_POPUP)
        item.submenu = FromParam<MenuHandle>(idOrMenu);
    else
        item.id = LowWord(idOrMenu);
    // For an owner-drawn item the pointer is kept as a bare number and not read as text. A
    // separator drops its text.
    if (flags & MF_OWNERDRAW)
        item.data = reinterpret_cast<uintptr_t>(text);
    else if (text && !(flags & MF_SEPARATOR))
        item.text = static_cast<const char*>(text);
    return item;
}

// A menu within itself would have no end.
static bool CanHold(MenuHandle menu, uint32_t flags, uintptr_t idOrMenu)
{
    const MenuHandle submenu = flags & MF_POPUP ? FromParam<MenuHandle>(idOrMenu) : nullptr;
    // The search starts from the submenu: if A already holds B, putting A into B asks Contains(A,
    // B), finds B and is refused. With MF_POPUP the submenu must also have a record.
    return RecordOf(menu) && (!(flags & MF_POPUP) || (RecordOf(submenu) && !Contains(submenu, menu)));
}

bool AppendMenuA(MenuHandle menu, uint32_t flags, uintptr_t idOrMenu, const void* text)
{
    // kNoMenuItem taken as a position lies past the end, which InsertMenuA treats as "append".
    return InsertMenuA(menu, kNoMenuItem, flags | MF_BYPOSITION, idOrMenu, text);
}

bool InsertMenuA(MenuHandle menu, uint32_t before, uint32_t flags, uintptr_t idOrMenu, const void* text)
{
    if (!CanHold(menu, flags, idOrMenu))
        return false;
    MenuPlace place = FindMenuItem(menu, before, flags);
    // An unknown command id is a failure, but a position past the end means the end. CanHold has
    // already made sure that the menu has a record to append to.
    if (!place.menu && !(flags & MF_BYPOSITION))
        return false;
    if (!place.menu)
        place = {RecordOf(menu), static_cast<int32_t>(RecordOf(menu)->items.size())};
    place.menu->items.insert(place.menu->items.begin() + place.position, MakeItem(flags, idOrMenu, text));
    ++place.menu->changes;
    return true;
}

bool ModifyMenuA(MenuHandle menu, uint32_t item, uint32_t flags, uintptr_t idOrMenu, const void* text)
{
    const MenuPlace place = FindMenuItem(menu, item, flags);
    if (!place.menu || !CanHold(menu, flags, idOrMenu))
        return false;
    // The whole item is replaced, states included: a checked item modified with plain MF_STRING
    // loses its check mark.
    const MenuHandle before = std::exchange(place.Item(), MakeItem(flags, idOrMenu, text)).submenu;
    ++place.menu->changes;
    // Passing the same submenu again, for instance to change only the text, must not destroy it.
    if (before != place.Item().submenu)
        DestroyMenu(before);
    return true;
}

bool DeleteMenu(MenuHandle menu, uint32_t item, uint32_t flags)
{
    const MenuPlace place = FindMenuItem(menu, item, flags);
    // The submenu has to be read before RemoveMenu erases the item that names it. Nothing changes
    // between the two lookups, so both find the same item.
    const MenuHandle submenu = place.menu ? place.Item().submenu : nullptr;
    const bool isRemoved = RemoveMenu(menu, item, flags);
    DestroyMenu(submenu);
    return isRemoved;
}

bool RemoveMenu(MenuHandle menu, uint32_t item, uint32_t flags)
{
    const MenuPlace place = FindMenuItem(menu, item, flags);
    if (!place.menu)
        return false;
    place.menu->items.erase(place.menu->items.begin() + place.position);
    ++place.menu->changes;
    return true;
}

// States.

static uint32_t ChangeState(MenuHandle menu, uint32_t item, uint32_t flags, uint32_t mask)
{
    const MenuPlace place = FindMenuItem(menu, item, flags);
    if (!place.menu)
        return kNoMenuItem;
    const uint32_t before = place.Item().flags;
    // Only bits in the mask change. With flags 0x9 (checked, grayed), MF_BYPOSITION | MF_DISABLED
    // and the mask 0x3, the result is 0x8 | 0x2 = 0xA, and the answer is the old 0x1.
    place.Item().flags = (before & ~mask) | (flags & mask);
    // Adds 1 only for a real change, so setting a state that is already there leaves the count
    // alone.
    place.menu->changes += place.Item().flags != before;
    return before & mask;
}

uint32_t EnableMenuItem(MenuHandle menu, uint32_t item, uint32_t flags)
{
    return ChangeState(menu, item, flags, MF_GRAYED | MF_DISABLED);
}

uint32_t CheckMenuItem(MenuHandle menu, uint32_t item, uint32_t flags)
{
    return ChangeState(menu, item, flags, MF_CHECKED);
}

// Questions.

MenuHandle GetSubMenu(MenuHandle menu, int32_t position)
{
    const MenuPlace place = FindMenuItem(menu, static_cast<uint32_t>(position), MF_BYPOSITION);
    // A submenu may have been destroyed by its own handle while the item still names it, hence the
    // look into the table.
    return place.menu && RecordOf(place.Item().submenu) ? place.Item().submenu : nullptr;
}

int32_t GetMenuItemCount(MenuHandle menu)
{
    const MenuRecord* record = RecordOf(menu);
    return record ? static_cast<int32_t>(record->items.size()) : -1;
}

uint32_t GetMenuItemID(MenuHandle menu, int32_t position)
{
    const MenuPlace place = FindMenuItem(menu, static_cast<uint32_t>(position), MF_BYPOSITION);
    return place.menu && !place.Item().Has(MF_POPUP) ? place.Item().id : kNoMenuItem;
}

int32_t GetMenuStringA(MenuHandle menu, uint32_t item, char* buffer, int32_t size, uint32_t flags)
{
    const MenuPlace place = FindMenuItem(menu, item, flags);
    return CopyText(place.menu ? place.Item().text : "", buffer, size);
}

uint32_t GetMenuState(MenuHandle menu, uint32_t item, uint32_t flags)
{
    const MenuPlace place = FindMenuItem(menu, item, flags);
    return place.menu ? place.Item().flags : kNoMenuItem;
}

uint32_t GetMenuCheckMarkDimensions()
{
    // The usual 13 by 13 gives 0x000D000D.
    return static_cast<uint32_t>(PackHalves(GetSystemMetrics(SM_CXMENUCHECK), GetSystemMetrics(SM_CYMENUCHECK)));
}
