#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// Where a surface can have artwork; the texture made of its artwork covers that. Of a mesh it is a unit square for each
// patch. Of a flat surface it is its frame, with what the face has beside it.
class MapSpace {
public:
    explicit MapSpace(ZVObject* surface);

    ZVPoint2D InTexture(const ZVPoint3D& point) const; // of a flat surface; from 0 to 1

    ZVBox2D area;

private:
    void Extend(const ZVPoint2D& inMap);

    ZVObject* const surface;
};
