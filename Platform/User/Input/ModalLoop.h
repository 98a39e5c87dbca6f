#pragma once

#include "Platform/User/Input/MessageLoop.h"

#include <functional>

using MessageTest = std::function<bool(const WindowMessage&)>;

// Takes messages until `isDone`. What `take` answers true for is used up; the rest is translated and dispatched as in
// the program's own loop. False when the program is to end: the loop has left WM_QUIT for the loops around it.
// With `isForOthers` the loop ends at the first message that it answers true for, which stays in the queue.
bool RunModalLoop(const std::function<bool()>& isDone, const MessageTest& take, const MessageTest& isForOthers = {});
