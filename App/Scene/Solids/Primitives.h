#pragma once

#include "App/Geometry/Vector3.h"

#include <cstdint>

class GObject;

// Solids around a centre, with that size along x, y and z and that attribute on every surface. Cones and
// cylinders stand upright. The object is the caller's; null when there is no memory, or nothing to revolve.
GObject* BuildBoxObject(const Vector3& center, const Vector3& size, int32_t attrIndex);
GObject* BuildSphereObject(const Vector3& center, const Vector3& size, int32_t attrIndex);
GObject* BuildConeObject(const Vector3& center, const Vector3& size, int32_t attrIndex);
GObject* BuildCylinderObject(const Vector3& center, const Vector3& size, int32_t attrIndex);
