#pragma once

#include "App/Geometry/Sweep/SweepVertex.h"
#include "App/System/Allocation.h"

#include <list>

// Vertices in a row that grows at both ends and takes another row over at once: the boundary of a region
// while a sweep follows it, the points that a sweep locates.
using VertexList = std::list<SweepVertex, ModelAllocator<SweepVertex>>;
