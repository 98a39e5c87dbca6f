#pragma once

#include "Platform/User/MessageLoop.h"

#include <functional>

// Takes messages until `isDone`. What `take` answers true for is used up; the rest is translated and dispatched as in
// the program's own loop. False when the program is to end: the loop has left WM_QUIT for the loops around it.
bool RunModalLoop(const std::function<bool()>& isDone, const std::function<bool(const WindowMessage&)>& take);
