/*
 * Wraps a child window as a dialog item. Attach must come first, since the other calls work on the
 * window that it stores. Visibility and enabling are also kept in flags, which lets Show, Hide,
 * Enable and Disable skip the system call when nothing changes; text, place and style are asked of
 * the window. After Subclass, messages reach SubclassProc, which finds the Control by a window
 * property and calls OnMessage, and that hands them to the old procedure unless it is overridden.
 */
#include "App/Framework/Controls/Control.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/System/Flags.h"
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/User/User.h"

constexpr char kItemProperty[] = "DRL"; // of a subclassed window: its Control

static_assert(SS_CENTER == ES_CENTER && SS_RIGHT == ES_RIGHT);
constexpr uint32_t kAlignmentStyles = SS_CENTER | SS_RIGHT;

PixelRect RectInParent(WindowHandle control)
{
    const PixelRect onScreen = WindowRectOf(control);
    // Only the corner is converted; the size is the same in both systems.
    PixelPoint corner = onScreen.TopLeft();
    ScreenToClient(GetParent(control), &corner);
    return RectAt(corner, onScreen.Size());
}

bool AnswerHelpMode(WindowHandle control, uint32_t message, WPARAM wParam)
{
    if ((message != WM_MOUSEMOVE && message != WM_LBUTTONDOWN) || !ShowHelpCursor())
        return false;
    // The dialog gets the control's handle where a normal press has the mouse position.
    if (message == WM_LBUTTONDOWN)
        SendMessageA(GetParent(control), WM_LBUTTONDOWN, wParam, AsParam(control));
    return true;
}

LRESULT AnswerControlColors(uint32_t message, WPARAM context, LPARAM control)
{
    const auto dc = FromParam<DeviceContext>(context);
    SetBkColor(dc, GetSysColor(COLOR_BTNFACE));
    if (message == WM_CTLCOLORSTATIC && !IsWindowEnabled(FromParam<WindowHandle>(control)))
        SetTextColor(dc, GetSysColor(COLOR_BTNSHADOW));
    // The system paints the background with this brush and does not delete it.
    return AsParam(application->FaceBrush());
}

Control::~Control()
{
    // The window belongs to the dialog and can outlive this object; a property left on it would
    // then point to freed memory.
    Unsubclass();
}

bool Control::Attach(WindowHandle child)
{
    window = child;
    kind = kItemOther;
    callback = nullptr;
    // The window's own style bit counts, so a control in a dialog that is still hidden can be
    // visible here.
    SetFlag(flags, kItemVisible, Style() & WS_VISIBLE);
    SetFlag(flags, kItemEnabled, !(Style() & WS_DISABLED));
    return true;
}

LRESULT Control::Send(uint32_t message, WPARAM wParam, LPARAM lParam) const
{
    return SendMessageA(window, message, wParam, lParam);
}

uint32_t Control::Style() const
{
    return StyleOf(window);
}

// --- State

void Control::Show()
{
    if (flags & kItemVisible)
        return;
    flags |= kItemVisible;
    ShowWindow(window, SW_SHOW);
}

void Control::Hide()
{
    if (!(flags & kItemVisible))
        return;
    flags &= ~kItemVisible;
    ShowWindow(window, SW_HIDE);
}

void Control::Enable()
{
    if (flags & kItemEnabled)
        return;
    flags |= kItemEnabled;
    EnableWindow(window, true);
}

void Control::Disable()
{
    if (!(flags & kItemEnabled))
        return;
    flags &= ~kItemEnabled;
    EnableWindow(window, false);
}

void Control::Focus()
{
    SetFocus(window);
}

void Control::Invalidate()
{
    InvalidateRect(window, nullptr, false);
}

// --- Text

void Control::SetText(const std::string& text)
{
    // An unchanged text is not set again, which saves a repaint; UpdateWindow then paints whatever
    // is still due.
    if (text != GetText())
        SetWindowTextA(window, text.c_str());
    UpdateWindow(window);
}

std::string Control::GetText() const
{
    return TextOf(window);
}

void Control::SetFont(int newKind)
{
    fontKind = newKind;
    FontHandle font = nullptr;
    GetUIFont(fontKind, font);
    Send(WM_SETFONT, AsParam(font), false);
}

void Control::SetAlignmentStyle(int alignment)
{
    const uint32_t side = alignment == kAlignRight ? SS_RIGHT : alignment == kAlignCentre ? SS_CENTER : SS_LEFT;
    // The old bits must go first: centre, 1, with right, 2, added to it would be 3, a different
    // style.
    SetWindowLongA(window, GWL_STYLE, (Style() & ~kAlignmentStyles) | side);
}

int Control::GetAlignmentStyle() const
{
    const uint32_t side = Style() & kAlignmentStyles;
    return side == SS_RIGHT ? kAlignRight : side == SS_CENTER ? kAlignCentre : kAlignLeft;
}

// --- Place

IntRect Control::GetRect() const
{
    return ToIntRect(RectInParent(window));
}

void Control::SetRect(const IntRect& to)
{
    MoveTo(to.left, to.top, WidthOf(to), HeightOf(to));
}

void Control::MoveTo(int32_t left, int32_t top, int32_t width, int32_t height)
{
    MoveWindow(window, left, top, width, height, true);
}

void Control::SetPosition(int32_t x, int32_t y)
{
    SetWindowPos(window, nullptr, x, y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// --- Messages

void Control::Subclass()
{
    // The property comes first, because messages can arrive as soon as the procedure is replaced.
    // Call this once for a window: a second call would store SubclassProc as the old procedure,
    // and CallOldProc would run in a circle.
    SetPropA(window, kItemProperty, this);
    oldProcedure = FromParam<WindowProcedure>(SetWindowLongA(window, GWL_WNDPROC, AsParam(SubclassProc)));
}

void Control::Unsubclass()
{
    if (!oldProcedure)
        return;
    // The reverse order of Subclass, so that SubclassProc is not left in place without a property
    // to find.
    SetWindowLongA(window, GWL_WNDPROC, AsParam(oldProcedure));
    RemovePropA(window, kItemProperty);
}

LRESULT Control::SubclassProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (AnswerHelpMode(window, message, wParam))
        return true;
    auto* control = static_cast<Control*>(GetPropA(window, kItemProperty));
    return control ? control->OnMessage(message, wParam, lParam) : 0;
}

LRESULT Control::OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return CallOldProc(message, wParam, lParam);
}

LRESULT Control::CallOldProc(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return oldProcedure ? CallWindowProcA(oldProcedure, window, message, wParam, lParam) : 0;
}
