#include "App/Framework/Services/Menu.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/StringIds.h"

#include <algorithm>

// One item, found by its command or by its position. Where there is none, nothing happens.
struct Menu::Item {
    MenuHandle menu = nullptr;
    uint32_t key = 0;
    uint32_t lookup = MF_BYPOSITION;

    uint32_t State() const { return menu ? GetMenuState(menu, key, lookup) : kNoMenuItem; }
    bool Exists() const { return State() != kNoMenuItem; }
    bool IsEnabled() const { return !(State() & (MF_GRAYED | MF_DISABLED)); }
    bool IsChecked() const { return Exists() && (State() & MF_CHECKED); }
    void Enable(bool enable) const { EnableMenuItem(menu, key, lookup | (enable ? MF_ENABLED : MF_GRAYED)); }
    void Check(bool check) const { CheckMenuItem(menu, key, lookup | (check ? MF_CHECKED : MF_UNCHECKED)); }
    void Delete() const { DeleteMenu(menu, key, lookup); }

    uint32_t Command() const { return lookup == MF_BYCOMMAND ? key : GetMenuItemID(menu, static_cast<int32_t>(key)); }

    std::string Text() const
    {
        char text[512] = "";
        GetMenuStringA(menu, key, text, sizeof text, lookup);
        return text;
    }

    void Change(uint32_t command, const std::string& text) const
    {
        if (Exists() && command != kNoMenuItem)
            ModifyMenuA(menu, key, lookup | (IsEnabled() ? 0 : MF_GRAYED) | (State() & MF_CHECKED), command,
                        text.c_str());
    }

    void SetText(std::string text) const
    {
        const std::string before = Text();
        if (const std::size_t tab = before.find('\t'); tab != std::string::npos && text.find('\t') == std::string::npos)
            text += before.substr(tab);
        Change(Command(), text);
    }
};

std::string LiteralMenuText(const std::string& text)
{
    std::string literal;
    for (const char character : text)
        literal.append(character == '&' ? 2 : 1, character == '\t' ? ' ' : character);
    return literal;
}

bool Menu::Load(uint16_t resourceId)
{
    const MenuHandle loaded = LoadMenuA(application->resourceModule, resourceId);
    if (!loaded)
        return false;
    if (const AcceleratorHandle table = LoadAcceleratorsA(application->resourceModule, resourceId))
        application->accelerators = table;
    handle = loaded;
    submenus.clear();
    NameSubmenus(handle);
    SetMenu(application->frameWindow, handle);
    return true;
}

void Menu::NameSubmenus(MenuHandle menu)
{
    for (int32_t index = 0; index < GetMenuItemCount(menu); ++index) {
        const MenuHandle submenu = GetSubMenu(menu, index);
        if (!submenu)
            continue;
        if (const Item first{submenu}; first.Text() == "***") {
            submenus.push_back({static_cast<uint16_t>(first.Command()), submenu});
            first.Delete();
        }
        NameSubmenus(submenu);
    }
}

void Menu::Redraw() const
{
    if (handle)
        DrawMenuBar(application->frameWindow);
}

MenuHandle Menu::HandleOf(uint16_t submenu) const
{
    const auto found = std::ranges::find(submenus, submenu, &Submenu::id);
    return found != submenus.end() ? found->handle : handle;
}

Menu::Item Menu::ItemOf(uint16_t command) const
{
    return {handle, command, MF_BYCOMMAND};
}

Menu::Item Menu::ItemAt(uint16_t submenu, int position) const
{
    return {position > 0 ? HandleOf(submenu) : nullptr, static_cast<uint32_t>(position - 1)};
}

// The position from 1 of the item that opens `submenu`, or 0.
static int PositionIn(MenuHandle parent, MenuHandle submenu)
{
    for (int32_t index = 0; index < GetMenuItemCount(parent); ++index)
        if (GetSubMenu(parent, index) == submenu)
            return index + 1;
    return 0;
}

Menu::Item Menu::OpenerOf(uint16_t submenu) const
{
    uint16_t parent;
    int position;
    return FindSubmenuPosition(submenu, parent, position) ? ItemAt(parent, position) : Item();
}

bool Menu::FindSubmenuPosition(uint16_t submenu, uint16_t& parent, int& position) const
{
    const MenuHandle wanted = HandleOf(submenu);
    parent = 0;
    position = PositionIn(handle, wanted);
    for (auto named = submenus.begin(); position == 0 && named != submenus.end(); ++named) {
        parent = named->id;
        position = PositionIn(named->handle, wanted);
    }
    return position != 0;
}

bool Menu::FindItem(uint16_t command, uint16_t& submenu, int& position) const
{
    for (const Submenu& named : submenus) {
        for (int32_t index = 0, count = GetMenuItemCount(named.handle); index < count; ++index) {
            if (GetMenuItemID(named.handle, index) == command) {
                submenu = named.id;
                position = index + 1;
                return true;
            }
        }
    }
    return false;
}

int Menu::ItemCount(uint16_t submenu) const
{
    return std::max(GetMenuItemCount(HandleOf(submenu)), 0);
}

uint16_t Menu::GetItemIdAt(uint16_t submenu, int position) const
{
    const uint32_t command = ItemAt(submenu, position).Command();
    return command == kNoMenuItem ? 0 : static_cast<uint16_t>(command);
}

void Menu::ChangeItemIdAt(uint16_t submenu, int position, uint16_t command)
{
    const Item item = ItemAt(submenu, position);
    item.Change(command, item.Text());
}

void Menu::EnableAll(bool enable)
{
    for (int position = ItemCount(0); position > 0; --position)
        EnableItemAt(0, position, enable);
}

void Menu::EnableItem(uint16_t command, bool enable)
{
    ItemOf(command).Enable(enable);
}

void Menu::EnableItemAt(uint16_t submenu, int position, bool enable)
{
    ItemAt(submenu, position).Enable(enable);
}

void Menu::EnableItemInTree(uint16_t command, bool enable)
{
    uint16_t submenu;
    if (int position; FindItem(command, submenu, position))
        EnableItemAt(submenu, position, enable);
}

void Menu::EnableSubmenu(uint16_t submenu, bool enable)
{
    OpenerOf(submenu).Enable(enable);
}

bool Menu::IsItemEnabled(uint16_t command) const
{
    return ItemOf(command).IsEnabled();
}

bool Menu::IsItemEnabledAt(uint16_t submenu, int position) const
{
    return ItemAt(submenu, position).IsEnabled();
}

bool Menu::IsItemInTreeEnabled(uint16_t command) const
{
    uint16_t submenu;
    int position;
    return FindItem(command, submenu, position) && IsItemEnabledAt(submenu, position);
}

bool Menu::IsSubmenuEnabled(uint16_t submenu) const
{
    return OpenerOf(submenu).IsEnabled();
}

void Menu::CheckItem(uint16_t command, bool check)
{
    ItemOf(command).Check(check);
}

void Menu::CheckItemAt(uint16_t submenu, int position, bool check)
{
    ItemAt(submenu, position).Check(check);
}

bool Menu::IsItemChecked(uint16_t command) const
{
    return ItemOf(command).IsChecked();
}

bool Menu::IsItemCheckedAt(uint16_t submenu, int position) const
{
    return ItemAt(submenu, position).IsChecked();
}

void Menu::SetItemText(uint16_t command, const std::string& text)
{
    ItemOf(command).SetText(text);
}

void Menu::SetItemTextAt(uint16_t submenu, int position, const std::string& text)
{
    ItemAt(submenu, position).SetText(text);
}

void Menu::SetItemTextFromString(uint16_t command, int index)
{
    SetItemText(command, LoadUIString(kStringsMenuItems, index));
}

void Menu::SetItemTextAtFromString(uint16_t submenu, int position, int index)
{
    SetItemTextAt(submenu, position, LoadUIString(kStringsMenuItems, index));
}

std::string Menu::GetItemText(uint16_t command) const
{
    return ItemOf(command).Text();
}

std::string Menu::GetItemTextAt(uint16_t submenu, int position) const
{
    return ItemAt(submenu, position).Text();
}

int Menu::Insert(uint16_t submenu, int behind, uint32_t flags, uint16_t command, const char* text)
{
    const MenuHandle menu = HandleOf(submenu);
    const int count = ItemCount(submenu);
    if (behind < 0 || behind >= count)
        return menu && AppendMenuA(menu, flags, command, text) ? count + 1 : 0;
    return InsertMenuA(menu, static_cast<uint32_t>(behind), flags | MF_BYPOSITION, command, text) ? behind + 1 : 0;
}

int Menu::InsertItem(uint16_t submenu, int behind, uint16_t command, const std::string& text)
{
    return Insert(submenu, behind, MF_STRING, command, text.c_str());
}

int Menu::InsertItemFromString(uint16_t submenu, int behind, uint16_t command, int index)
{
    return InsertItem(submenu, behind, command, LoadUIString(kStringsMenuItems, index));
}

int Menu::InsertSeparator(uint16_t submenu, int behind)
{
    return Insert(submenu, behind, MF_SEPARATOR | MF_GRAYED, 0, nullptr);
}

void Menu::DeleteItem(uint16_t command)
{
    ItemOf(command).Delete();
}

void Menu::DeleteItemAt(uint16_t submenu, int position)
{
    ItemAt(submenu, position).Delete();
}
