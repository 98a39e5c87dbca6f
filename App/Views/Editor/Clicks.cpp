/*
 * Decides whether a press is a click, one of several clicks or the start of a drag, and which way
 * of selecting goes with the tool. CountClicks has to come first at each press: it leaves the
 * count, time and place in the window, and BecomesDrag measures from them.
 */
#include "App/Views/Editor/Clicks.h"

#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Platform/Kernel/Clock.h"
#include "Platform/User/User.h"

constexpr int32_t kSlip = 3; // pixels: more than this is a drag, and less than this the same place
constexpr uint32_t kTicksUntilDrag = 15;

static int32_t Distance(const IntPoint& a, const IntPoint& b)
{
    // The longer of the two ways, so (3, 2) is 3 apart.
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
}

SelectionMode SelectionModeForTool(uint16_t modifiers, int32_t tool)
{
    const bool toggles = modifiers & kShiftKey;
    if (tool == kDirectSelectionTool)
        return toggles ? kModeToggleSurface : kModeSelectSurface;
    if (tool == kGroupSelectionTool)
        return toggles ? kModeToggleObject : kModeSelectObject;
    return toggles ? kModeToggleGroup : kModeSelectGroup;
}

void CountClicks(ViewWindow& window, const IntPoint& point)
{
    const uint32_t now = TickCount();
    // The unsigned difference stays right when the tick counter wraps. Time and place are compared
    // with the last click, not the first of the row.
    const bool goesOn = now - window.clickTime <= DoubleClickTicks() && Distance(point, window.clickPoint) < kSlip;
    window.clickCount = goesOn ? window.clickCount + 1 : 1;
    window.clickTime = now;
    window.clickPoint = point;
}

bool BecomesDrag(const ViewWindow& window)
{
    const MouseTracker held(*window.viewPort); // also beside the window
    for (int32_t distance = 0;;) {
        WindowMessage message;
        // The message stays in the queue, so the movement that makes a drag is still there after
        // the return.
        const bool isNews = PeekMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_NOREMOVE);
        if (isNews)
            distance = Distance(window.ScreenToView(ToIntPoint(message.point)), window.clickPoint);
        // The distance outlasts its message: a mouse that moved 2 pixels and then rests becomes a
        // drag at 15 ticks, but not on a second click.
        const bool isHeldLong = window.clickCount == 1 && TickCount() - window.clickTime >= kTicksUntilDrag;
        if (distance > kSlip || (distance > 0 && isHeldLong))
            return true;
        // A second press can't have come. To look for it gives the processor a rest.
        const uint32_t taken = isNews ? message.message : WM_LBUTTONDOWN;
        PeekMessageA(&message, nullptr, taken, taken, PM_REMOVE);
        // With no message to go by, the button itself is asked, or a release that never arrives
        // here would keep the loop waiting.
        const bool isUp = isNews ? message.message == WM_LBUTTONUP : !WasPrimaryButtonDown() && !IsPrimaryButtonDown();
        if (isUp)
            return false;
    }
}
