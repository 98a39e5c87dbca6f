#pragma once

#include "Graphics/Raster/Matrix.h"

struct PVXStrokeBlock;

// The ellipse that a round pen of user space makes on the device. In its own space it is the unit circle; there
// directions, angles and miters are as in user space. Device lengths are in 1/65536 pixels.
class Pen {
public:
    Pen() = default;
    explicit Pen(const PVXStrokeBlock& block);

    PVXExactPoint ToDevice(PVXExactPoint v) const { return {xx * v.x + xy * v.y, yx * v.x + yy * v.y}; }
    PVXExactPoint FromDevice(PVXExactPoint v) const { return {ixx * v.x + ixy * v.y, iyx * v.x + iyy * v.y}; }
    double LongRadius() const { return longRadius; }
    PVXExactPoint LongAxis() const { return longAxis; } // on the device, of length 1
    // How far the pen reaches to either side along a direction of length 1 on the device.
    double ReachAlong(PVXExactPoint direction) const;

private:
    void SetEllipse(double radius1, double radius2, double cosine, double sine);

    double xx, xy, yx, yy;
    double ixx, ixy, iyx, iyy;
    double longRadius;
    PVXExactPoint longAxis;
};
