#pragma once

#include "App/Geometry/BaseObject.h"
#include "App/Geometry/Rect2D.h"

class Path2D;

// What a planar-map run reads of an art object. The artwork model implements it.
class PlanarMapArt {
public:
    virtual int GetType() const = 0; // ObjectTypeCode
    virtual Rect2D ExactBounds() const = 0;

    // Only art that has outlines is asked for them: path and raster art for its own contour, compound art
    // for those of its children.
    bool HasOutlines() const
    {
        const int type = GetType();
        return type == kTypeArtPath || type == kTypeRasterArt || type == kTypeArtCompound;
    }
    virtual int32_t CountOutlines() const = 0;
    virtual const Path2D& GetOutline(int32_t index) const = 0;

protected:
    ~PlanarMapArt() = default;
};
