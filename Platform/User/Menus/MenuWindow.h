#pragma once

#include "Platform/User/Menus/MenuLayout.h"
#include "Platform/User/Windows/WindowRecord.h"

constexpr int32_t kNoItem = -1;

// An open menu is a window of its own. It shows what it is told; who follows the user is MenuTracker.
struct OpenMenu : WindowState {
    MenuHandle menu = nullptr;
    WindowHandle owner = nullptr; // draws its own items
    MenuLayout layout;
    uint32_t changes = 0;       // of the menu that the layout shows
    int32_t selected = kNoItem; // stands out
    int32_t opened = kNoItem;   // its submenu is open

    int32_t ItemAt(PixelPoint point) const;   // in the window; kNoItem also for separators
    const MenuItem* Item(int32_t item) const; // null when there is none
};

// Opens near `at`, on the screen and off `keepClear` where there is room beside it. Null when there is nothing to show.
WindowHandle OpenMenuWindow(MenuHandle menu, WindowHandle owner, PixelPoint at, const PixelRect& keepClear);
// Takes in what has changed in the menu; false when it is gone.
bool RefreshMenuWindow(WindowHandle window);
void SelectMenuItem(WindowHandle window, int32_t item);
