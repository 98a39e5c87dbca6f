/*
 * Finds out whether a point or a rectangle hits the children of a container. Both point tests
 * share one loop and differ only in the question put to each child.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Groups/PaintChildren.h"
#include "App/Art/Paths/HitPort.h"

// Asks the children that can be seen at the point, from the topmost: artwork on a solid reaches far beyond the face
// that it is masked to.
template<class Question>
static bool HitsVisibleChild(ArtComplex& container, HitPort& port, const Point2D& point, Question question)
{
    if (container.IsHidden() || !port.MayReach(container, point))
        return false;
    // With 6 children and a mask at index 2 that hides the point, the count is 2, so only children
    // 1 and 0 are asked.
    for (int32_t i = CountUnmasked(container, port) - 1; i >= 0; i--)
        if (question(*container.children[i]))
            return true;
    return false;
}

bool ArtComplex::HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit)
{
    // Cleared first, because a hidden or distant container returns without asking a child.
    if (hit)
        *hit = nullptr;
    return HitsVisibleChild(*this, port, point, [&](Art& child) { return child.HitTestWithPort(port, point, hit); });
}

bool ArtComplex::HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    return HitsVisibleChild(*this, port, point,
                            [&](Art& child) { return child.HitTestWithPortTopmost(port, point, hit); });
}

bool ArtComplex::SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode)
{
    if (IsHidden() || !Bounds().Intersects(rect))
        return false;
    // Must be read before the children change their selection.
    const bool wasFullySelected = IsFullySelected();
    if (!children.SelectInRectWithPortAll(port, rect, mode))
        return false;
    if (mode == 1 || mode == 5) {
        // Mode 1 selects the whole container. Mode 5 toggles it: a fully selected one is
        // deselected, a partly selected one becomes fully selected.
        Select(mode == 1 || !wasFullySelected, 0);
        ChildSelectionChanged(0, nullptr);
    }
    return true;
}
