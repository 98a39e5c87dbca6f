#pragma once

#include "App/Art/Text/ArtText.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/IntRect.h"

class ObjectWindow;

// What a hit test of artwork has found: art, or a segment of a path.

constexpr bool IsHandleHit(int hitKind)
{
    return hitKind == kHitIncomingHandle || hitKind == kHitOutgoingHandle;
}

inline Art& ArtOfHit(BaseObject& hit)
{
    const bool isSegment = hit.GetTypeCategory() == kCategorySegment2D;
    return static_cast<Art&>(isSegment ? *static_cast<Segment2D&>(hit).owner->owner : hit);
}

// Whether a mask hides the art at that point of the view. What is selected has its marks everywhere, and the wireframe
// hides nothing.
bool IsMaskedAt(const IntPoint& point, const Art& art, ObjectWindow& window);

// Null when it belongs to no text, and for no hit.
inline ArtText* TextOfHit(BaseObject* hit)
{
    Art* art = hit ? &ArtOfHit(*hit) : nullptr;
    while (art && art->GetType() != kTypeArtText)
        art = art->parent;
    return static_cast<ArtText*>(art);
}
