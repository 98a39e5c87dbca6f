#pragma once

#include "Platform/Kernel/Files/Files.h"

// Waits until no other instance of the program holds the mutex of that name. It is held until CloseHandle, or until this
// instance ends, however that happens. Null when it fails.
KernelHandle TakeMutex(const char* name);
