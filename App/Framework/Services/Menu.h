#pragma once

#include "Platform/User/Menus/Menus.h"

#include <string>
#include <vector>

// A menu bar or a popup menu, which stays its creator's to destroy. Without one, every operation does nothing.
//
// Items go by their command, or by a submenu's id and a position from 1. A submenu gets its id in the resource, from
// a first item "***" that is taken out when it is loaded; an id that none has stands for the top menu.
class Menu {
public:
    Menu() = default;
    explicit Menu(MenuHandle handle) : handle(handle) {}

    // As the bar of the main frame, with the accelerators of the same number.
    bool Load(uint16_t resourceId);
    void Redraw() const;
    MenuHandle Handle() const { return handle; }

    // These find only what lies directly in a submenu with an id.
    bool FindItem(uint16_t command, uint16_t& submenu, int& position) const;
    bool FindSubmenuPosition(uint16_t submenu, uint16_t& parent, int& position) const;
    int ItemCount(uint16_t submenu) const;
    uint16_t GetItemIdAt(uint16_t submenu, int position) const; // 0 for none
    void ChangeItemIdAt(uint16_t submenu, int position, uint16_t command);

    void EnableAll(bool enable); // the items of the top menu
    void EnableItem(uint16_t command, bool enable);
    void EnableItemAt(uint16_t submenu, int position, bool enable);
    void EnableItemInTree(uint16_t command, bool enable);
    void EnableSubmenu(uint16_t submenu, bool enable); // the item that opens it
    bool IsItemEnabled(uint16_t command) const;
    bool IsItemEnabledAt(uint16_t submenu, int position) const;
    bool IsItemInTreeEnabled(uint16_t command) const;
    bool IsSubmenuEnabled(uint16_t submenu) const;

    void CheckItem(uint16_t command, bool check);
    void CheckItemAt(uint16_t submenu, int position, bool check);
    bool IsItemChecked(uint16_t command) const;
    bool IsItemCheckedAt(uint16_t submenu, int position) const;

    // A new text without a tab keeps the name of the item's accelerator. "FromString": of the menu texts.
    void SetItemText(uint16_t command, const std::string& text);
    void SetItemTextAt(uint16_t submenu, int position, const std::string& text);
    void SetItemTextFromString(uint16_t command, int index);
    void SetItemTextAtFromString(uint16_t submenu, int position, int index);
    std::string GetItemText(uint16_t command) const;
    std::string GetItemTextAt(uint16_t submenu, int position) const;

    // Behind that many items; at the end when it has not as many. They answer the new item's position.
    int InsertItem(uint16_t submenu, int behind, uint16_t command, const std::string& text);
    int InsertItemFromString(uint16_t submenu, int behind, uint16_t command, int index);
    int InsertSeparator(uint16_t submenu, int behind);
    void DeleteItem(uint16_t command);
    void DeleteItemAt(uint16_t submenu, int position);

private:
    struct Submenu {
        uint16_t id;
        MenuHandle handle;
    };
    struct Item;

    void NameSubmenus(MenuHandle menu);
    MenuHandle HandleOf(uint16_t submenu) const;
    Item ItemOf(uint16_t command) const;
    Item ItemAt(uint16_t submenu, int position) const;
    Item OpenerOf(uint16_t submenu) const;
    int Insert(uint16_t submenu, int behind, uint32_t flags, uint16_t command, const char* text);

    MenuHandle handle = nullptr;
    std::vector<Submenu> submenus;
};

// The text as an item shows it letter for letter: a title or a name, whose "&" marks no access key.
std::string LiteralMenuText(const std::string& text);
