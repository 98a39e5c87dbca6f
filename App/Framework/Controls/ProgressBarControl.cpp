/*
 * Passes position and limits to the progress bar and keeps copies for the getters, so GetValue
 * returns the number last set.
 */
#include "App/Framework/Controls/ProgressBarControl.h"

#include "Platform/User/Controls/Controls.h"

bool ProgressBarControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemRange;
    return true;
}

void ProgressBarControl::SetValue(int32_t value)
{
    position = value;
    Send(PBM_SETPOS, value);
}

void ProgressBarControl::SetMin(int32_t value)
{
    minimum = value;
    // The message carries both limits, so the kept maximum goes along.
    Send(PBM_SETRANGE, 0, PackHalves(minimum, maximum));
}

void ProgressBarControl::SetMax(int32_t value)
{
    maximum = value;
    Send(PBM_SETRANGE, 0, PackHalves(minimum, maximum));
}
