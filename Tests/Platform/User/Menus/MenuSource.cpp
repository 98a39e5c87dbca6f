#include "Tests/Platform/User/Menus/MenuSource.h"

MenuHandle MakeMenu(const std::vector<ItemSource>& items)
{
    const MenuHandle menu = CreatePopupMenu();
    for (const ItemSource& item : items)
        if (!item.items.empty())
            AppendMenuA(menu, item.flags | MF_POPUP, static_cast<uintptr_t>(AsParam(MakeMenu(item.items))), item.text);
        else if (item.text == std::string("-"))
            AppendMenuA(menu, MF_SEPARATOR, 0, nullptr);
        else
            AppendMenuA(menu, item.flags, item.id, item.text);
    return menu;
}

std::string Describe(MenuHandle menu)
{
    std::string all;
    for (int32_t i = 0; i < GetMenuItemCount(menu); ++i) {
        const auto position = static_cast<uint32_t>(i);
        const uint32_t state = GetMenuState(menu, position, MF_BYPOSITION);
        char text[50];
        GetMenuStringA(menu, position, text, sizeof text, MF_BYPOSITION);
        all += i ? " " : "";
        all += state & MF_SEPARATOR ? "-" : text;
        if (state & MF_POPUP)
            all += '(' + Describe(GetSubMenu(menu, i)) + ')';
        else if (!(state & MF_SEPARATOR))
            all += '=' + std::to_string(GetMenuItemID(menu, i));
        all += state & MF_GRAYED ? "g" : "";
        all += state & MF_DISABLED ? "d" : "";
        all += state & MF_CHECKED ? "c" : "";
    }
    return all;
}
