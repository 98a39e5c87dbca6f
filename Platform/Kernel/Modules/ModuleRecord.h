#pragma once

#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/Kernel/Modules/ResourceTable.h"

struct ModuleRecord {
    std::string realPath;
    void* code = nullptr; // null when it is only read for its resources
    ResourceTable resources;
    bool isFreed = false;
};

// The program itself for null.
ModuleRecord& ModuleOrProgram(ModuleHandle module);
const std::vector<ModuleRecord*>& LoadedModules(); // without the program
