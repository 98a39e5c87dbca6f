#pragma once

#include "Platform/User/Windows/Windows.h"

#include <functional>
#include <string>
#include <vector>

// Says something, or asks. `icon` is one of IDI_...; the last button is the harmless one, which Enter and Esc press.
// Answers the button's place in the list.
int32_t ShowMessage(WindowHandle owner, const std::string& title, const std::string& text, int32_t icon,
                    const std::vector<std::string>& buttons = {"OK"});

// Keeps the program alive while something else is at work. Returns true once `isDone` does; what takes longer than a
// moment is told, and can be cancelled.
bool AwaitOrCancel(const std::string& title, const std::string& text, const std::function<bool()>& isDone);
