#pragma once

#include <cstdint>

// What long drawing loops poll, at least once for each path, so that the drawing can be given up: that of interactive
// feedback after a time limit, that of a large picture when the user has had enough. One drawing at a time.

constexpr int kTimeIsUp = 100; // what drawing loops hand up as their own answer

// `limit` is in ticks of a sixtieth of a second, 0 for none. `context` and `flag` name who draws.
void BusyTickerStart(const void* context, uint32_t limit, int flag);
void BusyTickerStartUntimed(const void* context);
// kTimeIsUp once more than the limit has passed, else 0. Looks at the time every 31 ticks.
int BusyTickerPoll();
void BusyTickerStop();

// While it exists, every poll asks `isEnough`.
class WatchedDrawing {
public:
    explicit WatchedDrawing(bool (*isEnough)());
    ~WatchedDrawing();
    WatchedDrawing(const WatchedDrawing&) = delete;
    WatchedDrawing& operator=(const WatchedDrawing&) = delete;
};
