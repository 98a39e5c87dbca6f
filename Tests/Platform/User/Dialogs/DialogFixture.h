#pragma once

#include "Tests/Platform/User/Dialogs/DialogSource.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

// Dialogs on a screen without a display, used by its script.
class DialogFixture : public WindowFixture {
protected:
    DialogFixture();
    void TearDown() override;

    WindowHandle Open(DialogSource& source); // beside the program's other windows, and active
    intptr_t Run(DialogSource& source, WindowHandle owner = nullptr);
    void Play(); // the script, as the program's loop would take it

    WindowHandle Item(int32_t id) const { return GetDlgItem(dialog, id); }
    LRESULT Send(int32_t id, uint32_t message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    std::string TextOf(int32_t id) const;
    int32_t FocusedItem() const { return GetDlgCtrlID(GetFocus()); }
    PixelPoint Middle(int32_t id) const;

    // WM_COMMAND and scroll messages since the last call, as "id code" and "id code position".
    std::vector<std::string> Notes();

    // Comes first; nothing: the message is noted, and WM_INITDIALOG answered with true.
    std::function<std::optional<intptr_t>(WindowHandle, uint32_t, WPARAM, LPARAM)> onMessage;
    WindowHandle dialog = nullptr;

private:
    static intptr_t Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

    std::vector<std::string> notes;
};
