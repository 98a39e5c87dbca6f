#pragma once

#include "Platform/User/Windows/Windows.h"

// Runs while the user moves or sizes the window, with the mouse that is down or else with the arrow keys. `command` is
// that of WM_SYSCOMMAND; SC_SIZE has the side in its low bits: hit code - 9.
void MoveOrSize(WindowHandle window, uint32_t command);
