#pragma once

#include "Graphics/PVX.h"
#include "Platform/User/Windows/Windows.h"

// Draws smooth shapes on a window with the graphics library, as the program's views do.
class SmoothPort {
public:
    explicit SmoothPort(WindowHandle window);
    SmoothPort(const SmoothPort&) = delete;
    ~SmoothPort();

    // The context of WM_PAINT in place of the window's own; null: the window's own again.
    void PaintOn(DeviceContext dc);
    void FillEllipse(const PixelRect& bounds, GdiColor color);

private:
    PVXPort* port;
};
