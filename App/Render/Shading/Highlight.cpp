#include "App/Render/Shading/Highlight.h"

#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int32_t kTightest = 100;
constexpr int32_t kWidestWithoutEdge = 8; // up to this size a highlight reaches all around
constexpr int32_t kFalloffSteps = 2048;
constexpr double kFixedOne = 65536; // the curves are kept to sixteen bits

// The cosine at which a highlight ends.
float Threshold(int32_t size)
{
    constexpr double kOfTightest = 55829;
    if (size <= kWidestWithoutEdge)
        return 0;
    const double fixed = size == kTightest
                             ? kOfTightest
                             : std::trunc(kFixedOne * (size - kWidestWithoutEdge) / (size + kWidestWithoutEdge));
    return static_cast<float>(fixed / kFixedOne);
}

// Stretches the cosines from 1 down to the threshold over the steps of the falloff.
double Scale(int32_t size)
{
    return (kFalloffSteps - 1) * 0.5 * (size + kWidestWithoutEdge) / kWidestWithoutEdge;
}

std::array<float, kFalloffSteps> MakeFalloff()
{
    constexpr double kExponent = 12;
    std::array<float, kFalloffSteps> falloff;
    for (int32_t step = 0; step < kFalloffSteps; step++) {
        const double fixed = std::trunc(kFixedOne * std::pow(1 - step * 0.5 / kFalloffSteps, kExponent));
        falloff[step] = static_cast<float>(std::min(fixed, kFixedOne - 1) / kFixedOne);
    }
    return falloff;
}

} // namespace

float HighlightStrength(float cosine, int32_t size)
{
    static const std::array<float, kFalloffSteps> falloff = MakeFalloff();
    if (size < 0)
        return cosine;
    size = std::min(size, kTightest);
    if (cosine < Threshold(size))
        return 0;
    return falloff[std::clamp(SaturatingInt((1.0 - cosine) * Scale(size)), 0, kFalloffSteps - 1)];
}
