/*
 * Shows one open menu in a popup window: finds its place, paints it and keeps it in step with the
 * menu. The window's state is an OpenMenu with the layout, the selected item and the one whose
 * submenu is open. OpenMenuWindow attaches that state before RefreshMenuWindow lays the items out;
 * later refreshes do so again when the menu's count of changes has moved. Owners get messages
 * during layout and painting and may change or close the menu, so the state is asked for anew
 * afterwards.
 */
#include "Platform/User/Menus/MenuWindow.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/User/Controls/ControlGlyphs.h"
#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Controls/SystemClasses.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"

static constexpr char kMenuClass[] = "#32768";

int32_t OpenMenu::ItemAt(PixelPoint point) const
{
    for (int32_t i = 0; i < static_cast<int32_t>(layout.items.size()); ++i) {
        PixelRect place = layout.items[i].place;
        // The gap before a column belongs to its items, so that the pointer does not lose them on
        // its way across: an item whose place begins at 127 is hit from 123 on.
        place.left -= layout.items[i].column ? kMenuColumnGap : 0;
        if (place.Contains(point) && Item(i))
            return Item(i)->Has(MF_SEPARATOR) ? kNoItem : i;
    }
    return kNoItem;
}

const MenuItem* OpenMenu::Item(int32_t item) const
{
    // The menu may have lost items since it was laid out, hence the check against the live record.
    // The pointer holds only until the items change.
    const MenuRecord* record = RecordOf(menu);
    return record && item >= 0 && item < static_cast<int32_t>(record->items.size()) ? &record->items[item] : nullptr;
}

// Painting.

static void PaintSeparator(DeviceContext dc, const PixelRect& place)
{
    // A separator 7 high gives 7 / 2 - 1 = 2 rows above the etched line, which is two pixels
    // thick.
    PixelRect line = place.Inset(1, place.Height() / 2 - 1);
    DrawEdge(dc, &line, EDGE_ETCHED, BF_TOP);
}

static void PaintItem(DeviceContext dc, const MenuItem& item, const MenuItemPlace& layout, bool isSelected)
{
    if (item.Has(MF_SEPARATOR))
        return PaintSeparator(dc, layout.place);
    // Disabled comes before selected: a disabled item can be selected too, and keeps its gray text
    // on a lighter bar.
    const int32_t color = item.IsDisabled() ? COLOR_GRAYTEXT : isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_MENUTEXT;
    if (isSelected)
        FillRect(dc, &layout.place, GetSysColorBrush(item.IsDisabled() ? COLOR_3DLIGHT : COLOR_HIGHLIGHT));

    PixelRect sign = layout.place;
    if (item.Has(MF_CHECKED)) {
        sign.right = sign.left + kMenuTextAt;
        DrawCheckMark(dc, sign, color);
    }
    if (item.Has(MF_POPUP)) {
        sign = layout.place;
        sign.left = sign.right - sign.Height();
        DrawArrow(dc, sign, ArrowDirection::kRight, color);
    }
    SetTextColor(dc, GetSysColor(color));
    PixelRect text = layout.place;
    text.left += kMenuTextAt;
    DrawTextA(dc, item.Label().c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER);
    text.left = layout.keyNameAt;
    // Key names show an ampersand as it is, while in labels it marks the access key; the layout
    // measured them the same way.
    DrawTextA(dc, item.KeyName().c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

static void LetOwnerPaint(DeviceContext dc, const OpenMenu& open, const MenuItem& item, const PixelRect& place,
                          bool isSelected)
{
    DRAWITEMSTRUCT record = {.type = ODT_MENU,
                             .itemId = static_cast<int32_t>(item.id),
                             .action = ODA_DRAWENTIRE,
                             .state = (isSelected ? ODS_SELECTED : 0) | (item.Has(MF_GRAYED) ? ODS_GRAYED : 0) |
                                      (item.Has(MF_DISABLED) ? ODS_DISABLED : 0) |
                                      (item.Has(MF_CHECKED) ? ODS_CHECKED : 0),
                             .window = reinterpret_cast<WindowHandle>(open.menu),
                             .dc = dc,
                             .rect = place,
                             .data = item.data};
    // Paint sets the font and background mode once for all items, so what the owner selects must
    // not stay.
    const int32_t saved = SaveDC(dc);
    SendMessageA(open.owner, WM_DRAWITEM, 0, AsParam(&record));
    RestoreDC(dc, saved);
}

static void Paint(WindowHandle window, DeviceContext dc)
{
    const auto* open = StateOf<OpenMenu>(window);
    PixelRect area = RectAt({}, open->layout.size);
    // BF_ADJUST shrinks the area to the inside of the edge, so the fill does not cover it.
    DrawEdge(dc, &area, EDGE_RAISED, BF_RECT | BF_ADJUST);
    FillRect(dc, &area, GetSysColorBrush(COLOR_MENU));
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    for (int32_t i = 0; (open = StateOf<OpenMenu>(window)) && i < static_cast<int32_t>(open->layout.items.size());
         ++i) {
        const MenuItem* item = open->Item(i);
        // A copy, like the item passed on below: the owner may change the menu or close this
        // window while it paints.
        const MenuItemPlace layout = open->layout.items[i];
        if (!item)
            continue;
        if (item->Has(MF_OWNERDRAW))
            LetOwnerPaint(dc, *open, MenuItem(*item), layout.place, i == open->selected);
        else
            PaintItem(dc, *item, layout, i == open->selected);
    }
}

static LRESULT MenuProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_ACTIVATEAPP)
        PostMessageA(window, 0, 0, 0); // who follows the user looks when a message has come
    if (message != WM_PAINT || !StateOf<OpenMenu>(window))
        return DefWindowProcA(window, message, wParam, lParam);
    PaintRecord paint;
    if (const DeviceContext dc = BeginPaint(window, &paint)) {
        Paint(window, dc);
        EndPaint(window, &paint);
    }
    return 0;
}

void RegisterMenuClass()
{
    RegisterSystemClass({.name = kMenuClass, .procedure = MenuProcedure, .cursor = LoadCursorA(nullptr, IDC_ARROW)});
}

// Life.

// The shortest way off `clear` that ends on the screen.
static PixelRect PlaceOnScreen(PixelPoint at, PixelSize size, const PixelRect& clear)
{
    const PixelRect screen = {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
    // A menu larger than the screen begins at 0; without the inner max the upper bound would fall
    // below the lower one.
    const PixelPoint corner = {std::clamp(at.x, 0, std::max(0, screen.right - size.width)),
                               std::clamp(at.y, 0, std::max(0, screen.bottom - size.height))};
    const PixelRect wanted = RectAt(corner, size);
    if (!wanted.Meets(clear))
        return wanted;
    PixelRect best = wanted;
    int32_t shortest = INT32_MAX;
    // Up, down, left and right, just far enough. On a screen 640 wide, a menu 120 wide wanted at
    // 560, beside a full-height strip from 460 to 560, is first pushed back to 520. Right by 40
    // would end at 680, so it goes left by 180 to 340. If no way fits, it stays over the strip.
    for (const PixelPoint way : {PixelPoint{0, clear.top - wanted.bottom}, PixelPoint{0, clear.bottom - wanted.top},
                                 PixelPoint{clear.left - wanted.right, 0}, PixelPoint{clear.right - wanted.left, 0}}) {
        const int32_t length = std::abs(way.x) + std::abs(way.y);
        if (length >= shortest || !screen.Contains(wanted.Moved(way)))
            continue;
        best = wanted.Moved(way);
        shortest = length;
    }
    return best;
}

WindowHandle OpenMenuWindow(MenuHandle menu, WindowHandle owner, PixelPoint at, const PixelRect& keepClear)
{
    const WindowHandle window =
        CreateWindowExA(WS_EX_TOPMOST, kMenuClass, "", WS_POPUP, at.x, at.y, 0, 0, owner, nullptr, nullptr);
    if (!window)
        return nullptr;
    auto state = std::make_unique<OpenMenu>();
    state->menu = menu;
    state->owner = owner;
    RecordOf(window)->state = std::move(state);
    // The tracker ends when the active window changes, so its own menus must not become active;
    // SW_SHOWNA below serves the same end.
    RecordOf(window)->neverActive = true;
    if (!RefreshMenuWindow(window) || StateOf<OpenMenu>(window)->layout.items.empty()) {
        DestroyWindow(window);
        return nullptr;
    }
    const PixelRect frame = PlaceOnScreen(at, StateOf<OpenMenu>(window)->layout.size, keepClear);
    MoveWindow(window, frame.left, frame.top, frame.Width(), frame.Height(), false);
    ShowWindow(window, SW_SHOWNA);
    return window;
}

bool RefreshMenuWindow(WindowHandle window)
{
    const auto* open = StateOf<OpenMenu>(window);
    const MenuRecord* record = open ? RecordOf(open->menu) : nullptr;
    if (!record)
        return false;
    // Read before the layout, during which the owner may change the menu: the counts then differ,
    // and the next refresh lays it out again.
    const uint32_t changes = record->changes;
    if (open->changes == changes && !open->layout.items.empty())
        return true;
    MenuLayout layout = LayOutMenu(open->menu, open->owner);
    auto* changed = StateOf<OpenMenu>(window);
    if (!changed || !RecordOf(changed->menu))
        return false;
    const PixelSize size = layout.size;
    changed->layout = std::move(layout);
    changed->changes = changes;
    // After items were removed, a position past the new end would name none.
    for (int32_t* item : {&changed->selected, &changed->opened})
        if (*item >= static_cast<int32_t>(changed->layout.items.size()))
            *item = kNoItem;
    InvalidateRect(window, nullptr, false);
    return SetWindowPos(window, nullptr, 0, 0, size.width, size.height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void SelectMenuItem(WindowHandle window, int32_t item)
{
    auto* open = StateOf<OpenMenu>(window);
    // Without this, every move of the mouse within one item would repaint the menu.
    if (!open || open->selected == item)
        return;
    open->selected = item;
    InvalidateRect(window, nullptr, false); // all of it: owners draw beyond their items
}
