#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"

#include <cstring>

// Red, green, blue and opacity in one register, for the sums of the filters.
using NiColorLanes = float __attribute__((vector_size(sizeof(NiColor)), aligned(alignof(NiColor))));
enum NiLane { kNiRed, kNiGreen, kNiBlue, kNiAlpha };

inline NiColorLanes NiLanesOf(const NiColor& color)
{
    return NiColorLanes{color.r, color.g, color.b, color.a};
}

// True if a comparison of colours holds in every lane.
template<class Comparison>
bool NiAll(Comparison lanes)
{
    uint64_t halves[2];
    std::memcpy(halves, &lanes, sizeof halves);
    return (halves[0] & halves[1]) == ~uint64_t(0);
}

inline bool NiIsBlank(NiColorLanes color)
{
    return NiAll(color == 0);
}

// Within 0 and 1; what is no number becomes 0.
inline NiColorLanes NiSaturate(NiColorLanes color)
{
    color = color > 0 ? color : 0;
    return color < 1 ? color : 1;
}

constexpr int kNiFullByte = 255;

// Truncates values from 0 to 255.
inline NiPixel NiPixelOf(NiColorLanes bytes)
{
    using Integers = int __attribute__((vector_size(sizeof(NiColorLanes))));
    const Integers whole = __builtin_convertvector(bytes, Integers);
    return {uint8_t(whole[kNiRed]), uint8_t(whole[kNiGreen]), uint8_t(whole[kNiBlue]), uint8_t(whole[kNiAlpha])};
}

// Null if the application wants no pixels.
inline NiPixel* NiRowBufferOf(const RasterOutputDesc& output)
{
    return output.rows ? *output.rows : nullptr;
}

// What `top`, which is premultiplied, shows over `pixel`.
inline NiPixel NiPixelOver(NiPixel top, NiPixel pixel)
{
    const auto over = [&](int own, int old) {
        const int sum = own + (old * (kNiFullByte + 1 - top.a) >> 8);
        return uint8_t(sum < kNiFullByte ? sum : kNiFullByte);
    };
    return top.a == kNiFullByte
               ? top
               : NiPixel{over(top.r, pixel.r), over(top.g, pixel.g), over(top.b, pixel.b), over(top.a, pixel.a)};
}

// Lays a premultiplied colour over `count` pixels.
inline void NiOutputRun(NiPixel* pixels, NiColorLanes color, int count)
{
    const NiPixel top = NiPixelOf(NiSaturate(color) * kNiFullByte);
    for (NiPixel* pixel = pixels; pixel < pixels + count; ++pixel)
        *pixel = NiPixelOver(top, *pixel);
}
