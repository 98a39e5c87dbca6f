/*
 * Runs and draws push buttons, check boxes, radio buttons, group boxes and owner-drawn buttons in
 * one control class. A mouse press or the Space key goes through Hold, which keeps the holder, the
 * mouse capture and the pressed look in step. The release goes to LetGo, which clicks if the
 * button is still down. Click first changes the check of the automatic types and then tells the
 * parent. Radio buttons and default push buttons also reach their siblings by messages, asking for
 * WM_GETDLGCODE to find out what each one is.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Controls/ControlGlyphs.h"
#include "Platform/User/Controls/ControlGroup.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"

#include <utility>

namespace {

enum class ButtonKind { kPush, kCheck, kRadio, kGroupBox, kOwnerDrawn };

class Button : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    // What holds it down.
    enum Holder { kNobody, kMouse, kKey };

    uint32_t Type() const { return Style() & BS_TYPEMASK; }
    ButtonKind Kind() const;
    LRESULT DialogCode() const;
    bool IsDefault() const;
    void RedrawDefault() const;

    void Press(bool isSecond);
    void Hold(Holder by);
    void SetDown(bool down);
    void LetGo(Holder by);
    void Click();
    void SetCheck(int32_t value);
    void CheckAloneInGroup();

    void Paint(DeviceContext dc, const PixelRect& area) override;
    void PaintPush(DeviceContext dc, PixelRect area) const;
    void PaintBox(DeviceContext dc, const PixelRect& area) const;
    void PaintGroupBox(DeviceContext dc, const PixelRect& area) const;
    void AskForPainting(DeviceContext dc, const PixelRect& area) const;

    // Not the same as isDown: while the mouse holds the button but has moved off it, this stays
    // kMouse and isDown is false.
    Holder heldBy = kNobody;
    bool isDown = false;
    // 0 or 1, and up to 2 for the three-state types; SetCheck keeps it in that range.
    int32_t check = 0;
};

constexpr uint32_t kFirstOwnerDrawnButton = 10;

ButtonKind KindOf(uint32_t type)
{
    switch (type) {
    case BS_CHECKBOX:
    case BS_AUTOCHECKBOX:
    case BS_3STATE:
    case BS_AUTO3STATE:
        return ButtonKind::kCheck;
    case BS_RADIOBUTTON:
    case BS_AUTORADIOBUTTON:
        return ButtonKind::kRadio;
    case BS_GROUPBOX:
        return ButtonKind::kGroupBox;
    default:
        // Unlisted types below 10 count as push buttons.
        return type >= kFirstOwnerDrawnButton ? ButtonKind::kOwnerDrawn : ButtonKind::kPush;
    }
}

ButtonKind Button::Kind() const
{
    return KindOf(Type());
}

LRESULT Button::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // A case that returns has used the message up; one that breaks also goes to ControlBase, which
    // redraws at a change of focus.
    switch (message) {
    case WM_GETDLGCODE:
        return DialogCode();
    case WM_NCHITTEST:
        // The mouse goes through to the controls inside the box, which would otherwise get no
        // clicks where the box lies above them.
        if (Kind() == ButtonKind::kGroupBox)
            return HTTRANSPARENT;
        break;

    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        Press(message == WM_LBUTTONDBLCLK);
        return 0;
    case WM_MOUSEMOVE:
        // Thanks to the capture, moves outside arrive too, so the button rises when the pointer
        // leaves and sinks when it returns.
        if (heldBy == kMouse)
            SetDown(Area().Contains(PointOf(lParam)));
        return 0;
    case WM_LBUTTONUP:
        LetGo(kMouse);
        return 0;
    case WM_KEYDOWN:
        // A key that is kept down repeats this message, and the mouse may already hold the button;
        // neither may start a new hold.
        if (wParam == VK_SPACE && heldBy == kNobody)
            Hold(kKey);
        break;
    case WM_KEYUP:
        if (wParam == VK_SPACE)
            LetGo(kKey);
        break;
    case WM_CAPTURECHANGED:
        // Another window has taken the mouse: the button rises without a click.
        if (heldBy == kMouse)
            Hold(kNobody);
        return 0;
    case WM_KILLFOCUS:
        Hold(kNobody);
        [[fallthrough]];
    case WM_SETFOCUS:
        RedrawDefault();
        break;

    case BM_SETCHECK:
        SetCheck(static_cast<int32_t>(wParam));
        return 0;
    case BM_GETCHECK:
        return check;
    case BM_CLICK:
        Click();
        return 0;
    }
    return ControlBase::Take(message, wParam, lParam);
}

LRESULT Button::DialogCode() const
{
    switch (Kind()) {
    case ButtonKind::kGroupBox:
        return DLGC_STATIC;
    case ButtonKind::kRadio:
        return DLGC_BUTTON | DLGC_RADIOBUTTON;
    case ButtonKind::kCheck:
        return DLGC_BUTTON;
    default:
        return DLGC_BUTTON | (Type() == BS_DEFPUSHBUTTON ? DLGC_DEFPUSHBUTTON : DLGC_UNDEFPUSHBUTTON);
    }
}

// Enter presses the push button with the focus, else the one that is the default by its style; so this one is marked.
bool Button::IsDefault() const
{
    // With OK as the default by style, focus on Cancel moves the mark to Cancel; focus in a text
    // field leaves it on OK.
    const WindowHandle focus = GetFocus();
    if (focus != window && focus && GetParent(focus) == GetParent(window) && IsPushButton(focus))
        return false;
    return focus == window || Type() == BS_DEFPUSHBUTTON;
}

void Button::RedrawDefault() const
{
    // Focus on other kinds doesn't take the mark from the default button, so there is nothing to
    // refresh.
    if (Kind() != ButtonKind::kPush)
        return;
    for (WindowHandle sibling = GetTopWindow(GetParent(window)); sibling; sibling = GetWindow(sibling, GW_HWNDNEXT))
        if (SendMessageA(sibling, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON)
            InvalidateRect(sibling, nullptr, false);
}

void Button::Press(bool isSecond)
{
    const ButtonKind kind = Kind();
    // Taking the focus runs other windows' handlers, which may move it elsewhere; then the press
    // is dropped.
    if (kind == ButtonKind::kGroupBox || !TakeFocus())
        return;
    // These two kinds report the second press instead of being held, so the release after it makes
    // no click. For the others it is one more ordinary press.
    if (isSecond && (kind == ButtonKind::kRadio || kind == ButtonKind::kOwnerDrawn))
        TellParent(BN_DOUBLECLICKED);
    else
        Hold(kMouse);
}

void Button::Hold(Holder by)
{
    // Set before the capture is released, because ReleaseCapture sends WM_CAPTURECHANGED back
    // here; that case must no longer find kMouse.
    heldBy = by;
    if (by == kMouse)
        SetCapture(window);
    else if (GetCapture() == window)
        ReleaseCapture();
    SetDown(by != kNobody);
}

void Button::SetDown(bool down)
{
    // Painted at once, so that the button is seen to rise before Click starts whatever the parent
    // does.
    if (std::exchange(isDown, down) != down)
        RedrawNow();
}

void Button::LetGo(Holder by)
{
    // Letting go of Space while the mouse holds the button changes nothing.
    if (heldBy != by)
        return;
    // Read before Hold clears it. It is false when the mouse was released outside, and then there
    // is no click.
    const bool isClick = isDown;
    Hold(kNobody);
    if (isClick)
        Click();
}

void Button::Click()
{
    // The check changes before the parent is told, so its handler reads the new state with
    // BM_GETCHECK. The types that are not automatic leave the change to the parent.
    switch (Type()) {
    case BS_AUTOCHECKBOX:
        SetCheck(!check);
        break;
    case BS_AUTO3STATE:
        // Goes 0, 1, 2 and back to 0.
        SetCheck((check + 1) % 3);
        break;
    case BS_AUTORADIOBUTTON:
        CheckAloneInGroup();
        break;
    }
    TellParent(BN_CLICKED);
}

void Button::CheckAloneInGroup()
{
    // This button is among them and gets 1, the other radio buttons 0. Controls of other kinds in
    // the group are left alone.
    for (WindowHandle other : GroupAround(window))
        if (SendMessageA(other, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON)
            SendMessageA(other, BM_SETCHECK, other == window, 0);
}

// The Tab key reaches a group of radio buttons at the one that is checked.
void TakeTabStop(WindowHandle radio)
{
    for (WindowHandle other : GroupAround(radio))
        if (SendMessageA(other, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON) {
            // Widened before it is inverted, so that no bit but the tab stop is cleared.
            const intptr_t style = GetWindowLongA(other, GWL_STYLE) & ~static_cast<intptr_t>(WS_TABSTOP);
            SetWindowLongA(other, GWL_STYLE, other == radio ? style | WS_TABSTOP : style);
        }
}

void Button::SetCheck(int32_t value)
{
    const uint32_t type = Type();
    const ButtonKind kind = Kind();
    // Push buttons, group boxes and owner-drawn buttons ignore BM_SETCHECK.
    if (kind != ButtonKind::kCheck && kind != ButtonKind::kRadio)
        return;
    const int32_t most = type == BS_3STATE || type == BS_AUTO3STATE ? 2 : 1;
    // Clearing a radio button leaves the tab stop where it is, so the group can still be reached
    // when nothing is checked.
    if (kind == ButtonKind::kRadio && value)
        TakeTabStop(window);
    // A 2 sent to a two-state box becomes 1, a negative value 0. An unchanged value costs no
    // painting.
    if (const int32_t taken = std::clamp(value, 0, most); std::exchange(check, taken) != taken)
        RedrawNow();
}

// Painting.

void Button::Paint(DeviceContext dc, const PixelRect& area)
{
    switch (Kind()) {
    case ButtonKind::kPush:
        PaintPush(dc, area);
        break;
    case ButtonKind::kGroupBox:
        PaintGroupBox(dc, area);
        break;
    case ButtonKind::kOwnerDrawn:
        AskForPainting(dc, area);
        break;
    default:
        PaintBox(dc, area);
    }
}

void Button::PaintPush(DeviceContext dc, PixelRect area) const
{
    // Asked for the colors it sets in dc; the brush it returns isn't needed here.
    AskForBackground(dc, WM_CTLCOLORBTN, COLOR_BTNFACE);
    if (IsEnabled() && IsDefault()) {
        FrameRect(dc, &area, GetSysColorBrush(COLOR_WINDOWFRAME));
        // The default frame takes one pixel on each side, and the raised button is drawn inside
        // it.
        area = area.Inset(1, 1);
    }
    DrawRaisedButton(dc, area, isDown);
    PixelRect text = isDown ? area.Moved({1, 1}) : area;
    DrawTextA(dc, Text().c_str(), -1, &text, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
    if (GetFocus() == window) {
        // Measured from the whole control, so it doesn't move when the button is pressed or gets
        // its default frame.
        const PixelRect focus = Area().Inset(4, 4);
        DrawFocusRect(dc, &focus);
    }
}

void Button::PaintBox(DeviceContext dc, const PixelRect& area) const
{
    constexpr int32_t kGap = 5; // between box and text
    FillRect(dc, &area, AskForBackground(dc, WM_CTLCOLORSTATIC, COLOR_BTNFACE));
    const PixelPoint corner = {area.left, area.top + (area.Height() - kCheckBoxSize) / 2};
    // A disabled box looks disabled even while it is held down.
    const BoxLook look = !IsEnabled() ? BoxLook::kDisabled : isDown ? BoxLook::kPressed : BoxLook::kUsual;
    if (Kind() == ButtonKind::kRadio)
        DrawRadioBox(dc, corner, check, look);
    else
        DrawCheckBox(dc, corner, check, look);

    PixelRect room = area;
    room.left += kCheckBoxSize + kGap;
    const std::string label = Text();
    DrawTextA(dc, label.c_str(), -1, &room, DT_SINGLELINE | DT_VCENTER);
    if (GetFocus() != window || label.empty())
        return;
    // DT_CALCRECT shrinks this to the text but leaves it at the top. In a room 20 high, text 13
    // high moves down by 3, to where DT_VCENTER drew it.
    PixelRect text = room;
    DrawTextA(dc, label.c_str(), -1, &text, DT_SINGLELINE | DT_CALCRECT);
    text = text.Moved({0, (room.Height() - text.Height()) / 2}).Inset(-2, 0);
    // The two pixels added at each side must not reach beyond the control.
    text = Intersection(text, area);
    DrawFocusRect(dc, &text);
}

// Only the frame and its label: what the box goes around lies below or above it.
void Button::PaintGroupBox(DeviceContext dc, const PixelRect& area) const
{
    constexpr int32_t kIndent = 8, kGap = 3;
    const BrushHandle background = AskForBackground(dc, WM_CTLCOLORSTATIC, COLOR_BTNFACE);
    const std::string label = Text();
    PixelRect text = {area.left + kIndent + kGap, area.top, area.right - kIndent, area.bottom};
    DrawTextA(dc, label.c_str(), -1, &text, DT_SINGLELINE | DT_CALCRECT);
    PixelRect frame = area;
    frame.top += LineHeight() / 2;
    DrawEdge(dc, &frame, EDGE_ETCHED, BF_RECT);
    if (label.empty())
        return;
    // Filled after the edge is drawn, to cut a gap into it. The text starts 11 from the left and
    // the gap 8, which leaves 3 pixels on either side of the label.
    const PixelRect behind = text.Inset(-kGap, 0);
    FillRect(dc, &behind, background);
    DrawTextA(dc, label.c_str(), -1, &text, DT_SINGLELINE);
}

void Button::AskForPainting(DeviceContext dc, const PixelRect& area) const
{
    // May live on the stack, since SendMessageA returns after the parent has drawn.
    DRAWITEMSTRUCT item = {.type = ODT_BUTTON,
                           .controlId = static_cast<uint32_t>(Id()),
                           .action = ODA_DRAWENTIRE,
                           .state = (isDown ? ODS_SELECTED : 0) | (IsEnabled() ? 0 : ODS_DISABLED) |
                                    (GetFocus() == window ? ODS_FOCUS : 0),
                           .window = window,
                           .dc = dc,
                           .rect = area};
    // Sets the usual colors in dc before the parent gets to draw with it.
    AskForBackground(dc, WM_CTLCOLORBTN, COLOR_BTNFACE);
    SendMessageA(GetParent(window), WM_DRAWITEM, static_cast<WPARAM>(Id()), AsParam(&item));
}

} // namespace

void RegisterButtonClass()
{
    RegisterControlClass<Button>("BUTTON");
}
