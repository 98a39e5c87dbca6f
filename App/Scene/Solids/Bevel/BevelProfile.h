#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"

class Art;

enum class BevelSide { kOutward, kInward };

// The cross-section of a bevel, made ready for the sweep from a copy of the art. Its y is the depth. What lies at
// `referenceX`, its largest x, stays on the outline; the rest is moved off it, to the side of the bevel.
//
// Open contours run upward, so that their sweep faces outward. Runs inside a FailureTrap.
class BevelProfile {
public:
    BevelProfile(const Art& art, BevelSide side);

    PtrListOfPath2D contours; // may be empty
    bool isCompound;
    float referenceX = 0;
    float width = 0;

private:
    void OrientProfile(BevelSide side);
    void Mirror(const Point2D& factors, const Point2D& about);
};
