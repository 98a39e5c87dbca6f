#pragma once

#include "Platform/User/Windows/Windows.h"

#include <vector>

// The controls of the same parent that belong together: from one with WS_GROUP up to the next such one.
std::vector<WindowHandle> GroupAround(WindowHandle control);

bool IsPushButton(WindowHandle control);
