#include "App/Views/Editor/Clicks.h"

#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Platform/Kernel/Clock.h"

constexpr int32_t kSlip = 3; // pixels: more than this is a drag, and less than this the same place
constexpr uint32_t kTicksUntilDrag = 15, kTicksUntilHeld = 10;

static int32_t Distance(const IntPoint& a, const IntPoint& b)
{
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
    const bool goesOn = now - window.clickTime <= DoubleClickTicks() && Distance(point, window.clickPoint) < kSlip;
    window.clickCount = goesOn ? window.clickCount + 1 : 1;
    window.clickTime = now;
    window.clickPoint = point;
}

bool BecomesDrag(const ViewWindow& window)
{
    for (IntPoint mouse; window.viewPort->StillDown();) {
        window.viewPort->GetMouse(mouse);
        const bool isHeldLong = window.clickCount == 1 && TickCount() - window.clickTime >= kTicksUntilDrag;
        if (isHeldLong || Distance(mouse, window.clickPoint) > kSlip)
            return true;
    }
    return false;
}

bool IsHeld(DrawingPort& port)
{
    for (const uint32_t start = TickCount(); port.StillDown();)
        if (TickCount() - start >= kTicksUntilHeld)
            return true;
    return false;
}
