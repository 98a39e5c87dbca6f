#define SDL_MAIN_HANDLED
#include "Platform/Screen/KeyboardLayout.h"
#include "Platform/Screen/WindowedScreen.h"

#include <SDL.h>
#include <utility>

// Without NumLock, or with Shift, the keypad moves the caret.
static int32_t KeyOnKeypad(const KeyPlace& place, uint16_t held)
{
    return (held & KMOD_NUM) && !(held & KMOD_SHIFT) ? place.key : WithoutNumLock(place.key);
}

static uint8_t LocksOf(uint16_t held)
{
    return (held & KMOD_CAPS ? kCapsLock : 0) | (held & KMOD_NUM ? kNumLock : 0) |
           (held & KMOD_SCROLL ? kScrollLock : 0);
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
    const SDL_Scancode usage = event.keysym.scancode;
    const KeyPlace* const place = PlaceOfUsage(usage);
    if (!place)
        return;
    const KeyboardLayout layout(display);
    const uint16_t held = event.keysym.mod;
    const bool isDown = event.type == SDL_KEYDOWN, hasControl = held & KMOD_CTRL, hasAltGr = layout.HasAltGr();
    // Beside Ctrl, AltGr only chooses the sign of a key.
    if (usage == SDL_SCANCODE_RALT && hasAltGr)
        return ShowAltGr(isDown && !hasControl, LocksOf(held));
    if (hasControl)
        ShowAltGr(false, LocksOf(held));

    const bool isOnKeypad = usage >= SDL_SCANCODE_KP_DIVIDE && usage <= SDL_SCANCODE_KP_PERIOD;
    ScreenEvent key{.kind = isDown ? ScreenEvent::kKeyDown : ScreenEvent::kKeyUp,
                    .key = isOnKeypad ? KeyOnKeypad(*place, held) : layout.KeyAt(*place),
                    .scanCode = place->scanCode,
                    .isExtended = place->isExtended,
                    .locks = LocksOf(held)};
    if (isDown) {
        const KeyboardLayout::Modifiers modifiers = {(held & KMOD_SHIFT) != 0, hasAltGr && (held & KMOD_RALT)};
        key.text = SDL_IsTextInputActive() ? TakeTextOfKey() : layout.TextAt(*place, modifiers);
        if (hasControl) { // then it is no text
            key.text.clear();
            key.shortcuts = layout.ShortcutsAt(*place, modifiers);
        }
    }
    Add(std::move(key));
}

// To the program AltGr is left Ctrl and the extended right Alt.
void WindowedScreen::ShowAltGr(bool isDown, uint8_t locks)
{
    if (std::exchange(isAltGrDown, isDown) == isDown)
        return;
    for (const int32_t key : {VK_CONTROL, VK_MENU})
        Add({.kind = isDown ? ScreenEvent::kKeyDown : ScreenEvent::kKeyUp,
             .key = key,
             .scanCode = PlaceOfKey(key)->scanCode,
             .isExtended = key == VK_MENU,
             .locks = locks});
}

// Input methods get no keys while no text is expected: they would keep Space and the letters for themselves.
void WindowedScreen::SetTextPlace(const PixelRect* caret)
{
    if (!caret)
        return SDL_StopTextInput();
    const SDL_Rect rect = {caret->left * scale, caret->top * scale, caret->Width() * scale, caret->Height() * scale};
    SDL_SetTextInputRect(&rect);
    if (!SDL_IsTextInputActive())
        SDL_StartTextInput();
}
