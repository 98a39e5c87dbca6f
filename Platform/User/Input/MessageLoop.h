#pragma once

#include "Platform/User/Windows/Windows.h"

struct WindowMessage {
    WindowHandle window = nullptr;
    uint32_t message = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    uint32_t time = 0;
    PixelPoint point = {}; // the pointer, on the screen
    uint8_t text = 0;      // the character that TranslateMessage makes of a key, 0 for none
    bool isHasty = false;  // a press as of a double click, whatever window the first one met
};

// Messages come in the order: sent by other instances of the program, posted, input, WM_QUIT, WM_PAINT, WM_TIMER.
// Waits without using the processor. False for WM_QUIT. `window` null: all; else its own and its children's.
bool GetMessageA(WindowMessage* message, WindowHandle window, uint32_t first, uint32_t last);
// Waits like GetMessageA, but leaves the message in the queue.
bool AwaitMessage(WindowMessage* message);
// Both limits 0: every message. Without PM_REMOVE it only looks, and never waits; with it, finding nothing may take a
// millisecond, so that a loop that polls leaves the processor to others.
constexpr uint32_t PM_NOREMOVE = 0, PM_REMOVE = 1;
bool PeekMessageA(WindowMessage* message, WindowHandle window, uint32_t first, uint32_t last, uint32_t remove);
// Takes the waiting presses of one key, and leaves all other messages in their order. False when there are none.
bool TakeKeyPresses(int32_t key);
// Posts WM_CHAR or WM_SYSCHAR for a key with a character, in front of everything else that is posted.
bool TranslateMessage(const WindowMessage* message);
LRESULT DispatchMessageA(const WindowMessage* message);
bool PostMessageA(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
LRESULT SendMessageA(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam); // calls the procedure
void PostQuitMessage(int32_t exitCode);

// Without a window the procedure is called by DispatchMessageA and the id answered is new. Null and 0 when it fails.
using TimerProcedure = void (*)(WindowHandle window, uint32_t message, uintptr_t id, uint32_t time);
uintptr_t SetTimer(WindowHandle window, uintptr_t id, uint32_t milliseconds, TimerProcedure procedure);
bool KillTimer(WindowHandle window, uintptr_t id);
