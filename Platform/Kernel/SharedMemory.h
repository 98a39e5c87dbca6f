#pragma once

#include "Platform/Kernel/Files/Files.h"

// A section of memory that running instances of the program share under a name. It dies with its last handle.
constexpr uint32_t PAGE_READWRITE = 4;
// An existing one keeps its size, and the last error is ERROR_ALREADY_EXISTS. Null when it fails.
KernelHandle CreateFileMappingA(uint32_t protection, uint32_t size, const char* name);

constexpr uint32_t FILE_MAP_WRITE = 2, FILE_MAP_READ = 4;
// The whole section.
void* MapViewOfFile(KernelHandle section, uint32_t access);
size_t MappedViewSize(const void* view); // 0 for what is no view
bool UnmapViewOfFile(const void* view);
