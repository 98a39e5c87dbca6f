#pragma once

#include <chrono>
#include <stop_token>
#include <string>
#include <vector>

struct ProgramResult {
    bool succeeded = false;
    std::string output;
};

// Runs a program of the desktop without a shell and waits for it; one that takes longer than `patience`, or that is no
// longer wanted, is ended. Its texts are in English. On any thread.
ProgramResult RunProgram(std::vector<std::string> arguments, std::chrono::milliseconds patience,
                         const std::stop_token& stop = {});
