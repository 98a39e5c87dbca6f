/*
 * Gates heap requests by the state of system memory. Requested sizes add up until they pass a
 * threshold; only then is the system queried, and a low answer makes EnsureMemory run the purge
 * procedure and ask again.
 */
#include "App/System/LowMemory.h"

#include "App/System/Allocation.h"
#include "Platform/Kernel/MemoryStatus.h"

#include <algorithm>
#include <cstdint>
#include <malloc.h>

constexpr std::size_t kBytesBetweenQueries = 1024000;
constexpr uint32_t kHighLoad = 80;                  // percent of the physical memory
constexpr uint32_t kScarcePageFile = 30;            // percent that is left
constexpr uint32_t kLeastScarcePageFile = 30720000; // bytes

static std::size_t requestedSinceQuery = 0;
static int (*purgeProcedure)() = nullptr;

static bool IsLow(const MemoryStatus& memory)
{
    const uint32_t physicalPercent = memory.totalPhysical / 100;
    if (physicalPercent == 0)
        return false; // the system tells nothing
    const int64_t load = 100 - static_cast<int64_t>(memory.availablePhysical / physicalPercent);
    // Dividing first keeps the product within 32 bits. Of a 100,000,000-byte page file 30 percent
    // is 30,000,000, so the floor of 30,720,000 decides.
    const uint32_t scarce = std::max(memory.totalPageFile / 100 * kScarcePageFile, kLeastScarcePageFile);
    return load > kHighLoad && memory.availablePageFile < scarce;
}

int IsMemoryLow(std::size_t size)
{
    requestedSinceQuery += size;
    if (requestedSinceQuery <= kBytesBetweenQueries)
        return 0;
    requestedSinceQuery = 0;
    if (!IsLow(GlobalMemoryStatus()))
        return 0;
    ReturnFreeMemory(); // which may be all that is lacking
    return IsLow(GlobalMemoryStatus());
}

void ReturnFreeMemory()
{
    malloc_trim(0);
}

int EnsureMemory(std::size_t size)
{
    // Each query sets the count back to 0, so after a purge a request of at most 1,024,000 bytes
    // passes without another query.
    while (IsMemoryLow(size))
        if (!PurgeMemoryStep(size))
            return 0;
    return 1;
}

int PurgeMemoryStep(std::size_t)
{
    return purgeProcedure ? purgeProcedure() : 0;
}

void SetPurgeProcedure(int (*purge)())
{
    purgeProcedure = purge;
}
