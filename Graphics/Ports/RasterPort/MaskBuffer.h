#pragma once

#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/RunArray.h"

#include <cstring>

// The size of a mask of either kind with these bounds, or -1 for one that no run array can hold. Rows are widened to
// whole words, as far as the device range goes.
int64_t SizeOfMask(PVXRect16& bounds, bool isAlpha);
// Writes the head of a mask into a block of that size, and clears its pixels.
void BeginMask(PVXRunArray& mask, const PVXRect16& bounds, bool isAlpha, int32_t size);
int32_t MaskRowBytes(const PVXRunArray& mask);

// A mask that lasts for one call; a small one needs no memory.
class MaskBuffer {
public:
    explicit MaskBuffer(const PVXMemRecord* memory) : memory(memory) {}
    MaskBuffer(const MaskBuffer&) = delete;
    ~MaskBuffer() { PVXDeletePtr(memory, block); }

    // A mask without pixels, or null when it is too large.
    PVXRunArray* Make(PVXRect16 bounds, bool isAlpha)
    {
        const int64_t size = SizeOfMask(bounds, isAlpha);
        void* place = builtIn;
        if (size > int64_t(sizeof builtIn))
            place = block = PVXNewPtr(memory, size_t(size));
        if (size < 0 || !place)
            return nullptr;
        auto* const mask = static_cast<PVXRunArray*>(place);
        BeginMask(*mask, bounds, isAlpha, int32_t(size));
        return mask;
    }

private:
    static constexpr size_t kBuiltInPixels = 800;

    const PVXMemRecord* memory;
    void* block = nullptr;
    alignas(PVXRunArray) uint8_t builtIn[sizeof(PVXRunArray) + kBuiltInPixels];
};
