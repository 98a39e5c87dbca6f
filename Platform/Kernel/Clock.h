#pragma once

#include <cstdint>

// Milliseconds since an arbitrary moment; wraps around after 49 days.
uint32_t MillisecondCount();
// The same moment in ticks of a sixtieth of a second.
uint32_t TickCount();

// Tests turn the clock by hand: `milliseconds` answers in its place; null gives it back.
void SetClock(uint32_t (*milliseconds)());
