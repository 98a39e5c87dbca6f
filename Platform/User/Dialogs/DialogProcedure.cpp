/*
 * Handles the messages of dialog windows. The program's own procedure comes first, and what it
 * leaves unanswered goes to DoDefault, which paints the background, looks after the focus and
 * turns closing into a cancel command. The control that had the focus is kept in DialogState when
 * the dialog becomes inactive, and gets it back on WM_SETFOCUS.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/User/Controls/SystemClasses.h"
#include "Platform/User/Dialogs/DialogState.h"
#include "Platform/User/Input/Input.h"

DialogState* DialogStateOf(WindowHandle dialog)
{
    const WindowRecord* record = RecordOf(dialog);
    // A window's state may be of another kind, for which the cast gives null.
    return record ? dynamic_cast<DialogState*>(record->state.get()) : nullptr;
}

// Messages whose answer means something, in place of saying that the procedure has handled them.
static bool IsQuestion(uint32_t message)
{
    return message == WM_INITDIALOG || (message >= WM_CTLCOLORBTN && message <= WM_CTLCOLORLISTBOX);
}

static LRESULT EraseBackground(WindowHandle dialog, DeviceContext dc)
{
    const LRESULT wanted = SendMessageA(dialog, WM_CTLCOLORDLG, reinterpret_cast<WPARAM>(dc), AsParam(dialog));
    // Looked up only after the message, whose handler may have destroyed the dialog.
    const WindowRecord* record = RecordOf(dialog);
    if (!record)
        return true;
    const BrushHandle usual = record->windowClass->values.background;
    PixelRect area;
    GetClientRect(dialog, &area);
    // The answer's brush goes before the class's, and the button face colour is the last resort.
    FillRect(dc, &area, wanted ? FromParam<BrushHandle>(wanted) : usual ? usual : GetSysColorBrush(COLOR_BTNFACE));
    return true;
}

// The dialog itself keeps the focus only when none of its controls can have it.
static void PassFocusToControl(WindowHandle dialog)
{
    const DialogState* state = DialogStateOf(dialog);
    const WindowHandle last = state ? state->lastFocus : nullptr;
    // The remembered control may have been destroyed, hidden or disabled since. SetFocus leaves
    // its selection alone, where GiveFocus would select all its text.
    if (IsChild(dialog, last) && IsWindowVisible(last) && IsWindowEnabled(last))
        SetFocus(last);
    else if (const WindowHandle first = NextTabStop(dialog, nullptr, false))
        GiveFocus(first);
}

static void RememberFocus(WindowHandle dialog)
{
    DialogState* state = DialogStateOf(dialog);
    // If the focus is elsewhere, the control remembered earlier stays.
    if (state && IsChild(dialog, GetFocus()))
        state->lastFocus = GetFocus();
}

static void ComeIntoView(WindowHandle dialog)
{
    PixelRect frame;
    if (!GetWindowRect(dialog, &frame) || (GetWindowLongA(dialog, GWL_STYLE) & WS_CHILD))
        return;
    frame = BroughtIntoView(frame);
    MoveWindow(dialog, frame.left, frame.top, frame.Width(), frame.Height(), true);
}

// Closing a dialog is what its item 2 does.
static void Cancel(WindowHandle dialog)
{
    const DialogState* state = DialogStateOf(dialog);
    const WindowHandle cancel = GetDlgItem(dialog, IDCANCEL);
    // After EndDialog the window can still get WM_CLOSE, which must not cancel it again.
    if (state && state->run && state->run->isOver)
        return;
    // A disabled cancel button refuses the closing; with no such button the command still goes
    // out, with a null control. It is posted, so the dialog handles it after WM_CLOSE has
    // returned.
    if (cancel && !IsWindowEnabled(cancel))
        MessageBeep(0);
    else
        PostMessageA(dialog, WM_COMMAND, IDCANCEL | BN_CLICKED << 16, AsParam(cancel));
}

static LRESULT DoDefault(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_ERASEBKGND:
        return EraseBackground(dialog, FromParam<DeviceContext>(wParam));
    case WM_ACTIVATE:
        if (LowWord(wParam) == WA_INACTIVE)
            RememberFocus(dialog);
        return 0;
    case WM_SETFOCUS:
        PassFocusToControl(dialog);
        return 0;
    case WM_CLOSE:
        Cancel(dialog);
        return 0;
    case WM_DISPLAYCHANGE:
        ComeIntoView(dialog);
        return 0;
    default:
        return DefWindowProcA(dialog, message, wParam, lParam);
    }
}

LRESULT DefDlgProcA(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // Null while the window is being created, since MakeDialog stores the procedure afterwards.
    if (const auto procedure = FromParam<DialogProcedure>(GetWindowLongA(dialog, DWL_DLGPROC))) {
        // A procedure that returns true without setting a result thus answers 0. Messages it sends
        // to its own dialog clear the result too, so it must set it last.
        SetWindowLongA(dialog, DWL_MSGRESULT, 0);
        const intptr_t answer = procedure(dialog, message, wParam, lParam);
        // For WM_INITDIALOG even 0 counts: it tells MakeDialog to leave the focus alone. A colour
        // question answered with 0 goes on to the default.
        if (message == WM_INITDIALOG || (answer && IsQuestion(message)))
            return answer;
        if (answer)
            return GetWindowLongA(dialog, DWL_MSGRESULT);
    }
    return DoDefault(dialog, message, wParam, lParam);
}

void RegisterDialogClass()
{
    // The extra bytes hold the DWL_ values. The fixed atom is how MakeDialog finds this class when
    // a template names none.
    RegisterSystemClass({.name = "#32770",
                         .style = CS_DBLCLKS,
                         .procedure = DefDlgProcA,
                         .extraBytes = DLGWINDOWEXTRA,
                         .cursor = LoadCursorA(nullptr, IDC_ARROW)},
                        kDialogClass);
}
