/*
 * Draws a text, its selection marks and its outlines, and decides what hits it. While the text is
 * being edited, the edit window draws it in place of the children, and the marks are left out. A
 * hit on a part counts for the whole text: the children are only asked, and FollowHit then changes
 * the selection of the text itself.
 */
#include "App/Art/Groups/PaintChildren.h"
#include "App/Art/Text/ArtText.h"
#include "App/Art/Text/TextWindow.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/BusyTicker.h"

// --- Drawing

int ArtText::DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag)
{
    if (!IsBeingEdited())
        return ArtComplex::DrawFiltered(mapping, mode, drag);
    // The drag is multiplied in for this drawing only; the text's own matrix stays as it is.
    editWindow->DrawEditedText(mapping, drag ? textMatrix * *drag : textMatrix);
    return 0;
}

// A frame with a mark on each corner.
int ArtText::DrawSelectionMarks(ViewMapping& mapping, bool)
{
    if (IsHidden())
        return 0;
    // A nonzero answer is handed to the caller before anything is drawn.
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    if (!IsSelected() || IsBeingEdited())
        return 0;
    const Rect2D bounds = Bounds();
    const IntPoint topRight = mapping.PageToDevice(bounds.MaxCorner());
    const IntPoint bottomLeft = mapping.PageToDevice(bounds.MinCorner());
    DrawingPortBase& port = *mapping.Port();
    port.SetPenPattern(kPenGray);
    // The frame lies just outside the bounds. With bottomLeft (10, 50) and topRight (90, 20) it is
    // {9, 19, 92, 52}.
    port.FrameRect({bottomLeft.x - 1, topRight.y - 1, topRight.x + 2, bottomLeft.y + 2});
    port.SetPenPattern(kPenSolid);
    port.DrawHandle(topRight.x, topRight.y, 1, IsLocked(), 0);
    port.DrawHandle(bottomLeft.x, bottomLeft.y, 1, IsLocked(), 0);
    port.DrawHandle(bottomLeft.x, topRight.y, 1, IsLocked(), 0);
    port.DrawHandle(topRight.x, bottomLeft.y, 1, IsLocked(), 0);
    return 0;
}

int ArtText::OutlineToPort(GfxPort& port)
{
    // The edit window draws with its own mapping, so the port passed in is not used in this case.
    if (IsBeingEdited())
        editWindow->DrawEditedText(editWindow->GetMapping(), textMatrix);
    else
        OutlineChildren(*this, port);
    return 0;
}

static bool IsMask(const Art& child)
{
    // A compound counts as a mask when the flag is found anywhere in it, a path only by its own
    // flag, and other types never.
    return child.GetType() == kTypeArtCompound ? child.TestFlagsDeep(kArtMask) != kFlagsNowhere
                                               : child.GetType() == kTypeArtPath && (child.flags & kArtMask);
}

int ArtText::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    if (!IsBeingEdited())
        return PaintChildren(*this, port, attributes, mode, guides, IsMask);
    editWindow->DrawEditedText(editWindow->GetMapping(), textMatrix);
    return 0;
}

// --- Hits. What hits one character hits the text.

int ArtText::HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit)
{
    // The whole bounding rectangle counts, so a point between two characters hits as well. Without
    // leaves there is nothing to hit.
    const bool isHit =
        !IsHidden() && HasLeaves() && mapping.PageRectToDevice(Bounds()).Contains(mapping.PageToDevice(point));
    // The caller may pass null; otherwise a miss clears what was there before.
    if (hit)
        *hit = isHit ? this : nullptr;
    return isHit;
}

void ArtText::FollowHit(int mode)
{
    if (mode == 0) // only a test
        return;
    // Only a toggling hit on a selected text deselects it; in the other cases it becomes or stays
    // selected.
    Select(!(IsToggleMode(mode) && IsSelected()), 0);
    ChildSelectionChanged(0, nullptr);
}

bool ArtText::SelectInRect(const Rect2D& rect, int mode)
{
    // The children get mode 0, which only tests, so that none of them is selected by itself. The
    // bounds are compared first to spare asking them.
    if (IsHidden() || !ExactBounds().Intersects(rect) ||
        !children.FirstAnswer([&](Art& child) { return child.SelectInRect(rect, 0); }))
        return false;
    FollowHit(mode);
    return true;
}

bool ArtText::SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode)
{
    // As in SelectInRect, but the port goes along to the children, which are asked from the
    // topmost down.
    if (IsHidden() || !ExactBounds().Intersects(rect) ||
        !children.FirstAnswerFromTop([&](Art& child) { return child.SelectInRectWithPort(port, rect, 0); }))
        return false;
    FollowHit(mode);
    return true;
}
