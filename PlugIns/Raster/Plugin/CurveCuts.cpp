#include "PlugIns/Raster/Plugin/CurveCuts.h"

#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Raster/Plugin/ObjectMeasure.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

#include <algorithm>
#include <cmath>

// The same for points that only rounding has parted. It may be the same for two that lie far apart, which then are cut
// alike, too.
static uint64_t KeyOf(const ZVPoint3D& point)
{
    constexpr float kPerUnit = 64;
    constexpr int kBits = 21;
    uint64_t key = 0;
    for (const float part : {point.x, point.y, point.z})
        key = key << kBits ^ uint64_t(std::llrint(part * kPerUnit));
    return key;
}

int32_t CurveCuts::FirstOf(int32_t part) const
{
    while (parts[part].joinedTo != part)
        part = parts[part].joinedTo;
    return part;
}

void CurveCuts::Add(std::span<const ZVPoint3D> corners, float density)
{
    const auto part = int32_t(parts.size());
    parts.push_back({part, density});
    greatest = std::max(greatest, density);
    for (const ZVPoint3D& corner : corners) {
        const int32_t there = FirstOf(partAt.try_emplace(KeyOf(corner), part).first->second), own = FirstOf(part);
        parts[there].density = std::max(parts[there].density, parts[own].density);
        parts[own].joinedTo = there;
    }
}

// What has no neighbour to tell is cut as finely as any.
int32_t CurveCuts::DivisionsAt(const ZVPoint3D& corner) const
{
    const auto found = partAt.find(KeyOf(corner));
    const float density = found != partAt.end() ? parts[FirstOf(found->second)].density : 0;
    return DivisionsForDensity(density > 0 ? density : greatest);
}

int32_t SolidCuts::DivisionsAt(const ZVPoint3D& corner) const
{
    ZVPoint3D there;
    Host<ZVMatrix4Suite>().TransformPoint(&there, &corner, &transform);
    return inWorld.DivisionsAt(there);
}
