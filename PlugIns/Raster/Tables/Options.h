#pragma once

#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Library/Core/Status.h"

struct NiOptionRecord {
    const char* name = nullptr; // null ends a list
    void* value = nullptr;
    NiParamType type = PT_NONE;
};

// Stores the words name=value of `text`, which may be null. Words that name no option, or have no value, are ignored.
NiStatus NiParseOptions(const NiOptionRecord* options, const char* text);
NiStatus NiParseOption(const char* name, NiParamType type, void* value, const char* text);
