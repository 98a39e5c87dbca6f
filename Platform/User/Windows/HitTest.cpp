/*
 * Finds the window under a screen point. The top-level windows are tried in the order of the
 * desktop's child list, and within one of them the children are asked before the window itself. A
 * window speaks for itself through WM_NCHITTEST, and an empty Hit sends the search on to the next
 * sibling.
 */
#include "Platform/User/Windows/HitTest.h"

#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Windows/WindowTree.h"

static bool TakesPointer(const WindowRecord* window, PixelPoint point)
{
    return window && window->Has(WS_VISIBLE) && !window->Has(WS_DISABLED) && FrameOnScreen(*window).Contains(point);
}

// Children first; who answers HTTRANSPARENT leaves the point to those below.
static Hit HitWithin(WindowHandle window, PixelPoint point)
{
    const WindowRecord* record = RecordOf(window);
    // A child that reaches past its parent's client area cannot be hit out there.
    if (RectAt(ClientOrigin(*record), record->client.Size()).Contains(point))
        for (WindowHandle child : HandlesOf(record->children))
            if (TakesPointer(RecordOf(child), point))
                if (const Hit hit = HitWithin(child, point); hit.window)
                    return hit;
    const auto code = static_cast<int32_t>(SendMessageA(window, WM_NCHITTEST, 0, PackHalves(point.x, point.y)));
    // The window procedure may have destroyed the window while it answered, so the handle is
    // checked once more.
    return code == HTTRANSPARENT || !IsWindow(window) ? Hit() : Hit{window, code};
}

Hit HitTest(PixelPoint point)
{
    for (WindowHandle window : HandlesOf(DesktopRecord().children)) {
        const WindowRecord* record = RecordOf(window);
        if (!record || !record->Has(WS_VISIBLE) || !record->frame.Contains(point))
            continue;
        // Ends the search, so that a click on a disabled window does not fall through to one
        // below.
        if (record->Has(WS_DISABLED))
            return {nullptr, HTNOWHERE, true};
        if (const Hit hit = HitWithin(window, point); hit.window)
            return hit;
    }
    return {};
}

WindowHandle WindowFromPoint(PixelPoint point)
{
    return HitTest(point).window;
}
