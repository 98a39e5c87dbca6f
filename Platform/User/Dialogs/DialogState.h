#pragma once

#include "Platform/User/Dialogs/Dialogs.h"
#include "Platform/User/Windows/WindowRecord.h"

// One call of DialogBoxIndirectParamA, which outlives the dialog's window.
struct ModalRun {
    std::vector<WindowHandle> disabled; // usable again when the dialog ends
    bool isOver = false;
    intptr_t result = 0;
    enum Hearing { kHears, kIsUnseen, kIsUnread } hearing = kHears; // else keys were meant for something else
};

// What the system remembers of a window that it made from a template.
struct DialogState : WindowState {
    ModalRun* run = nullptr;          // of a modal dialog
    WindowHandle lastFocus = nullptr; // the control that gets the focus when the dialog does
};

// Null for other windows.
DialogState* DialogStateOf(WindowHandle dialog);

// Makes a question deaf until the user can have read it.
void AwaitReader(WindowHandle question);

// The same, moved to where the screen shows all of it, or at least its top left.
PixelRect BroughtIntoView(const PixelRect& frame);

// The control with a Tab stop that comes next, through the whole dialog and round; `from` null: the first. Null when
// there is none.
WindowHandle NextTabStop(WindowHandle dialog, WindowHandle from, bool backwards);
// A field that gets the focus has all its text selected. False when the focus went elsewhere.
bool GiveFocus(WindowHandle control);
