/*
 * Reads and sets position and limits directly in the scroll bar's window, with no copies here. The
 * enabled flag is the one state kept outside it, and SetValue depends on it.
 */
#include "App/Framework/Controls/ScrollBarControl.h"

#include "Platform/User/Controls/Controls.h"

bool ScrollBarControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemRange;
    return true;
}

void ScrollBarControl::Enable()
{
    EnableScrollBar(window, ESB_ENABLE_BOTH);
    // Without this flag SetValue would go on ignoring new positions.
    flags |= kItemEnabled;
}

void ScrollBarControl::Disable()
{
    EnableScrollBar(window, ESB_DISABLE_BOTH);
    flags &= ~kItemEnabled;
}

void ScrollBarControl::SetValue(int32_t value)
{
    if (flags & kItemEnabled)
        SetScrollPos(window, value, true);
}

int32_t ScrollBarControl::GetValue() const
{
    return GetScrollPos(window);
}

void ScrollBarControl::SetMin(int32_t value)
{
    // Both limits are set in one call, so the other is read back from the window first.
    SetScrollRange(window, value, GetMax(), true);
}

int32_t ScrollBarControl::GetMin() const
{
    int32_t minimum = 0, maximum = 0;
    GetScrollRange(window, &minimum, &maximum);
    return minimum;
}

void ScrollBarControl::SetMax(int32_t value)
{
    SetScrollRange(window, GetMin(), value, true);
}

int32_t ScrollBarControl::GetMax() const
{
    int32_t minimum = 0, maximum = 0;
    GetScrollRange(window, &minimum, &maximum);
    return maximum;
}
