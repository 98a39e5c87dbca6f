#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Input.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ViewModes.h"
#include "Platform/Kernel/Clock.h"

namespace {

constexpr uint32_t kTicksUntilDrag = 15;
constexpr int32_t kSlip = 3; // pixels: more than this is a drag, and less than this the same place

SelectionMode SelectionModeForTool(uint16_t modifiers, int32_t tool)
{
    const bool toggles = modifiers & kShiftKey;
    if (tool == kDirectSelectionTool)
        return toggles ? kModeToggleSurface : kModeSelectSurface;
    if (tool == kGroupSelectionTool)
        return toggles ? kModeToggleObject : kModeSelectObject;
    return toggles ? kModeToggleGroup : kModeSelectGroup;
}

int32_t Distance(const IntPoint& a, const IntPoint& b)
{
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
}

// False when the button goes up first.
bool BecomesDrag(DrawingPort& port, const IntPoint& click, uint32_t clickTime)
{
    for (IntPoint mouse; port.StillDown();) {
        port.GetMouse(mouse);
        if (TickCount() - clickTime >= kTicksUntilDrag || Distance(mouse, click) > kSlip)
            return true;
    }
    return false;
}

void SelectPart(BaseObject& part, SelectionMode mode)
{
    part.Select(1, mode >= kModeToggleGroup);
    part.ChildSelectionChanged(mode, nullptr);
}

} // namespace

void DocumentWindow::CountClicks(const IntPoint& point)
{
    const uint32_t now = TickCount();
    const bool goesOn = now - clickTime <= DoubleClickTicks() && Distance(point, clickPoint) < kSlip;
    clickCount = goesOn ? clickCount + 1 : 1;
    clickTime = now;
    clickPoint = point;
}

Command* DocumentWindow::SelectToolDown(const EventRecord& event, int32_t tool)
{
    const IntPoint point = {event.x, event.y};
    const SelectionMode mode = SelectionModeForTool(event.modifiers, tool);
    CountClicks(point);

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
