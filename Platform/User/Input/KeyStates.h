#pragma once

#include "Platform/Screen/PlatformScreen.h"

#include <array>

// Which keys and buttons are down and which locks are on, at some moment.
struct KeyStates {
    std::array<bool, 256> down = {};
    uint8_t locks = 0;
    std::vector<ShortcutKey> shortcuts = {}; // of the last key that went down

    void Take(const ScreenEvent& event)
    {
        const bool isButton = event.kind == ScreenEvent::kButtonDown || event.kind == ScreenEvent::kButtonUp;
        if (!isButton && event.kind != ScreenEvent::kKeyDown && event.kind != ScreenEvent::kKeyUp)
            return;
        down[static_cast<uint8_t>(isButton ? event.button : event.key)] =
            event.kind == ScreenEvent::kKeyDown || event.kind == ScreenEvent::kButtonDown;
        if (!isButton)
            locks = event.locks;
        if (event.kind == ScreenEvent::kKeyDown)
            shortcuts = event.shortcuts;
    }
};

const KeyStates& KeysNow();
const KeyStates& KeysAtLastMessage();
