#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/HitPort.h"

bool ArtCompound::HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit)
{
    return port.FindTarget(*this, point, hit);
}

// A place in a hole is hit by no child, although one may cover it.
bool ArtCompound::HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    return port.IsHitBy(*this, point) && children.HitTestWithPortTopmostAll(port, point, hit);
}
