#pragma once

#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Kernel/Modules/Resources.h"

#include <optional>

// A reader at the start of the module's data of that number, when it has any.
inline std::optional<RecordReader> ReadDataResource(ModuleHandle module, int id)
{
    const ResourceHandle resource = FindResourceA(module, id, RT_RCDATA);
    if (!resource)
        return std::nullopt;
    return RecordReader(LockResource(LoadResource(module, resource)), SizeofResource(module, resource));
}
