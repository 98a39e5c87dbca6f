#pragma once

#include <cstdint>

// A cheap clock that long drawing loops poll, so that the drawing of interactive feedback can give up
// after a time limit. One drawing at a time.

constexpr int kTimeIsUp = 100; // what drawing loops hand up as their own answer

// `limit` is in ticks of a sixtieth of a second, 0 for none. `context` and `flag` name who draws.
void BusyTickerStart(const void* context, uint32_t limit, int flag);
void BusyTickerStartUntimed(const void* context);
// kTimeIsUp once more than the limit has passed, else 0. Looks at the time every 31 ticks.
int BusyTickerPoll();
void BusyTickerStop();
