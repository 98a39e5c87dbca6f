#pragma once

#include "Platform/Screen/Keys.h"

#include <span>

// A key of the PC keyboard with the American layout.
struct KeyPlace {
    uint8_t usage; // as USB keyboards number it
    uint8_t scanCode;
    bool isExtended;
    int32_t key;         // Keys.h; keypad digits as with NumLock on
    char plain, shifted; // 0 for none
};

std::span<const KeyPlace> AllKeyPlaces();
bool IsPrinting(const KeyPlace& place); // letters, digits and signs, but for those of the keypad

// Null when there is no such key.
const KeyPlace* PlaceOfUsage(int32_t usage);
const KeyPlace* PlaceOfKey(int32_t key); // the left or the main one where there are two
const KeyPlace* PlaceOfCharacter(char character, bool* shifted);

// What a keypad digit or point is without NumLock: VK_NUMPAD8 is VK_UP. Other keys stay.
int32_t WithoutNumLock(int32_t key);
