#pragma once

#include "App/Geometry/BBox3D.h"

#include <cstdint>
#include <span>
#include <vector>

// The numbers of objects whose boxes can't be put in an order, ascending. Their faces are ordered together.
using OverlapComponent = std::vector<int32_t>;

// Groups the objects with these boxes in view space, and orders the groups from back to front. An object with lines and
// one without are kept together where they touch, or end together on the page: the line along an edge that they share
// is painted after the faces of both, or hidden. Runs inside a FailureTrap.
std::vector<OverlapComponent> OrderObjects(std::span<const BBox3D> viewBoxes, const std::vector<bool>& outlined,
                                           bool perspective);
