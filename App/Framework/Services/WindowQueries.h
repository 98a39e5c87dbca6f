#pragma once

#include "Platform/User/Windows/Windows.h"

#include <string>

// What the platform tells of a window, as values. They are empty or all zero when there is no such window.

PixelRect WindowRectOf(WindowHandle window); // on the screen
PixelRect ClientRectOf(WindowHandle window);
std::string TextOf(WindowHandle window);
std::string ClassNameOf(WindowHandle window);
bool IsOfClass(WindowHandle window, const char* className); // without regard to case
uint32_t StyleOf(WindowHandle window);
