#pragma once

#include <cstdint>

// The numbers that keys and buttons go by. Letters and digits have their character's number, 'A' to 'Z' and '0' to '9'.
constexpr int32_t VK_LBUTTON = 0x01, VK_RBUTTON = 0x02, VK_MBUTTON = 0x04;
constexpr int32_t VK_BACK = 0x08, VK_TAB = 0x09, VK_CLEAR = 0x0C, VK_RETURN = 0x0D;
constexpr int32_t VK_SHIFT = 0x10, VK_CONTROL = 0x11, VK_MENU = 0x12; // either of the two; VK_MENU is Alt
constexpr int32_t VK_PAUSE = 0x13, VK_CAPITAL = 0x14, VK_ESCAPE = 0x1B, VK_SPACE = 0x20;
constexpr int32_t VK_PRIOR = 0x21, VK_NEXT = 0x22, VK_END = 0x23,
                  VK_HOME = 0x24; // VK_PRIOR is PageUp, VK_NEXT PageDown
constexpr int32_t VK_LEFT = 0x25, VK_UP = 0x26, VK_RIGHT = 0x27, VK_DOWN = 0x28;
constexpr int32_t VK_SNAPSHOT = 0x2C, VK_INSERT = 0x2D, VK_DELETE = 0x2E, VK_HELP = 0x2F;
constexpr int32_t VK_APPS = 0x5D;                       // the menu key
constexpr int32_t VK_NUMPAD0 = 0x60, VK_NUMPAD9 = 0x69; // with NumLock on; without it they are the keys printed below
constexpr int32_t VK_MULTIPLY = 0x6A, VK_ADD = 0x6B, VK_SUBTRACT = 0x6D, VK_DECIMAL = 0x6E, VK_DIVIDE = 0x6F;
constexpr int32_t VK_F1 = 0x70, VK_F4 = 0x73, VK_F6 = 0x75, VK_F10 = 0x79, VK_F12 = 0x7B, VK_F24 = 0x87;
constexpr int32_t VK_NUMLOCK = 0x90, VK_SCROLL = 0x91;
// Keys of punctuation, by what they give on their own.
constexpr int32_t VK_OEM_SEMICOLON = 0xBA, VK_OEM_PLUS = 0xBB, VK_OEM_COMMA = 0xBC, VK_OEM_MINUS = 0xBD,
                  VK_OEM_PERIOD = 0xBE, VK_OEM_SLASH = 0xBF, VK_OEM_BACKQUOTE = 0xC0, VK_OEM_OPEN = 0xDB,
                  VK_OEM_BACKSLASH = 0xDC, VK_OEM_CLOSE = 0xDD, VK_OEM_QUOTE = 0xDE, VK_OEM_LESS = 0xE2,
                  VK_OEM_OTHER = 0xDF;
constexpr int32_t kKeyCount = 256;
