#pragma once

#include "Platform/User/Windows/Windows.h"

struct Hit {
    WindowHandle window = nullptr; // the innermost one that takes the mouse
    int32_t code = HTNOWHERE;
    bool isDisabled = false; // there is a window, but it is disabled
};
Hit HitTest(PixelPoint point); // on the screen
