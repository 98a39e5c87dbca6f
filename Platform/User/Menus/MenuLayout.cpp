/*
 * Turns the items of a menu into rectangles in the coordinates of its window. The items are
 * measured first, by the owner where it draws them itself, and then stacked from top to bottom.
 * Widths stay open until a column is complete, because its widest item decides for the whole
 * column. Items, sizes and places run in parallel and share one index.
 */
#include "Platform/User/Menus/MenuLayout.h"

#include "Platform/User/Controls/AccessKey.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Input/Input.h"

static constexpr int32_t kBesideLine = 3; // above and below a text
static constexpr int32_t kSeparator = 7;  // its height
static constexpr int32_t kBeforeKeyName = 16;
static constexpr int32_t kAfterText = 20; // room for the arrow of a submenu

namespace {

struct ItemSize {
    int32_t width = 0; // of the text, or all of an item that the owner draws
    int32_t keyNameWidth = 0;
    int32_t height = 0;
};

} // namespace

static ItemSize AskForSize(const MenuItem& item, WindowHandle owner)
{
    MeasureItemRecord record = {.type = ODT_MENU, .itemId = static_cast<int32_t>(item.id), .data = item.data};
    SendMessageA(owner, WM_MEASUREITEM, 0, AsParam(&record));
    return {static_cast<int32_t>(record.width) + GetSystemMetrics(SM_CXMENUCHECK), 0,
            static_cast<int32_t>(record.height)};
}

static ItemSize Measure(const MenuItem& item, WindowHandle owner)
{
    if (item.Has(MF_OWNERDRAW))
        return AskForSize(item, owner);
    if (item.Has(MF_SEPARATOR))
        return {0, 0, kSeparator};
    const TextRuler ruler(nullptr);
    return {ruler.WidthOf(WithoutAccessMarks(item.Label())), ruler.WidthOf(item.KeyName()),
            ruler.LineHeight() + 2 * kBesideLine};
}

// Gives the items from `first` on the width of the widest; answers the column's right edge.
static int32_t FinishColumn(std::vector<MenuItemPlace>& places, size_t first, const std::vector<MenuItem>& items,
                            const std::vector<ItemSize>& sizes)
{
    int32_t ownWidth = 0, textWidth = 0, keyNameWidth = 0;
    for (size_t i = first; i < places.size(); ++i) {
        // Two maxima, because an owner's width is already that of the whole item, while a text
        // still needs the room around it.
        int32_t& width = items[i].Has(MF_OWNERDRAW) ? ownWidth : textWidth;
        width = std::max(width, sizes[i].width);
        keyNameWidth = std::max(keyNameWidth, sizes[i].keyNameWidth);
    }
    // With texts up to 60 and key names up to 30 pixels wide, the names begin at 24 + 60 + 16 =
    // 100 and the column is 100 + 30 + 20 = 150 wide. Without key names it is 84 + 20 = 104.
    const int32_t keyNameAt = kMenuTextAt + textWidth + (keyNameWidth ? kBeforeKeyName : 0);
    const int32_t width = std::max(ownWidth, textWidth ? keyNameAt + keyNameWidth + kAfterText : 0);
    for (size_t i = first; i < places.size(); ++i) {
        places[i].place.right = places[i].place.left + width;
        places[i].keyNameAt = places[i].place.left + keyNameAt;
    }
    return places[first].place.right;
}

MenuLayout LayOutMenu(MenuHandle menu, WindowHandle owner)
{
    // The owner may change the menu when it is asked.
    const std::vector<MenuItem> items = RecordOf(menu) ? RecordOf(menu)->items : std::vector<MenuItem>();
    std::vector<ItemSize> sizes;
    for (const MenuItem& item : items)
        sizes.push_back(Measure(item, owner));

    MenuLayout layout;
    const int32_t lowest = GetSystemMetrics(SM_CYSCREEN) - kMenuEdge;
    PixelPoint next = {kMenuEdge, kMenuEdge};
    int32_t column = 0, bottom = kMenuEdge;
    size_t first = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        const bool hasBreak = items[i].Has(MF_MENUBREAK) || next.y + sizes[i].height > lowest;
        // An item that is too tall for the screen, or a break on the very first item, stays at the
        // head of its column; otherwise a column without items would be finished here.
        if (hasBreak && i > first) {
            next = {FinishColumn(layout.items, first, items, sizes) + kMenuColumnGap, kMenuEdge};
            first = i;
            ++column;
        }
        layout.items.push_back({RectAt(next, {0, sizes[i].height}), column, 0});
        next.y += sizes[i].height;
        bottom = std::max(bottom, next.y);
    }
    // No break has finished the last column. An empty menu has no place from which to read a right
    // edge.
    const int32_t right = items.empty() ? kMenuEdge : FinishColumn(layout.items, first, items, sizes);
    layout.size = {right + kMenuEdge, bottom + kMenuEdge};
    return layout;
}
