/*
 * Implements the LISTBOX control: it keeps the items, draws them or has the parent draw them, and
 * scrolls them with a SCROLLBAR child. Take answers the LB_ messages and hands the rest to
 * TakeWindowMessage, which turns mouse, timer and key input into Press, Drag, LetGo, TakeKey and
 * FindBeginning. A selection made by LB_ messages tells the parent nothing; the input methods
 * report theirs through Tell. The places of items derive from `itemHeight` and `top`, so the
 * height must be measured before they mean anything. The bar sends WM_VSCROLL to the list, and
 * SetTop sends the resulting position back to the bar.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Controls/ScrollBar.h"
#include "Platform/User/Controls/TypedBeginning.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Windows/WindowData.h"

#include <utility>

namespace {

constexpr uintptr_t kScrollTimer = 1;
constexpr uint32_t kScrollInterval = 60; // milliseconds, while the pointer is dragged above or below
constexpr int32_t kTextIndent = 3, kTextIndentWhenOpened = 4; // below the text of the combo box that opened it

// Adding an item fills either `text` or `data`, depending on HasTexts; `data` can be replaced
// later by LB_SETITEMDATA.
struct ListItem {
    std::string text;
    uintptr_t data = 0;
    bool isSelected = false;
};

class ListBox : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    bool IsDrawnByOwner() const { return Style() & LBS_OWNERDRAWFIXED; }
    // An owner-drawn list without LBS_HASSTRINGS keeps the bare value it was given, so there is no
    // text to hand out or to search.
    bool HasTexts() const { return !IsDrawnByOwner() || (Style() & LBS_HASSTRINGS); }
    bool IsOfComboBox() const { return Style() & WS_POPUP; }
    bool SelectsMany() const { return Style() & LBS_MULTIPLESEL; }
    int32_t Count() const { return static_cast<int32_t>(items.size()); }
    // The index is unsigned, so -1 arrives as a huge number and fails this single comparison.
    bool Has(WPARAM index) const { return index < items.size(); }

    LRESULT TakeWindowMessage(uint32_t message, WPARAM wParam, LPARAM lParam);

    LRESULT Add(LPARAM textOrData);
    void MeasureItem();
    int32_t Selected() const;
    LRESULT SelectOnly(int32_t index);
    LRESULT Select(int32_t index, bool selected);
    void ShowItem(int32_t index);
    void SetTop(int32_t index);
    void Scroll(uint32_t code, int32_t position);

    PixelRect ItemArea() const; // without the scroll bar
    PixelRect ItemRect(int32_t index) const;
    int32_t ItemAt(PixelPoint point) const;
    // Counts whole items: an area 100 pixels high with items of 16 holds 6. The inner maximum
    // avoids a division by zero before the first measurement, the outer one keeps a list lower
    // than one item scrollable.
    int32_t PageSize() const { return std::max(1, ItemArea().Height() / std::max(1, itemHeight)); }
    void RedrawItem(int32_t index) const;
    void PlaceBar();

    void Press(PixelPoint point);
    void Drag(PixelPoint point);
    void LetGo();
    void Choose(int32_t index);
    void TakeKey(int32_t key);
    void FindBeginning(char character);
    void Tell(uint32_t code) const;

    void Paint(DeviceContext dc, const PixelRect& area) override;
    void PaintItem(DeviceContext dc, int32_t index) const;

    std::vector<ListItem> items;
    int32_t itemHeight = 0; // 0: not measured yet
    int32_t top = 0;        // the first item that shows
    // Drag and the keys step from here. It is 0 in an empty list too, so compare it with Count()
    // before using it as an index.
    int32_t current = 0;    // where the keyboard is
    TypedBeginning typed;
    bool isPressed = false;
    PixelPoint pointer; // while it is pressed
    // Null until there is first something to scroll. It is a child window, so it is destroyed with
    // the list.
    WindowHandle bar = nullptr;
};

LRESULT ListBox::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case LB_ADDSTRING:
        return Add(lParam);
    case LB_RESETCONTENT:
        items.clear();
        // Reset by hand, because PlaceBar returns at once for lists without WS_VSCROLL and would
        // leave `top` beyond the end.
        top = current = 0;
        PlaceBar();
        Redraw();
        return 0;
    case LB_GETCOUNT:
        return Count();
    case LB_SETCURSEL:
        return SelectOnly(static_cast<int32_t>(wParam));
    case LB_GETCURSEL:
        // With many selections this is the item of the keyboard, selected or not.
        return SelectsMany() ? current : Selected();
    case LB_SETSEL:
        // The parameters are the other way round here: `wParam` is the new state and `lParam` the
        // index, where -1 means every item.
        return Select(static_cast<int32_t>(lParam), wParam);
    case LB_GETSEL:
        return Has(wParam) ? items[wParam].isSelected : LB_ERR;
    case LB_GETITEMDATA:
        return Has(wParam) ? static_cast<LRESULT>(items[wParam].data) : LB_ERR;
    case LB_SETITEMDATA:
        if (!Has(wParam))
            return LB_ERR;
        items[wParam].data = static_cast<uintptr_t>(lParam);
        // A parent that draws the items gets this value with WM_DRAWITEM, so the look may depend
        // on it.
        RedrawItem(static_cast<int32_t>(wParam));
        return 0;
    case LB_GETTEXT:
        return Has(wParam) && HasTexts() ? HandOut(items[wParam].text, lParam) : LB_ERR;
    case LB_SETTOPINDEX:
        if (!Has(wParam))
            return LB_ERR;
        SetTop(static_cast<int32_t>(wParam));
        return 0;
    case LB_GETTOPINDEX:
        return top;
    case LB_GETITEMHEIGHT:
        // Measured on demand, so that a program can ask before it adds the first item.
        MeasureItem();
        return itemHeight;
    case LB_ITEMFROMPOINT:
        return ItemAt(PointOf(lParam));
    }
    return TakeWindowMessage(message, wParam, lParam);
}

LRESULT ListBox::TakeWindowMessage(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_NCCREATE:
        SinkBorder();
        break;
    case WM_SIZE:
        // A new height changes how many items fit, and with that the range of the bar and the last
        // possible `top`.
        PlaceBar();
        break;
    case WM_VSCROLL:
        Scroll(LowWord(wParam), HighHalf(wParam));
        return 0;
    case WM_SETFONT:
        // Zero makes the next MeasureItem take the line height of the new font. A height that the
        // parent gave does not depend on the font and stays.
        if (!IsDrawnByOwner())
            itemHeight = 0;
        break;

    case WM_LBUTTONDOWN:
        if (TakeFocus())
            Press(PointOf(lParam));
        return 0;
    case WM_LBUTTONDBLCLK:
        // This does not start a press, so the release that follows finds `isPressed` false and
        // LetGo tells nothing more.
        if (TakeFocus() && ItemAt(PointOf(lParam)) >= 0)
            Tell(LBN_DBLCLK);
        return 0;
    case WM_MOUSEMOVE:
        if (isPressed)
            Drag(PointOf(lParam));
        return 0;
    case WM_TIMER:
        // A pointer held still outside the list sends no moves; the timer repeats the last one so
        // that the list keeps scrolling.
        if (isPressed)
            Drag(pointer);
        return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        LetGo();
        return 0;
    case WM_KEYDOWN:
        TakeKey(static_cast<int32_t>(wParam));
        break;
    case WM_CHAR:
        FindBeginning(static_cast<char>(wParam));
        return 0;
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
    }
    return ControlBase::Take(message, wParam, lParam);
}

// Items.

// The parent is asked for the height of what it draws when the first item comes: by then it knows its list.
void ListBox::MeasureItem()
{
    if (itemHeight)
        return;
    // Stored before the parent is asked, as the height it is offered and so that a message it
    // sends back meanwhile finds a height and does not ask again.
    itemHeight = LineHeight();
    if (!IsDrawnByOwner())
        return;
    MeasureItemRecord item = {.type = ODT_LISTBOX,
                              .controlId = static_cast<uint32_t>(Id()),
                              .width = static_cast<uint32_t>(Area().Width()),
                              .height = static_cast<uint32_t>(itemHeight)};
    SendMessageA(GetParent(window), WM_MEASUREITEM, static_cast<WPARAM>(Id()), AsParam(&item));
    // At least 1, as places are found by dividing by the height: an answer of 0 becomes 1, and 300
    // becomes 255.
    itemHeight = std::clamp(static_cast<int32_t>(item.height), 1, 255);
}

// Appends and returns the new index. The height comes first because PlaceBar needs it to tell how
// many items fit, and the bar comes before the redraw because its appearance narrows the item.
LRESULT ListBox::Add(LPARAM textOrData)
{
    MeasureItem();
    ListItem item;
    if (!HasTexts())
        item.data = static_cast<uintptr_t>(textOrData);
    else if (textOrData)
        item.text = FromParam<const char*>(textOrData);
    items.push_back(std::move(item));
    PlaceBar();
    RedrawItem(Count() - 1);
    return Count() - 1;
}

int32_t ListBox::Selected() const
{
    const auto found = std::find_if(items.begin(), items.end(), [](const ListItem& item) { return item.isSelected; });
    return found == items.end() ? LB_ERR : static_cast<int32_t>(found - items.begin());
}

// Takes -1 to clear the selection, which leaves `current` where it is. Only items whose state
// changes are redrawn. The parent is not told here: Drag calls this for each item passed, and the
// report waits for LetGo.
LRESULT ListBox::SelectOnly(int32_t index)
{
    if (index < -1 || index >= Count())
        return LB_ERR;
    for (int32_t i = 0; i < Count(); ++i)
        if (std::exchange(items[i].isSelected, i == index) != (i == index))
            RedrawItem(i);
    if (index >= 0) {
        // The item left behind is redrawn as well, since it may have carried the focus mark.
        RedrawItem(std::exchange(current, index));
        ShowItem(index);
    }
    return index;
}

// Changes one item, or all for -1, without moving `current` or scrolling.
LRESULT ListBox::Select(int32_t index, bool selected)
{
    if (index < -1 || index >= Count())
        return LB_ERR;
    for (int32_t i = 0; i < Count(); ++i)
        if ((index == -1 || i == index) && std::exchange(items[i].isSelected, selected) != selected)
            RedrawItem(i);
    return 0;
}

// Places.

PixelRect ListBox::ItemArea() const
{
    PixelRect area = Area();
    // IsWindowVisible is false while a parent is hidden, so the bar's own style is read too;
    // otherwise the items of a hidden list would be measured too wide.
    if (IsWindowVisible(bar) || GetWindowLongA(bar, GWL_STYLE) & WS_VISIBLE)
        area.right -= GetSystemMetrics(SM_CXVSCROLL);
    return area;
}

// With `top` 3 and a height of 16, item 5 lies from 32 to 48. Items above `top` get negative
// places, outside the window.
PixelRect ListBox::ItemRect(int32_t index) const
{
    const PixelRect area = ItemArea();
    const int32_t start = (index - top) * itemHeight;
    return {area.left, start, area.right, start + itemHeight};
}

// An unmeasured list answers LB_ERR, as Count() is no valid index. So does the strip below the
// last whole item, which Paint leaves empty: with 6 items of 16 in 100 pixels, y 97 gives `top` +
// 6, one too many.
int32_t ListBox::ItemAt(PixelPoint point) const
{
    const int32_t index = itemHeight ? top + point.y / itemHeight : Count();
    return ItemArea().Contains(point) && index < std::min(Count(), top + PageSize()) ? index : LB_ERR;
}

void ListBox::RedrawItem(int32_t index) const
{
    const PixelRect rect = ItemRect(index);
    if (!rect.IsEmpty())
        InvalidateRect(window, &rect, false);
}

// Keeps the last page full: of 10 items with 6 to a page, `top` is at most 4.
void ListBox::SetTop(int32_t index)
{
    const int32_t most = std::max(0, Count() - PageSize());
    if (const int32_t target = std::clamp(index, 0, most); std::exchange(top, target) != target)
        Redraw();
    // Sent even if `top` stays the same, since PlaceBar relies on it after changing the range.
    SetScrollPos(bar, top, true);
}

// Scrolls no further than needed: with `top` 0 and 6 to a page, item 8 makes `top` 3, so that it
// shows last.
void ListBox::ShowItem(int32_t index)
{
    if (index < top)
        SetTop(index);
    else if (index >= top + PageSize())
        SetTop(index - PageSize() + 1);
}

// The scroll bar of lists that want one shows while there is something to scroll.
void ListBox::PlaceBar()
{
    if (!(Style() & WS_VSCROLL))
        return;
    const PixelRect area = Area();
    const int32_t width = GetSystemMetrics(SM_CXVSCROLL), rest = Count() - PageSize();
    // Created without WS_VISIBLE; the comparison of styles below then shows it.
    if (!bar && rest > 0)
        bar = CreateWindowExA(0, "SCROLLBAR", "", WS_CHILD | SBS_VERT, 0, 0, 0, 0, window, 0, nullptr);
    if (!bar)
        return;
    MoveWindow(bar, area.right - width, area.top, width, area.Height(), true);
    if (rest > 0) {
        // The range ends at the last possible `top`, so positions of the bar are values of `top`.
        // It must be set before SetTop, because the bar clamps a position to its range.
        SetScrollRange(bar, 0, rest, false);
        InvalidateRect(bar, nullptr, false);
        SetScrollPage(bar, PageSize());
    }
    // Compares the bar's own style, so that a hidden list does not show its bar again at each
    // call.
    if ((rest > 0) != ((GetWindowLongA(bar, GWL_STYLE) & WS_VISIBLE) != 0)) {
        ShowWindow(bar, rest > 0 ? SW_SHOWNA : SW_HIDE);
        Redraw();
    }
    // Clamps `top` again, as fewer items or a larger area may have moved the last page.
    SetTop(top);
}

void ListBox::Scroll(uint32_t code, int32_t position)
{
    const bool isThumb = code == SB_THUMBPOSITION || code == SB_THUMBTRACK;
    // SB_BOTTOM leads to Count(), which SetTop cuts back to the last full page; SB_ENDSCROLL
    // leaves `top` alone.
    SetTop(isThumb ? position : ScrolledPlace(code, top, PageSize(), 0, Count()));
}

// Use.

void ListBox::Tell(uint32_t code) const
{
    if (Style() & LBS_NOTIFY)
        TellParent(code);
}

// Selects at once, but the parent hears of it only in LetGo. The capture brings moves and the
// release here even when the pointer leaves the list.
void ListBox::Press(PixelPoint point)
{
    const int32_t index = ItemAt(point);
    if (index < 0)
        return;
    isPressed = true;
    pointer = point;
    SetCapture(window);
    SetTimer(window, kScrollTimer, kScrollInterval, nullptr);
    if (SelectsMany()) {
        RedrawItem(std::exchange(current, index));
        Select(index, !items[index].isSelected);
    } else {
        SelectOnly(index);
    }
}

// The selection of a single item goes with the pointer, and the list with it above and below.
void ListBox::Drag(PixelPoint point)
{
    pointer = point;
    if (SelectsMany())
        return;
    // Outside, each call goes one item further and SelectOnly scrolls it into view. Inside, the
    // row is not checked against the page, so the strip below the last whole item selects the next
    // one and scrolls by one.
    const PixelRect area = ItemArea();
    const int32_t index = point.y < area.top       ? current - 1
                          : point.y >= area.bottom ? current + 1
                                                   : top + point.y / std::max(1, itemHeight);
    if (index != current && index >= 0 && index < Count())
        SelectOnly(index);
}

void ListBox::LetGo()
{
    // Cleared first, because ReleaseCapture sends WM_CAPTURECHANGED, which calls this again; that
    // second call must end here or the parent would be told twice.
    if (!std::exchange(isPressed, false))
        return;
    KillTimer(window, kScrollTimer);
    if (GetCapture() == window)
        ReleaseCapture();
    // Kept in a local because `window` is a member and must not be read once the list may be gone.
    const WindowHandle list = window; // the parent may take the first as a reason to end
    Tell(LBN_SELCHANGE);
    if (IsWindow(list))
        Tell(LBN_CLICKED);
}

// By the keyboard.
void ListBox::Choose(int32_t index)
{
    const int32_t target = std::clamp(index, 0, Count() - 1);
    // The current item still counts as a choice while a single selection lacks it, as in a freshly
    // filled list, where `current` is 0 and nothing is selected.
    if (Count() == 0 || (target == current && (SelectsMany() || items[target].isSelected)))
        return;
    // Here the keyboard moves only the focus mark. The selection waits for the space key, so there
    // is nothing to tell.
    if (SelectsMany()) {
        RedrawItem(std::exchange(current, target));
        RedrawItem(target);
        ShowItem(target);
        return;
    }
    SelectOnly(target);
    Tell(LBN_SELCHANGE);
}

void ListBox::TakeKey(int32_t key)
{
    if (const std::optional<uint32_t> code = ScrollCodeOf(key)) {
        // A page step is one item shorter than the page, so one item stays in view: 5 for a page
        // of 6. Choose clamps what goes beyond the ends.
        const int32_t next = ScrolledPlace(*code, current, std::max(1, PageSize() - 1), 0, Count() - 1);
        // The first key in a list without a selection selects the current item instead of stepping
        // past it.
        return Choose(Selected() < 0 && !SelectsMany() ? current : next);
    }
    if (key == VK_SPACE && SelectsMany() && current < Count()) {
        Select(current, !items[current].isSelected);
        Tell(LBN_SELCHANGE);
    }
}

void ListBox::FindBeginning(char character)
{
    if (!HasTexts() || (character == ' ' && SelectsMany())) // which selects there
        return;
    // Without a selection the search gets -1 instead of `current`, as no item is chosen to start
    // from.
    const int32_t from = SelectsMany() || Selected() >= 0 ? current : -1;
    const int32_t found =
        typed.Find(character, from, Count(), [this](int32_t index) -> const std::string& { return items[index].text; });
    if (found >= 0)
        Choose(found);
}

// Painting.

void ListBox::Paint(DeviceContext dc, const PixelRect& area)
{
    const BrushHandle background = AskForBackground(dc, WM_CTLCOLORLISTBOX, IsEnabled() ? COLOR_WINDOW : COLOR_BTNFACE);
    const int32_t end = std::min(Count(), top + PageSize()); // only whole items
    PixelRect below = area;
    // Starts under the last item, so that rows of text are not filled twice: with 3 items of 16
    // showing, at 48.
    below.top = ItemRect(end).top;
    if (!itemHeight || IsDrawnByOwner())
        below.top = area.top; // who draws an item need not cover it
    FillRect(dc, &below, background);
    for (int32_t i = top; i < end; ++i) {
        const PixelRect rect = ItemRect(i);
        if (!IsDrawnByOwner())
            FillRect(dc, &rect, background);
        PaintItem(dc, i);
    }
}

void ListBox::PaintItem(DeviceContext dc, int32_t index) const
{
    const ListItem& item = items[index];
    const PixelRect rect = ItemRect(index);
    const bool hasFocus = GetFocus() == window && index == current;
    if (IsDrawnByOwner()) {
        DRAWITEMSTRUCT record = {.type = ODT_LISTBOX,
                                 .controlId = static_cast<uint32_t>(Id()),
                                 .itemId = index,
                                 .action = ODA_DRAWENTIRE,
                                 .state = (item.isSelected ? ODS_SELECTED : 0) | (hasFocus ? ODS_FOCUS : 0) |
                                          (IsEnabled() ? 0 : ODS_DISABLED),
                                 .window = window,
                                 .dc = dc,
                                 .rect = rect,
                                 .data = item.data};
        // The parent may select its own fonts, brushes and colors into the context; restoring
        // keeps them from the next item.
        const int32_t saved = SaveDC(dc);
        SendMessageA(GetParent(window), WM_DRAWITEM, static_cast<WPARAM>(Id()), AsParam(&record));
        RestoreDC(dc, saved);
        return;
    }
    // A list without the focus marks its selection softly; the open list of a combo box never has it.
    const bool isStrong = GetFocus() == window || IsOfComboBox();
    if (item.isSelected)
        FillRect(dc, &rect, GetSysColorBrush(isStrong ? COLOR_HIGHLIGHT : COLOR_INACTIVECAPTION));
    const GdiColor color = GetSysColor(!IsEnabled()                  ? COLOR_GRAYTEXT
                                       : item.isSelected && isStrong ? COLOR_HIGHLIGHTTEXT
                                                                     : COLOR_WINDOWTEXT);
    const GdiColor before = SetTextColor(dc, color);
    PixelRect text = rect;
    text.left += IsOfComboBox() ? kTextIndentWhenOpened : kTextIndent;
    DrawTextA(dc, item.text.c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    SetTextColor(dc, before);
    // An unselected current item gets the dotted focus mark, a selected one a solid frame if there
    // can be many. In a list with a single selection the highlight is mark enough.
    if (hasFocus && !item.isSelected)
        DrawFocusRect(dc, &rect);
    else if (hasFocus && SelectsMany())
        FrameRect(dc, &rect, GetSysColorBrush(COLOR_WINDOWTEXT));
}

} // namespace

void RegisterListBoxClass()
{
    RegisterControlClass<ListBox>("LISTBOX");
}
