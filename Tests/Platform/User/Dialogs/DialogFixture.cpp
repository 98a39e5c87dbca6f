/*
 * Opens dialogs from templates in memory and plays the screen's script against them. Open and Run
 * give their dialogs the same static procedure, which reaches the test through a static pointer
 * that the constructor sets, so only the fixture made last is served. The procedure asks onMessage
 * first; without an answer from there it records commands and scroll messages, which Notes hands
 * over and clears.
 */
#include "Tests/Platform/User/Dialogs/DialogFixture.h"

#include <utility>

static DialogFixture* fixture = nullptr;

DialogFixture::DialogFixture()
{
    fixture = this;
}

// Windows that are still there go when what the test's own procedure refers to is gone.
void DialogFixture::TearDown()
{
    onMessage = {};
    WindowFixture::TearDown();
}

intptr_t DialogFixture::Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // Set before onMessage is asked, so that a handler can already use Item during WM_INITDIALOG.
    // A second dialog with this procedure replaces the first one here.
    if (message == WM_INITDIALOG)
        fixture->dialog = window;
    if (fixture->onMessage)
        if (const std::optional<intptr_t> answer = fixture->onMessage(window, message, wParam, lParam))
            return *answer;
    if (message == WM_COMMAND)
        fixture->notes.push_back(std::to_string(LowWord(wParam)) + " " + std::to_string(HighWord(wParam)));
    if (message == WM_HSCROLL || message == WM_VSCROLL)
        fixture->notes.push_back(std::to_string(GetDlgCtrlID(FromParam<WindowHandle>(lParam))) + " " +
                                 std::to_string(LowWord(wParam)) + " " + std::to_string(HighHalf(wParam)));
    return message == WM_INITDIALOG;
}

WindowHandle DialogFixture::Open(DialogSource& source)
{
    const WindowHandle made = CreateDialogIndirectParamA(source.Data(), nullptr, Procedure, 0);
    ShowWindow(made, SW_SHOW);
    Play();
    // Opening moves the focus and so leaves notes of its own; a test starts without them.
    notes.clear();
    return made;
}

intptr_t DialogFixture::Run(DialogSource& source, WindowHandle owner)
{
    return DialogBoxIndirectParamA(source.Data(), owner, Procedure, 0);
}

void DialogFixture::Play()
{
    screen.Add({}); // so that there is a script that can end
    WindowMessage message;
    while (GetMessageA(&message, nullptr, 0, 0)) {
        // Tab, arrows, Enter and the like are used up here; dispatching such a message as well
        // would handle the key twice.
        if (IsDialogMessageA(dialog, &message))
            continue;
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
}

LRESULT DialogFixture::Send(int32_t id, uint32_t message, WPARAM wParam, LPARAM lParam) const
{
    return SendMessageA(Item(id), message, wParam, lParam);
}

std::string DialogFixture::TextOf(int32_t id) const
{
    char text[256];
    GetWindowTextA(Item(id), text, sizeof text);
    return text;
}

PixelPoint DialogFixture::Middle(int32_t id) const
{
    PixelRect rect;
    GetWindowRect(Item(id), &rect);
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
}

std::vector<std::string> DialogFixture::Notes()
{
    return std::exchange(notes, {});
}
