/*
 * Holds the screen in use and ties it to the clock, the painter and the desktop's rectangle.
 * CurrentScreen opens a windowed display on first need, unless SetScreen has put another in place.
 * Other threads hand in work through RunOnWindowThread, which wakes the screen, and
 * RunWindowThreadTasks runs it.
 */
#include "Platform/User/ScreenAccess.h"

#include "Platform/Kernel/Clock.h"
#include "Platform/Screen/WindowedScreen.h"
#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Metrics.h"
#include "Platform/User/Windows/Activation.h"
#include "Platform/User/Windows/Composition.h"
#include "Platform/User/Windows/WindowPlacement.h"
#include "Platform/User/Windows/WindowTree.h"

#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <utility>

void (*foreignDragMoved)(const ScreenEvent& event) = nullptr;

static PlatformScreen* current = nullptr;
static bool isTestScreen = false;

// Tasks of other threads, which may still come when the program ends.
static std::mutex taskLock; // guards the tasks, and the screen while it is woken
// Not freed, so that a late task still finds a live list while statics are being destroyed.
static auto& tasks = *new std::vector<std::function<void()>>;

// When nobody has set another screen.
static struct OwnScreen {
    ~OwnScreen()
    {
        // This body runs before the member `screen` is destroyed, so a late task sees null instead
        // of waking a dead screen.
        const std::lock_guard lock(taskLock);
        current = nullptr;
    }
    std::unique_ptr<WindowedScreen> screen;
} own;

static uint32_t PolledMilliseconds()
{
    PollScreen(false);
    return current->Milliseconds();
}

static void Use(PlatformScreen* screen)
{
    {
        const std::lock_guard lock(taskLock);
        current = screen;
    }
    SetClock(screen ? PolledMilliseconds : nullptr);
    if (!screen)
        return;
    screen->SetPainter(ComposeScreen);
    DesktopRecord().frame = DesktopRecord().client = RectAt({}, screen->Size());
}

static PlatformScreen* OpenDisplay()
{
    std::string problem;
    own.screen = WindowedScreen::Open(&problem);
    if (!own.screen) {
        std::fprintf(stderr, "Vertiscape needs a graphical desktop: %s\n", problem.c_str());
        // Ends at once, without running static destructors.
        std::_Exit(1);
    }
    return own.screen.get();
}

PlatformScreen& CurrentScreen()
{
    if (!current)
        Use(OpenDisplay());
    return *current;
}

void SetScreen(PlatformScreen* screen)
{
    // The old screen stays current until its windows and input state are gone.
    if (current) {
        for (WindowHandle window : HandlesOf(DesktopRecord().children))
            DestroyWindow(window);
        ResetMessages();
        ResetInput();
        ResetPointerShape();
        ResetActivation();
        ResetMetrics();
        FreeRemovedRecords();
    }
    isTestScreen = screen;
    Use(screen);
    // Only after Use has replaced the pointer may the display opened here be freed. After null,
    // the next CurrentScreen opens a new one.
    own.screen.reset();
}

bool HasTestScreen()
{
    return isTestScreen;
}

void RunOnWindowThread(std::function<void()> task)
{
    const std::lock_guard lock(taskLock);
    tasks.push_back(std::move(task));
    // Waking under the lock keeps the screen from being replaced meanwhile. Without a screen the
    // task just waits in the list.
    if (current)
        current->Wake();
}

void RunWindowThreadTasks()
{
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard lock(taskLock);
        // Swapped out so that the tasks run without the lock: a task may itself call
        // RunOnWindowThread, and what it adds waits for the next round.
        due.swap(tasks);
    }
    for (const std::function<void()>& task : due)
        task();
}
