#pragma once

#include "Platform/User/Dialogs/Dialogs.h"

#include <string>
#include <vector>

// A modal dialog of this area. Its controls are listed here and placed in pixels once the window is there.
class ShellDialog {
public:
    ShellDialog() = default;
    ShellDialog(const ShellDialog&) = delete;
    void operator=(const ShellDialog&) = delete;

protected:
    struct Control {
        const char* className;
        int32_t id;
        uint32_t style;
        std::string text = {};
    };

    virtual ~ShellDialog() = default;

    // In the order of the Tab key. The answer of EndDialog, -1 when it could not be shown.
    intptr_t Run(WindowHandle owner, const std::string& title, const std::vector<Control>& controls,
                 uint32_t style = 0);
    // Sees every message before this dialog does, WM_INITDIALOG after it. That one brings `parameter`.
    void SetHook(DialogProcedure procedure, LPARAM parameter);

    virtual void Begin() = 0; // all controls are there; the dialog is still hidden
    // Whether the message is used up.
    virtual bool Take(uint32_t message, WPARAM wParam, LPARAM lParam) = 0;

    WindowHandle Item(int32_t id) const { return GetDlgItem(dialog, id); }
    LRESULT Send(int32_t id, uint32_t message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    std::string TextOf(int32_t id) const;
    void SetText(int32_t id, const std::string& text) const;
    void Place(int32_t id, const PixelRect& place) const;
    void Enable(int32_t id, bool enable) const;
    // The dialog around it, in the middle of its owner.
    void SetClientSize(PixelSize size) const;

    WindowHandle dialog = nullptr;

private:
    static intptr_t Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

    DialogProcedure hook = nullptr;
    LPARAM hookParameter = 0;
};
