/*
 * Turns the footprint of a sample into the pair of mip levels to blend, using a table of
 * logarithms instead of computing one for each sample.
 */
#include "PlugIns/Raster/Tables/Samplers/LevelOfDetail.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int kLargestArgument = 1024;

// Entry k is the logarithm of k + 1.
const std::array<float, kLargestArgument> kLogarithms = [] {
    std::array<float, kLargestArgument> logarithms;
    for (int k = 0; k < kLargestArgument; ++k)
        logarithms[k] = float(std::log2(k + 1.0));
    return logarithms;
}();

} // namespace

float NiFastLog2(float x)
{
    // Written as a negation so that NaN gives 0 too.
    if (!(x > 1))
        return 0;
    if (x >= kLargestArgument)
        return kLogarithms.back();
    // For x = 3.5, y is 2.5 and k is 2: halfway between log2(3) and log2(4), about 1.79.
    const float y = x - 1;
    const int k = int(y);
    return kLogarithms[k] + (y - float(k)) * (kLogarithms[k + 1] - kLogarithms[k]);
}

float NiMipLod(const NiMipRecord* mip, float footprint)
{
    return std::max(0.0f, NiFastLog2(mip->baseSize * footprint) - mip->bias);
}

void NiMipLevels(const NiMipRecord* mip, const float* footprints, int32_t (*pairs)[2], float* fractions, int32_t count)
{
    const int32_t last = footprints ? mip->levelCount - 1 : 0;
    for (int32_t i = 0; i < count; ++i) {
        // With 5 levels, a lod of 2.25 gives levels 2 and 3 and the fraction 0.25. From 4 upwards
        // both are level 4 and the fraction is 0.
        const float lod = last > 0 ? std::min(NiMipLod(mip, footprints[i]), float(last)) : 0;
        const int32_t level = int32_t(lod);
        pairs[i][0] = level;
        pairs[i][1] = std::min(level + 1, last);
        fractions[i] = lod - float(level);
    }
}
