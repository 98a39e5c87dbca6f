/*
 * Draws the selection's marks, or a drag's objects in their place, into a world and combines that
 * with the screen. Present adds marks to artwork that has just been painted; ExchangeMarks
 * replaces those already showing, for RefreshMarks and for the steps of a drag. Both need the
 * marks world to match the screen, with its update rectangle enclosing all that was drawn, or old
 * marks would be left behind.
 */
#include "App/PlugIn/Views/ViewTypeHandler.h"

#include "App/Art/Artwork.h"
#include "App/Art/Command.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/CountedSelection.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/PlugIn/Views/WorldDrawing.h"
#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/ScenePreferences.h"

// Outside `rect` the screen keeps the marks that it has, so the world does too, and they stay dirty.
void ViewTypeHandler::Present(const IntRect& rect, bool force)
{
    if (!FollowPort())
        return;
    const IntRect area = VisiblePart(rect);
    if (force || marksDirty) {
        RedrawMarks(area);
        // With a port 400 high, marks redrawn for the top 100 only stay dirty; redrawn for all 400
        // they are clean. Forcing never makes clean marks dirty.
        marksDirty = marksDirty && area != port.PortRect();
    }
    // Inverting twice restores the pixels, so this must follow a fresh paint of the area, or it
    // would remove marks instead of showing them.
    if (IntRect marked; IntRectIntersect(marksWorld->GetUpdateRect(), area, marked))
        Show(*marksWorld, kBlitXor, marked);
}

void ViewTypeHandler::RedrawMarks(const IntRect& area)
{
    if (area.IsEmpty())
        return;
    const WorldDrawing into(port, *marksWorld, area);
    const InnerPatchLinesOff plainPatches;
    port.EraseRect(area);
    if (window.drawFlagA)
        window.DrawSelectionMarks(true);
    AddToMarkedArea(area);
}

void ViewTypeHandler::AddToMarkedArea(const IntRect& area)
{
    marksWorld->SetUpdateRect(IntRectCover(marksWorld->GetUpdateRect(), area));
}

void ViewTypeHandler::ClearMarks()
{
    if (!marksWorld)
        return;
    marksWorld->Clear();
    marksWorld->SetUpdateRect({});
}

void ViewTypeHandler::RefreshMarks()
{
    ExchangeMarks(kBlitXor, [this] { RedrawMarks(port.PortRect()); });
}

// The screen gets only the difference between the old marks and the new, in one go: nothing flickers.
void ViewTypeHandler::ExchangeMarks(BlitMode mode, const std::function<void()>& drawNewMarks)
{
    if (!FollowPort())
        return;
    // The spare world now holds the old marks. The other one still has leftovers from the exchange
    // before, which are erased as far as its update rectangle tells.
    std::swap(spareWorld, marksWorld);
    if (const IntRect used = VisiblePart(marksWorld->GetUpdateRect()); !used.IsEmpty()) {
        const WorldDrawing into(port, *marksWorld, used);
        port.EraseRect(used);
    }
    marksWorld->SetUpdateRect({});
    drawNewMarks();

    const IntRect drawn = marksWorld->GetUpdateRect();
    // With XOR, the spare world now holds old ^ new: a pixel marked in both becomes 0 and the
    // screen keeps it, while one marked in only one of them is inverted. With a copy, the new
    // pixels simply replace the old.
    if (!drawn.IsEmpty())
        marksWorld->BlitToMap(*spareWorld, mode, &drawn, &drawn);
    // Covers the old and the new area, so that vacated places are updated too and the next
    // exchange knows what to erase.
    spareWorld->SetUpdateRect(IntRectCover(spareWorld->GetUpdateRect(), drawn));
    Show(*spareWorld, mode, spareWorld->GetUpdateRect());
}

// --- Drags

// A text that is being edited covers what lies under it.
void ViewTypeHandler::TrackCommand(const Command& command)
{
    ExchangeMarks(window.IsEditingText() ? kBlitCopy : kBlitXor, [&] { MarksForCommand(command); });
}

void ViewTypeHandler::MarksForCommand(const Command& command)
{
    const bool isWhole = ChangesWholeView(command);
    const IntRect moved = isWhole ? port.PortRect() : view.GetSelectionRect(command.GetAfter());
    const IntRect area = VisiblePart(IntRectCover(moved, feedbackRect));
    if (area.IsEmpty())
        return;
    const WorldDrawing into(port, *marksWorld, area);
    if (isWhole)
        window.DrawObjectsInRect(area, kDrawAll);
    else
        DrawDraggedObjects(command);
    if (postDrawFeedback)
        postDrawFeedback();
    // Includes the feedback's rectangle, so the next step also takes the feedback off the screen.
    AddToMarkedArea(area);
}

void ViewTypeHandler::DrawDraggedObjects(const Command& command)
{
    if (!command.GetAfter())
        return;
    for (const SelectionState* entry : command.GetAfter()->entries) {
        const int category = entry->object ? entry->object->GetTypeCategory() : kCategoryNone;
        // These objects are drawn through the camera, so the window's mapping must be a
        // CameraMapping here.
        if (category == kCategoryObject3D)
            static_cast<Object3D*>(entry->object)
                ->DrawInView(static_cast<CameraMapping&>(*window.viewMapping), kDrawSkipUnselected);
        else if (category == kCategoryArt)
            entry->object->Draw(*window.viewMapping, kDrawSelected);
    }
}

// The drag's last step must leave the screen even if no command follows, and the selection's marks come back.
void ViewTypeHandler::EndTracking()
{
    if (!marksWorld)
        return;
    // The paint that follows restores the artwork, and Present then draws the marks anew.
    marksDirty = true;
    port.InvalidateWindow();
}
