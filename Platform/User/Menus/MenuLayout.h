#pragma once

#include "Platform/User/Menus/MenuRecord.h"

// How the items of an open menu lie in its window. A break begins a new column, and so does the end of the screen.
struct MenuItemPlace {
    PixelRect place;
    int32_t column = 0;
    int32_t keyNameAt = 0; // x of the accelerator's name; the same for the whole column
};

struct MenuLayout {
    std::vector<MenuItemPlace> items;
    PixelSize size; // with the edge around the items
};

constexpr int32_t kMenuEdge = 3;
constexpr int32_t kMenuTextAt = 24;   // from the left of an item; before it lies the check mark
constexpr int32_t kMenuColumnGap = 4; // before every column but the first

// The owner is asked for the size of the items that it draws.
MenuLayout LayOutMenu(MenuHandle menu, WindowHandle owner);
