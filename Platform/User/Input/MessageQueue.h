#pragma once

#include "Platform/User/Input/MessageLoop.h"

// Which messages a call asks for.
struct MessageFilter {
    WindowHandle window = nullptr; // and its children; null: all
    uint32_t first = 0, last = 0;  // both 0: every message

    bool IsOpen() const { return !window && first == 0 && last == 0; }
    bool Takes(uint32_t message) const { return (first == 0 && last == 0) || (message >= first && message <= last); }
    bool Takes(WindowHandle of) const { return !window || of == window || IsChild(window, of); }
    bool Takes(const WindowMessage& message) const { return Takes(message.message) && Takes(message.window); }
};

void ForgetMessagesFor(WindowHandle window); // posted ones and its timers
void ResetMessages();

// Timers.
bool TakeTimer(const MessageFilter& filter, bool remove, WindowMessage& message);
uint32_t NextTimerIn(); // milliseconds; PlatformScreen::kForever without one
bool IsTimerRunning(WindowHandle window, uintptr_t id);
void ForgetTimersOf(WindowHandle window);
void ResetTimers();
