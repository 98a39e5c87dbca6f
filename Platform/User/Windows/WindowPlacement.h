#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// Where windows lie and whether they show.

// Measures the client area of that frame and takes both over; then tells the window what has changed. With a new state,
// maximized, minimized or neither, WM_SIZE comes in any case.
void SetWindowFrame(WindowHandle window, const PixelRect& frame, bool hasNewState);
void TellPlace(WindowHandle window); // WM_SIZE and WM_MOVE, as after creation
// The client area of a frame, seen from its top left.
PixelRect MeasureClient(WindowHandle window, const PixelRect& frame, bool isNew);

// What can be had of a wanted frame, wherever its numbers come from.
PixelRect PossibleFrame(PixelPoint place, PixelSize size, bool isTopLevel);

void SetShown(WindowHandle window, bool shown);
void RaiseWindow(WindowHandle window);           // above its siblings, with the windows that it owns
uint32_t SizeKindOf(const WindowRecord& window); // SIZE_...

// The screen has another size: the main window fills it, the others are told.
void TakeScreenSize();
