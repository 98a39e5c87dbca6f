/*
 * Converts window pixels to places in the scene and tells what lies at a point and how much room
 * the contents take.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Views/Feedback/TrackFeedback.h"

Vector3 DocumentWindow::DeviceToScene(const IntPoint& point) const
{
    return DeviceToWorldAtTargetDepth(*cameraMapping, point);
}

Vector3 DocumentWindow::DeviceToSceneAtDepth(const IntPoint& point, const BBox3D& box) const
{
    Vector3 centre;
    // Of the projected centre just the depth is used; page x and y come from the point itself.
    GetCamera().WorldToScreen(box.GetCenter(), centre);
    const Point2D onPage = cameraMapping->DeviceToPage(point);
    return GetCamera().ScreenToWorld({onPage.x, onPage.y, centre.z});
}

bool DocumentWindow::HitScene(const Point2D& pagePoint, BaseObject** hit, Vector3& hitPoint)
{
    return scene->HitTest(*cameraMapping, pagePoint, hit, hitPoint);
}

std::optional<IntRect> DocumentWindow::GetContentsRect(bool selectedOnly)
{
    if (selectedOnly ? !HasSelection() : scene->children.IsEmpty())
        return std::nullopt;
    return scene->GetScreenRect(*cameraMapping, selectedOnly);
}

void DocumentWindow::ComputeMargins()
{
    EditorWindow::ComputeMargins();
    // A rectangle worked out with the former margins no longer fits, so it is dropped.
    axesRect.reset();
}
