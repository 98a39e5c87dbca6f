#pragma once

#include "Platform/User/Menus/Menus.h"

#include <string>
#include <vector>

struct MenuItem {
    uint32_t flags = 0; // MF_...
    uint32_t id = 0;
    MenuHandle submenu = nullptr; // with MF_POPUP; may be gone by now
    std::string text;
    uintptr_t data = 0; // with MF_OWNERDRAW

    bool Has(uint32_t flag) const { return flags & flag; }
    bool IsDisabled() const { return flags & (MF_GRAYED | MF_DISABLED); }
    std::string Label() const { return text.substr(0, text.find('\t')); }
    std::string KeyName() const { return text.substr(std::min(text.size(), Label().size() + 1)); }
};

struct MenuRecord {
    std::vector<MenuItem> items;
    uint32_t changes = 0; // counts up, so that an open menu shows what is new
};

// Null for null and for menus that are gone. Ask again after every message sent.
MenuRecord* RecordOf(MenuHandle menu);

struct MenuPlace {
    MenuRecord* menu = nullptr; // null: there is no such item
    int32_t position = 0;
    bool isReachable = true; // no menu on the way to it is disabled

    MenuItem& Item() const { return menu->items[position]; }
};
// The item that a call's number and flags mean: by position in the menu itself, by command in its whole tree.
MenuPlace FindMenuItem(MenuHandle menu, uint32_t item, uint32_t flags);
