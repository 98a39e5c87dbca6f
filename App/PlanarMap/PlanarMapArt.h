#pragma once

#include "App/Geometry/Rect2D.h"

#include <cstdint>

class Path2D;

// What a planar-map run reads of an art object. The artwork model implements it.
class PlanarMapArt {
public:
    virtual int GetType() const = 0; // ObjectTypeCode
    virtual Rect2D ExactBounds() const = 0;

    // The contours of what the art covers: its own one for path and raster art, those of the children for
    // compound art. Runs ask no other art for them.
    virtual int32_t CountOutlines() const = 0;
    virtual const Path2D& GetOutline(int32_t index) const = 0;

protected:
    ~PlanarMapArt() = default;
};
