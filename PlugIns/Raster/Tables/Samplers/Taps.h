#pragma once

#include "PlugIns/Raster/Tables/Samplers/Texels.h"

#include <algorithm>
#include <cmath>

// The two texels that a coordinate lies between along one axis. Both are always inside the table.
struct NiTap {
    int32_t index, neighbour;
    float fraction; // the neighbour's share
};

// Where a coordinate on or beyond an edge is put.
constexpr float kNiLastS = 0.99999f;
constexpr float kNiFirstT = 0.00001f;

// Every float from here on is whole and even, and soon too large for an integer.
constexpr float kNiHugeCoordinate = 1 << 30;

inline bool NiIsFinite(const float* st)
{
    return std::isfinite(st[0]) && std::isfinite(st[1]);
}

inline float NiClampS(float s)
{
    return s >= 1 ? kNiLastS : std::max(s, 0.0f);
}

inline float NiClampT(float t, float lowest = 0)
{
    return t <= lowest ? kNiFirstT : std::min(t, 1.0f);
}

// `x` counts texels, from 0 to `size`.
inline NiTap NiEdgeTap(float x, int32_t size)
{
    const int32_t index = int32_t(x);
    if (index >= size - 1)
        return {size - 1, size - 1, 0};
    return {index, index + 1, x - float(index)};
}

// Any `x` at all. A whole negative one reaches its texel as the neighbour of the one before.
inline NiTap NiWrappedTap(float x, int32_t size)
{
    if (!(std::fabs(x) < kNiHugeCoordinate)) [[unlikely]]
        x = std::isfinite(x) ? std::fmod(x, float(size)) : 0;
    const int32_t whole = int32_t(x) - (x < 0);
    int32_t index = whole < 0 ? whole + size : whole; // which spares the tile before the first a division
    if (index < 0 || index >= size) {
        index %= size;
        index += index < 0 ? size : 0;
    }
    return {index, index == size - 1 ? 0 : index + 1, x - float(whole)};
}

inline NiTap NiMirroredTap(float x, int32_t size, bool oddTile)
{
    NiTap tap = NiWrappedTap(x, size);
    if (tap.neighbour == 0)
        tap = {tap.index, tap.index, 0};
    if (oddTile)
        tap = {size - 1 - tap.index, size - 1 - tap.neighbour, tap.fraction};
    return tap;
}

// The texels of a table, or of one of its levels.
template<class Texels>
struct NiTexelGrid {
    const uint8_t* Texel(int32_t column, int32_t row) const
    {
        return first + (size_t(row) * width + column) * Texels::kBytes;
    }

    NiChannels At(int32_t column, int32_t row) const { return Texels::Load(Texel(column, row)); }

    NiChannels InRow(NiTap across, int32_t row) const
    {
        return NiMix(At(across.index, row), At(across.neighbour, row), across.fraction);
    }

    // Artwork is of one colour almost everywhere, and there nothing needs blending.
    NiChannels Bilinear(NiTap across, NiTap down) const
    {
        const uint8_t* const texel = Texel(across.index, down.index);
        const auto isSame = [&](int32_t column, int32_t row) {
            return std::memcmp(texel, Texel(column, row), Texels::kBytes) == 0;
        };
        if (isSame(across.neighbour, down.neighbour) && isSame(across.neighbour, down.index) &&
            isSame(across.index, down.neighbour))
            return Texels::Load(texel);
        return NiMix(InRow(across, down.index), InRow(across, down.neighbour), down.fraction);
    }

    const uint8_t* first;
    int32_t width, height;
};
