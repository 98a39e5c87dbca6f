#include "App/Views/Feedback/MoveFeedback.h"

#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Views/Feedback/DragReadout.h"

#include <numbers>
#include <utility>

namespace {

constexpr float kRayLength = 1000; // in depths of the page

// The world's axes that run across the screen and up it, by the viewing axis.
constexpr int kAcrossAxis[] = {2, 0, 0};
constexpr int kUpAxis[] = {1, 2, 1};
// A move along the viewing axis stays in the plane that has this axis for its normal.
constexpr int kDepthPlaneAxis[] = {1, 0, 0};

enum Direction { kAsItIs, kHorizontal, kVertical, kDiagonal };

// On a diagonal, each coordinate moves by that share of the mouse's distance from the start.
Direction Constrain(IntPoint& point, const IntPoint& start, double diagonalShare)
{
    const double dx = static_cast<double>(point.x) - start.x, dy = static_cast<double>(point.y) - start.y;
    if (dx == 0)
        return kAsItIs;
    if (std::abs(dy) > 2 * std::abs(dx)) {
        point.x = start.x;
        return kVertical;
    }
    if (2 * std::abs(dy) < std::abs(dx)) {
        point.y = start.y;
        return kHorizontal;
    }
    const double distance = std::trunc(std::sqrt(dx * dx + dy * dy) * diagonalShare);
    point = {SaturatingInt(start.x + std::copysign(distance, dx)),
             SaturatingInt(start.y + std::copysign(distance, dy))};
    return kDiagonal;
}

// From `through` to where the line meets the plane through it that has the axis for its normal; zero when it does not.
Vector3 OffsetInPlane(int axis, const Vector3& through, const Vector3& a, const Vector3& b)
{
    Vector3 normal, hit;
    normal[axis] = 1;
    if (!Plane(normal, through).IntersectLine(a, b, hit))
        return {};
    hit[axis] = through[axis];
    return hit - through;
}

} // namespace

void MoveFeedback::StartInScene(CameraMapping& view, const IntPoint& click, float hitDepth, const Vector3& centre)
{
    const Point2D onPage = view.DeviceToPage(click);
    mapping = &view;
    start = click;
    depth = hitDepth;
    reference = centre;
    grab = view.camera.ScreenToWorld({onPage.x, onPage.y, depth});
}

void MoveFeedback::StartOnPage(ViewMapping& view, const IntPoint& click, const Point2D& centre)
{
    const Point2D onPage = view.DeviceToPage(click);
    mapping2D = &view;
    start = click;
    reference = {centre.x, centre.y, 0};
    grab = {onPage.x, onPage.y, 0};
}

bool MoveFeedback::TrackStep(const IntPoint& point, ViewWindow& view)
{
    UpdateModifiers(MouseTracker(*view.viewPort));
    return MoveTo(point, view);
}

bool MoveFeedback::Step(MouseTracker& tracker)
{
    if (tracker.LastEvent() == kTrackModifiersChanged)
        UpdateModifiers(tracker);
    IntPoint point;
    const bool hasMoved = tracker.GetPoint(point);
    MoveTo(point, *window);
    return hasMoved;
}

bool MoveFeedback::UpdateModifiers(const MouseTracker& tracker)
{
    depthKey = tracker.ZKeyDown();
    constrain = !depthKey && tracker.ShiftDown();
    const int32_t tool = ShowVariant(tracker, constrain, MovesInDepth() ? kDepthMoveTool : CurrentTool);
    return std::exchange(shownTool, tool) != tool;
}

bool MoveFeedback::MoveTo(const IntPoint& point, ViewWindow& view)
{
    const bool hasScrolled = (mapping2D || !MovesInDepth()) && view.AutoScroll(point.x, point.y, false, false);
    if (mapping2D)
        ComputeOffset2D(point);
    else
        ComputeOffset3D(point);
    matrix.SetIdentity();
    matrix.TranslateByVector(offset);
    ShowPosition();
    return hasScrolled;
}

void MoveFeedback::ComputeOffset2D(IntPoint point)
{
    if (constrain)
        Constrain(point, start, 1);
    const Point2D onPage = mapping2D->DeviceToPage(point);
    offset = Vector3(onPage.x, onPage.y, 0) - grab;
}

void MoveFeedback::ComputeOffset3D(IntPoint point)
{
    const Direction direction = constrain ? Constrain(point, start, std::numbers::sqrt2 / 2) : kAsItIs;
    const Point2D onPage = mapping->DeviceToPage(point);
    const Vector3 near = mapping->camera.ScreenToWorld({onPage.x, onPage.y, depth});
    const Vector3 far = mapping->camera.ScreenToWorld({onPage.x, onPage.y, depth + kRayLength});
    const int axis = ViewAxisIndex(*mapping);

    if (MovesInDepth()) {
        offset = {};
        offset[axis] = PointsAtViewer(axis) ? DepthByDistance(axis, onPage)
                                            : OffsetInPlane(kDepthPlaneAxis[axis], grab, near, far)[axis];
        return;
    }
    offset = near[axis] == grab[axis] ? near - grab : OffsetInPlane(axis, grab, near, far);
    const bool isTurned = AxisAcrossPage(*mapping) == kUpAxis[axis];
    if (direction == kVertical)
        offset[(isTurned ? kUpAxis : kAcrossAxis)[axis]] = 0;
    else if (direction == kHorizontal)
        offset[(isTurned ? kAcrossAxis : kUpAxis)[axis]] = 0;
}

// Then it isn't seen to run aside, and no place on it lies under the mouse.
bool MoveFeedback::PointsAtViewer(int axis) const
{
    constexpr double kHardlyAside = 0.1; // of its length
    const Camera& camera = mapping->camera;
    const Vector3 towards = Normalized(camera.GetTarget() - camera.GetEye());
    return std::abs(towards[kDepthPlaneAxis[axis]]) < kHardlyAside;
}

// A point to the right on the page is one towards the viewer.
float MoveFeedback::DepthByDistance(int axis, const Point2D& onPage) const
{
    const Camera& camera = mapping->camera;
    const float toTheRight = onPage.x - mapping->DeviceToPage(start).x;
    return camera.GetTarget()[axis] > camera.GetEye()[axis] ? -toTheRight : toTheRight;
}

// On a page the info bar follows the mouse, in a scene the objects.
void MoveFeedback::ShowPosition() const
{
    dragReadout->ShowCentre(reference + offset);
    dragReadout->ShowPosition((mapping2D ? grab : reference) + offset);
}
