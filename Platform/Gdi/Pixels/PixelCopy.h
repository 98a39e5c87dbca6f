#pragma once

#include "Platform/Gdi/ContextRecord.h"

// Copies pixels into a context.

// How source and target combine: the bits of the number say what the result is for 2 * source + target.
class RasterOperation {
public:
    explicit RasterOperation(uint32_t table)
        : always(Mask(table)),
          withTarget(Mask(table ^ table >> 1)),
          withSource(Mask(table ^ table >> 2)),
          withBoth(Mask(table ^ table >> 1 ^ table >> 2 ^ table >> 3))
    {
    }

    // The same for all patterns: there is no brush in a copy.
    static bool Exists(uint32_t table) { return table <= 0xFF && table >> 4 == (table & 15); }

    template<class Bits>
    Bits operator()(Bits source, Bits target) const
    {
        return static_cast<Bits>(always ^ (withTarget & target) ^ (withSource & source) ^ (withBoth & source & target));
    }
    // The source as it is.
    bool IsCopy() const { return !always && !withTarget && withSource && !withBoth; }

private:
    static uint32_t Mask(uint32_t table) { return table & 1 ? 0xFFFFFFFF : 0; }

    uint32_t always, withTarget, withSource, withBoth;
};

struct PixelCopy {
    PixelBlock source;
    PixelRect from, to; // pixels of source and target; turned around to mirror, and stretched when their sizes differ
    RasterOperation operation;
    uint32_t whiteColor; // from 32 bits to one, this source colour becomes 1 and all others 0
};

// What lies outside the source or the clip stays as it is. Source and target may overlap when nothing is stretched.
void CopyPixels(ContextRecord& target, const PixelCopy& copy);
