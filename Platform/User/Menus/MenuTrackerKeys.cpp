#include "Platform/Kernel/TextCode.h"
#include "Platform/User/Controls/AccessKey.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Menus/MenuTracker.h"

// What keys do while menus are open.

void MenuTracker::TakeKey(const WindowMessage& message)
{
    const bool isRepeated = message.lParam & 1 << 30;
    if (message.message == WM_CHAR)
        return TakeCharacter(static_cast<char>(message.wParam));
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN)
        return;
    switch (message.wParam) {
    case VK_DOWN:
        return Step(1);
    case VK_UP:
        return Step(-1);
    case VK_RIGHT:
        return GoSideways(1);
    case VK_LEFT:
        return GoSideways(-1);
    case VK_ESCAPE:
        return GoBack();
    case VK_RETURN:
        if (const OpenMenu* last = At(LastLevel()))
            Use({LastLevel(), last->selected}, true);
        else
            Use({kBar, entry}, true);
        return;
    case VK_MENU:
    case VK_F10:
        isOver = isOver || !isRepeated;
        return;
    default:
        if (!isRepeated && GetKeyState(VK_CONTROL) >= 0)
            TakeLetter(message);
    }
}

// By what the key types, else by its place: not every keyboard has the menus' letters.
void MenuTracker::TakeLetter(const WindowMessage& message)
{
    const auto typed = static_cast<char>(message.text), printed = static_cast<char>(message.wParam);
    const bool hasLetter = message.wParam >= '0' && message.wParam <= 'Z';
    if (hasLetter && ItemsFor(typed).empty())
        TakeCharacter(printed);
    else if (typed)
        TakeCharacter(typed);
}

// To the next item in the last menu, round its ends; from the bar into its menu.
void MenuTracker::Step(int32_t by)
{
    const OpenMenu* last = At(LastLevel());
    if (!last) {
        if (hasBar)
            OpenEntry(entry, true);
        return;
    }
    const auto count = static_cast<int32_t>(last->layout.items.size());
    int32_t item = last->selected == kNoItem && by < 0 ? 0 : last->selected;
    for (int32_t i = 0; i < count; ++i) {
        item = (item + by + count) % count;
        if (last->Item(item) && !last->Item(item)->Has(MF_SEPARATOR))
            return SelectMenuItem(windows.back(), item);
    }
}

// To the item beside it in the next column; else into a submenu or out of it; else along the bar.
void MenuTracker::GoSideways(int32_t by)
{
    const OpenMenu* last = At(LastLevel());
    if (last && last->selected != kNoItem) {
        const std::vector<MenuItemPlace>& items = last->layout.items;
        const MenuItemPlace& from = items[last->selected];
        int32_t nearest = kNoItem;
        const auto distance = [&](int32_t item) { return std::abs(items[item].place.top - from.place.top); };
        for (int32_t i = 0; i < static_cast<int32_t>(items.size()); ++i)
            if (items[i].column == from.column + by && last->Item(i) && !last->Item(i)->Has(MF_SEPARATOR) &&
                (nearest == kNoItem || distance(i) < distance(nearest)))
                nearest = i;
        if (nearest != kNoItem)
            return SelectMenuItem(windows.back(), nearest);
        if (by > 0 && OpenSubmenu(LastLevel(), true))
            return;
    }
    if (by < 0 && LastLevel() > 0)
        CloseBeyond(LastLevel() - 1);
    else if (hasBar)
        GoAlongBar(by);
}

void MenuTracker::GoAlongBar(int32_t by)
{
    const std::vector<BarEntry> entries = BarEntriesOf(owner);
    const auto count = static_cast<int32_t>(entries.size());
    for (int32_t i = 0; i < count; ++i) {
        if (entries[i].position != entry)
            continue;
        const int32_t next = entries[(i + by + count) % count].position;
        if (opensEntries)
            return OpenEntry(next, true);
        entry = next;
        return MarkBarEntry(owner, entry);
    }
}

// Out of a submenu, and then out of all: shortcuts pressed next reach the program.
void MenuTracker::GoBack()
{
    if (LastLevel() > 0)
        CloseBeyond(LastLevel() - 1);
    else
        isOver = true;
}

// The enabled items with that access key in the last menu, the next one first. Where none has it, items without a key
// go by their first character.
std::vector<int32_t> MenuTracker::ItemsFor(char character) const
{
    const OpenMenu* last = At(LastLevel());
    const MenuRecord* record = RecordOf(last ? last->menu : menu);
    const auto count = static_cast<int32_t>(record ? record->items.size() : 0);
    std::vector<int32_t> withKey, beginning;
    for (int32_t i = 1; i <= count; ++i) {
        const int32_t place = (std::max(last ? last->selected : entry, kNoItem) + i) % count;
        const MenuItem& item = record->items[place];
        const char key = AccessKeyOf(item.Label());
        if (!item.text.empty() && !item.IsDisabled() && UpperCase(character) == (key ? key : UpperCase(item.text[0])))
            (key ? withKey : beginning).push_back(place);
    }
    return withKey.empty() ? beginning : withKey;
}

// One item is used at once; of several, the next is selected.
void MenuTracker::TakeCharacter(char character)
{
    const std::vector<int32_t> found = ItemsFor(character);
    if (found.empty())
        MessageBeep(0);
    else if (found.size() == 1)
        Use({LastLevel(), found[0]}, true);
    else if (LastLevel() >= 0)
        SelectMenuItem(windows.back(), found[0]);
    else
        MarkBarEntry(owner, entry = found[0]);
}
