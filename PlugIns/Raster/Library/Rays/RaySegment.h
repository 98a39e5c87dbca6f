#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"

#include <limits>

// The points origin + t * direction for t from `enter` to `leave`.
struct NiRaySegment {
    NiRaySegment(const NiVector& origin, const NiVector& direction)
        : origin(origin),
          direction(direction),
          inverse{1 / direction.x, 1 / direction.y, 1 / direction.z}
    {
    }

    NiVector At(float t) const { return origin + direction * t; }
    // False for a component of 0, or one so small that it counts as that.
    bool MovesAlong(int axis) const { return std::abs(inverse[axis]) <= std::numeric_limits<float>::max(); }

    // Keeps what lies in the box; false if that is nothing.
    bool ClipTo(const NiBox& box)
    {
        const auto clip = [&](int axis) {
            if (!MovesAlong(axis))
                return origin[axis] >= box.min[axis] && origin[axis] <= box.max[axis];
            const float a = (box.min[axis] - origin[axis]) * inverse[axis];
            const float b = (box.max[axis] - origin[axis]) * inverse[axis];
            enter = std::max(enter, std::min(a, b));
            leave = std::min(leave, std::max(a, b));
            return true;
        };
        return clip(0) && clip(1) && clip(2) && enter <= leave;
    }

    NiBox Box() const { return NiBoxUnion({At(enter), At(enter)}, {At(leave), At(leave)}); }

    NiVector origin, direction, inverse;
    float enter = 0;
    float leave = std::numeric_limits<float>::max();
};
