#pragma once

#include "Platform/User/Menus/Menus.h"

#include <string>
#include <vector>

// Makes menus from lists, and lists from menus.
struct ItemSource {
    const char* text; // "-" is a separator
    uint32_t id = 0;
    uint32_t flags = 0;
    std::vector<ItemSource> items = {}; // of its submenu
};
MenuHandle MakeMenu(const std::vector<ItemSource>& items);

// "New=200 Close=203g - Tool(Square=1002c)", with g, d and c for grayed, disabled and checked.
std::string Describe(MenuHandle menu);
