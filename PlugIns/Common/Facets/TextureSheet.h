#pragma once

#include "PlugIns/Common/Facets/ArtPicture.h"

#include <algorithm>
#include <bit>
#include <utility>

// A texture for all sizes at which it may be seen: a picture, and beside and above it versions of half its pixels, of a
// quarter and so on, of each across with each up. A surface at a slant is seen through one that is coarse in one
// direction only.
//
// A version is not merely the mean of the finer one: what is thin, a line or the stroke of a letter, stays at least one
// pixel wide and as dark as it was.
struct SheetAxis {
    static constexpr int32_t kVersions = 5;
    static constexpr int32_t kUnit = 1 << (kVersions - 1); // sides are its multiples

    struct Version {
        int32_t start, size;
    };

    static constexpr SheetAxis OfLength(int32_t length) { return {length / (2 * kUnit - 1) * kUnit}; }

    constexpr Version At(size_t number) const { return {2 * size - (2 * size >> number), size >> number}; }
    constexpr int32_t Length() const { return At(kVersions - 1).start + At(kVersions - 1).size; }

    // A finer and a coarser one, between whose pixels lies the size of one on the screen, if it does between any. That
    // is given as a part of the picture.
    std::pair<Version, Version> VersionsFor(float perPixel) const
    {
        const float pixels = std::min(static_cast<float>(kUnit - 1), perPixel * static_cast<float>(size));
        const size_t finer = std::bit_width(static_cast<uint32_t>(std::max(pixels, 1.f))) - 1;
        return {At(finer), At(finer + 1)};
    }

    int32_t size; // of the finest
};

// `sheet` has room for the lengths of both axes. It begins with the lowest row.
void DrawSheet(const ArtPicture& picture, ArtPicture::Pixel* sheet);
