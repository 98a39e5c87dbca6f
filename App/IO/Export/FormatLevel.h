#pragma once

#include "App/IO/Export/PsOutput.h"

#include <string_view>

// What tells the levels of the artwork format apart. Texts are whole lines, each with its end.
struct FormatLevel {
    static const FormatLevel& Of(WriteMode mode);

    bool hasLayers; // and exact bounds, and says which format it has
    int prologResource;
    std::string_view suppliedProcsets;
    std::string_view includedProcsets; // in a plain file, in place of the prolog; empty when that has it too
    std::string_view initialization;
    std::string_view termination;
};

// How the fonts of a file are encoded anew: codes, each followed by the names of the glyphs from there on.
extern const std::string_view kReencodingVector;
