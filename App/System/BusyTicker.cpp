#include "App/System/BusyTicker.h"

#include "Platform/Kernel/Clock.h"

constexpr uint32_t kTicksBetweenLooks = 31;

static bool active = false;
static uint32_t start = 0;
static uint32_t timeLimit = 0;
static uint32_t lastLook = 0;

void BusyTickerStart(const void*, uint32_t limit, int)
{
    active = true;
    start = lastLook = TickCount();
    timeLimit = limit;
}

void BusyTickerStartUntimed(const void* context)
{
    BusyTickerStart(context, 0, 0);
}

int BusyTickerPoll()
{
    if (!active)
        return 0;
    const uint32_t now = TickCount();
    if (now - lastLook < kTicksBetweenLooks)
        return 0;
    lastLook = now;
    return timeLimit != 0 && now - start > timeLimit ? kTimeIsUp : 0;
}

void BusyTickerStop()
{
    active = false;
}
