/*
 * Holds what the drags share: the Alt state, the pacing of slow readouts, and conversions between
 * the page and the world's axes. The axis functions read the camera's orientation, so that a drag
 * across or up the page can be assigned to a world axis.
 */
#include "App/Views/Feedback/TrackFeedback.h"

#include "App/Art/Command.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Views/Feedback/DragVariant.h"
#include "Platform/Kernel/Clock.h"

#include <bit>

constexpr uint32_t kTicksBetweenReadouts = 10;

TrackFeedback::TrackFeedback(const BBox3D& box) : box(box)
{
}

// Defined here because the header only declares Command, and deleting `liveCommand` needs the
// whole type.
TrackFeedback::~TrackFeedback() = default;

int32_t TrackFeedback::ShowVariant(const MouseTracker& tracker, bool isConstrained, int32_t plainTool)
{
    copies = tracker.AltDown();
    return ShowDragVariant(isConstrained, copies, plainTool);
}

void TrackFeedback::ShowSlowReadoutsIfDue()
{
    const uint32_t now = TickCount();
    // The first call goes through, as `nextReadoutTick` starts at 0.
    if (now < nextReadoutTick)
        return;
    nextReadoutTick = now + kTicksBetweenReadouts;
    ShowSlowReadouts();
}

Vector3 DeviceToWorldAtTargetDepth(const CameraMapping& view, const IntPoint& point)
{
    const Point2D onPage = view.DeviceToPage(point);
    Vector3 target;
    // Only the depth of the projected target is used; x and y come from the pixel.
    view.camera.WorldToScreen(view.camera.GetTarget(), target);
    return view.camera.ScreenToWorld({onPage.x, onPage.y, target.z});
}

int ViewAxisIndex(const CameraMapping& view)
{
    // The position of the lowest set bit: 1, 2 and 4 become 0, 1 and 2.
    return std::countr_zero(static_cast<uint32_t>(view.camera.GetViewAxis()));
}

// `row` is that of the viewer's axis in the camera's orientation.
static int AxisMostAlong(const CameraMapping& view, int row, int preferred)
{
    constexpr float kAsMuch = 0.001f; // views from a corner show two or three alike
    const Matrix4& orientation = view.camera.GetOrientation();
    const auto length = [&](int axis) { return std::abs(orientation.m[4 * axis + row]); };
    int longest = preferred;
    for (int axis = 0; axis < 3; ++axis)
        if (length(axis) > length(longest) + kAsMuch)
            longest = axis;
    return longest;
}

int AxisAcrossPage(const CameraMapping& view)
{
    return AxisMostAlong(view, 0, 0);
}

int AxisUpPage(const CameraMapping& view)
{
    return AxisMostAlong(view, 1, 1);
}
