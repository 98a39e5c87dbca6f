#pragma once

#include "Platform/Screen/Keys.h"
#include "Platform/User/Windows/Windows.h"

// Three views of the keyboard and the buttons: the queued messages; GetKeyState, as it was at the last message taken
// from the queue; GetAsyncKeyState, as it is now. Loops that poll one of GetAsyncKeyState, GetCursorPos, GetTickCount
// and PeekMessageA stay alive: each takes in the screen's events and shows what was drawn.
int16_t GetKeyState(int32_t key);      // below 0: down; bit 0: a lock key is on
int16_t GetAsyncKeyState(int32_t key); // below 0: down
bool GetCursorPos(PixelPoint* point);  // on the screen
PixelPoint PointerAtLastMessage();     // there, too, but when the last message taken from the queue was sent

CursorHandle SetCursor(CursorHandle cursor); // the one before; null hides the pointer
CursorHandle GetCursor();

// All mouse messages go to this window, wherever the pointer is, until it is released.
WindowHandle SetCapture(WindowHandle window); // the holder before
bool ReleaseCapture();
WindowHandle GetCapture();

uint32_t GetDoubleClickTime(); // 500 ms
uint32_t GetCaretBlinkTime();  // 530 ms: from one change to the next
// Where the window with the focus would insert text, in its client area: input methods open there. Null: it takes none.
void SetTextInputPlace(WindowHandle window, const PixelRect* caret);

void MessageBeep(uint32_t sound);

constexpr int32_t SM_CXSCREEN = 0, SM_CYSCREEN = 1, SM_CXVSCROLL = 2, SM_CYHSCROLL = 3, SM_CYCAPTION = 4,
                  SM_CXBORDER = 5, SM_CYBORDER = 6, SM_CXDLGFRAME = 7, SM_CYDLGFRAME = 8, SM_CYMENU = 15,
                  SM_SWAPBUTTON = 23, SM_CXFRAME = 32, SM_CYFRAME = 33, SM_CXDOUBLECLK = 36, SM_CYDOUBLECLK = 37,
                  SM_CYSMCAPTION = 51, SM_CXMENUCHECK = 71, SM_CYMENUCHECK = 72;
constexpr int32_t kMetricCount = 80;
// The same on every desktop but for the first two, so that layouts are too.
int32_t GetSystemMetrics(int32_t metric);
void SetSystemMetric(int32_t metric, int32_t value); // for tests
