/*
 * Holds a batch as groups of four samples and does the arithmetic of lighting on a group at a
 * time. Vectors are regrouped by component into NiBatchTriples, NiDotArray turns them and a
 * light's directions into cosines, and NiAccumLightColor adds the light's colours weighted by such
 * numbers. Both go through NiForEachGroup, which deals with lights that are the same across the
 * batch. NiGetTriple and the index operator take single samples out again.
 */
#pragma once

#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"

// The lighting of a batch, four samples at a time. The samples that fill up the last four hold anything.

constexpr int kNiLanes = 4;
using NiLanes = float __attribute__((vector_size(kNiLanes * sizeof(float))));
using NiIntLanes = int32_t __attribute__((vector_size(kNiLanes * sizeof(int32_t))));

// Rounds down, so kNiBatch has to be a multiple of four for the last samples to have a place.
constexpr int kNiLaneGroups = kNiBatch / kNiLanes;

constexpr int NiGroupsOf(int samples)
{
    // Rounds up: 5 samples take 2 groups, and 0 take none.
    return (samples + kNiLanes - 1) / kNiLanes;
}

// One float for each sample.
struct NiBatchFloats {
    float operator[](int sample) const { return groups[sample / kNiLanes][sample % kNiLanes]; }

    NiLanes groups[kNiLaneGroups];
};

// Four vectors, or the red, green and blue of four colours.
struct NiTripleLanes {
    NiLanes x, y, z;
};

struct NiBatchTriples {
    // Zeros.
    explicit NiBatchTriples(int count) { std::fill_n(groups, NiGroupsOf(count), NiTripleLanes{}); }

    NiBatchTriples(const NiVector* vectors, int count)
    {
        for (int group = 0; group < NiGroupsOf(count); ++group) {
            const auto at = [&](int lane) -> auto&
            {
                // The last vector is repeated to fill its group, so nothing past `count` is read:
                // of 5 vectors, the fifth fills the whole second group.
                return vectors[std::min(group * kNiLanes + lane, count - 1)];
            };
            const NiVector &a = at(0), &b = at(1), &c = at(2), &d = at(3);
            groups[group] = {NiLanes{a.x, b.x, c.x, d.x}, NiLanes{a.y, b.y, c.y, d.y}, NiLanes{a.z, b.z, c.z, d.z}};
        }
    }

    NiTripleLanes groups[kNiLaneGroups];
};

inline NiColor NiGetTriple(const NiBatchTriples& triples, int sample)
{
    const NiTripleLanes& group = triples.groups[sample / kNiLanes];
    // The alpha is 0, so a caller that multiplies by the result has to set one.
    return {group.x[sample % kNiLanes], group.y[sample % kNiLanes], group.z[sample % kNiLanes], 0};
}

// Calls `use(group, lanes)` with the light's directions or colours. One that is the same everywhere is read once.
template<class Value, class Use>
void NiForEachGroup(const NiLightRecord& light, const Value* values, float Value::*x, float Value::*y, float Value::*z,
                    int count, Use use)
{
    if (!(light.instance->needs & PROC_ACTIVE)) {
        // Adding a number to zero lanes copies it into all four.
        const NiTripleLanes everywhere = {NiLanes{} + values->*x, NiLanes{} + values->*y, NiLanes{} + values->*z};
        for (int group = 0; group < NiGroupsOf(count); ++group)
            use(group, everywhere);
        return;
    }
    // Whole groups are read, so 5 samples touch 8 values and the light's arrays must reach that
    // far.
    for (int group = 0; group < NiGroupsOf(count); ++group, values += kNiLanes) {
        const auto lanes = [&](float Value::*part) {
            return NiLanes{values[0].*part, values[1].*part, values[2].*part, values[3].*part};
        };
        use(group, {lanes(x), lanes(y), lanes(z)});
    }
}

// The cosines between the vectors and the way to the light.
inline void NiDotArray(const NiBatchTriples& vectors, const NiLightRecord& light, NiBatchFloats& out, int count)
{
    NiForEachGroup(light, light.directions, &NiVector::x, &NiVector::y, &NiVector::z, count,
                   [&](int group, const NiTripleLanes& way) {
                       const NiTripleLanes& vector = vectors.groups[group];
                       out.groups[group] = vector.y * way.y + vector.z * way.z + vector.x * way.x;
                   });
}

inline void NiClampNegative(NiBatchFloats& values, int count)
{
    // A light behind the surface would otherwise take light away from the sums.
    for (NiLanes& lanes : std::span(values.groups, NiGroupsOf(count)))
        lanes = lanes < 0 ? 0 : lanes;
}

inline void NiAccumLightColor(const NiBatchFloats& shares, const NiLightRecord& light, NiBatchTriples& sums, int count)
{
    NiForEachGroup(light, light.colors, &NiColor::r, &NiColor::g, &NiColor::b, count,
                   [&](int group, const NiTripleLanes& color) {
                       const NiLanes share = shares.groups[group];
                       NiTripleLanes& sum = sums.groups[group];
                       sum = {sum.x + share * color.x, sum.y + share * color.y, sum.z + share * color.z};
                   });
}
