#include "App/Art/Paths/HitPort.h"

#include "App/Art/Art.h"

bool HitPort::IsHitBy(Art& art)
{
    DrawMode mode = kDrawPaint;
    return art.DrawToPort(*this, attributes, mode, nullptr) == kPainted;
}

bool HitPort::IsHitBy(Art& art, const Point2D& point)
{
    return !art.IsHidden() && art.ExactBounds().Contains(point) && IsHitBy(art);
}

bool HitPort::FindTarget(Art& art, const Point2D& point, BaseObject** hit)
{
    const bool isHit = art.hitTarget && IsHitBy(art, point);
    if (hit)
        *hit = isHit ? art.hitTarget : nullptr;
    return isHit;
}
