#include "App/Document/Window/DocumentWindow.h"

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Views/Feedback/TrackFeedback.h"

Vector3 DocumentWindow::DeviceToScene(const IntPoint& point) const
{
    return DeviceToWorldAtTargetDepth(*cameraMapping, point);
}

Vector3 DocumentWindow::DeviceToSceneAtDepth(const IntPoint& point, const BBox3D& box) const
{
    Vector3 centre;
    GetCamera().WorldToScreen(box.GetCenter(), centre);
    const Point2D onPage = cameraMapping->DeviceToPage(point);
    return GetCamera().ScreenToWorld({onPage.x, onPage.y, centre.z});
}

bool DocumentWindow::HitScene(const Point2D& pagePoint, BaseObject** hit, Vector3& hitPoint)
{
    return scene->HitTest(*cameraMapping, pagePoint, hit, hitPoint);
}

void DocumentWindow::CenterView(int target)
{
    const IntRect visible = GetClientRect();
    IntRect area = GetContentRect();
    if (target == kCenterOnView)
        area = visible;
    else if ((target == kCenterOnScene && CanSelectAll()) || (target == kCenterOnSelection && HasSelection()))
        area = scene->GetScreenRect(*cameraMapping, target == kCenterOnSelection);

    const auto offset = [](int32_t start, int32_t size, int32_t shown) {
        return static_cast<int16_t>(std::clamp<int32_t>(start + size / 2 - shown / 2, 0, INT16_MAX));
    };
    scrollX = offset(area.left, WidthOf(area), WidthOf(visible));
    scrollY = offset(area.top, HeightOf(area), HeightOf(visible));
    FitToWindow();
}

void DocumentWindow::ComputeMargins()
{
    ViewWindow::ComputeMargins();
    const IntRect content = GetContentRect();
    if (cameraMapping)
        cameraMapping->SetDeviceRect({content.left, content.top}, {content.right, content.bottom});
    axesRect.reset();
}

void DocumentWindow::ViewSizeChanged(int32_t, int32_t)
{
    if (!viewPort)
        return;
    ComputeMargins();
    const IntRect visible = GetClientRect();
    viewPort->SetVisibleRect(visible);
    if (viewHandlers)
        viewHandlers->Resize(WidthOf(visible), HeightOf(visible));
    viewPort->InvalidateContent(visible);
}
