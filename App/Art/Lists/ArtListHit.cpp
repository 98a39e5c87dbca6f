/*
 * Asks the objects of a list, from the top down, whether a point or rectangle hits them through a
 * port.
 */
#include "App/Art/Lists/ArtList.h"

bool ArtList::HitTestWithPortAll(HitPort& port, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    return FirstAnswerFromTop([&](Art& art) { return art.HitTestWithPort(port, point, hit); });
}

bool ArtList::HitTestWithPortTopmostAll(HitPort& port, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    return FirstAnswerFromTop([&](Art& art) { return art.HitTestWithPortTopmost(port, point, hit); });
}

bool ArtList::SelectInRectWithPortAll(HitPort& port, const Rect2D& rect, int mode)
{
    bool isHit = false;
    const bool isTested = FirstAnswerFromTop([&](Art& art) {
        // The call comes before the test of the mode, so in modes other than 0 each object is
        // asked, even after a hit.
        isHit |= art.SelectInRectWithPort(port, rect, mode);
        return isHit && mode == 0;
    });
    CountSelection();
    return isTested || (isHit && CountSelected());
}
