/*
 * Base for dialogs that are built in memory instead of loaded from a resource. Run writes a
 * template from a list of controls and shows it modally; Procedure ties the window to its object,
 * then offers each message to the hook before the object's own Take. The remaining methods reach
 * controls by their id and size the window.
 */
#include "Platform/Shell/ShellDialog.h"

#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/User/Input/Input.h"

intptr_t ShellDialog::Run(WindowHandle owner, const std::string& title, const std::vector<Control>& controls,
                          uint32_t style)
{
    RecordWriter record;
    const auto noPlace = [&] {
        for (int i = 0; i < 4; ++i)
            record.Word(0);
    };
    // The template is read by position, so the order of these writes is its format. The dialog and
    // its controls start with empty rectangles; Place and SetClientSize give them real ones.
    record.LongWord(WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | style);
    record.LongWord(0);
    noPlace();
    record.Word(static_cast<uint16_t>(controls.size()));
    record.Text(""); // the system's class
    record.Text(title);
    record.Word(8);
    record.Text("MS Sans Serif");
    for (const Control& control : controls) {
        record.LongWord(WS_CHILD | WS_VISIBLE | control.style);
        record.LongWord(0);
        noPlace();
        record.Word(static_cast<uint16_t>(control.id));
        record.Text(control.className);
        record.Text(control.text);
    }
    const std::string bytes = record.Take();
    // `this` travels as the dialog's parameter and comes back in WM_INITDIALOG. `bytes` lives long
    // enough, as the call returns only when the dialog has ended.
    return DialogBoxIndirectParamA(bytes.data(), IsWindow(owner) ? owner : nullptr, Procedure, AsParam(this));
}

// Has to be called before Run if the hook is to see WM_INITDIALOG.
void ShellDialog::SetHook(DialogProcedure procedure, LPARAM parameter)
{
    hook = procedure;
    hookParameter = parameter;
}

intptr_t ShellDialog::Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_INITDIALOG) {
        SetWindowLongA(window, DWL_USER, lParam);
        auto* const self = FromParam<ShellDialog*>(lParam);
        self->dialog = window;
        self->Begin();
        // Comes after Begin, so the hook finds the controls set up and may change them. It gets
        // its own parameter here in place of the object's address, and its answer is not used.
        if (self->hook)
            self->hook(window, message, wParam, self->hookParameter);
        return !IsChild(window, GetFocus()); // else the first control gets it
    }
    auto* const self = FromParam<ShellDialog*>(GetWindowLongA(window, DWL_USER));
    // Messages can arrive before WM_INITDIALOG has stored the object; they get the default
    // treatment.
    if (!self)
        return false;
    // A nonzero answer from the hook settles the message, and Take does not see it.
    if (const intptr_t answer = self->hook ? self->hook(window, message, wParam, lParam) : 0)
        return answer;
    return self->Take(message, wParam, lParam);
}

LRESULT ShellDialog::Send(int32_t id, uint32_t message, WPARAM wParam, LPARAM lParam) const
{
    return SendMessageA(Item(id), message, wParam, lParam);
}

std::string ShellDialog::TextOf(int32_t id) const
{
    // One more than the length, for the end mark that GetWindowTextA writes: "A4" needs 3 bytes,
    // and the second resize cuts the text back to 2.
    std::string text(static_cast<size_t>(Send(id, WM_GETTEXTLENGTH)) + 1, '\0');
    text.resize(static_cast<size_t>(GetWindowTextA(Item(id), text.data(), static_cast<int32_t>(text.size()))));
    return text;
}

void ShellDialog::SetText(int32_t id, const std::string& text) const
{
    SetWindowTextA(Item(id), text.c_str());
}

void ShellDialog::Place(int32_t id, const PixelRect& place) const
{
    MoveWindow(Item(id), place.left, place.top, place.Width(), place.Height(), true);
}

void ShellDialog::Enable(int32_t id, bool enable) const
{
    EnableWindow(Item(id), enable);
}

void ShellDialog::SetClientSize(PixelSize size) const
{
    PixelRect frame, client;
    GetWindowRect(dialog, &frame);
    GetClientRect(dialog, &client);
    // The frame's share is the window's present size less its client area: 306 by 229 around 300
    // by 200 adds 6 and 29.
    const PixelSize whole = {size.width + frame.Width() - client.Width(),
                             size.height + frame.Height() - client.Height()};
    const PixelSize screen = {GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
    PixelRect around = RectAt({}, screen);
    // Centred over a visible owner, else on the screen.
    if (const WindowHandle owner = GetParent(dialog); owner && IsWindowVisible(owner))
        GetWindowRect(owner, &around);
    const PixelPoint corner = {(around.left + around.right - whole.width) / 2,
                               (around.top + around.bottom - whole.height) / 2};
    // Keeps the window on the screen. The inner max matters for a window larger than that: the
    // upper limit would fall below 0, which std::clamp does not allow; now such a window starts at
    // 0.
    MoveWindow(dialog, std::clamp(corner.x, 0, std::max(0, screen.width - whole.width)),
               std::clamp(corner.y, 0, std::max(0, screen.height - whole.height)), whole.width, whole.height, true);
}
