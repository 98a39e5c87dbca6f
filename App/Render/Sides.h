#pragma once

#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/Surfaces/FlatSurface.h"

// Of surfaces in view space, which belong to objects of the document. Seen from outside, their corners run
// counter-clockwise, unless the matrix of their object has mirrored them.
inline bool IsMirrored(const Surface3D& surface)
{
    if (!surface.owner)
        return false;
    const float(&m)[16] = surface.owner->matrix.m; // a determinant of all four rows takes ten times as long
    return Det3x3(m[0], m[1], m[2], m[4], m[5], m[6], m[8], m[9], m[10]) < 0;
}

inline Vector3 OuterNormalOf(const FlatSurface& surface)
{
    return IsMirrored(surface) ? -surface.GetNormal() : surface.GetNormal();
}
