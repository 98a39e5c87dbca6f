#include "App/Art/Groups/ArtComplex.h"

bool ArtComplex::HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    return !IsHidden() && ExactBounds().Contains(point) && children.HitTestWithPortAll(port, point, hit);
}

bool ArtComplex::HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    return !IsHidden() && ExactBounds().Contains(point) && children.HitTestWithPortTopmostAll(port, point, hit);
}

bool ArtComplex::SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode)
{
    if (IsHidden() || !ExactBounds().Intersects(rect))
        return false;
    const bool wasFullySelected = IsFullySelected();
    if (!children.SelectInRectWithPortAll(port, rect, mode))
        return false;
    if (mode == 1 || mode == 5) {
        Select(mode == 1 || !wasFullySelected, 0);
        ChildSelectionChanged(0, nullptr);
    }
    return true;
}
