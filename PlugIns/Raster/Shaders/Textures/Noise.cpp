/*
 * Blends eight table values into one noise value. Each coordinate yields the hashes of two lattice
 * planes, and the sum of three hashes, one for each axis, picks the table entry of a corner. No
 * state is kept between calls, so equal tables and points give equal noise.
 */
#include "PlugIns/Raster/Shaders/Textures/Noise.h"

#include "PlugIns/Raster/Library/Core/Numbers.h"

namespace {

constexpr double kGoldenRatio = 0.6180339;
constexpr int kIndexMask = std::tuple_size_v<NiNoiseTable> - 1; // not all ones; the patterns depend on it
constexpr NiVector kHashRanges = {173, 263, 337};
constexpr float kFarthest = 1e15f;

// The two lattice planes around a coordinate.
struct Axis {
    Axis(float coordinate, float hashRange)
    {
        const auto whole = [](double value) { return double(int64_t(value)); };
        // Keeps the fractional part, times the range: plane 1 with range 173 gives 0.618 * 173,
        // cut to 106.
        const auto hash = [&](double golden) { return int((golden - whole(golden)) * hashRange); };
        // Far, infinite or NaN coordinates count as 0, since they may not fit the int64_t.
        const double place = std::abs(coordinate) < kFarthest ? coordinate : 0;
        const double plane = whole(place);
        const float fraction = float(std::abs(place - plane));
        hashes = {hash(kGoldenRatio * plane), hash(kGoldenRatio * plane + kGoldenRatio)};
        // Its slope is 0 at both ends: 0.25 gives 0.125, 0.75 gives 0.875.
        share = fraction <= 0.5f ? 2 * fraction * fraction : 1 - 2 * (1 - fraction) * (1 - fraction);
    }

    template<class ValueAt>
    float Blend(ValueAt valueAt) const
    {
        return valueAt(hashes[0]) * (1 - share) + valueAt(hashes[1]) * share;
    }

    std::array<int, 2> hashes;
    float share; // of the second
};

} // namespace

NiNoiseTable NiNoiseTableNew(uint16_t seed)
{
    NiNoiseTable table;
    for (float& value : table)
        value = float(NiRandom(seed) & INT16_MAX) / INT16_MAX;
    return table;
}

float NiNoise(const NiNoiseTable& table, const NiVector& point)
{
    const Axis x(point.x, kHashRanges.x), y(point.y, kHashRanges.y), z(point.z, kHashRanges.z);
    // The mask also turns a negative sum into an index from 0 to 726.
    return y.Blend([&](int j) {
        return z.Blend([&](int k) { return x.Blend([&](int i) { return table[(i + j + k) & kIndexMask]; }); });
    });
}
