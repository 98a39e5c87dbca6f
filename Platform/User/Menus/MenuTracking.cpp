/*
 * Connects presses, keys and calls of the program to a tracker. The functions share one course:
 * refuse while another tracker is at work, construct one, begin it in the way that fits, and run
 * it until the user is done. A tracker that cannot begin is dropped without running.
 */
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Menus/MenuBar.h"
#include "Platform/User/Menus/MenuTracker.h"
#include "Platform/User/Menus/SystemMenu.h"

// The ways into menus. What the user chose is posted, so that it comes after everything that the menus kept waiting.

void TrackMenuBar(WindowHandle window, PixelPoint pressed)
{
    if (MenuTracker::IsBusy() || !GetMenu(window))
        return;
    MenuTracker tracker(window, GetMenu(window));
    if (!tracker.PressBar(pressed))
        return;
    // The tracker still lives here, so a handler called directly would be refused a menu of its
    // own; a posted command is handled later.
    if (const std::optional<uint32_t> command = tracker.Run())
        PostMessageA(window, WM_COMMAND, *command, 0);
}

bool OpenMenuByKey(WindowHandle window, uint8_t character)
{
    if (MenuTracker::IsBusy() || !GetMenu(window))
        return false;
    MenuTracker tracker(window, GetMenu(window));
    if (!tracker.OpenBarByKey(character))
        return false;
    if (const std::optional<uint32_t> command = tracker.Run())
        PostMessageA(window, WM_COMMAND, *command, 0);
    return true;
}

void TrackSystemMenu(WindowHandle window, PixelPoint at, const PixelRect& keepClear)
{
    const MenuHandle menu = SystemMenuToOpen(window);
    if (MenuTracker::IsBusy() || !menu)
        return;
    MenuTracker tracker(window, menu);
    tracker.AlsoTakeRightButton();
    if (!tracker.PopUp(at, keepClear))
        return;
    // WM_SYSCOMMAND carries a screen position in its lParam; here it is where the menu was asked
    // for.
    if (const std::optional<uint32_t> command = tracker.Run())
        PostMessageA(window, WM_SYSCOMMAND, *command, PackHalves(at.x, at.y));
}

bool TrackPopupMenu(MenuHandle menu, int32_t x, int32_t y, WindowHandle owner, const PixelRect* keepClear)
{
    if (MenuTracker::IsBusy() || !IsWindow(owner) || GetMenuItemCount(menu) <= 0)
        return false;
    MenuTracker tracker(owner, menu);
    if (!tracker.PopUp({x, y}, keepClear ? *keepClear : PixelRect()))
        return false;
    if (const std::optional<uint32_t> command = tracker.Run())
        PostMessageA(owner, WM_COMMAND, *command, 0);
    // True means that the menu was shown, even if nothing was chosen.
    return true;
}
