#pragma once

#include "Platform/User/Windows/Windows.h"

#include <string>

// Asks for one line of text; empty when it was cancelled.
std::string AskForName(WindowHandle owner, const std::string& title, const std::string& label,
                       const std::string& proposed);
