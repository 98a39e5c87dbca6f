#define SDL_MAIN_HANDLED
#include "Platform/Screen/Monitors.h"
#include "Platform/Screen/WindowProperty.h"
#include "Platform/Screen/WindowedScreen.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <algorithm>
#include <utility>

// Where most of the window is.
Monitor WindowedScreen::CurrentMonitor() const
{
    PixelPoint corner;
    PixelSize size;
    SDL_GetWindowPosition(window, &corner.x, &corner.y);
    SDL_GetWindowSize(window, &size.width, &size.height);
    return MonitorAt(display, {corner.x + size.width / 2, corner.y + size.height / 2});
}

void WindowedScreen::ChooseScale()
{
    const int32_t before = std::exchange(scale, CurrentMonitor().Scale());
    if (scale == before)
        return;
    LimitSize();
    TakeSize();
}

// A maximized window has the size that the desktop gives it: a monitor with fewer pixels may take the place of this
// one, and is then shown at another scale.
void WindowedScreen::LimitSize()
{
    const int32_t smallest = isMaximized ? 1 : scale;
    SDL_SetWindowMinimumSize(window, kSmallestScreen.width * smallest, kSmallestScreen.height * smallest);
}

// Of all that the display tells, SDL passes on what concerns them.
void WindowedScreen::HearOfMonitors()
{
    const auto isWanted = [](void* screen, SDL_Event* event) -> int {
        return event->type != SDL_SYSWMEVENT ||
               event->syswm.msg->msg.x11.event.type == static_cast<const WindowedScreen*>(screen)->monitorsChangedEvent;
    };
    SDL_SetEventFilter(isWanted, this);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

// The desktop leaves a window its size, even where a smaller monitor takes the place of the one that it was on.
void WindowedScreen::FitMonitor()
{
    ChooseScale();
    const PixelRect area = CurrentMonitor().area;
    PixelSize size;
    PixelRect border;
    SDL_GetWindowSize(window, &size.width, &size.height);
    SDL_GetWindowBordersSize(window, &border.top, &border.left, &border.bottom, &border.right);
    const PixelSize room = {area.Width() - border.left - border.right, area.Height() - border.top - border.bottom};
    if (isMaximized || (size.width <= room.width && size.height <= room.height))
        return;
    SDL_SetWindowSize(window, std::min(size.width, room.width), std::min(size.height, room.height));
    SDL_SetWindowPosition(window, area.left + border.left, area.top + border.top);
}

void WindowedScreen::Resize(PixelSize size, bool maximized)
{
    if (!maximized && (SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED)))
        SDL_RestoreWindow(window);
    const PixelSize room = CurrentMonitor().area.Size();
    if (size.width > 0 && size.height > 0)
        SDL_SetWindowSize(window, std::min(size.width * scale, room.width), std::min(size.height * scale, room.height));
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) // its place was chosen for the smallest size
        SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
    if (maximized)
        SDL_MaximizeWindow(window);
    TakeSize();
}

void WindowedScreen::Show()
{
    if (isMinimized)
        BringToFront();
    const bool grows = (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) && IsShownMaximized();
    SDL_ShowWindow(window);
    if (grows)
        AwaitSize();
}

// The program places its windows by the size of the screen, so it has to know how large a maximized one becomes.
void WindowedScreen::AwaitSize()
{
    constexpr uint32_t kPatience = 500; // milliseconds, until the desktop's window manager has answered
    if (WordsOf(display, DefaultRootWindow(display), "_NET_SUPPORTING_WM_CHECK").empty())
        return;
    const PixelSize before = Size();
    for (const uint32_t start = Milliseconds(); Size() == before && Milliseconds() - start < kPatience; SDL_Delay(1))
        TakeEvents();
}

void WindowedScreen::Minimize()
{
    SDL_MinimizeWindow(window);
}

void WindowedScreen::BringToFront()
{
    if (isMinimized) {
        SDL_RestoreWindow(window); // to the size of before it was maximized
        if (isMaximized)
            SDL_MaximizeWindow(window);
    }
    SDL_RaiseWindow(window);
}

// The desktop is asked itself: SDL calls every window restored that has just appeared, and tells of a maximized one
// only after its new size, which would then be taken for the size to come back to.
bool WindowedScreen::IsShownMaximized() const
{
    const std::vector<Atom> states = WordsOf(display, native, "_NET_WM_STATE");
    const auto has = [&](const char* state) {
        return std::ranges::count(states, XInternAtom(display, state, False)) != 0;
    };
    return has("_NET_WM_STATE_MAXIMIZED_HORZ") && has("_NET_WM_STATE_MAXIMIZED_VERT");
}

void WindowedScreen::TakeSizeState()
{
    isMaximized = IsShownMaximized();
    LimitSize();
    Add({.kind = isMaximized ? ScreenEvent::kMaximized : ScreenEvent::kRestored});
}

void WindowedScreen::TakeSize()
{
    if (!isMinimized && IsShownMaximized() != isMaximized)
        TakeSizeState();
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const PixelSize before = frame.Size();
    frame.Resize({(width + scale - 1) / scale, (height + scale - 1) / scale});
    copiesAll = true;
    frame.Invalidate();
    if (frame.Size() != before)
        Add({.kind = ScreenEvent::kResized});
}
