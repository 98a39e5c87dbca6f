#include "Platform/User/Input/WheelScrolling.h"

#include "Platform/Screen/PlatformScreen.h"
#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Windows/HitTest.h"
#include "Platform/User/Windows/WindowTree.h"

#include <strings.h>

static constexpr int32_t kLinesPerStep = 3;

static bool IsBar(const WindowRecord& window, bool isSideways)
{
    return strcasecmp(window.windowClass->name.c_str(), "SCROLLBAR") == 0 && IsShown(window) && IsUsable(window) &&
           ((window.style & SBS_VERT) == 0) == isSideways;
}

static int32_t Distance(const PixelRect& rect, PixelPoint point)
{
    return std::max({rect.left - point.x, point.x - rect.right, 0}) +
           std::max({rect.top - point.y, point.y - rect.bottom, 0});
}

// Of the window or its children; further out only when these have none.
static const WindowRecord* NearestBar(const WindowRecord& window, PixelPoint point, bool isSideways)
{
    if (IsBar(window, isSideways))
        return &window;
    const WindowRecord* nearest = nullptr;
    for (const WindowRecord* child : window.children)
        if (IsBar(*child, isSideways) &&
            (!nearest || Distance(FrameOnScreen(*child), point) < Distance(FrameOnScreen(*nearest), point)))
            nearest = child;
    if (nearest || !window.parent || IsTopLevel(window))
        return nearest;
    return NearestBar(*window.parent, point, isSideways);
}

void ScrollByWheel(const ScreenEvent& event)
{
    const WindowRecord* below = RecordOf(HitTest(event.point).window);
    const WindowRecord* bar = below ? NearestBar(*below, event.point, event.isSideways) : nullptr;
    if (!bar || event.steps == 0)
        return;
    const WindowHandle window = bar->parent->handle;
    const uint32_t message = event.isSideways ? WM_HSCROLL : WM_VSCROLL;
    const LPARAM sender = AsParam(bar->handle);
    for (int32_t i = 0; i < std::abs(event.steps) * kLinesPerStep; ++i)
        PostMessageA(window, message, event.steps > 0 ? SB_LINEUP : SB_LINEDOWN, sender);
    PostMessageA(window, message, SB_ENDSCROLL, sender);
}
