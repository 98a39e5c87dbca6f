#pragma once

#include <cstdint>

// In bytes. No figure goes beyond 4 GB - 1, so that a large machine under load still has enough.
struct MemoryStatus {
    uint32_t totalPhysical = 0;
    uint32_t availablePhysical = 0;
    uint32_t totalPageFile = 0; // memory and swap together
    uint32_t availablePageFile = 0;
};

// All zero when the system tells nothing.
MemoryStatus GlobalMemoryStatus();

// From the text of /proc/meminfo.
MemoryStatus ParseMemoryInfo(const char* text);

// Tests set the figures: `status` answers in the system's place; null gives it back.
void SetMemoryStatus(MemoryStatus (*status)());
