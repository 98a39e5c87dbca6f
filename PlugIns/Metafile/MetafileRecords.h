#pragma once

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"

// The numbers of the objects that both the export and the import know.

struct MetafileColor {
    float red = 0, green = 0, blue = 0;
};

enum MetafileFill : uint32_t { kMetafileFilled = 0, kMetafileEmpty = 3 };

// Tells which vertices the attribute sets behind it are for.
struct MetafileSetList {
    static constexpr uint32_t kAllButListed = 1; // else those listed

    uint32_t SetCount() const { return packing == kAllButListed ? objectCount - indexCount : indexCount; }

    uint32_t objectCount, packing = kAllButListed, indexCount = 0;
};

// In a file the z axis points the other way.
inline ZVMatrix WithZTurnedRound(const ZVMatrix& matrix)
{
    constexpr ZVMatrix kFlip = {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}};
    ZVMatrix turned;
    Host<ZVMatrix4Suite>().Multiply(&turned, &matrix, &kFlip);
    return turned;
}
