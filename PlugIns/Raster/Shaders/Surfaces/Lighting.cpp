/*
 * Sums ambient and diffuse light for a batch and turns the cosines of reflections into highlight
 * strengths. The strengths come from a table worked out at compile time, and NiHighlight stretches
 * or squeezes the cosines over it by sharpness.
 */
#include "PlugIns/Raster/Shaders/Surfaces/Lighting.h"

#include <bit>
#include <cstring>

constexpr std::array<uint8_t, kNiHiLiteSize> HiLiteTable = [] {
    constexpr int kExponent = 12;
    std::array<uint8_t, kNiHiLiteSize> table;
    for (int i = 0; i < kNiHiLiteSize; ++i) {
        double strength = UINT8_MAX;
        for (int factor = 0; factor < kExponent; ++factor)
            strength *= 1 - i / (2.0 * kNiHiLiteSize);
        table[i] = uint8_t(strength);
    }
    return table;
}();

namespace {

// The index of the first zero, 1515; from there on the table adds nothing.
constexpr float kLitEntries = std::ranges::find(HiLiteTable, 0) - HiLiteTable.begin();
constexpr float kPerEntryUnit = 1.0f / 256;
constexpr float kScalePerSharpness = 8;
constexpr float kLeastScale = 0.5f;

bool Any(NiIntLanes mask)
{
    const auto halves = std::bit_cast<std::array<uint64_t, 2>>(mask);
    return halves[0] | halves[1];
}

} // namespace

NiColor NiAmbientSum(const NiShadeContext& context)
{
    NiColor sum = {};
    for (const NiLightRecord& light : context.lights) {
        // Ambient light is taken as the same across the batch, so the first colour is enough.
        if (light.flags & RECORD_AMBIENT)
            sum = sum + light.colors[0];
    }
    return sum;
}

NiBatchTriples NiDiffuseSums(const NiShadeContext& context, int count)
{
    const NiBatchTriples normals(context.N, count);
    NiBatchTriples sums(count);
    NiBatchFloats cosines = {};
    for (const NiLightRecord& light : NiDirectLights(context)) {
        // Such a light brings its own cosines, which replace those with the normal; the normal
        // serves when it has none.
        if ((light.flags & RECORD_OWN_COSINES) && light.cosines)
            std::memcpy(cosines.groups, light.cosines, count * sizeof(float));
        else
            NiDotArray(normals, light, cosines, count);
        NiClampNegative(cosines, count);
        NiAccumLightColor(cosines, light, sums, count);
    }
    return sums;
}

// A sharpness of 0.2 gives a scale of 2.1 and a cutoff of about 0.648, the cosine that lands on
// the first zero.
NiHighlight::NiHighlight(float sharpness)
    : scale(sharpness * kScalePerSharpness + kLeastScale),
      cutoff(1 - kLitEntries / kNiHiLiteSize / scale)
{
}

bool NiHighlight::LookUp(NiBatchFloats& cosines, int count) const
{
    constexpr float kLastEntry = kNiHiLiteSize - 1;
    bool isLit = false;
    for (NiLanes& lanes : std::span(cosines.groups, NiGroupsOf(count))) {
        const NiIntLanes within = lanes >= cutoff;
        if (!Any(within)) {
            lanes = NiLanes{};
            continue;
        }
        // Rounding takes cosines above 1, and a sharpness may be anything.
        NiLanes place = (1 - lanes) * scale * float(kNiHiLiteSize);
        // Lanes under the cutoff go to the last entry, which is 0. At a scale of 2.1 a cosine of
        // 0.9 lands on entry 430, which holds 67 and gives about 0.26.
        place = within & (place < kLastEntry) ? place : kLastEntry;
        const NiIntLanes index = __builtin_convertvector(place > 0 ? place : 0, NiIntLanes);
        const NiIntLanes entries = {HiLiteTable[index[0]], HiLiteTable[index[1]], HiLiteTable[index[2]],
                                    HiLiteTable[index[3]]};
        lanes = __builtin_convertvector(entries, NiLanes) * kPerEntryUnit;
        isLit = true;
    }
    return isLit;
}
