/*
 * Runs the input loop of open menus. The open windows form a stack whose index is the level, with
 * the bar below it as level -1, so with nothing open the last level is the bar itself. PressBar,
 * OpenBarByKey or PopUp makes the beginning, then Run takes the mouse and feeds mouse, key and
 * timer messages to their handlers. These select items, open and close levels, and end the loop
 * through `isOver`, with `chosen` filled in if a command was picked.
 */
#include "Platform/User/Menus/MenuTracker.h"

#include "Platform/Kernel/Clock.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Input/ModalLoop.h"
#include "Platform/User/Menus/SystemMenu.h"
#include "Platform/User/Windows/Documents.h"

#include <utility>

static constexpr uintptr_t kSubmenuTimer = 1;
static constexpr uint32_t kSubmenuDelay = 400; // milliseconds that the pointer rests on an item before its menu opens

static MenuTracker* current = nullptr;

MenuTracker::MenuTracker(WindowHandle owner, MenuHandle menu) : owner(owner), menu(menu)
{
    // Set before the message, so that an owner that tries to open a menu while handling it finds a
    // tracker busy. The active window is read afterwards, as the handler may change it.
    current = this;
    SendMessageA(owner, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
    active = GetActiveWindow();
    lastPoint = PointerNow();
}

MenuTracker::~MenuTracker()
{
    current = nullptr;
}

bool MenuTracker::IsBusy()
{
    return current;
}

OpenMenu* MenuTracker::At(int32_t level) const
{
    return level >= 0 && level <= LastLevel() ? StateOf<OpenMenu>(windows[level]) : nullptr;
}

MenuTracker::Spot MenuTracker::SpotAt(PixelPoint point) const
{
    // From the innermost outwards, since a submenu can overlap the menu that opened it. Edges and
    // separators give a level without an item, which is not the same as outside.
    for (int32_t level = LastLevel(); level >= 0; --level) {
        PixelRect frame;
        if (At(level) && GetWindowRect(windows[level], &frame) && frame.Contains(point))
            return {level, At(level)->ItemAt(point - frame.TopLeft())};
    }
    if (hasBar)
        for (const BarEntry& each : BarEntriesOf(owner))
            if (each.place.Contains(point))
                return {kBar, each.position};
    return {};
}

// The loop.

std::optional<uint32_t> MenuTracker::Run()
{
    SetCapture(owner);
    SetCursor(LoadCursorA(nullptr, IDC_ARROW));
    RunModalLoop([this] { return IsOver(); }, [this](const WindowMessage& message) { return Take(message); },
                 [this](const WindowMessage& message) { return IsOver() || IsForOthers(message); });
    CloseBeyond(kBar);
    if (hasBar)
        MarkBarEntry(owner, kNoBarEntry);
    // Another window may have taken the mouse meanwhile, and keeps it.
    if (GetCapture() == owner)
        ReleaseCapture();
    return chosen;
}

// Anything that takes the menus' ground away ends them.
bool MenuTracker::IsOver()
{
    isOver = isOver || !IsWindow(owner) || GetCapture() != owner || GetActiveWindow() != active || !RecordOf(menu) ||
             (hasBar && GetMenu(owner) != menu);
    // Refreshing with the check brings changes of a menu onto the screen while it is open.
    for (size_t i = 0; i < windows.size() && !isOver; ++i)
        isOver = !RefreshMenuWindow(windows[i]);
    return isOver;
}

bool MenuTracker::Take(const WindowMessage& message)
{
    if (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST) {
        TakeMouse(message);
        return true;
    }
    if (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST) {
        TakeKey(message);
        return true;
    }
    const auto found = std::find(windows.begin(), windows.end(), message.window);
    if (message.message != WM_TIMER || found == windows.end())
        return false;
    // Window timers repeat, but one rest of the pointer settles the submenu once. The window's
    // index is its level.
    KillTimer(message.window, kSubmenuTimer);
    SettleSubmenu(static_cast<int32_t>(found - windows.begin()));
    return true;
}

// Opening and closing.

MenuHandle MenuTracker::MenuOfEntry(int32_t position) const
{
    if (position == kDocumentMenu)
        return SystemMenuToOpen(MaximizedDocumentIn(*RecordOf(owner)));
    const MenuPlace place = FindMenuItem(menu, static_cast<uint32_t>(position), MF_BYPOSITION);
    return place.menu && !place.Item().IsDisabled() ? place.Item().submenu : nullptr;
}

void MenuTracker::OpenEntry(int32_t position, bool byKey)
{
    CloseBeyond(kBar);
    entry = position;
    // Set even if this entry has no menu, so that moving on along the bar opens the next one.
    opensEntries = true;
    MarkBarEntry(owner, entry);
    const MenuHandle submenu = MenuOfEntry(entry);
    if (!submenu)
        return;
    for (const BarEntry& each : BarEntriesOf(owner))
        if (each.position == entry) {
            // Spans the whole screen at the height of the entry, so that a menu without room below
            // goes above the bar and not sideways over other entries.
            const PixelRect line = {0, each.place.top, GetSystemMetrics(SM_CXSCREEN), each.place.bottom};
            return OpenLevel(submenu, {each.place.left, each.place.bottom}, line, byKey);
        }
}

void MenuTracker::OpenLevel(MenuHandle submenu, PixelPoint at, const PixelRect& keepClear, bool byKey)
{
    const WindowHandle window = OpenMenuWindow(submenu, owner, at, keepClear);
    if (!window)
        return;
    windows.push_back(window);
    if (byKey)
        Step(1);
}

bool MenuTracker::OpenSubmenu(int32_t level, bool byKey)
{
    const OpenMenu* open = At(level);
    const MenuItem* item = open ? open->Item(open->selected) : nullptr;
    if (!item || !RecordOf(item->submenu) || item->IsDisabled())
        return false;
    if (open->opened != open->selected) {
        CloseBeyond(level);
        PixelRect frame;
        GetWindowRect(windows[level], &frame);
        const PixelRect place = open->layout.items[open->selected].place.Moved(frame.TopLeft());
        // Beside the menu that it belongs to, with its first item beside its own.
        const PixelRect clear = {place.left, 0, place.right, GetSystemMetrics(SM_CYSCREEN)};
        At(level)->opened = open->selected;
        // An item from (103, 73) to (203, 93) on the screen asks for its submenu at (203, 70); the
        // edge of 3 puts the first item at 73 again. The strip kept clear has the item's width and
        // the screen's full height, so that the submenu goes to the left when the right has no
        // room.
        OpenLevel(item->submenu, {place.right, place.top - kMenuEdge}, clear, byKey);
    } else if (byKey && At(level + 1) && At(level + 1)->selected == kNoItem) {
        // The submenu was already open with nothing selected, as the mouse leaves it; the key now
        // moves into it.
        Step(1);
    }
    return true;
}

void MenuTracker::CloseBeyond(int32_t level)
{
    while (LastLevel() > level) {
        DestroyWindow(windows.back());
        windows.pop_back();
    }
    if (OpenMenu* last = At(level))
        last->opened = kNoItem;
}

void MenuTracker::Choose(const MenuItem* item)
{
    if (!item || item->IsDisabled() || item->Has(MF_SEPARATOR | MF_POPUP))
        return;
    chosen = item->id;
    isOver = true;
}

// What a click on the item does, and Enter and its access key.
void MenuTracker::Use(Spot spot, bool byKey)
{
    if (spot.level == kBar) {
        if (MenuOfEntry(spot.item))
            return OpenEntry(spot.item, byKey);
        const MenuPlace place = FindMenuItem(menu, static_cast<uint32_t>(spot.item), MF_BYPOSITION);
        return Choose(place.menu ? &place.Item() : nullptr);
    }
    // OpenSubmenu goes by the selected item, so the selection comes first.
    SelectMenuItem(windows[spot.level], spot.item);
    if (!OpenSubmenu(spot.level, byKey))
        Choose(At(spot.level)->Item(spot.item));
}

// The mouse.

// A press beside the menus, and what the desktop's own caption does.
bool MenuTracker::IsForOthers(const WindowMessage& message) const
{
    switch (message.message) {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
    case WM_MBUTTONDOWN:
    case WM_MBUTTONDBLCLK:
        return SpotAt(message.point).level == kOutside;
    default:
        return false;
    }
}

void MenuTracker::TakeMouse(const WindowMessage& message)
{
    switch (message.message) {
    case WM_MOUSEMOVE:
        // A move message can come without a move; following it would take the selection away from
        // the arrow keys.
        if (std::exchange(lastPoint, message.point) != message.point)
            FollowPointer(message.point);
        break;
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
        if (!takesRightButton)
            break;
        [[fallthrough]];
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        Press(message);
        break;
    case WM_RBUTTONUP:
        if (!takesRightButton)
            break;
        [[fallthrough]];
    case WM_LBUTTONUP:
        Release(message.point);
        break;
    }
}

// The items that lead to the pointer's menu stay selected, and so does one whose menu is open.
void MenuTracker::FollowPointer(PixelPoint point)
{
    const Spot spot = SpotAt(point);
    hasEntered = hasEntered || spot.level != kOutside;
    for (int32_t level = 0; level <= LastLevel(); ++level) {
        const OpenMenu* open = At(level);
        const bool isBelow = open && level == spot.level && spot.item != kNoItem;
        // Setting the timer again restarts the wait, so items that the pointer merely crosses open
        // nothing.
        if (isBelow && spot.item != open->selected)
            SetTimer(windows[level], kSubmenuTimer, kSubmenuDelay, nullptr);
        if (open)
            SelectMenuItem(windows[level], isBelow ? spot.item : open->opened);
    }
    if (spot.level != kBar || spot.item == entry)
        return;
    // Until an entry was opened or a button is held, the pointer only highlights entries.
    if (opensEntries || isHeld)
        return OpenEntry(spot.item, false);
    entry = spot.item;
    MarkBarEntry(owner, entry);
}

void MenuTracker::Press(const WindowMessage& message)
{
    const Spot spot = SpotAt(message.point);
    isHeld = hasEntered = true;
    closesOnRelease = spot.level == kBar && spot.item == entry && opensEntries;
    // With a double-click time of 500, presses on the icon at 10000 and 10400 are 400 apart and
    // choose SC_CLOSE; a later second press just closes the menu on release.
    if (closesOnRelease && entry == kDocumentMenu && message.time - entryOpened <= GetDoubleClickTime()) {
        chosen = SC_CLOSE;
        isOver = true;
    } else if (spot.level == kBar && !closesOnRelease) {
        OpenEntry(spot.item, false);
        entryOpened = message.time;
    } else if (spot.item != kNoItem && spot.level >= 0) {
        SelectMenuItem(windows[spot.level], spot.item);
        OpenSubmenu(spot.level, false);
    }
}

// Click after click works because a release on a bar entry with a menu leaves that menu open,
// unless the press found it open already. Inside a menu a release counts only if the pointer was
// followed onto the menus or pressed there, so the click that opened a popup chooses nothing.
void MenuTracker::Release(PixelPoint point)
{
    const Spot spot = SpotAt(point);
    const bool hadEntered = std::exchange(hasEntered, false);
    isHeld = false;
    if (spot.level == kOutside)
        isOver = hadEntered; // else it was the click that opened the menu
    else if (spot.level == kBar && closesOnRelease)
        isOver = spot.item == entry;
    else if (spot.level == kBar ? !MenuOfEntry(spot.item) : hadEntered && spot.item != kNoItem)
        Use(spot, false);
    closesOnRelease = false;
}

// The pointer has come to rest on an item: its menu takes the place of the one that is open.
void MenuTracker::SettleSubmenu(int32_t level)
{
    const OpenMenu* open = At(level);
    // If the pointer went on into the open submenu, FollowPointer has selected its item again, and
    // the timer changes nothing.
    if (!open || open->selected == open->opened)
        return;
    // Closed first, because OpenSubmenu closes nothing when the new item has no submenu.
    CloseBeyond(level);
    OpenSubmenu(level, false);
}

// Beginnings.

bool MenuTracker::PressBar(PixelPoint point)
{
    // SpotAt looks at the bar only once this is set.
    hasBar = true;
    const Spot spot = SpotAt(point);
    // The owner may have replaced its menu while handling WM_INITMENU.
    if (spot.level != kBar || GetMenu(owner) != menu)
        return false;
    lastPoint = point;
    // This press came before the loop, so the state that Press would leave is set here.
    isHeld = hasEntered = true;
    entryOpened = GetTickCount();
    OpenEntry(spot.item, false);
    return true;
}

bool MenuTracker::OpenBarByKey(uint8_t character)
{
    hasBar = true;
    const std::vector<BarEntry> entries = BarEntriesOf(owner);
    if (entries.empty() || GetMenu(owner) != menu)
        return false;
    // Only marked: `opensEntries` stays false, so the arrow keys move along the bar without
    // opening menus.
    if (!character)
        MarkBarEntry(owner, entry = entries[0].position);
    else if (character == '-' && entries[0].position == kDocumentMenu)
        OpenEntry(kDocumentMenu, true);
    else if (!ItemsFor(static_cast<char>(character)).empty())
        TakeCharacter(static_cast<char>(character));
    else
        return false;
    return true;
}

bool MenuTracker::PopUp(PixelPoint at, const PixelRect& keepClear)
{
    OpenLevel(menu, at, keepClear, false);
    return !windows.empty();
}
