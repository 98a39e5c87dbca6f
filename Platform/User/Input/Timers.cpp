#include "Platform/User/Input/MessageQueue.h"
#include "Platform/User/ScreenAccess.h"

static constexpr uint32_t kShortestInterval = 10; // milliseconds
static constexpr uintptr_t kFirstOwnId = 0x8000;  // of timers without a window

namespace {

struct Timer {
    WindowHandle window;
    uintptr_t id;
    uint32_t interval;
    uint32_t due;
    TimerProcedure procedure;
};

} // namespace

static std::vector<Timer> timers;
static uintptr_t nextId = kFirstOwnId;

static Timer* FindTimer(WindowHandle window, uintptr_t id)
{
    for (Timer& timer : timers)
        if (timer.window == window && timer.id == id)
            return &timer;
    return nullptr;
}

uintptr_t SetTimer(WindowHandle window, uintptr_t id, uint32_t milliseconds, TimerProcedure procedure)
{
    if (window && !IsWindow(window))
        return 0;
    if (!window && !FindTimer(nullptr, id))
        id = nextId++;
    const uint32_t interval = std::max(milliseconds, kShortestInterval);
    const Timer timer = {window, id, interval, CurrentScreen().Milliseconds() + interval, procedure};
    if (Timer* present = FindTimer(window, id))
        *present = timer;
    else
        timers.push_back(timer);
    return id ? id : 1; // the answer says whether it runs
}

bool KillTimer(WindowHandle window, uintptr_t id)
{
    return std::erase_if(timers, [&](const Timer& timer) { return timer.window == window && timer.id == id; }) > 0;
}

bool IsTimerRunning(WindowHandle window, uintptr_t id)
{
    return FindTimer(window, id) != nullptr;
}

void ForgetTimersOf(WindowHandle window)
{
    std::erase_if(timers, [&](const Timer& timer) { return timer.window == window; });
}

void ResetTimers()
{
    timers.clear();
    nextId = kFirstOwnId;
}

static int32_t TimeLeft(const Timer& timer, uint32_t now)
{
    return static_cast<int32_t>(timer.due - now);
}

uint32_t NextTimerIn()
{
    uint32_t next = PlatformScreen::kForever;
    const uint32_t now = timers.empty() ? 0 : CurrentScreen().Milliseconds();
    for (const Timer& timer : timers)
        next = std::min(next, static_cast<uint32_t>(std::max(0, TimeLeft(timer, now))));
    return next;
}

bool TakeTimer(const MessageFilter& filter, bool remove, WindowMessage& message)
{
    if (timers.empty() || !filter.Takes(WM_TIMER))
        return false;
    const uint32_t now = CurrentScreen().Milliseconds();
    Timer* next = nullptr;
    for (Timer& timer : timers)
        if (filter.Takes(timer.window) && TimeLeft(timer, now) <= (next ? TimeLeft(*next, now) - 1 : 0))
            next = &timer;
    if (!next)
        return false;
    if (remove)
        next->due = now + next->interval;
    message = {.window = next->window,
               .message = WM_TIMER,
               .wParam = next->id,
               .lParam = reinterpret_cast<LPARAM>(next->procedure),
               .time = now};
    return true;
}
