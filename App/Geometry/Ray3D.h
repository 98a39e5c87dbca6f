/*
 * Holds an origin and a direction; t counts in lengths of that direction, which is stored without
 * being normalized.
 */
#pragma once

#include "App/Geometry/Vector3.h"

// What the mouse points along.
class Ray3D {
public:
    Ray3D() = default;
    Ray3D(const Vector3& origin, const Vector3& direction) : origin(origin), direction(direction) {}

    bool IsAlongZ() const { return direction.x == 0 && direction.y == 0; }
    Vector3 PointAt(double t) const { return origin + direction * t; }

    Vector3 origin;
    Vector3 direction;
};
