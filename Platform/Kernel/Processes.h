#pragma once

#include <string>
#include <vector>

// Other programs of the desktop. All names and texts here are the desktop's own.

// Where a program is that goes by its name only; empty when it is not installed.
std::string FindProgram(const std::string& name);

// Starts a program, the first of `arguments`, in the background and without a shell; it outlives this one.
bool StartProgram(std::vector<std::string> arguments);
