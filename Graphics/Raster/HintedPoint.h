#pragma once

#include "Graphics/Raster/Matrix.h"

#include <cstddef>

struct PVXHintTerm {
    uint32_t kind; // the low bits; the top bit makes the result so far the new anchor
    Fixed a, b, c;
};

// A point with corrections: 12 bytes, followed by `count` terms of 16 bytes.
struct PVXHintedPoint {
    PVXPoint base;
    int32_t count;

    const PVXHintTerm* Terms() const { return reinterpret_cast<const PVXHintTerm*>(this + 1); }
    size_t Size() const { return sizeof(PVXHintedPoint) + (count > 0 ? size_t(count) * sizeof(PVXHintTerm) : 0); }
};

// The base point plus its terms, in user space; with a matrix, mapped to the device and rounded to whole pixels.
// False when the mapped point leaves the 16.16 range (it is then the nearest inside).
bool ResolveHintedPoint(const PVXHintedPoint& hinted, PVXPoint& out, const PVXMatrix* matrix);
