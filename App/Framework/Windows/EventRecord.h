#pragma once

#include "Platform/Kernel/Parameters.h"

#include <cstdint>

enum EventKind : uint16_t {
    kEventMouseDown = 1,
    kEventKey = 8, // also the activation of a window
};

enum EventModifiers : uint16_t {
    kRightButtonDown = 0x20,
    kMiddleButtonDown = 0x40,
    kMouseEvent = 0x80, // set in every one
    kControlKey = 0x100,
    kShiftKey = 0x200,
    kAltKey = 0x800,
    kAuxiliaryKey = 0x1000,
    kSpaceKey = 0x2000, // this and the next only where cursors and temporary tools are asked for
    kZKey = 0x4000,     // without Ctrl
};
constexpr uint16_t kButtonModifiers = kRightButtonDown | kMiddleButtonDown | kMouseEvent;

// The characters as which keys without one arrive.
enum KeyCharacter : uint8_t {
    kHomeKey = 1,
    kEnterKey = 3, // of the keypad
    kEndKey = 4,
    kBackspaceKey = 8, // and Delete, except in an open text
    kTabKey = 9,
    kPageUpKey = 11,
    kPageDownKey = 12,
    kReturnKey = 13,
    kEscapeKey = 27,
    kLeftArrowKey = 28,
    kRightArrowKey = 29,
    kUpArrowKey = 30,
    kDownArrowKey = 31,
    kDeleteKey = 127,
};

// A press of the mouse or a typed key.
struct EventRecord {
    uint16_t what = 0;
    uint32_t message = 0; // the character of a key
    uint32_t when = 0;
    int32_t x = 0; // in the client area of the window that gets it
    int32_t y = 0;
    uint16_t modifiers = 0;
};

EventRecord MouseDownEvent(WPARAM keyState, LPARAM point); // from the parameters of a mouse message
uint16_t HeldModifierKeys();                               // Ctrl, Alt and Shift
uint16_t HeldToolKeys();                                   // those, Space and Z
