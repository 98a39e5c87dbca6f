/*
 * Builds the caption menu from a window's styles when it is first asked for and keeps it in the
 * window's record. SystemMenuToOpen gets it from GetSystemMenu, with whatever the program has
 * changed in it, and then sets the standard commands to the window's present state.
 */
#include "Platform/User/Menus/SystemMenu.h"

#include "Platform/User/Windows/WindowTree.h"

#include <utility>

static MenuHandle MakeSystemMenu(const WindowRecord& window)
{
    const MenuHandle menu = CreatePopupMenu();
    const auto add = [&](bool isWanted, uint32_t command, const char* text) {
        if (isWanted)
            AppendMenuA(menu, MF_STRING, command, text);
    };
    const bool isMinimizable = window.Has(WS_MINIMIZEBOX), isMaximizable = window.Has(WS_MAXIMIZEBOX);
    add(isMinimizable || isMaximizable, SC_RESTORE, "&Restore");
    add(!window.isMain, SC_MOVE, "&Move"); // the main window's place is the desktop's affair
    add(window.Has(WS_THICKFRAME), SC_SIZE, "&Size");
    add(isMinimizable, SC_MINIMIZE, "Mi&nimize");
    add(isMaximizable, SC_MAXIMIZE, "Ma&ximize");
    AppendMenuA(menu, MF_SEPARATOR, 0, nullptr);
    add(true, SC_CLOSE, window.exStyle & WS_EX_MDICHILD ? "&Close\tCtrl+F4" : "&Close\tAlt+F4");
    return menu;
}

MenuHandle GetSystemMenu(WindowHandle window, bool revert)
{
    WindowRecord* record = RecordOf(window);
    if (!record || !record->Has(WS_SYSMENU))
        return nullptr;
    if (revert) {
        // Nothing is rebuilt here: the next call without `revert` makes a new menu from the styles
        // the window has then.
        DestroyMenu(std::exchange(record->systemMenu, nullptr));
        return nullptr;
    }
    if (!record->systemMenu)
        record->systemMenu = MakeSystemMenu(*record);
    return record->systemMenu;
}

MenuHandle SystemMenuToOpen(WindowHandle window)
{
    const MenuHandle menu = GetSystemMenu(window, false);
    const bool isMinimized = IsIconic(window), isMaximized = IsZoomed(window);
    // Commands that the menu lacks, by style or because the program removed them, are not found
    // and the call changes nothing, so no test is needed.
    const auto enable = [&](uint32_t command, bool isEnabled) {
        EnableMenuItem(menu, command, isEnabled ? MF_ENABLED : MF_GRAYED);
    };
    // A maximized window can be restored, minimized and closed; a minimized one can be restored,
    // moved, maximized and closed.
    enable(SC_RESTORE, isMinimized || isMaximized);
    enable(SC_MOVE, !isMaximized);
    enable(SC_SIZE, !isMinimized && !isMaximized);
    enable(SC_MINIMIZE, !isMinimized);
    enable(SC_MAXIMIZE, !isMaximized);
    return menu;
}
