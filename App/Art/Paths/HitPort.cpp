/*
 * Finds out whether art covers a place by drawing it into this port. Tests of the bounds come
 * first because they are cheap, and DrawToPort gives the final answer.
 */
#include "App/Art/Paths/HitPort.h"

#include "App/Art/Art.h"
#include "App/Art/Paint/PaintAttributeTable.h"

#include <algorithm>

// Has to be called again when a wider stroke enters the table. With a distance of 3 and a widest
// stroke of 10, the margin is 8.
void HitPort::SetReach(float distance)
{
    float widestStroke = 0;
    for (int32_t i = 0; i < attributes.Count(); i++)
        widestStroke = std::max(widestStroke, attributes[i].lineWidth);
    reach = distance;
    margin = distance + widestStroke / 2;
}

bool HitPort::IsHitBy(Art& art)
{
    // A fresh variable for each test, since DrawToPort may change it.
    DrawMode mode = kDrawPaint;
    return art.DrawToPort(*this, attributes, mode, nullptr) == kPainted;
}

bool HitPort::MayReach(const Art& art, const Point2D& point) const
{
    Rect2D bounds = art.ExactBounds();
    bounds.Inset(-margin, -margin);
    return bounds.Contains(point);
}

bool HitPort::IsHitBy(Art& art, const Point2D& point)
{
    if (art.IsHidden() || !MayReach(art, point))
        return false;
    Rect2D painted;
    art.GetBoundsExact(painted, false, &attributes);
    // With a reach of 3, art 2 wide gains 2 on each side and spans 6, twice the reach. Art of 6 or
    // more gains nothing.
    const auto lacking = [this](float size) { return std::max(reach - size / 2, 0.0f); };
    painted.Inset(-lacking(painted.x1 - painted.x0), -lacking(painted.y1 - painted.y0));
    return (takesNeighbours || painted.Contains(point)) && IsHitBy(art);
}

bool HitPort::FindTarget(Art& art, const Point2D& point, BaseObject** hit)
{
    const bool isHit = art.hitTarget && IsHitBy(art, point);
    if (hit)
        *hit = isHit ? art.hitTarget : nullptr;
    return isHit;
}
