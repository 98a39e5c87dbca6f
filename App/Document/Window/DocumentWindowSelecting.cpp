#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Document/Window/Clicks.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ViewModes.h"

namespace {

void SelectPart(BaseObject& part, SelectionMode mode)
{
    part.Select(1, mode >= kModeToggleGroup);
    part.ChildSelectionChanged(mode, nullptr);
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
    if (hit && (toggles || !hit->IsSelected())) {
        SelectPart(*hit, mode);
        DoCommand(NewCommand<SelectCommand>());
        if (!hit->IsSelected())
            hit = nullptr;
    } else if (!hit && !toggles) {
        DoCommand(NewDeselectCommand());
    }
    UpdateWindow(viewHandle); // what follows draws over the marks as they are now

    if (BecomesDrag(*viewPort, point, clickTime)) {
        if (!hit)
            return SelectByRubberBand(point, mode) ? NewCommand<SelectCommand>() : nullptr;
        if (!hit->IsLocked() || drawMode == kSequenceDrawMode)
            return dragDrop.StartDrag(point, hitPoint.z, tool == kDepthMoveTool);
    } else if (hit && clickCount == 2) {
        scene->Select(0, 0);
        SelectPart(*hit, kModeSelectObject);
        DoCommand(NewCommand<SelectCommand>());
        OpenObject(*hit);
    }
    return nullptr;
}

bool DocumentWindow::SelectByRubberBand(const IntPoint& start, int mode)
{
    const IntRect band = TrackRubberBand(start);
    if (band.IsEmpty())
        return false;
    const Rect2D onPage(cameraMapping->DeviceToPage({band.left, band.bottom}),
                        cameraMapping->DeviceToPage({band.right, band.top}));
    return scene->SelectInRect(*cameraMapping, onPage, mode);
}
