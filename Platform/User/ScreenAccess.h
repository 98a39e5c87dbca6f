#pragma once

#include "Platform/Screen/PlatformScreen.h"
#include "Platform/User/Windows/Windows.h"

#include <functional>

// The screen that all windows are on. Without one set, the first to ask opens the real one; when there is no display,
// the program says so in one line and ends.
PlatformScreen& CurrentScreen();
// Tests bring their own, before the first window; it must outlive all windows. Null: all windows are destroyed, and the
// queue, metrics, timers and keyboard are as at the start.
void SetScreen(PlatformScreen* screen);
bool HasTestScreen(); // such a program neither finds other instances nor is found

// From any thread: `task` runs at the next GetMessageA or PeekMessageA that takes all messages, before any of them.
void RunOnWindowThread(std::function<void()> task);
void RunWindowThreadTasks(); // for the message queue

// Who takes what other programs drag over this one and drop on it: set by the shell area.
extern void (*foreignDragMoved)(const ScreenEvent& event);
