#pragma once

#include "PlugIns/Raster/Library/Core/Vector.h"

#include <array>

using NiNoiseTable = std::array<float, 727>;

// From 0 to 1, the same for the same seed. The renderer's own sequence of random numbers is left alone.
NiNoiseTable NiNoiseTableNew(uint16_t seed);

// From 0 to 1: random at the points with whole coordinates, smooth between them.
float NiNoise(const NiNoiseTable& table, const NiVector& point);
