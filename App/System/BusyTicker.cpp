#include "App/System/BusyTicker.h"

#include "Platform/Kernel/Clock.h"

constexpr uint32_t kTicksBetweenLooks = 31;

static uint32_t start = 0;
static uint32_t timeLimit = 0; // none, or nobody draws
static uint32_t lastLook = 0;
static bool (*isEnoughDrawn)() = nullptr; // asked instead of the clock

void BusyTickerStart(const void*, uint32_t limit, int)
{
    start = lastLook = TickCount();
    timeLimit = limit;
}

// To ask for the time is not cheap: it also takes in events and shows frames, such as a view that has only been erased.
void BusyTickerStartUntimed(const void*)
{
    timeLimit = 0;
}

int BusyTickerPoll()
{
    if (isEnoughDrawn)
        return isEnoughDrawn() ? kTimeIsUp : 0;
    if (timeLimit == 0)
        return 0;
    const uint32_t now = TickCount();
    if (now - lastLook < kTicksBetweenLooks)
        return 0;
    lastLook = now;
    return now - start > timeLimit ? kTimeIsUp : 0;
}

void BusyTickerStop()
{
    timeLimit = 0;
}

WatchedDrawing::WatchedDrawing(bool (*isEnough)())
{
    isEnoughDrawn = isEnough;
}

WatchedDrawing::~WatchedDrawing()
{
    isEnoughDrawn = nullptr;
}
