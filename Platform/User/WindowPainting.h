#pragma once

#include "Platform/User/WindowRecord.h"

// What of a window shows, what of it waits to be painted, and the contexts that draw on it. "Surface pixels" are those
// of its top-level window's surface.

enum class WindowPart { kClient, kFrame };
PixelRegion VisiblePart(const WindowRecord& window, WindowPart part); // in surface pixels

// Put around every change of where a window lies, of what lies above it and of whether it shows. Contexts follow, what
// is new is painted, and so is what lay below.
class PlaceChange {
public:
    explicit PlaceChange(WindowRecord& window);
    void Finish();

private:
    WindowRecord& window;
    PixelRegion before; // surface pixels; for top-level windows those of the screen
    PixelRect frame;
};

void InvalidateWindow(WindowRecord& window); // with its frame and its children
void ForgetContextsOf(const WindowRecord& window);

// Sends WM_PAINT to all that waits for it, the window and its children.
void PaintNow(WindowHandle window);
// The next window that waits for WM_PAINT, parents before their children; null: none.
WindowHandle WindowToPaint();
