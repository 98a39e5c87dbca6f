#include "Platform/Kernel/TextCode.h"
#include "Platform/User/Controls/AccessKey.h"
#include "Platform/User/Controls/ControlGroup.h"
#include "Platform/User/Dialogs/DialogState.h"
#include "Platform/User/Input/Input.h"

static LRESULT CodeOf(WindowHandle control)
{
    return SendMessageA(control, WM_GETDLGCODE, 0, 0);
}

static bool CanHaveFocus(WindowHandle control)
{
    return (GetWindowLongA(control, GWL_STYLE) & (WS_VISIBLE | WS_DISABLED)) == WS_VISIBLE;
}

bool GiveFocus(WindowHandle control)
{
    SetFocus(control);
    if (GetFocus() != control)
        return false;
    if (CodeOf(control) & DLGC_HASSETSEL)
        SendMessageA(control, EM_SETSEL, 0, -1);
    return true;
}

// The next one after `from`, and round.
template<class Condition>
static WindowHandle NextAround(const std::vector<WindowHandle>& controls, WindowHandle from, bool backwards,
                               Condition fits)
{
    const size_t count = controls.size();
    const auto found = std::find(controls.begin(), controls.end(), from);
    const size_t start = found != controls.end() ? static_cast<size_t>(found - controls.begin())
                         : backwards             ? 0
                                                 : count - 1;
    for (size_t i = 1; i <= count; ++i) {
        const WindowHandle control = controls[(start + (backwards ? count - i : i)) % count];
        if (fits(control))
            return control;
    }
    return nullptr;
}

// In order, with those of a dialog that is part of this one in its place.
static std::vector<WindowHandle> ControlsOf(WindowHandle dialog)
{
    std::vector<WindowHandle> controls;
    for (WindowHandle child = GetTopWindow(dialog); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (DialogStateOf(child) && (GetWindowLongA(child, GWL_STYLE) & DS_CONTROL)) {
            const std::vector<WindowHandle> inner = ControlsOf(child);
            controls.insert(controls.end(), inner.begin(), inner.end());
        } else {
            controls.push_back(child);
        }
    }
    return controls;
}

WindowHandle NextTabStop(WindowHandle dialog, WindowHandle from, bool backwards)
{
    return NextAround(ControlsOf(dialog), from, backwards, [](WindowHandle control) {
        return CanHaveFocus(control) && (GetWindowLongA(control, GWL_STYLE) & WS_TABSTOP);
    });
}

// The control that has the focus, or holds who has it.
static WindowHandle FocusedControl(WindowHandle dialog)
{
    const std::vector<WindowHandle> controls = ControlsOf(dialog);
    WindowHandle control = GetFocus();
    while (control && std::find(controls.begin(), controls.end(), control) == controls.end())
        control = GetParent(control);
    return control;
}

static void Command(WindowHandle button)
{
    if (!IsWindowEnabled(button))
        return MessageBeep(0);
    SendMessageA(GetParent(button), WM_COMMAND, LowWord(GetDlgCtrlID(button)) | BN_CLICKED << 16, AsParam(button));
}

// What Enter presses: the push button with the focus, else the default one.
static WindowHandle DefaultButton(WindowHandle dialog)
{
    const WindowHandle focused = FocusedControl(dialog);
    if (focused && IsPushButton(focused))
        return focused;
    for (WindowHandle control : ControlsOf(dialog))
        if (CodeOf(control) & DLGC_DEFPUSHBUTTON)
            return control;
    return nullptr;
}

static bool IsModal(WindowHandle dialog)
{
    const DialogState* state = DialogStateOf(dialog);
    return state && state->run;
}

// An arrow key goes through the group; radio buttons are pressed on the way.
static void MoveInGroup(WindowHandle dialog, bool backwards)
{
    const WindowHandle from = FocusedControl(dialog);
    const WindowHandle next = NextAround(GroupAround(from), from, backwards, [](WindowHandle control) {
        return CanHaveFocus(control) && !(CodeOf(control) & DLGC_STATIC);
    });
    if (next && next != from && GiveFocus(next) && (CodeOf(next) & DLGC_RADIOBUTTON))
        SendMessageA(next, BM_CLICK, 0, 0);
}

// A dialog hears of it also when it has no button to cancel with.
static bool Escape(WindowHandle dialog)
{
    const WindowHandle button = GetDlgItem(dialog, IDCANCEL);
    if (button && !IsPushButton(button))
        return false;
    if (button)
        Command(button);
    else
        SendMessageA(dialog, WM_COMMAND, IDCANCEL, 0);
    return true;
}

static bool TakeKeyDown(WindowHandle dialog, int32_t key, LRESULT wanted)
{
    switch (key) {
    case VK_TAB:
        if (const WindowHandle next = NextTabStop(dialog, FocusedControl(dialog), GetKeyState(VK_SHIFT) < 0))
            GiveFocus(next);
        return true;
    case VK_LEFT:
    case VK_UP:
    case VK_RIGHT:
    case VK_DOWN:
        if (wanted & DLGC_WANTARROWS)
            return false;
        MoveInGroup(dialog, key == VK_LEFT || key == VK_UP);
        return true;
    case VK_RETURN: {
        const WindowHandle button = DefaultButton(dialog);
        if (button)
            Command(button);
        return button;
    }
    case VK_ESCAPE:
        return IsModal(dialog) && Escape(dialog);
    default:
        return false;
    }
}

// A text's key leads to the control behind it, a button's key presses it.
static bool TakeAccessKey(WindowHandle dialog, char character)
{
    const std::vector<WindowHandle> controls = ControlsOf(dialog);
    const char wanted = UpperCase(character);
    const WindowHandle found = NextAround(controls, FocusedControl(dialog), false, [&](WindowHandle control) {
        return CanHaveFocus(control) && (CodeOf(control) & (DLGC_STATIC | DLGC_BUTTON)) &&
               AccessKeyOf(RecordOf(control)->text) == wanted;
    });
    if (!found || wanted <= ' ')
        return false;
    if (CodeOf(found) & DLGC_STATIC) {
        if (const WindowHandle next = NextTabStop(dialog, found, false))
            GiveFocus(next);
    } else if (GiveFocus(found)) {
        SendMessageA(found, BM_CLICK, 0, 0);
    }
    return true;
}

// --- Questions

static constexpr uint32_t kReadingTime = 500;  // milliseconds, from when a question can be seen
static constexpr uint32_t kTypingPause = 1000; // after a letter, which tells that the user is writing elsewhere
static constexpr uintptr_t kReaderTimer = 0x7FFF;

static void HearAfter(WindowHandle question, uint32_t milliseconds)
{
    DialogStateOf(question)->run->hearing = ModalRun::kIsUnread;
    SetTimer(question, kReaderTimer, milliseconds, [](WindowHandle read, uint32_t, uintptr_t timer, uint32_t) {
        KillTimer(read, timer);
        DialogStateOf(read)->run->hearing = ModalRun::kHears;
    });
}

// A timer's turn comes when all that was pressed before is dealt with, and everything is painted.
void AwaitReader(WindowHandle question)
{
    DialogStateOf(question)->run->hearing = ModalRun::kIsUnseen;
    SetTimer(question, kReaderTimer, 0,
             [](WindowHandle seen, uint32_t, uintptr_t, uint32_t) { HearAfter(seen, kReadingTime); });
}

static bool IsQuestion(WindowHandle dialog)
{
    return IsModal(dialog) && (GetWindowLongA(dialog, GWL_STYLE) & DS_QUESTION);
}

static bool IsText(const WindowMessage& message)
{
    return message.message == WM_KEYDOWN
               ? message.text > ' '
               : message.message == WM_UNICHAR || (message.message == WM_CHAR && message.wParam > ' ');
}

// Whether a key is not for the question, but for what the user was at. So is the second press of a double click on the
// question before, whose buttons lay in the same places.
static bool PassesOver(WindowHandle question, const WindowMessage& message)
{
    const ModalRun::Hearing hearing = DialogStateOf(question)->run->hearing;
    if (IsText(message) && hearing != ModalRun::kIsUnseen)
        HearAfter(question, kTypingPause);
    const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    return message.isHasty || IsText(message) || (isKey && hearing != ModalRun::kHears);
}

static bool TakeDialogKey(WindowHandle dialog, const WindowMessage& message)
{
    if (IsQuestion(dialog) && PassesOver(dialog, message))
        return true;
    if (message.message != WM_KEYDOWN && message.message != WM_CHAR && message.message != WM_SYSCHAR)
        return false;
    const LRESULT wanted =
        message.window == dialog ? 0 : SendMessageA(message.window, WM_GETDLGCODE, message.wParam, AsParam(&message));
    if (message.message == WM_KEYDOWN)
        return TakeKeyDown(dialog, static_cast<int32_t>(message.wParam), wanted);
    const bool isText = message.message == WM_CHAR && (wanted & DLGC_WANTCHARS);
    return !isText && TakeAccessKey(dialog, static_cast<char>(message.wParam));
}

bool IsDialogMessageA(WindowHandle dialog, const WindowMessage* message)
{
    if (!IsWindow(dialog) || (message->window != dialog && !IsChild(dialog, message->window)))
        return false;
    if (!TakeDialogKey(dialog, *message)) {
        TranslateMessage(message);
        DispatchMessageA(message);
    }
    return true;
}
