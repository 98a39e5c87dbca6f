#pragma once

#include "App/Geometry/IntRect.h"
#include "Platform/User/Windows/Windows.h"

// Moves the window's top left to that point of the screen; when it would be out of reach there, or x or y is 0, a
// little above the middle. A document's window is kept whole within the program, and made smaller when it is too large
// for that. Answers its new rectangle on the screen.
IntRect PlaceWindow(WindowHandle window, int32_t x, int32_t y);
