/*
 * Wraps a port of the graphics library around a window and fills antialiased ellipses through it.
 * Normally the library finds the window's context itself; between two calls of PaintOn it draws on
 * a borrowed one instead.
 */
#include "Tests/Platform/Shell/TestProgram/SmoothPort.h"

#include "Platform/Gdi/Surface.h"

#include <cstdlib>

static constexpr PVXMemRecord kMemory = {[](uint32_t size, void*) { return std::malloc(size); },
                                         [](void* block, void*) { std::free(block); }, nullptr};

SmoothPort::SmoothPort(WindowHandle window)
{
    PVXInit();
    PVXSetPixelAccess(&contextPixelAccess);
    port = PVXNewWindowPort(&kMemory, window, nullptr);
    uint32_t policy = 1, level = 4;
    PVXSetAntiAliasPolicy(port, &policy, &level);
}

SmoothPort::~SmoothPort()
{
    // The port goes before the library that made it is shut down.
    PVXDeletePort(port);
    PVXCleanup();
}

void SmoothPort::PaintOn(DeviceContext dc)
{
    const PVXWinDCProc give = [](uint32_t release, void* given, void** context) {
        // Nothing happens on release, since the context belongs to the caller.
        if (!release)
            *context = given;
    };
    PVXSetWinDCProc(port, dc ? give : nullptr, dc);
}

void SmoothPort::FillEllipse(const PixelRect& bounds, GdiColor color)
{
    const double radiusX = bounds.Width() / 2.0, radiusY = bounds.Height() / 2.0;
    // Maps the unit circle to the bounds: with left 10 and right 30, x = -1 gives 10 and x = 1
    // gives 30.
    const auto at = [&](double x, double y) {
        return PVXPoint{FixedFromDouble(bounds.left + radiusX * (1 + x)),
                        FixedFromDouble(bounds.top + radiusY * (1 + y))};
    };
    const auto curve = [&](PVXPoint p1, PVXPoint p2, PVXPoint p3) { PVXCurveTo(port, &p1, &p2, &p3); };
    constexpr double kBend = 0.5523; // of a quarter circle
    const PVXPoint start = at(1, 0);
    PVXNewPath(port);
    PVXMoveTo(port, &start);
    curve(at(1, kBend), at(kBend, 1), at(0, 1));
    curve(at(-kBend, 1), at(-1, kBend), at(-1, 0));
    curve(at(-1, -kBend), at(-kBend, -1), at(0, -1));
    curve(at(kBend, -1), at(1, -kBend), start);
    PVXClosePath(port);
    // Multiplies before dividing, as the integer division alone would turn each value below 255
    // into 0.
    const auto part = [](int32_t value) { return value * kFixedOne / 255; };
    PVXSetRGBColor(port, part(RedOf(color)), part(GreenOf(color)), part(BlueOf(color)));
    PVXFill(port);
}
