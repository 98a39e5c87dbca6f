/*
 * Gathers what SDL and the drag line deliver into one queue of ScreenEvents and hands them out
 * singly. NextEvent and Wait poll through TakeEvents; Take and its helpers translate each SDL
 * event, and Add puts the result at the back of `events`. Both also draw a frame that is due, so
 * the picture keeps up only while the program keeps asking. Wait takes nothing from the queue: it
 * returns, and NextEvent then fetches.
 */
#define SDL_MAIN_HANDLED
#include "Platform/Screen/Keys.h"
#include "Platform/Screen/WindowedScreen.h"

#include <SDL.h>

PixelPoint WindowedScreen::ToPicture(int32_t x, int32_t y) const
{
    // Rounds down on both sides of zero, as a held pointer may be left of the window or above it.
    // At scale 2, -1 gives (-1 - 2 + 1) / 2 = -1, where plain division would give 0.
    const auto scaled = [&](int32_t value) { return (value < 0 ? value - scale + 1 : value) / scale; };
    return {scaled(x), scaled(y)};
}

bool WindowedScreen::NextEvent(ScreenEvent& event)
{
    ShowFrame();
    UpdatePointer(kPointerPeriod);
    // A program that asks in a tight loop polls SDL at most once in a millisecond.
    if (events.empty() && lastLook != Milliseconds())
        TakeEvents();
    if (events.empty())
        return false;
    event = std::move(events.front());
    events.pop_front();
    return true;
}

void WindowedScreen::Wait(uint32_t milliseconds)
{
    const uint32_t start = Milliseconds();
    // A pause shows the latest pointer at once: with a period of 0 nothing holds it back.
    UpdatePointer(0);
    for (;;) {
        ShowFrame();
        TakeEvents();
        // Unsigned subtraction stays right when the clock wraps: from 4294967290 to 4 is 10
        // milliseconds.
        const uint32_t passed = Milliseconds() - start;
        if (!events.empty() || wasWoken || (milliseconds != kForever && passed >= milliseconds))
            break;
        const uint32_t left = milliseconds == kForever ? kForever : milliseconds - passed;
        // Sleeps no longer than until the next frame: with 100 milliseconds left and a frame due
        // in 12, it sleeps 12 and goes round to draw. Waiting with a null event leaves what came
        // in SDL's queue for TakeEvents.
        const uint32_t limit = std::min(left, FrameDueIn());
        if (limit == kForever)
            SDL_WaitEvent(nullptr);
        else
            SDL_WaitEventTimeout(nullptr, static_cast<int>(std::min<uint32_t>(limit, INT32_MAX)));
    }
    wasWoken = false;
}

void WindowedScreen::Wake()
{
    // The code stays 0, so Take adds no event for it and only ends the Wait.
    SDL_Event event = {};
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
}

void WindowedScreen::TakeEvents()
{
    lastLook = Milliseconds();
    for (SDL_Event event; SDL_PollEvent(&event);)
        Take(event);
    TakeDragEvents();
}

void WindowedScreen::Add(ScreenEvent event)
{
    // Of successive moves or resizes the newest is enough. Only the last event is compared, so a
    // move, a press and a move all stay, in that order.
    const bool replaces = !events.empty() && events.back().kind == event.kind &&
                          (event.kind == ScreenEvent::kPointerMove || event.kind == ScreenEvent::kResized);
    if (replaces)
        events.pop_back();
    event.time = Milliseconds();
    events.push_back(std::move(event));
}

static int32_t ButtonOf(uint8_t button)
{
    return button == SDL_BUTTON_LEFT     ? VK_LBUTTON
           : button == SDL_BUTTON_RIGHT  ? VK_RBUTTON
           : button == SDL_BUTTON_MIDDLE ? VK_MBUTTON
                                         : 0;
}

void WindowedScreen::Take(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_QUIT:
        Add({.kind = ScreenEvent::kTerminated});
        break;
    case SDL_CLIPBOARDUPDATE:
        Add({.kind = ScreenEvent::kClipboardCame});
        break;
    case SDL_SYSWMEVENT:
        // HearOfMonitors filters out all other messages of this type.
        FitMonitor();
        break;
    case SDL_USEREVENT:
        if (event.user.code)
            Add({.kind = static_cast<ScreenEvent::Kind>(event.user.code)});
        wasWoken = true;
        break;
    case SDL_WINDOWEVENT:
        TakeWindowEvent(event.window);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        TakeKey(event.key);
        break;
    case SDL_TEXTINPUT:
        Add({.kind = ScreenEvent::kText, .text = event.text.text});
        break;
    case SDL_MOUSEMOTION:
        Add({.kind = ScreenEvent::kPointerMove, .point = ToPicture(event.motion.x, event.motion.y)});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (const int32_t button = ButtonOf(event.button.button))
            Add({.kind = event.type == SDL_MOUSEBUTTONDOWN ? ScreenEvent::kButtonDown : ScreenEvent::kButtonUp,
                 .point = ToPicture(event.button.x, event.button.y),
                 .button = button});
        break;
    case SDL_MOUSEWHEEL: {
        const PixelPoint point = ToPicture(event.wheel.mouseX, event.wheel.mouseY);
        if (event.wheel.y)
            Add({.kind = ScreenEvent::kWheel, .point = point, .steps = event.wheel.y});
        // Sideways steps change sign: SDL's 1 becomes -1.
        if (event.wheel.x)
            Add({.kind = ScreenEvent::kWheel, .point = point, .steps = -event.wheel.x, .isSideways = true});
        break;
    }
    case SDL_DROPFILE:
        // Files come one by one and are collected until the drop is complete; SDL leaves freeing
        // each name to the receiver.
        droppedFiles.push_back(event.drop.file);
        SDL_free(event.drop.file);
        break;
    case SDL_DROPTEXT:
        SDL_free(event.drop.file);
        break;
    case SDL_DROPCOMPLETE: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        if (!droppedFiles.empty())
            Add({.kind = ScreenEvent::kFilesDropped, .point = ToPicture(x, y), .files = std::move(droppedFiles)});
        droppedFiles.clear();
        break;
    }
    default:
        break;
    }
}

void WindowedScreen::TakeWindowEvent(const SDL_WindowEvent& event)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: // perhaps because the monitor has
        ChooseScale();
        TakeSize();
        break;
    case SDL_WINDOWEVENT_MOVED:
        ChooseScale();
        break;
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_EXPOSED:
        copiesAll = true;
        frame.Invalidate();
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        Add({.kind = ScreenEvent::kActivated});
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        Add({.kind = ScreenEvent::kDeactivated});
        break;
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
        isMinimized = false;
        TakeSizeState();
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        // isMaximized stays as it was, so that BringToFront can maximize the window again.
        isMinimized = true;
        Add({.kind = ScreenEvent::kMinimized});
        break;
    case SDL_WINDOWEVENT_CLOSE:
        Add({.kind = ScreenEvent::kClose});
        break;
    default:
        break;
    }
}
