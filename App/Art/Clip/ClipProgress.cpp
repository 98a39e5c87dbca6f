/*
 * Counts the progress of clipping and shows it now and then. Only one step in every `divider`
 * raises the value, and only some of those calls reach the dialog, so that many small objects do
 * not slow the work down.
 */
#include "App/Art/Clip/ClipProgress.h"

#include "App/Art/UserInterface.h"
#include "App/System/Failure.h"

#include <algorithm>

void ClipProgressRecord::PollCancel(const char* file, int line)
{
    if (active && userInterface->ProgressPollCancel())
        RaiseFailure(file, line, kFailUserCancel);
}

void ClipProgressRecord::Raise(int32_t units)
{
    // Added in 64 bits, so the sum cannot overflow before it is capped.
    value = static_cast<int32_t>(std::min<int64_t>(static_cast<int64_t>(value) + units, maximum));
}

void ClipProgressRecord::Add(int32_t units)
{
    if (!active)
        return;
    Raise(units);
    userInterface->ProgressSetValue(value);
}

void ClipProgressRecord::AdvancePast(int32_t units)
{
    if (!active)
        return;
    // With a divider of 4, 10 units raise the value by 2 at once.
    if (units > Divider()) {
        Raise(units / Divider());
    } else if (countdown < 1) {
        Raise(units);
        countdown = Divider() - 1;
    } else {
        --countdown;
    }
    if (IsTimeToShow())
        userInterface->ProgressSetValue(value);
}

void ClipProgressRecord::CountStep(int32_t units)
{
    if (!active)
        return;
    if (countdown >= 1) {
        --countdown;
        return;
    }
    // With a divider of 4, the next three steps only count down and the fourth raises the value
    // again.
    countdown = Divider() - 1;
    Raise(units);
    if (IsTimeToShow() && value < maximum)
        userInterface->ProgressSetValue(value);
}

bool ClipProgressRecord::IsTimeToShow()
{
    return callCount++ % static_cast<uint32_t>(std::max(updatePeriod, 1)) == 0;
}
