#pragma once

#include "Platform/User/Windows/Windows.h"

constexpr LPARAM kKeyWasDown = 1 << 30; // of a key message: the key repeats

// The character as which a key without one reaches a view (KeyCharacter), or 0. `eat` becomes false for the keys that
// move the caret, which others want to see too. With `digits` every key has a character.
uint8_t TranslateKey(uint32_t virtualKey, LPARAM lParam, bool& eat, bool digits);
uint8_t TranslateEnterKey(uint32_t character, LPARAM lParam); // tells the keypad's Enter from Return

// AltGr arrives as Ctrl and Alt, but is neither. It counts as down from then on, until the message loop sees it go up.
bool IsAltGrKey(uint32_t virtualKey, LPARAM lParam);
inline bool AltGrDown = false;

bool IsEditControl(WindowHandle window);

char ReadDecimalSeparator();
inline char DecimalSeparator = '.'; // the user's; read at the start
