/*
 * Answers the resource calls from the tables that the modules hold in memory. A handle is the
 * address of an entry in such a table, so loading and freeing have nothing to do, and size and
 * bytes are read straight from the entry. A handle must not be used once its table is cleared or
 * read anew.
 */
#include "Platform/Kernel/Modules/Resources.h"

#include "Platform/Kernel/Modules/ModuleRecord.h"

#include <algorithm>
#include <cstring>
#include <limits>

ResourceHandle FindResourceA(ModuleHandle module, NameOrNumber name, NameOrNumber type)
{
    return ModuleOrProgram(module).resources.Find(type, name);
}

uint32_t SizeofResource(ModuleHandle, ResourceHandle resource)
{
    return resource ? static_cast<uint32_t>(resource->bytes.size()) : 0;
}

ResourceHandle LoadResource(ModuleHandle, ResourceHandle resource)
{
    return resource;
}

const void* LockResource(ResourceHandle resource)
{
    return resource && !resource->bytes.empty() ? resource->bytes.data() : nullptr;
}

void FreeResource(ResourceHandle)
{
}

size_t ResourceBytesFrom(const void* data)
{
    // Tables that do not hold the address answer 0, so the maximum is the answer of the one that
    // does.
    size_t size = ModuleOrProgram(nullptr).resources.BytesFrom(data);
    for (const ModuleRecord* module : LoadedModules())
        size = std::max(size, module->resources.BytesFrom(data));
    return size;
}

bool EnumResourceNamesA(ModuleHandle module, NameOrNumber type, ResourceNameProcedure procedure, LPARAM context)
{
    bool hasAny = false;
    const ResourceKey wanted(type);
    for (const ResourceEntry& entry : ModuleOrProgram(module).resources.Entries()) {
        if (entry.type != wanted)
            continue;
        hasAny = true;
        // The name may point into the entry's own text, so the procedure must copy it to keep it,
        // and must not cause the table to change during the walk.
        if (!procedure(module, type, entry.name.AsNameOrNumber(), context))
            return false;
    }
    return hasAny;
}

int32_t LoadStringA(ModuleHandle module, uint32_t number, char* buffer, int32_t size)
{
    if (size <= 0)
        return 0;
    buffer[0] = 0;
    // A key keeps only 16 bits of the number: without this check 65537 would find text 1.
    const bool canExist = number <= std::numeric_limits<uint16_t>::max();
    const ResourceHandle text = canExist ? FindResourceA(module, static_cast<int>(number), RT_STRING) : nullptr;
    if (!text)
        return 0;
    // One place is kept for the NUL: with a size of 10, a text of 20 bytes is cut to 9 and the
    // answer is 9.
    const size_t length = std::min<size_t>(text->bytes.size(), size - 1);
    std::memcpy(buffer, text->bytes.data(), length);
    buffer[length] = 0;
    return static_cast<int32_t>(length);
}
