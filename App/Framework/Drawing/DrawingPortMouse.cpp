/*
 * Tracks the mouse during a drag by polling. SetLastMouse records the press, then a loop around
 * WaitMouseMoved gets new positions until the button is up. Points are in the coordinates of the
 * port's content.
 */
#include "App/Framework/Drawing/DrawingPort.h"

#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/User/User.h"

#include <utility>

// All ports have the same mouse.
static IntPoint lastMouse;
static uint32_t lastModifiers = 0;

void DrawingPort::SetLastMouse(int32_t x, int32_t y, uint32_t modifiers)
{
    lastMouse = {x, y};
    lastModifiers = modifiers;
}

bool DrawingPort::GetLastMouseAndModifiers(IntPoint& point, uint32_t& modifiers)
{
    modifiers = lastModifiers;
    return WaitMouseMoved(point);
}

bool DrawingPort::WaitMouseMoved(IntPoint& point)
{
    // Polls without sleeping; on false, point holds where the cursor was at the end.
    while (GetMouseStillDown(point))
        if (std::exchange(lastMouse, point) != point)
            return true;
    return false;
}

bool DrawingPort::GetMouseStillDown(IntPoint& point)
{
    GetMouse(point);
    return StillDown();
}

bool DrawingPort::StillDown()
{
    WindowMessage taken;
    // Takes one message a call. A press or release taken here ends the drag, and only an empty
    // queue lets the button's state decide.
    if (PeekMessageA(&taken, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE)) // the release may still wait behind it
        return taken.message != WM_LBUTTONDOWN && taken.message != WM_LBUTTONUP;
    return IsPrimaryButtonDown();
}

void DrawingPort::GetMouse(IntPoint& point)
{
    PixelPoint cursor = ToPixelPoint(GetCursorPoint());
    ScreenToClient(Handle(), &cursor);
    point = ToIntPoint(cursor);
    ViewToContent(point);
}
