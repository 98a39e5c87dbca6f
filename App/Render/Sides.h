#pragma once

#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/Surfaces/FlatSurface.h"

// Of surfaces in view space, which belong to objects of the document. Seen from outside, their corners run
// counter-clockwise, unless the matrix of their object has mirrored them.
inline bool IsMirrored(const Surface3D& surface)
{
    return surface.owner && surface.owner->matrix.Determinant() < 0;
}

inline Vector3 OuterNormalOf(const FlatSurface& surface)
{
    return IsMirrored(surface) ? -surface.GetNormal() : surface.GetNormal();
}
