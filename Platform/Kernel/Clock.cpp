/*
 * Tells the time in milliseconds or sixtieths of a second, from the steady clock or the function
 * set in its place.
 */
#include "Platform/Kernel/Clock.h"

#include <chrono>

static uint32_t (*clockInPlace)() = nullptr;

uint32_t GetTickCount()
{
    using namespace std::chrono;
    if (clockInPlace)
        return clockInPlace();
    return static_cast<uint32_t>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

uint32_t TickCount()
{
    const uint32_t time = GetTickCount();
    // 1070 gives 21 * 3 + 20 * 3 / 50 = 64.
    return time / 50 * 3 + time % 50 * 3 / 50; // time * 3 / 50 would overflow
}

void SetClock(uint32_t (*milliseconds)())
{
    clockInPlace = milliseconds;
}
