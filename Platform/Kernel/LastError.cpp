/*
 * Keeps one error number per thread, so that threads don't overwrite each other's.
 */
#include "Platform/Kernel/LastError.h"

static thread_local uint32_t lastError = 0;

uint32_t GetLastError()
{
    return lastError;
}

void SetLastError(uint32_t error)
{
    lastError = error;
}
