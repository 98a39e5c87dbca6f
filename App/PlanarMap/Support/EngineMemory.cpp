/*
 * Recycles small blocks between free1 and malloc1 and counts what is allocated. A request first
 * has to pass the limit, then takes a kept block of its exact size or goes to the host; if the
 * host answers null, a flush empties the lists and the host is asked once more. realloc1 goes to
 * the host for a block that exists already. The lists, the hook and the counters are shared
 * without a lock, so calls must not overlap.
 */
#include "App/PlanarMap/Support/EngineMemory.h"

#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/System/Allocation.h"
#include "App/System/Poison.h"

#include <algorithm>

int64_t alloc1s = 0;
int64_t alloc1smax = 0;

namespace {

constexpr std::size_t kSmallest = 4; // what callers may ask for
constexpr std::size_t kListed = 256; // sizes below this one have a list

struct KeptBlock {
    KeptBlock* next;
};

KeptBlock* kept[kListed];
void (*purgeHook)() = nullptr;

// Every block can hold the link of its list.
std::size_t HostSize(std::size_t n)
{
    return std::max(n, sizeof(KeptBlock));
}

// While a block is kept, a sanitized build reports whoever still uses it.
void Keep(void* p, std::size_t n)
{
    // The list goes by the size asked for, not the host's: with 8-byte pointers, blocks of 4 and
    // of 8 bytes both take 8 from the host but wait apart. A wrong n in free1 would hand the block
    // to requests it may not fit.
    kept[n] = new (p) KeptBlock{kept[n]};
    PoisonMemory(kept[n] + 1, HostSize(n) - sizeof(KeptBlock));
}

void* TakeKept(std::size_t n)
{
    KeptBlock* block = kept[n];
    kept[n] = block->next;
    UnpoisonMemory(block, HostSize(n));
    return block;
}

template<class Request>
void* AskHostTwice(Request&& request)
{
    if (void* p = request())
        return p;
    alloc1flush();
    return request();
}

bool MayAllocate()
{
    return !alloc1smax || alloc1s < alloc1smax;
}

} // namespace

void* malloc1(std::size_t n)
{
    ENGINE_CHECK_TEXT("malloc1", "n >= sizeof(void*)", n >= kSmallest);
    if (!MayAllocate())
        raise1(kEngineExhausted, ENGINE_MESSAGE("malloc1", "!alloc1smax || alloc1s < alloc1smax"));
    void* p = n < kListed && kept[n] ? TakeKept(n) : AskHostTwice([n] { return PlanarMapAlloc(HostSize(n)); });
    if (!p)
        raise1(kEngineExhausted, ENGINE_MESSAGE("malloc1", "p"));
    ++alloc1s;
    return p;
}

void* realloc1(void* p, std::size_t m, std::size_t n)
{
    ENGINE_CHECK_TEXT("realloc1", "((!p && m == 0) || (p && m >= sizeof(void*))) && n >= sizeof(void*)",
                      (p ? m >= kSmallest : m == 0) && n >= kSmallest);
    if (!p)
        return malloc1(n);
    if (!MayAllocate())
        raise1(kEngineExhausted, ENGINE_MESSAGE("realloc1", "!alloc1smax || alloc1s < alloc1smax"));
    void* q = AskHostTwice([p, n] { return PlanarMapRealloc(p, HostSize(n)); });
    if (!q)
        raise1(kEngineExhausted, ENGINE_MESSAGE("realloc1", "q"));
    ++alloc1s;
    return q;
}

void free1(void* p, std::size_t n)
{
    ENGINE_CHECK_TEXT("free1", "p && n >= sizeof(void*)", p && n >= kSmallest);
    if (n < kListed)
        Keep(p, n);
    else
        PlanarMapFree(p);
}

void alloc1flush()
{
    if (purgeHook)
        purgeHook();
    // This comes after the hook, so that small blocks it frees go back as well.
    for (std::size_t n = kSmallest; n < kListed; ++n)
        while (kept[n])
            PlanarMapFree(TakeKept(n));
}

void alloc1init(void (*purge)())
{
    // Cleared first, so that flushing the blocks of an earlier run does not call that run's hook.
    purgeHook = nullptr;
    alloc1flush();
    alloc1s = 0;
    alloc1smax = 0;
    purgeHook = purge;
}
