#pragma once

#include "Platform/User/Windows/Windows.h"

// Windows of another running instance of the program, reached through a socket in the user's runtime folder. Their
// handles are numbers of their own; the calls of Windows.h pass on here what they cannot answer.

// Null when no instance answers or has such a window.
WindowHandle FindOtherWindow(const char* className, const char* title);
// An instance that has no window any more may still be writing its settings.
void AwaitEndOfOthers();
bool IsOtherWindow(WindowHandle window);
// Messages of the program's own, from WM_USER on. Waits for the answer; 0 with a last error when the instance has gone.
LRESULT SendToOtherWindow(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
bool RaiseOtherWindow(WindowHandle window);
bool ShowOtherWindow(WindowHandle window, int32_t command);

// From the first main window on, this instance answers too, unless another one does.
void AnswerOtherInstances();
