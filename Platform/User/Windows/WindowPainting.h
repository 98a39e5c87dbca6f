#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// What of the windows waits to be painted, and when they hear of it.

void InvalidateWindow(WindowRecord& window);                        // with its frame and its children
void InvalidateArea(WindowRecord& window, const PixelRegion& area); // the same, only there; in surface pixels

// Sends WM_PAINT to all that waits for it, the window and its children.
void PaintNow(WindowHandle window);
// The next window that waits for WM_PAINT, parents before their children; null: none.
WindowHandle WindowToPaint();
