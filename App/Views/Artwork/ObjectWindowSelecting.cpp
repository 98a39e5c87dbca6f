/*
 * Turns a press of a selection tool into a new selection, a double click, a drag or a selection
 * rectangle. SelectToolDown finds what was hit, lets ClickSelect change the selection and issues a
 * SelectCommand for that at once, and only then waits to see whether the mouse moves. The command
 * it returns, if any, is the outcome of the handle drag, the move or the rectangle.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Paths/Anchors.h"
#include "App/Commands/Paths/DragSegmentCommand.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Geometry/Selection.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Views/Artwork/HitArt.h"
#include "App/Views/Drawing/PenTool.h"
#include "App/Views/Editor/Clicks.h"
#include "App/Views/Typing/TextEditState.h"

namespace {

bool IsPartSelected(const BaseObject& hit, int hitKind)
{
    // A path as the hit stands for its start anchor, whereas a segment stands for the anchor at
    // its own end, so each reads a different flag.
    if (hit.GetType() == kTypeArtPath)
        return hitKind == kHitAnchor ? static_cast<const ArtPath&>(hit).path.IsStartSelected() : hit.IsFullySelected();
    if (hit.GetTypeCategory() == kCategorySegment2D)
        return static_cast<const Segment2D&>(hit).flags & (hitKind == kHitAnchor ? kSegEndSelected : kSegSelected);
    return hit.IsFullySelected();
}

// As far as a click in that mode, which does not toggle, would select it.
bool IsSelectedAlready(BaseObject& hit, int hitKind, SelectionMode mode)
{
    if (mode == kModeSelectSurface)
        return IsPartSelected(hit, hitKind);
    const Art* art = &ArtOfHit(hit);
    // Climbs to the outermost group below the root: from a leaf in B in A in the root it goes to
    // B, then A, and stops because the root has no parent.
    while (mode == kModeSelectGroup && art->parent && art->parent->parent)
        art = art->parent;
    return art->IsFullySelected();
}

// Answers whether the selection has changed.
bool ClickSelect(BaseObject& hit, int hitKind, SelectionMode mode)
{
    if (hit.GetType() == kTypeRasterArt && (mode == kModeSelectSurface || mode == kModeToggleSurface))
        mode = IsToggleMode(mode) ? kModeToggleGroup : kModeSelectGroup;
    // Leaving the selection alone here is what lets a press on one of several selected objects
    // drag them all.
    if (!IsToggleMode(mode) && IsSelectedAlready(hit, hitKind, mode))
        return false;
    hit.Select(hitKind, IsToggleMode(mode));
    if (hit.GetType() == kTypeArtPath && hitKind == kHitAnchor)
        static_cast<ArtPath&>(hit).path.SelectPoints(mode, nullptr);
    else
        hit.ChildSelectionChanged(mode, nullptr);
    return true;
}

} // namespace

Command* ObjectWindow::SelectToolDown(const EventRecord& event)
{
    const IntPoint point = {event.x, event.y};
    const SelectionMode mode = SelectionModeForTool(event.modifiers, CurrentTool);
    CountClicks(*this, point);

    BaseObject* hit = nullptr;
    Vector3 hitPoint;
    const int hitKind = viewHandlers->HitTest(point, hit, hitPoint);
    if (hit && IsHandleHit(hitKind))
        return penTool->DragAnchor(point);
    if (hit && ClickSelect(*hit, hitKind, mode))
        DoCommand(NewCommand<SelectCommand>());
    else if (!hit && !IsToggleMode(mode))
        DoCommand(NewDeselectCommand());
    // A toggling click may just have deselected the hit, and then nothing is left to drag or to
    // double-click.
    if (hit && !hit->IsSelected())
        return nullptr;

    UpdateWindow(viewHandle); // what follows draws over the marks as they are now
    if (!BecomesDrag(*this)) {
        if (hit && clickCount == 2)
            DoubleClickOn(*hit, event);
        return nullptr;
    }
    if (hit)
        return ArtOfHit(*hit).IsLocked() ? nullptr : MoveDrag(point, *hit, hitKind);
    // Only a drag that began on empty ground gets here. In a toggling mode the earlier selection
    // is still there, since the deselection above was skipped.
    const std::optional<Rect2D> band = TrackSelectionRect(point);
    if (!band)
        return nullptr;
    artwork->SelectInRect(*band, mode);
    return NewCommand<SelectCommand>();
}

void ObjectWindow::DoubleClickOn(BaseObject& hit, const EventRecord& event)
{
    hit.ChildSelectionChanged(kModeSelectObject, nullptr);
    DoCommand(NewCommand<SelectCommand>());
    if (TextOfHit(&hit)) {
        owner->SelectPaletteTool(kTextTool, true);
        textEdit->TextMouseDown({event.x, event.y}, event.modifiers);
    }
}

// A segment beside the only selected anchor is dragged by itself, and the anchor stays selected.
Command* ObjectWindow::MoveDrag(const IntPoint& point, BaseObject& hit, int hitKind)
{
    Art& art = ArtOfHit(hit);
    Selection saved;
    // The selection is saved last, so only for a lone segment; if that fails, the press becomes an
    // ordinary drag.
    if (hitKind != kHitStroke || !PenTool::IsSoleSelectedPath(art) || artwork->SaveSelection(saved) != 0)
        return dragDrop.StartDrag(point);

    int32_t segment = 0;
    ArtPath& path = *ArtSelection::FindEntry(&hit, hitKind, segment);
    SelectOnlySegment(path, segment);
    DoCommand(NewCommand<SelectCommand>());
    std::unique_ptr<Command> drag(dragDrop.StartDrag(point));
    // The segment was selected alone only while StartDrag ran. The anchor's selection returns even
    // when the drag yields no command.
    artwork->RestoreSelection(saved);
    DoCommand(NewCommand<SelectCommand>());
    return drag ? NewCommand<DragSegmentCommand>(*artwork, path, segment, std::move(drag)) : nullptr;
}
