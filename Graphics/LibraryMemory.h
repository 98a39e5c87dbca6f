#pragma once

#include "Graphics/Raster/Memory.h"

// Memory of the library's own, for what no client's record stands behind: tables, screen devices, iterators.
// Null when there is none.
void* LibAlloc(size_t size);
void* LibAllocCleared(size_t size); // takes no time for what is never used
void LibFree(void* block); // null is ignored

// The same as a memory record.
extern const PVXMemRecord kLibraryMemory;
