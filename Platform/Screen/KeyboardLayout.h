#pragma once

#include "Platform/Screen/Keyboard.h"
#include "Platform/Screen/PlatformScreen.h"

typedef struct _XDisplay Display;

// The user's keyboard at this moment. Several layouts may be installed; one of them is switched on.
class KeyboardLayout {
public:
    // That are held beside a key.
    struct Modifiers {
        bool hasShift = false, hasAltGr = false;
    };

    explicit KeyboardLayout(Display* display);

    bool HasAltGr() const; // the right Alt is one
    // By the letter or sign that the key gives where the American keyboard has a key for it, else by its place. Digits
    // have theirs everywhere.
    int32_t KeyAt(const KeyPlace& place) const;
    // What a press with Ctrl stands for, as in ScreenEvent.
    std::vector<ShortcutKey> ShortcutsAt(const KeyPlace& place, const Modifiers& held) const;
    // What the key types on its own, without dead keys and input methods; UTF-8.
    std::string TextAt(const KeyPlace& place, const Modifiers& held) const;

private:
    uint32_t StateOf(const Modifiers& held) const;
    char32_t CharacterAt(const KeyPlace& place, uint32_t layout, uint32_t state) const;
    char SignAt(const KeyPlace& place, const Modifiers& held) const;
    bool HasSign(char sign) const;

    Display* const display;
    uint32_t current = 0; // of the layouts
    uint32_t locks = 0;   // that are on, as modifiers of the display; and AltGr as one
    uint32_t altGr = 0;
};
