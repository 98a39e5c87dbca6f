#pragma once

#include <cstdint>
#include <string>

class MainApplication;

enum class ProgramEnd {
    kOrdinary,
    kHandedOver, // to an instance that was running already
    kFailed,     // it could not start, and has said why in one line
};

// All that the program does, from its command line to its end.
ProgramEnd WinMain(MainApplication& program, const std::string& commandTail, int32_t showCommand);
