/*
 * Handles a press with a selection tool. It first settles the selection, then finds out whether
 * the press becomes a drag of objects, a selection rectangle or a double click that opens the
 * object. Selection changes made at once are reported through DoCommand, while the command from a
 * drag is returned to the caller.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ViewModes.h"
#include "App/Views/Editor/Clicks.h"

namespace {

void SelectPart(BaseObject& part, SelectionMode mode)
{
    // This relies on the order of the modes: the toggling ones come last.
    part.Select(1, mode >= kModeToggleGroup);
    part.ChildSelectionChanged(mode, nullptr);
}

float DepthOfSelection(const DocumentWindow& document)
{
    BBox3D box;
    Vector3 onPage;
    document.scene->GetBounds(box, true);
    document.GetCamera().WorldToScreen(box.GetCenter(), onPage);
    return onPage.z;
}

} // namespace

Command* DocumentWindow::SelectToolDown(const EventRecord& event, int32_t tool)
{
    const IntPoint point = {event.x, event.y};
    const SelectionMode mode = SelectionModeForTool(event.modifiers, tool);
    CountClicks(*this, point);

    BaseObject* hit = nullptr;
    Vector3 hitPoint;
    viewHandlers->HitTest(point, hit, hitPoint);
    const bool toggles = mode >= kModeToggleGroup;
    // Without toggling, an object that is already selected is left alone, so that several objects
    // can be dragged by one of them. An object just toggled off no longer counts as hit.
    if (hit && (toggles || !hit->IsSelected())) {
        SelectPart(*hit, mode);
        DoCommand(NewCommand<SelectCommand>());
        if (!hit->IsSelected())
            hit = nullptr;
    } else if (!hit && !toggles) {
        DoCommand(NewDeselectCommand());
    }
    UpdateWindow(viewHandle); // what follows draws over the marks as they are now

    if (BecomesDrag(*this)) {
        // In a sequence a drag may begin anywhere as long as something is selected; otherwise it
        // must begin on an object that isn't locked. A depth of 0 counts as unknown and is
        // replaced by that of the selection's centre.
        if (drawMode == kSequenceDrawMode ? HasSelection() : hit && !hit->IsLocked())
            return dragDrop.StartDrag(point, hit && hitPoint.z != 0 ? hitPoint.z : DepthOfSelection(*this),
                                      tool == kDepthMoveTool);
        // A drag that begins on a locked object gives no rectangle either.
        if (const std::optional<Rect2D> band = hit ? std::nullopt : TrackSelectionRect(point))
            return scene->SelectInRect(*cameraMapping, *band, mode) ? NewCommand<SelectCommand>() : nullptr;
    } else if (hit && clickCount == 2) {
        // All else is deselected, so that the object to be opened is selected alone and as a
        // whole.
        scene->Select(0, 0);
        SelectPart(*hit, kModeSelectObject);
        DoCommand(NewCommand<SelectCommand>());
        OpenObject(*hit);
    }
    return nullptr;
}
