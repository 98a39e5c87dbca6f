#pragma once

#include <cstddef>

// In a sanitized build, touching poisoned memory ends the program with a report.
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>

inline void PoisonMemory(const void* from, std::size_t size)
{
    __asan_poison_memory_region(from, size);
}
inline void UnpoisonMemory(const void* from, std::size_t size)
{
    __asan_unpoison_memory_region(from, size);
}
#else
inline void PoisonMemory(const void*, std::size_t)
{
}
inline void UnpoisonMemory(const void*, std::size_t)
{
}
#endif
