#pragma once

#include "PlugIns/Common/HostSuites.h"

#include <limits>
#include <utility>

// An array of plain values in the host's memory, not filled. It must not outlive the call.
template<class Item = uint8_t>
class FormatBlock {
public:
    FormatBlock() = default;
    FormatBlock(const FormatBlock&) = delete;
    FormatBlock& operator=(const FormatBlock&) = delete;
    ~FormatBlock() { Free(); }

    // In place of what it had. The count may be any that a file claims.
    KVErr Allocate(uint64_t count, const char* debugName)
    {
        Free();
        if (count == 0)
            return kKVNoError;
        if (count > std::numeric_limits<int32_t>::max() / sizeof(Item))
            return KVErrOutOfMemory;
        void* block = nullptr;
        const KVErr error =
            Host<KVBlocksSuite>().AllocateBlock(static_cast<int32_t>(count * sizeof(Item)), debugName, &block);
        if (!error)
            items = {static_cast<Item*>(block), count};
        return error;
    }

    void Free()
    {
        if (!items.empty())
            Host<KVBlocksSuite>().FreeBlock(std::exchange(items, {}).data());
    }

    Item& operator[](std::size_t index) const { return items[index]; }
    std::span<Item> All() const { return items; }
    std::span<Item> First(std::size_t count) const { return items.first(count); }

private:
    std::span<Item> items;
};
