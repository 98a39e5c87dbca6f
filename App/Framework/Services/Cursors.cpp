/*
 * Sets cursors by resource id and runs the animated busy cursor. BeginBusyCursor remembers the
 * cursor to return to, SpinBusyCursor has to be called repeatedly during the work to advance the
 * frames, and EndBusyCursor puts the remembered one back.
 */
#include "App/Framework/Services/Cursors.h"

#include "App/Framework/Application/Application.h"
#include "Platform/Kernel/Clock.h"
#include "Platform/User/Input/Input.h"
#include "Resources/ResourceIds.h"

static CursorHandle cursorBeforeBusy = nullptr;
static int busyFrame = kCursorFirstBusy;
static uint32_t lastStep = 0; // of the busy cursor, in ticks

void SetCursorById(int id)
{
    const CursorHandle cursor =
        id == kCursorArrow ? LoadCursorA(nullptr, IDC_ARROW) : LoadCursorA(application->resourceModule, id);
    // A cursor that can't be loaded leaves the present one in place.
    if (cursor && cursor != GetCursor())
        SetCursor(cursor);
}

bool ShowHelpCursor()
{
    if (application->helpMode)
        SetCursorById(kCursorHelp);
    return application->helpMode;
}

void BeginBusyCursor()
{
    // One operation inside another must not leave the busy cursor behind.
    if (GetCursor() != LoadCursorA(application->resourceModule, busyFrame))
        cursorBeforeBusy = GetCursor();
    lastStep = TickCount();
    SetCursorById(busyFrame = kCursorFirstBusy);
}

void SpinBusyCursor()
{
    constexpr uint32_t kStillTicks = 8;
    const uint32_t now = TickCount();
    // Frequent calls are cheap: the frame changes once more than 8 ticks have passed since the
    // last step.
    if (now - lastStep <= kStillTicks)
        return;
    lastStep = now;
    // After the last frame the first one follows.
    SetCursorById(busyFrame = busyFrame == kCursorLastBusy ? kCursorFirstBusy : busyFrame + 1);
}

void EndBusyCursor()
{
    if (cursorBeforeBusy)
        SetCursor(cursorBeforeBusy);
    else
        SetCursorById(kCursorArrow);
}
