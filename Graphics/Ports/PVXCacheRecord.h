#pragma once

#include "Graphics/Raster/RunArray.h"

#include <cstdint>

constexpr uint32_t kPVXCacheKinds = 256;     // records of this kind or above are refused
constexpr int16_t kPVXCacheInPlace = -32768; // as x: the runs are used where they are

// The runs of a fill, a stroke or a clip as a client keeps them: this head, then a copy of the run array.
struct PVXCacheRecord {
    uint32_t kind; // 0
    int16_t x;     // the integer translation under which the runs were made
    int16_t y;

    PVXRunArray* Runs() { return reinterpret_cast<PVXRunArray*>(this + 1); }
    const PVXRunArray* Runs() const { return reinterpret_cast<const PVXRunArray*>(this + 1); }
};

// What PVXCurrentFillCache can be asked for.
enum PVXFillCacheOptions : uint32_t {
    kPVXCacheEvenOdd = 1,
    kPVXCacheClipped = 2,
};
