#pragma once

#include "App/Geometry/Vector3.h"
#include "App/System/Allocation.h"

#include <cstdint>

class NativeReader;
class OStrm3D;

enum LightKind : int32_t { kLightSpot = 0, kLightInfinite = 1, kLightLocal = 2 };

// One light of a scene: a plain record, copied as a whole.
class Light : public Allocated {
public:
    // Null without memory.
    static Light* New() { return new Light; }
    Light* Clone() const { return new Light(*this); }

    void WriteNative(OStrm3D& stream) const;
    void ReadNative(NativeReader& reader);

    LightKind kind = kLightInfinite;
    Vector3 direction{0, 0, -1}; // in which it shines
    Vector3 position;
    float innerConeAngle = 60; // degrees
    float outerConeAngle = 80;
    Vector3 color{1, 1, 1}; // red, green and blue
    uint32_t state = 0;
};
