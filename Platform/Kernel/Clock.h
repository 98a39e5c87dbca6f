#pragma once

#include <cstdint>

// Milliseconds since an arbitrary moment; wraps around after 49 days. Once the program has a screen, asking takes in
// its events and shows what was drawn, so that a loop that only watches the time stays alive.
uint32_t GetTickCount();
// The same moment in ticks of a sixtieth of a second.
uint32_t TickCount();

// The screen keeps the time from its start on, and tests turn the clock by hand: `milliseconds` answers in the clock's
// place; null gives it back.
void SetClock(uint32_t (*milliseconds)());
