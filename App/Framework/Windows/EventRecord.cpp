/*
 * Turns the state of buttons and keys into EventModifiers bits, taken from the mouse message where
 * it carries them and from WasKeyDown otherwise.
 */
#include "App/Framework/Windows/EventRecord.h"

#include "App/Framework/Services/Input.h"
#include "Platform/User/User.h"

static uint16_t If(bool isTrue, EventModifiers modifier)
{
    return isTrue ? modifier : 0;
}

EventRecord MouseDownEvent(WPARAM keyState, LPARAM point)
{
    EventRecord event{.what = kEventMouseDown, .x = LowHalf(point), .y = HighHalf(point)};
    // A mouse message has no bit for Alt, so that key alone is asked of the keyboard.
    event.modifiers = kMouseEvent | If(keyState & MK_CONTROL, kControlKey) | If(keyState & MK_SHIFT, kShiftKey) |
                      If(keyState & MK_MBUTTON, kMiddleButtonDown) | If(keyState & MK_RBUTTON, kRightButtonDown) |
                      If(WasKeyDown(VK_MENU), kAltKey);
    return event;
}

// Either Ctrl, Alt or Shift key counts, left or right.
uint16_t HeldModifierKeys()
{
    return If(WasKeyDown(VK_CONTROL), kControlKey) | If(WasKeyDown(VK_MENU), kAltKey) |
           If(WasKeyDown(VK_SHIFT), kShiftKey);
}

uint16_t HeldToolKeys()
{
    return HeldModifierKeys() | If(WasKeyDown(VK_SPACE), kSpaceKey) |
           If(WasKeyDown('Z') && !WasKeyDown(VK_CONTROL), kZKey);
}
