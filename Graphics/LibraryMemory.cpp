/*
 * Wraps the C heap, once as plain functions and once as a memory record whose last argument is
 * ignored.
 */
#include "Graphics/LibraryMemory.h"

#include <cstdlib>

void* LibAlloc(size_t size)
{
    return std::malloc(size);
}

void* LibAllocCleared(size_t size)
{
    return std::calloc(1, size);
}

void LibFree(void* block)
{
    std::free(block);
}

const PVXMemRecord kLibraryMemory = {
    [](uint32_t size, void*) { return LibAlloc(size); },
    [](void* block, void*) { LibFree(block); },
    nullptr,
};
