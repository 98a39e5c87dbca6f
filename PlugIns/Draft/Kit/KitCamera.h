#pragma once

#include "PlugIns/Common/PointArithmetic.h"

#include <limits>

// From the world to the pixels of an image. In view space x goes right, y up and z away from the eye.
struct KitCamera {
    bool operator==(const KitCamera&) const = default;

    void LookAt(const ZVPoint3D& from, const ZVPoint3D& target, const ZVPoint3D& roughlyUp)
    {
        eye = from;
        direction = Normalized(target - eye);
        right = Normalized(Cross(roughlyUp, direction));
        up = Cross(direction, right);
    }

    // What lies nearer is not seen. In parallel projection the eye could stand anywhere, and nothing is too near.
    float Near() const { return isPerspective ? 50 : -std::numeric_limits<float>::infinity(); }

    ZVPoint3D TurnedToView(const ZVPoint3D& v) const { return {Dot(v, right), Dot(v, up), Dot(v, direction)}; }

    ZVPoint3D eye, right, up, direction;
    bool isPerspective = false;
    float scaleX = 1, scaleY = 1;   // pixels for a unit; in perspective at the distance 1
    float centerX = 0, centerY = 0; // where the direction meets the image, which a scrolled view may not show
};
