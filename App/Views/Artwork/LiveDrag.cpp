#include "App/Views/Artwork/LiveDrag.h"

#include "App/Commands/CommandProcessor.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Resources/ResourceIds.h"

LiveDrag::LiveDrag(ObjectWindow& window, const IntPoint& press)
    : MouseTracker(*window.viewPort, press.x, press.y),
      window(window),
      selection(window.commandProcessor->GetState())
{
    UpdateWindow(window.viewHandle);
    step.SetFlags(kCmdTransformed);
    step.SetBefore(selection);
    step.SetAfter(selection);
    SetCursorById(kCursorMove);
    window.viewHandlers->BeginTracking();
}

LiveDrag::~LiveDrag()
{
    window.viewHandlers->SetTrackingFeedback(nullptr, {});
    window.viewHandlers->EndTracking();
    window.commandProcessor->ApplyState(selection);
    window.owner->ShowToolName(Application::kCurrentToolName);
}

IntPoint LiveDrag::Point()
{
    IntPoint point;
    GetPoint(point);
    return point;
}

IntPoint LiveDrag::ScrollToPoint()
{
    const IntPoint point = Point();
    window.AutoScroll(point.x, point.y, false, false);
    return point;
}

void LiveDrag::ShowChange(const std::function<void()>& changeSelectedArt)
{
    step.SetBefore(step.GetAfter());
    changeSelectedArt();
    window.commandProcessor->SetCommandState(step, CommandProcessor::kLeaveStamp, CommandProcessor::kStampCurrent);
    window.viewHandlers->Track(step);
}

void LiveDrag::ShowFeedback(const Rect2D& area, std::function<void()> draw)
{
    window.viewHandlers->SetTrackingFeedback(std::move(draw), window.viewMapping->PageRectToDevice(area));
    window.viewHandlers->Track(step);
}
