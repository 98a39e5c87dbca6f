#pragma once

#include "Platform/User/Windows/Windows.h"

// What the frame of a window needs of its menus.

// Of the bar at that window width, all its lines; 0 without a menu.
int32_t MenuBarHeight(WindowHandle window, int32_t width);
// `bar` is the bar's rectangle in the coordinates of the context, which is that of GetWindowDC.
void PaintMenuBar(WindowHandle window, DeviceContext dc, const PixelRect& bar);

// Both run until the user chose or let go, and post the choice as WM_COMMAND, or WM_SYSCOMMAND for the system menu.
void TrackMenuBar(WindowHandle window, PixelPoint pressed); // a press on the bar, on the screen
bool OpenMenuByKey(WindowHandle window,
                   uint8_t character); // its access key; 0: highlights the first; false: no such menu
void TrackSystemMenu(WindowHandle window, PixelPoint at, const PixelRect& keepClear = {});

// The window is going away, and its menus with it.
void DestroyWindowMenus(WindowHandle window);
