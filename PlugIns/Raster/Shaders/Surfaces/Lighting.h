#pragma once

#include "PlugIns/Raster/Shaders/Surfaces/Lanes.h"

#include <ranges>

// The terms that lit surfaces put together.

inline auto NiDirectLights(const NiShadeContext& context)
{
    return context.lights |
           std::views::filter([](const NiLightRecord& light) { return !(light.flags & RECORD_AMBIENT); });
}

NiColor NiAmbientSum(const NiShadeContext& context);

// Of all direct lights, each by the cosine at which it falls in.
NiBatchTriples NiDiffuseSums(const NiShadeContext& context, int count);

// In 256ths: 255 (1 - i / 4096) ^ 12.
constexpr int kNiHiLiteSize = 2048;
extern const std::array<uint8_t, kNiHiLiteSize> HiLiteTable;

// How a highlight fades as the reflection turns away from the light.
class NiHighlight {
public:
    explicit NiHighlight(float sharpness);

    // Turns cosines into strengths from 0 to 1. False when all are 0.
    bool LookUp(NiBatchFloats& cosines, int count) const;

private:
    float scale;
    float cutoff; // the cosine below which the table has only zeros
};
