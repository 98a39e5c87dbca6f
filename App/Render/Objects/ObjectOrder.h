#pragma once

#include "App/Geometry/BBox3D.h"

#include <cstdint>
#include <span>
#include <vector>

// The numbers of objects whose boxes can't be put in an order, ascending. Their faces are ordered together.
using OverlapComponent = std::vector<int32_t>;

// Groups the objects with these boxes in view space, and orders the groups from back to front. An object with lines and
// one without that touch are kept together: the line along an edge that they share is painted after the faces of both.
// Runs inside a FailureTrap.
std::vector<OverlapComponent> OrderObjects(std::span<const BBox3D> viewBoxes, const std::vector<bool>& outlined,
                                           bool perspective);
