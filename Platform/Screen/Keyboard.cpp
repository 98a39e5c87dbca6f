/*
 * Keeps one constant table of keys and answers questions about them by searching it from the top.
 * Several keys share a code or a character, so the order of the rows decides which is found.
 * Results point into the static table and stay valid; a search without a match gives null.
 */
#include "Platform/Screen/Keyboard.h"

#include <algorithm>
#include <iterator>

// Main keys stand above the keypad's and left ones above right ones, and have to stay so:
// VK_RETURN is found at usage 40 and not at 88, '1' at 30 and not at 89. Scan codes repeat as
// well, and isExtended tells the keys apart: 0x37 is VK_MULTIPLY, but extended it is VK_SNAPSHOT.
// Only 0x2B is on two rows with the same flag.
static constexpr KeyPlace kPlaces[] = {
    {4, 0x1E, false, 'A', 'a', 'A'},
    {5, 0x30, false, 'B', 'b', 'B'},
    {6, 0x2E, false, 'C', 'c', 'C'},
    {7, 0x20, false, 'D', 'd', 'D'},
    {8, 0x12, false, 'E', 'e', 'E'},
    {9, 0x21, false, 'F', 'f', 'F'},
    {10, 0x22, false, 'G', 'g', 'G'},
    {11, 0x23, false, 'H', 'h', 'H'},
    {12, 0x17, false, 'I', 'i', 'I'},
    {13, 0x24, false, 'J', 'j', 'J'},
    {14, 0x25, false, 'K', 'k', 'K'},
    {15, 0x26, false, 'L', 'l', 'L'},
    {16, 0x32, false, 'M', 'm', 'M'},
    {17, 0x31, false, 'N', 'n', 'N'},
    {18, 0x18, false, 'O', 'o', 'O'},
    {19, 0x19, false, 'P', 'p', 'P'},
    {20, 0x10, false, 'Q', 'q', 'Q'},
    {21, 0x13, false, 'R', 'r', 'R'},
    {22, 0x1F, false, 'S', 's', 'S'},
    {23, 0x14, false, 'T', 't', 'T'},
    {24, 0x16, false, 'U', 'u', 'U'},
    {25, 0x2F, false, 'V', 'v', 'V'},
    {26, 0x11, false, 'W', 'w', 'W'},
    {27, 0x2D, false, 'X', 'x', 'X'},
    {28, 0x15, false, 'Y', 'y', 'Y'},
    {29, 0x2C, false, 'Z', 'z', 'Z'},
    {30, 0x02, false, '1', '1', '!'},
    {31, 0x03, false, '2', '2', '@'},
    {32, 0x04, false, '3', '3', '#'},
    {33, 0x05, false, '4', '4', '$'},
    {34, 0x06, false, '5', '5', '%'},
    {35, 0x07, false, '6', '6', '^'},
    {36, 0x08, false, '7', '7', '&'},
    {37, 0x09, false, '8', '8', '*'},
    {38, 0x0A, false, '9', '9', '('},
    {39, 0x0B, false, '0', '0', ')'},
    {40, 0x1C, false, VK_RETURN, 0, 0},
    {41, 0x01, false, VK_ESCAPE, 0, 0},
    {42, 0x0E, false, VK_BACK, 0, 0},
    {43, 0x0F, false, VK_TAB, 0, 0},
    {44, 0x39, false, VK_SPACE, ' ', ' '},
    {45, 0x0C, false, VK_OEM_MINUS, '-', '_'},
    {46, 0x0D, false, VK_OEM_PLUS, '=', '+'},
    {47, 0x1A, false, VK_OEM_OPEN, '[', '{'},
    {48, 0x1B, false, VK_OEM_CLOSE, ']', '}'},
    {49, 0x2B, false, VK_OEM_BACKSLASH, '\\', '|'},
    {50, 0x2B, false, VK_OEM_OTHER, 0, 0},
    {51, 0x27, false, VK_OEM_SEMICOLON, ';', ':'},
    {52, 0x28, false, VK_OEM_QUOTE, '\'', '"'},
    {53, 0x29, false, VK_OEM_BACKQUOTE, '`', '~'},
    {54, 0x33, false, VK_OEM_COMMA, ',', '<'},
    {55, 0x34, false, VK_OEM_PERIOD, '.', '>'},
    {56, 0x35, false, VK_OEM_SLASH, '/', '?'},
    {57, 0x3A, false, VK_CAPITAL, 0, 0},
    {58, 0x3B, false, VK_F1, 0, 0},
    {59, 0x3C, false, VK_F1 + 1, 0, 0},
    {60, 0x3D, false, VK_F1 + 2, 0, 0},
    {61, 0x3E, false, VK_F4, 0, 0},
    {62, 0x3F, false, VK_F1 + 4, 0, 0},
    {63, 0x40, false, VK_F6, 0, 0},
    {64, 0x41, false, VK_F1 + 6, 0, 0},
    {65, 0x42, false, VK_F1 + 7, 0, 0},
    {66, 0x43, false, VK_F1 + 8, 0, 0},
    {67, 0x44, false, VK_F10, 0, 0},
    {68, 0x57, false, VK_F1 + 10, 0, 0},
    {69, 0x58, false, VK_F12, 0, 0},
    {70, 0x37, true, VK_SNAPSHOT, 0, 0},
    {71, 0x46, false, VK_SCROLL, 0, 0},
    {72, 0x45, false, VK_PAUSE, 0, 0},
    {73, 0x52, true, VK_INSERT, 0, 0},
    {74, 0x47, true, VK_HOME, 0, 0},
    {75, 0x49, true, VK_PRIOR, 0, 0},
    {76, 0x53, true, VK_DELETE, 0, 0},
    {77, 0x4F, true, VK_END, 0, 0},
    {78, 0x51, true, VK_NEXT, 0, 0},
    {79, 0x4D, true, VK_RIGHT, 0, 0},
    {80, 0x4B, true, VK_LEFT, 0, 0},
    {81, 0x50, true, VK_DOWN, 0, 0},
    {82, 0x48, true, VK_UP, 0, 0},
    {83, 0x45, true, VK_NUMLOCK, 0, 0},
    {84, 0x35, true, VK_DIVIDE, '/', '/'},
    {85, 0x37, false, VK_MULTIPLY, '*', '*'},
    {86, 0x4A, false, VK_SUBTRACT, '-', '-'},
    {87, 0x4E, false, VK_ADD, '+', '+'},
    {88, 0x1C, true, VK_RETURN, 0, 0},
    {89, 0x4F, false, VK_NUMPAD0 + 1, '1', 0},
    {90, 0x50, false, VK_NUMPAD0 + 2, '2', 0},
    {91, 0x51, false, VK_NUMPAD0 + 3, '3', 0},
    {92, 0x4B, false, VK_NUMPAD0 + 4, '4', 0},
    {93, 0x4C, false, VK_NUMPAD0 + 5, '5', 0},
    {94, 0x4D, false, VK_NUMPAD0 + 6, '6', 0},
    {95, 0x47, false, VK_NUMPAD0 + 7, '7', 0},
    {96, 0x48, false, VK_NUMPAD0 + 8, '8', 0},
    {97, 0x49, false, VK_NUMPAD9, '9', 0},
    {98, 0x52, false, VK_NUMPAD0, '0', 0},
    {99, 0x53, false, VK_DECIMAL, '.', 0},
    {100, 0x56, false, VK_OEM_LESS, 0, 0},
    {101, 0x5D, true, VK_APPS, 0, 0},
    {224, 0x1D, false, VK_CONTROL, 0, 0},
    {225, 0x2A, false, VK_SHIFT, 0, 0},
    {226, 0x38, false, VK_MENU, 0, 0},
    {228, 0x1D, true, VK_CONTROL, 0, 0},
    {229, 0x36, false, VK_SHIFT, 0, 0},
    {230, 0x38, true, VK_MENU, 0, 0},
};

std::span<const KeyPlace> AllKeyPlaces()
{
    return kPlaces;
}

bool IsPrinting(const KeyPlace& place)
{
    // Judged by the key code, since rows of the keypad have characters too. Letters and digits
    // have the codes of their ASCII characters; for the signs, the test relies on their codes
    // starting at VK_OEM_SEMICOLON.
    return (place.key >= '0' && place.key <= 'Z') || place.key >= VK_OEM_SEMICOLON;
}

template<class Test>
static const KeyPlace* FindPlace(Test test)
{
    const KeyPlace* place = std::find_if(std::begin(kPlaces), std::end(kPlaces), test);
    return place == std::end(kPlaces) ? nullptr : place;
}

const KeyPlace* PlaceOfUsage(int32_t usage)
{
    // The table's byte is widened for the comparison, so a usage beyond 255 finds nothing instead
    // of being cut to a wrong key.
    return FindPlace([&](const KeyPlace& place) { return place.usage == usage; });
}

const KeyPlace* PlaceOfKey(int32_t key)
{
    // VK_SHIFT gives usage 225; the right one, 229, is reached by its usage instead.
    return FindPlace([&](const KeyPlace& place) { return place.key == key; });
}

// '!' gives the key of '1' with `*shifted` true, and '1' the same key with false. '+' is found as
// the shifted '=' of the main keys, which stand before VK_ADD. Without a match, `*shifted` is
// false.
const KeyPlace* PlaceOfCharacter(char character, bool* shifted)
{
    // A character of 0 has to be refused, or it would match the first row without characters, that
    // of VK_RETURN.
    const KeyPlace* place =
        FindPlace([&](const KeyPlace& p) { return character && (p.plain == character || p.shifted == character); });
    *shifted = place && place->plain != character;
    return place;
}

int32_t WithoutNumLock(int32_t key)
{
    // Indexed by the digit, for which the keypad's codes must be consecutive: VK_NUMPAD0 + 7 gives
    // entry 7, VK_HOME. The 5 has no direction and becomes VK_CLEAR.
    static constexpr int32_t kDigits[] = {VK_INSERT, VK_END,   VK_DOWN, VK_NEXT, VK_LEFT,
                                          VK_CLEAR,  VK_RIGHT, VK_HOME, VK_UP,   VK_PRIOR};
    if (key >= VK_NUMPAD0 && key <= VK_NUMPAD9)
        return kDigits[key - VK_NUMPAD0];
    return key == VK_DECIMAL ? VK_DELETE : key;
}
