/*
 * Implements a drop-down list: a closed field with an arrow button, and a LISTBOX popup that
 * exists while it is open. Closed, keys and letters change the choice directly and tell the
 * parent. Open makes the popup and stays in a modal loop that captures the mouse and hands mouse
 * and key messages on, so the popup's mark moves while the choice waits. Close ends that loop by
 * clearing isOpen; Open then destroys the popup and reports a changed choice. The choice itself is
 * set by Choose, which keeps it a valid index or CB_ERR.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Kernel/TextCode.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Controls/ControlGlyphs.h"
#include "Platform/User/Controls/TypedBeginning.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/ModalLoop.h"

#include <utility>

namespace {

constexpr int32_t kEdge = 2;
constexpr int32_t kPadding = 2; // above and below the text
constexpr int32_t kListBorder = 1;
constexpr int32_t kUsualListItems = 8; // when the control was made with no room for a list

class ComboBox : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    LRESULT TakeWindowMessage(uint32_t message, WPARAM wParam, LPARAM lParam);

    int32_t Count() const { return static_cast<int32_t>(items.size()); }
    int32_t ClosedHeight() const { return LineHeight() + 2 * (kEdge + kPadding); }
    void FitHeight(int32_t given);
    PixelRect OpenRect() const;
    int32_t FindBeginning(const std::string& text, int32_t after) const;
    LRESULT Choose(int32_t index);
    void ChooseAndTell(int32_t index);

    void TakeKey(int32_t key);
    void TakeCharacter(char character);
    void Open(char firstTyped = '\0');
    WindowHandle MakeList(char firstTyped) const;
    PixelRect ListFrame() const;
    void Close(int32_t chosen); // -1: the choice stays
    bool TakeWhileOpen(const WindowMessage& message);
    void TakeMouse(const WindowMessage& message);
    void TakeKeyWhileOpen(const WindowMessage& message);

    void Paint(DeviceContext dc, const PixelRect& area) override;

    std::vector<std::string> items;
    // An index into items, or CB_ERR for no choice.
    int32_t current = CB_ERR;
    TypedBeginning typed;   // while it is closed
    int32_t openHeight = 0; // of the control with its list
    // Down then opens the list instead of stepping through it, the other arrows do nothing, and a
    // letter opens the list at its match.
    bool downOpens = false;
    // The modal loop in Open runs as long as this is set.
    bool isOpen = false;
    // Null unless Open is at work; Open makes and destroys it.
    WindowHandle list = nullptr;
};

LRESULT ComboBox::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case CB_ADDSTRING:
        items.emplace_back(FromParam<const char*>(lParam));
        return Count() - 1;
    case CB_RESETCONTENT:
        items.clear();
        Choose(CB_ERR);
        return 0;
    case CB_SETCURSEL:
        // A choice made by message isn't reported to the parent, unlike one made by the user.
        return Choose(static_cast<int32_t>(wParam));
    case CB_GETCURSEL:
        return current;
    case CB_GETCOUNT:
        return Count();
    case CB_GETITEMHEIGHT:
        return LineHeight();
    case CB_GETLBTEXT:
        // The index is unsigned, so a -1 turns huge and fails the same test as one past the end.
        return wParam < items.size() ? HandOut(items[wParam], lParam) : CB_ERR;
    case CB_SELECTSTRING: {
        // The search starts behind wParam; -1 starts it at the first item.
        const int32_t found = FindBeginning(FromParam<const char*>(lParam), static_cast<int32_t>(wParam));
        return found < 0 ? CB_ERR : Choose(found);
    }
    case CB_SETEXTENDEDUI:
        downOpens = wParam;
        return 0;
    case CB_GETDROPPEDCONTROLRECT:
        *FromParam<PixelRect*>(lParam) = OpenRect();
        return true;
    }
    return TakeWindowMessage(message, wParam, lParam);
}

LRESULT ComboBox::TakeWindowMessage(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_SIZE:
        FitHeight(HighWord(lParam));
        break;
    case WM_SETFONT: {
        // The new font has to be stored first, since FitHeight measures lines with it.
        const LRESULT result = ControlBase::Take(message, wParam, lParam);
        FitHeight(openHeight);
        return result;
    }
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        if (TakeFocus())
            Open();
        return 0;
    case WM_KEYDOWN:
        TakeKey(static_cast<int32_t>(wParam));
        break;
    case WM_SYSKEYDOWN:
        // Alt with Down or Up opens the list whatever downOpens says.
        if (wParam != VK_DOWN && wParam != VK_UP)
            break;
        Open();
        return 0;
    case WM_CHAR:
        TakeCharacter(static_cast<char>(wParam));
        return 0;
    case WM_KILLFOCUS:
    case WM_CANCELMODE:
        // Losing the focus shuts the list and keeps the old choice.
        if (isOpen)
            Close(CB_ERR);
        break;
    case WM_GETDLGCODE:
        // Keeps a dialog from using the arrow keys to move between its controls.
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
    }
    return ControlBase::Take(message, wParam, lParam);
}

// Sizes. The control is as high as one line; the height that it is given is that with its list.

void ComboBox::FitHeight(int32_t given)
{
    const int32_t closed = ClosedHeight();
    // The resize below brings another WM_SIZE with the closed height, which must not overwrite the
    // open one. Made 100 high with 21 closed, the control keeps 100 here and shrinks to 21.
    if (given != closed)
        openHeight = given;
    if (Area().Height() != closed)
        SetWindowPos(window, nullptr, 0, 0, Area().Width(), closed, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

PixelRect ComboBox::OpenRect() const
{
    PixelRect rect;
    GetWindowRect(window, &rect);
    // An open height smaller than the control, or still 0, gives the control's own rectangle.
    rect.bottom = std::max(rect.bottom, rect.top + openHeight);
    return rect;
}

// Below the control, or above it where that shows more. A list that fits neither way is shorter: the control stays in
// sight.
PixelRect ComboBox::ListFrame() const
{
    PixelRect closed;
    GetWindowRect(window, &closed);
    const auto linesIn = [line = LineHeight()](int32_t height) { return (height - 2 * kListBorder) / line; };
    // An open height of 100 over a closed one of 21 leaves 79; less the two borders, that is 5
    // lines of 13.
    const int32_t given = linesIn(OpenRect().bottom - closed.bottom);
    // No more lines than items, but one even when there are none.
    const int32_t wanted = std::clamp(given > 0 ? given : kUsualListItems, 1, std::max(1, Count()));
    const int32_t below = linesIn(GetSystemMetrics(SM_CYSCREEN) - closed.bottom), above = linesIn(closed.top);
    // If 8 lines are wanted and 5 fit below, the list goes above when more than 5 fit there. With
    // 3 above it stays below and is cut to 5.
    const bool isBelow = below >= std::min(wanted, above);
    const int32_t height = std::clamp(isBelow ? below : above, 1, wanted) * LineHeight() + 2 * kListBorder;
    return RectAt({closed.left, isBelow ? closed.bottom : closed.top - height}, {closed.Width(), height});
}

// The choice.

int32_t ComboBox::FindBeginning(const std::string& text, int32_t after) const
{
    const std::string wanted = UpperCase(text);
    for (int32_t i = 1; i <= Count(); ++i) {
        // Goes once around and tries the start last: of 5 items, after 3 come 4, 0, 1, 2, 3.
        // Without items the loop doesn't run, so nothing is divided by zero.
        const int32_t index = (std::max(after, -1) + i) % Count();
        // An item shorter than the text can't match, and capitals make no difference.
        if (UpperCase(items[index].substr(0, text.size())) == wanted)
            return index;
    }
    return CB_ERR;
}

LRESULT ComboBox::Choose(int32_t index)
{
    // Everything out of range becomes CB_ERR, which is also the answer.
    const int32_t taken = index < Count() ? std::max(index, CB_ERR) : CB_ERR;
    if (std::exchange(current, taken) != taken)
        Redraw();
    return taken;
}

void ComboBox::ChooseAndTell(int32_t index)
{
    const int32_t before = current;
    // Tested before Choose, which would clear the choice: Down on the last item, Up on the first
    // and a failed search leave it alone.
    if (index < 0 || index >= Count() || Choose(index) == before)
        return;
    TellParent(CBN_SELCHANGE);
}

void ComboBox::TakeKey(int32_t key)
{
    // Without a choice current is -1, so Down takes item 0 while Up asks for -2 and is ignored.
    const bool isDown = key == VK_DOWN || key == VK_RIGHT, isUp = key == VK_UP || key == VK_LEFT;
    if (key == VK_F4 || (key == VK_DOWN && downOpens))
        Open();
    else if ((isDown || isUp) && !downOpens)
        ChooseAndTell(isDown ? current + 1 : current - 1);
}

void ComboBox::TakeCharacter(char character)
{
    const auto textOf = [this](int32_t index) -> const std::string& { return items[index]; };
    // Closed, the letters collect in typed. With downOpens a fresh search just tests whether some
    // item matches this letter, and the list then gets the letter itself.
    if (!downOpens)
        ChooseAndTell(typed.Find(character, current, Count(), textOf));
    else if (TypedBeginning().Find(character, current, Count(), textOf) >= 0)
        Open(character); // the parent follows choices that are made in the open list
}

// The open list has all of the mouse and the keyboard.

WindowHandle ComboBox::MakeList(char firstTyped) const
{
    const PixelRect frame = ListFrame();
    const WindowHandle made =
        CreateWindowExA(WS_EX_TOPMOST, "LISTBOX", "", WS_POPUP | WS_BORDER | WS_VSCROLL, frame.left, frame.top,
                        frame.Width(), frame.Height(), window, nullptr, nullptr);
    if (!made)
        return nullptr;
    RecordOf(made)->neverActive = true;
    // The popup needs the control's font, as ListFrame counted its lines with that height.
    SendMessageA(made, WM_SETFONT, static_cast<WPARAM>(SendMessageA(window, WM_GETFONT, 0, 0)), false);
    for (const std::string& item : items)
        SendMessageA(made, LB_ADDSTRING, 0, AsParam(item.c_str()));
    // After the items, since an index needs its item; -1 leaves the list unmarked.
    SendMessageA(made, LB_SETCURSEL, static_cast<WPARAM>(current), 0);
    if (firstTyped) // the list goes on with the letters behind it
        SendMessageA(made, WM_CHAR, static_cast<uint8_t>(firstTyped), 0);
    // Shown without activating it: if the control lost the focus, WM_KILLFOCUS would shut the list
    // again.
    ShowWindow(made, SW_SHOWNA);
    return made;
}

void ComboBox::Open(char firstTyped)
{
    // A second call while the loop runs must not make a second list.
    if (std::exchange(isOpen, true))
        return;
    // Told before the list is made, so that the parent can still fill in items. Its handler may
    // also close or destroy the control, which the next line checks.
    TellParent(CBN_DROPDOWN);
    list = isOpen && IsWindow(window) ? MakeList(firstTyped) : nullptr;
    // If no list could be made the loop's end condition already holds, and the parent still gets
    // its CBN_CLOSEUP.
    isOpen = list;
    // Taken after CBN_DROPDOWN, so a choice the parent sets there doesn't count as the user's.
    const int32_t before = current;
    Redraw();
    RunModalLoop(
        [&] {
            if (isOpen && !GetCapture())
                SetCapture(window); // also when the list's scroll bar has let go
            return !isOpen || !IsWindow(window);
        },
        [&](const WindowMessage& message) { return TakeWhileOpen(message); });
    isOpen = false;
    // The member is emptied before the window goes, so nothing that runs meanwhile finds a dying
    // handle.
    DestroyWindow(std::exchange(list, nullptr));
    if (GetCapture() == window)
        ReleaseCapture();
    Redraw();
    // One report for the whole time it was open, however often the mark moved.
    if (current != before)
        TellParent(CBN_SELCHANGE);
    TellParent(CBN_CLOSEUP);
}

void ComboBox::Close(int32_t chosen)
{
    // The popup is left to Open, which destroys it once the loop has ended.
    isOpen = false;
    if (chosen >= 0)
        Choose(chosen);
    PostMessageA(window, 0, 0, 0); // the loop looks when a message has come
}

bool ComboBox::TakeWhileOpen(const WindowMessage& message)
{
    // Keys meant for other windows are swallowed; their other messages, such as painting, go their
    // usual way.
    if (message.window != window)
        return message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    if (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST)
        TakeMouse(message);
    else if (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN)
        TakeKeyWhileOpen(message);
    else if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST)
        return false;
    // Key releases and characters end here too, since a key press already brings its text along.
    return true;
}

void ComboBox::TakeMouse(const WindowMessage& message)
{
    const bool isPress = message.message == WM_LBUTTONDOWN || message.message == WM_LBUTTONDBLCLK;
    PixelRect frame;
    GetWindowRect(list, &frame);
    // Screen coordinates, because the capture sends everything to the control. A press outside
    // shuts the list; a release doesn't, so the click that opened it leaves it open.
    if (!frame.Contains(message.point)) {
        if (isPress || message.message == WM_RBUTTONDOWN)
            Close(CB_ERR);
        return;
    }
    const WindowHandle below = WindowFromPoint(message.point);
    PixelPoint point = message.point;
    ScreenToClient(below, &point);
    const LPARAM at = PackHalves(point.x, point.y);
    // A window within the frame that isn't the list itself, such as a scroll bar, gets the press
    // in its own coordinates and may take the capture.
    if (below != list) {
        if (isPress)
            SendMessageA(below, WM_LBUTTONDOWN, message.wParam, at);
        return;
    }
    const auto index = static_cast<int32_t>(SendMessageA(list, LB_ITEMFROMPOINT, 0, at));
    if (index < 0)
        return;
    // The release chooses and other mouse messages move the mark, so one can press on the control,
    // drag to an item and let go.
    if (message.message == WM_LBUTTONUP)
        Close(index);
    else
        SendMessageA(list, LB_SETCURSEL, static_cast<WPARAM>(index), 0);
}

void ComboBox::TakeKeyWhileOpen(const WindowMessage& message)
{
    // May be -1, and then closing with it leaves the choice as it was.
    const auto marked = static_cast<int32_t>(SendMessageA(list, LB_GETCURSEL, 0, 0));
    switch (message.wParam) {
    case VK_ESCAPE:
        return Close(CB_ERR);
    case VK_TAB:
        PostMessageA(window, WM_KEYDOWN, VK_TAB, message.lParam); // goes on to the next control
        [[fallthrough]];
    case VK_RETURN:
    case VK_F4:
        return Close(marked);
    }
    // The keys that open the list also shut it, taking over the marked item.
    if (message.message == WM_SYSKEYDOWN && (message.wParam == VK_DOWN || message.wParam == VK_UP))
        return Close(marked);
    // Keys with a character search in the list, the others move its mark; current doesn't change
    // until Close.
    if (message.text)
        SendMessageA(list, WM_CHAR, message.text, message.lParam);
    else
        SendMessageA(list, WM_KEYDOWN, message.wParam, message.lParam);
}

void ComboBox::Paint(DeviceContext dc, const PixelRect& area)
{
    FillRect(dc, &area, AskForBackground(dc, WM_CTLCOLOREDIT, IsEnabled() ? COLOR_WINDOW : COLOR_BTNFACE));
    PixelRect edge = area;
    DrawEdge(dc, &edge, EDGE_SUNKEN, BF_RECT);
    PixelRect field = area.Inset(kEdge, kEdge);
    PixelRect button = field;
    // In a control 100 wide the field runs from 2 to 98, so a 16-pixel button starts at 82. A very
    // narrow field is all button.
    button.left = std::max(field.left, field.right - GetSystemMetrics(SM_CXVSCROLL));
    field.right = button.left;
    DrawRaisedButton(dc, button, isOpen);
    DrawArrow(dc, isOpen ? button.Moved({1, 1}) : button, ArrowDirection::kDown,
              IsEnabled() ? COLOR_BTNTEXT : COLOR_BTNSHADOW);

    // While it is open the mark is in the list. The text color is set after AskForBackground,
    // which would replace it.
    if (GetFocus() == window && !isOpen) {
        const PixelRect mark = field.Inset(1, 1);
        FillRect(dc, &mark, GetSysColorBrush(COLOR_HIGHLIGHT));
        SetTextColor(dc, GetSysColor(COLOR_HIGHLIGHTTEXT));
    }
    if (current < 0)
        return;
    PixelRect text = field;
    text.left += 3;
    // Items are data, so an "&" in them is drawn as it is.
    DrawTextA(dc, items[current].c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

} // namespace

void RegisterComboBoxClass()
{
    RegisterControlClass<ComboBox>("COMBOBOX");
}
