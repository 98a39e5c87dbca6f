/*
 * Works out where a window lies on the surface of its top-level window and what of it shows there.
 * Origins add up from parent to parent, and the visible region is cut down along the same way.
 * Child lists run from the top down, so siblings listed before a window cover it.
 */
#include "Platform/User/Windows/VisibleParts.h"

#include "Platform/User/Windows/WindowTree.h"

// The parent's client area; of top-level windows, what makes their frame begin at (0, 0).
PixelPoint ParentOrigin(const WindowRecord& window)
{
    if (IsTopLevel(window))
        return PixelPoint{} - window.frame.TopLeft();
    // In a top-level window at (200, 100) with its client area at (4, 23), the first two terms
    // cancel out and children are measured from (4, 23).
    return ParentOrigin(*window.parent) + window.parent->frame.TopLeft() + window.parent->client.TopLeft();
}

PixelRect PartOnSurface(const WindowRecord& window, WindowPart part)
{
    const PixelRect frame = window.frame.Moved(ParentOrigin(window));
    return part == WindowPart::kFrame ? frame : window.client.Moved(frame.TopLeft());
}

PixelRegion VisiblePart(const WindowRecord& window, WindowPart part)
{
    if (!window.parent || !IsShown(window))
        return {};
    PixelRegion visible(PartOnSurface(window, part));
    // Siblings of each ancestor can cover the window too. Other top-level windows do not count, as
    // they have their own surfaces.
    for (const WindowRecord* record = &window; !IsTopLevel(*record); record = record->parent) {
        visible.Intersect(PartOnSurface(*record->parent, WindowPart::kClient));
        if (!record->Has(WS_CLIPSIBLINGS))
            continue;
        const PixelPoint origin = ParentOrigin(*record);
        for (const WindowRecord* sibling : record->parent->children) {
            if (sibling == record)
                break;
            if (sibling->Has(WS_VISIBLE))
                visible.Subtract(sibling->frame.Moved(origin));
        }
    }
    if (part == WindowPart::kClient && window.Has(WS_CLIPCHILDREN)) {
        const PixelPoint origin = PartOnSurface(window, part).TopLeft();
        for (const WindowRecord* child : window.children)
            if (child->Has(WS_VISIBLE))
                visible.Subtract(child->frame.Moved(origin));
    }
    return visible;
}
