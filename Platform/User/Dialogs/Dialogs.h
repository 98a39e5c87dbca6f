#pragma once

#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Input/MessageLoop.h"

// A dialog's window procedure runs first and reaches the dialog procedure through DefDlgProcA. The dialog procedure
// answers whether it has handled the message; for WM_INITDIALOG whether the system shall set the focus.
using DialogProcedure = intptr_t (*)(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam);

constexpr uint32_t DS_MODALFRAME = 0x80,
                   DS_CONTROL = 0x400, // a child dialog whose controls the Tab key meets in their parent's order
    DS_QUESTION = 0x1000; // a modal one that may come while the user types: its keys wait until it can have been read

// `dialogTemplate` is an RT_DIALOG resource in memory (LockResource). Controls are created in its order, each below the
// one before, so that walking down the siblings meets them in order.
WindowHandle CreateDialogIndirectParamA(const void* dialogTemplate, WindowHandle owner, DialogProcedure procedure,
                                        LPARAM parameter);
// Runs until EndDialog; the owner is disabled meanwhile. -1 when it cannot be shown.
intptr_t DialogBoxIndirectParamA(const void* dialogTemplate, WindowHandle owner, DialogProcedure procedure,
                                 LPARAM parameter);
bool EndDialog(WindowHandle dialog, intptr_t result);
LRESULT DefDlgProcA(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam);

// What a dialog keeps in the first 30 of its extra bytes.
constexpr int32_t DWL_MSGRESULT = 0; // the answer to a message that the dialog procedure has handled
constexpr int32_t DWL_DLGPROC = 4;
constexpr int32_t DWL_USER = 8; // the program's
constexpr int32_t DLGWINDOWEXTRA = 30;

// Tab and Shift+Tab, arrows within a group, access keys, Enter for the default button (the focus stays in the field),
// Esc for item 2 in modal dialogs. Both pass the button's handle. In a question, letters press buttons only with Alt.
// True when the message was for the dialog.
bool IsDialogMessageA(WindowHandle dialog, const WindowMessage* message);

WindowHandle GetDlgItem(WindowHandle dialog, int32_t id);
int32_t GetDlgCtrlID(WindowHandle control);
constexpr int32_t IDOK = 1, IDCANCEL = 2;
