#pragma once

#include "Graphics/Raster/Memory.h"

#include <algorithm>

// The caller's scratch slot as a place for arrays: it only grows, and keeps its contents when it does.
class ScratchBlock {
public:
    ScratchBlock(void*& slot, const PVXMemRecord* memory) : slot(slot), memory(memory), available(PVXPtrSize(slot)) {}

    bool Reserve(size_t size) { return size <= available || Grow(size); }
    template<class T>
    T* At(size_t offset) const
    {
        return static_cast<T*>(static_cast<void*>(static_cast<char*>(slot) + offset));
    }

private:
    static constexpr size_t kLeastSize = 8192;
    static constexpr size_t kMostSize = size_t(1) << 29; // more than a picture could show

    bool Grow(size_t size)
    {
        const size_t larger = std::clamp(size + size / 2, kLeastSize, kMostSize);
        if (size > kMostSize || !PVXResizePtr(memory, slot, larger))
            return false;
        available = larger;
        return true;
    }

    void*& slot;
    const PVXMemRecord* memory;
    size_t available;
};
