#include "PlugIns/Raster/Library/Core/Memory.h"

#include <algorithm>
#include <cinttypes>
#include <cstdlib>
#include <ctime>

namespace {

// Lies before every block, which stays as well aligned as the hook made it.
struct alignas(std::max_align_t) BlockHead {
    size_t size;
};

constexpr size_t kLargestBlock = PTRDIFF_MAX - sizeof(BlockHead);

NiMemoryHooks hooks = {std::malloc, std::realloc, std::free};
NiMemoryTotals totals;

BlockHead* HeadOf(void* block)
{
    return static_cast<BlockHead*>(block) - 1;
}

void* CountIn(void* memory, size_t size, size_t sizeBefore)
{
    if (!memory)
        return nullptr;
    totals.current += int64_t(size) - int64_t(sizeBefore);
    totals.peak = std::max(totals.peak, totals.current);
    return new (memory) BlockHead{size} + 1;
}

} // namespace

NiMemoryHooks NfSetMemoryHooks(const NiMemoryHooks& newHooks)
{
    return std::exchange(hooks, newHooks);
}

NiMemoryTotals& NiMemoryInUse()
{
    return totals;
}

void* NiAllocBytes(size_t size)
{
    return size <= kLargestBlock ? CountIn(hooks.allocate(sizeof(BlockHead) + size), size, 0) : nullptr;
}

void* NiReallocBytes(void* block, size_t size)
{
    if (!block || size > kLargestBlock)
        return nullptr;
    const size_t sizeBefore = HeadOf(block)->size;
    return CountIn(hooks.reallocate(HeadOf(block), sizeof(BlockHead) + size), size, sizeBefore);
}

void NiFreeBytes(void* block)
{
    if (!block)
        return;
    totals.current -= int64_t(HeadOf(block)->size);
    hooks.free(HeadOf(block));
}

void NiTimerReport(const char* label)
{
    if (!NiDebugLog)
        return;
    static const std::clock_t start = std::clock();
    std::fprintf(NiDebugLog, "%7.2f secs: %8" PRId64 " curr, %8" PRId64 " high%s%s\n",
                 double(std::clock() - start) / CLOCKS_PER_SEC, totals.current, totals.peak, label ? ",  " : "",
                 label ? label : "");
}

NiText NiCopyText(std::string_view text)
{
    NiText copy(static_cast<char*>(NiAllocBytes(text.size() + 1)));
    if (copy)
        *std::ranges::copy(text, copy.get()).out = '\0';
    return copy;
}
