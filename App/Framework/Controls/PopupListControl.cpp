/*
 * Fills a drop-down list from a menu resource or entry by entry, and makes it tall enough to show
 * its rows when open. Both ways go through AddEntry, which tracks the longest text for
 * GetSelectedText, then set the height from the new count and choose the first entry.
 */
#include "App/Framework/Controls/PopupListControl.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/User/User.h"

#include <algorithm>
#include <cstring>
#include <memory>

constexpr uint32_t kComboTypeMask = 0x3F;
constexpr int32_t kHighestGrownList = 460; // pixels; from here on a list that grows by entries scrolls
constexpr int32_t kLongestMenuText = 256;

using OwnedMenu = std::unique_ptr<MenuTag, decltype(&DestroyMenu)>;

static OwnedMenu LoadChoices(int id)
{
    return {LoadMenuA(application->resourceModule, id), DestroyMenu};
}

bool PopupListControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = (Style() & kComboTypeMask) == CBS_DROPDOWNLIST ? kItemPopup : kItemOther;
    return true;
}

void PopupListControl::SetValue(int32_t value)
{
    // The list counts from 0 and has -1 for no choice, so a value of 0 clears it and GetValue
    // turns -1 back into 0.
    Send(CB_SETCURSEL, value - 1);
}

int32_t PopupListControl::GetValue() const
{
    return static_cast<int32_t>(Send(CB_GETCURSEL)) + 1;
}

void PopupListControl::SetMenu(int id)
{
    menuId = id;
    const OwnedMenu menu = LoadChoices(id);
    // The submenu belongs to the loaded menu, which must therefore live until the loop is done.
    const MenuHandle choices = GetSubMenu(menu.get(), 0);
    // Without a submenu the old entries stay, though menuId has already changed.
    if (!choices)
        return;
    ClearEntries();
    for (int32_t position = 0; position < GetMenuItemCount(choices); ++position) {
        char text[kLongestMenuText] = {};
        GetMenuStringA(choices, position, text, sizeof text, MF_BYPOSITION);
        AddEntry(text);
    }
    SetHeightWhenOpen(HeightWhenOpen());
    ChooseFirst();
}

bool PopupListControl::AppendEntry(int id, const std::string& text)
{
    menuId = id;
    if (!GetSubMenu(LoadChoices(id).get(), 0))
        return false;
    AddEntry(text);
    // With rows of 16 pixels and a closed height of 24, 26 entries need 27 * 16 + 24 = 456 and
    // fit. The 27th would need 472, so the height stays and the list scrolls.
    if (const int32_t height = HeightWhenOpen(); height < kHighestGrownList)
        SetHeightWhenOpen(height);
    ChooseFirst();
    return true;
}

void PopupListControl::ClearEntries()
{
    Send(CB_RESETCONTENT);
}

void PopupListControl::SelectText(const std::string& text)
{
    Send(CB_SELECTSTRING, -1, AsParam(text.c_str()));
}

std::string PopupListControl::GetSelectedText() const
{
    // The extra byte is for the closing zero. ClearEntries leaves longestEntry alone, which can
    // make the buffer larger than needed, but not too small.
    std::string text(longestEntry + 1, '\0');
    Send(CB_GETLBTEXT, Send(CB_GETCURSEL), AsParam(text.data()));
    text.resize(std::strlen(text.c_str()));
    return text;
}

void PopupListControl::AddEntry(const std::string& text)
{
    longestEntry = std::max(longestEntry, text.size());
    Send(CB_ADDSTRING, 0, AsParam(text.c_str()));
}

int32_t PopupListControl::HeightWhenOpen() const
{
    return static_cast<int32_t>((Send(CB_GETCOUNT) + 1) * Send(CB_GETITEMHEIGHT)) + HeightOf(GetRect());
}

void PopupListControl::SetHeightWhenOpen(int32_t height)
{
    // A combo box takes this height as that of the field and its open list together.
    SetWindowPos(window, nullptr, 0, 0, WidthOf(GetRect()), height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void PopupListControl::ChooseFirst()
{
    // With the extended interface the Down arrow opens the list instead of stepping through it.
    Send(CB_SETEXTENDEDUI, true);
    SetValue(1);
}
