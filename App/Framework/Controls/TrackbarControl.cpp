/*
 * Wraps the system's trackbar and mirrors its position and range in fields, which Attach fills and
 * each setter updates along with the window.
 */
#include "App/Framework/Controls/TrackbarControl.h"

#include "Platform/User/Controls/Controls.h"

constexpr int32_t kThumbLength = 20; // pixels

bool TrackbarControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemRange;
    // The getters answer from these copies alone, so they must begin with what the control already
    // has.
    position = static_cast<int32_t>(Send(TBM_GETPOS));
    rangeMin = static_cast<int32_t>(Send(TBM_GETRANGEMIN));
    rangeMax = static_cast<int32_t>(Send(TBM_GETRANGEMAX));
    Send(TBM_SETTHUMBLENGTH, kThumbLength);
    return true;
}

void TrackbarControl::SetValue(int32_t value)
{
    position = value;
    Send(TBM_SETPOS, true, value);
}

void TrackbarControl::SetMin(int32_t value)
{
    rangeMin = value;
    Send(TBM_SETRANGEMIN, true, value);
}

void TrackbarControl::SetMax(int32_t value)
{
    rangeMax = value;
    Send(TBM_SETRANGEMAX, true, value);
}
