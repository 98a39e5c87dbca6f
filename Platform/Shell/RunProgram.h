#pragma once

#include <chrono>
#include <string>
#include <vector>

struct ProgramResult {
    bool succeeded = false;
    std::string output;
};

// Runs a program of the desktop without a shell and waits for it; one that takes longer than `patience` is ended. Its
// texts are in English.
ProgramResult RunProgram(std::vector<std::string> arguments, std::chrono::milliseconds patience);
