#pragma once

#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Sweep/PathSet.h"

// What art is clipped to: an outline, and the area inside it, which may have holes. Made inside a
// FailureTrap.
class ClipRegion {
public:
    // `known` is the area flattened already, or null.
    ClipRegion(const Path2D& outline, const PathSet* known) : outline(outline), area(known ? *known : flattened)
    {
        if (!known)
            flattened.Add(FlattenPathToContour(outline, kVertexOfRegion));
    }
    ClipRegion(const ClipRegion&) = delete;
    ClipRegion& operator=(const ClipRegion&) = delete;

    bool IsRect() const { return outline.flags & kPathRect; }
    const Rect2D& Bounds() const { return outline.GetBounds(); }

    const Path2D& outline;
    const PathSet& area;

private:
    PathSet flattened;
};

inline bool LiesWithin(const Rect2D& inner, const Rect2D& outer)
{
    return outer.x0 <= inner.x0 && outer.y0 <= inner.y0 && inner.x1 <= outer.x1 && inner.y1 <= outer.y1;
}

// Without touching a side of the outer one.
inline bool LiesInside(const Rect2D& inner, const Rect2D& outer)
{
    return outer.x0 < inner.x0 && outer.y0 < inner.y0 && inner.x1 < outer.x1 && inner.y1 < outer.y1;
}

// Or touching.
inline bool LieApart(const Rect2D& a, const Rect2D& b)
{
    return a.x1 <= b.x0 || a.y1 <= b.y0 || b.x1 <= a.x0 || b.y1 <= a.y0;
}
