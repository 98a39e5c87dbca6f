#define SDL_MAIN_HANDLED
#include "Platform/Screen/Keyboard.h"
#include "Platform/Screen/WindowedScreen.h"

#include <SDL.h>

PixelPoint WindowedScreen::ToPicture(int32_t x, int32_t y) const
{
    const auto scaled = [&](int32_t value) { return (value < 0 ? value - scale + 1 : value) / scale; };
    return {scaled(x), scaled(y)};
}

bool WindowedScreen::NextEvent(ScreenEvent& event)
{
    ShowFrame();
    UpdatePointer(kPointerPeriod);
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
    UpdatePointer(0);
    for (;;) {
        ShowFrame();
        TakeEvents();
        const uint32_t passed = Milliseconds() - start;
        if (!events.empty() || wasWoken || (milliseconds != kForever && passed >= milliseconds))
            break;
        const uint32_t left = milliseconds == kForever ? kForever : milliseconds - passed;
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
        Add({.kind = ScreenEvent::kSessionEnds});
        break;
    case SDL_USEREVENT:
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
        if (event.wheel.x)
            Add({.kind = ScreenEvent::kWheel, .point = point, .steps = -event.wheel.x, .isSideways = true});
        break;
    }
    case SDL_DROPFILE:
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
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        TakeSize();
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

// By what the key gives in the user's layout where that is a letter or a sign of the American keyboard, else by its
// place. Digits have theirs everywhere.
static int32_t KeyNumber(const SDL_Keysym& symbol, const KeyPlace& place)
{
    const bool isKeypad = symbol.scancode >= SDL_SCANCODE_KP_DIVIDE && symbol.scancode <= SDL_SCANCODE_KP_PERIOD;
    if (isKeypad) {
        const bool digits = (symbol.mod & KMOD_NUM) && !(symbol.mod & KMOD_SHIFT);
        return digits ? place.key : WithoutNumLock(place.key);
    }
    const bool isDigit = place.key >= '0' && place.key <= '9';
    if (isDigit || symbol.sym <= ' ' || symbol.sym > '~')
        return place.key;
    bool shifted = false;
    const KeyPlace* named = PlaceOfCharacter(static_cast<char>(symbol.sym), &shifted);
    return named && !shifted ? named->key : place.key;
}

static uint8_t LocksOf(uint16_t modifiers)
{
    return (modifiers & KMOD_CAPS ? kCapsLock : 0) | (modifiers & KMOD_NUM ? kNumLock : 0) |
           (modifiers & KMOD_SCROLL ? kScrollLock : 0);
}

// The text that the key just typed follows it at once.
static std::string TakeTextOfKey()
{
    SDL_Event next;
    if (SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) != 1 || next.type != SDL_TEXTINPUT)
        return "";
    SDL_PeepEvents(&next, 1, SDL_GETEVENT, SDL_TEXTINPUT, SDL_TEXTINPUT);
    return next.text.text;
}

void WindowedScreen::TakeKey(const SDL_KeyboardEvent& event)
{
    const KeyPlace* place = PlaceOfUsage(event.keysym.scancode);
    if (!place)
        return;
    ScreenEvent key{.kind = event.type == SDL_KEYDOWN ? ScreenEvent::kKeyDown : ScreenEvent::kKeyUp,
                    .key = KeyNumber(event.keysym, *place),
                    .scanCode = place->scanCode,
                    .isExtended = place->isExtended,
                    .locks = LocksOf(event.keysym.mod)};
    if (event.keysym.scancode == SDL_SCANCODE_RALT && IsAltGr()) {
        // To the program AltGr is left Ctrl and the extended right Alt.
        ScreenEvent control = key;
        control.key = VK_CONTROL;
        control.scanCode = PlaceOfKey(VK_CONTROL)->scanCode;
        control.isExtended = false;
        Add(control);
    }
    if (event.type == SDL_KEYDOWN)
        key.text = TakeTextOfKey();
    Add(std::move(key));
}
