/*
 * Turns a mouse drag into scale factors about a fixed origin. Track projects the origin to a pixel
 * once and runs the drag. Each step compares the mouse's distance from that pixel with the
 * click's, picks the axes that the ratios apply to, and builds the matrix about the origin. The
 * modifier flags are refreshed only when the tracker reports a change, and they decide which axes
 * take part.
 */
#include "App/Views/Feedback/ScaleFeedback.h"

#include "App/Commands/Transform/Motions.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Views/Feedback/DragReadout.h"
#include "Resources/ResourceIds.h"

#include <algorithm>

// Keeps a factor above zero, where the scale would flatten the objects and could not be inverted.
constexpr double kSmallestFactor = 0.001;
constexpr double kOnAxis = 10; // pixels: with Shift, a mouse this close to a line through the origin scales along it

static Vector3 Along(int axis, float factor)
{
    Vector3 factors(1, 1, 1);
    factors[axis] = factor;
    return factors;
}

bool ScaleFeedback::Track(ViewWindow& document, const IntPoint& click, const Vector3& about)
{
    const CameraMapping& view = static_cast<CameraMapping&>(*document.viewMapping);
    Vector3 onPage;
    view.camera.WorldToScreen(about, onPage);
    origin = about;
    projectedOrigin = view.PageToDevice(Point2DFromPoint3D(onPage));
    // Flags from an earlier drag must not last, since a step reads the keys only after a change.
    uniform = depthAxis = false;

    SetCursorById(kCursorMove);
    const bool hasMoved = TrackWithFeedback(*this, document, click);
    application->ShowToolName(Application::kCurrentToolName);
    return hasMoved;
}

bool ScaleFeedback::Step(MouseTracker& tracker)
{
    if (tracker.LastEvent() == kTrackModifiersChanged)
        UpdateModifiers(tracker);
    IntPoint point;
    const bool hasMoved = tracker.GetPoint(point);
    const Vector3 factors = ComputeScale(point);
    Matrix4 scale;
    scale.Scale(factors);
    matrix = About(origin, scale);
    ShowScale(factors);
    return hasMoved;
}

void ScaleFeedback::UpdateModifiers(const MouseTracker& tracker)
{
    depthAxis = tracker.ZKeyDown();
    // The Z key wins when Shift is down as well.
    uniform = !depthAxis && tracker.ShiftDown();
    ShowVariant(tracker, uniform, CurrentTool);
}

Vector3 ScaleFeedback::ComputeScale(const IntPoint& point) const
{
    // Distances have no sign, so dragging past the origin to its other side enlarges again and
    // never mirrors.
    const auto distance = [](int32_t a, int32_t b) { return std::abs(static_cast<double>(a) - b); };
    const auto factor = [](double now, double lever) {
        // A click 50 pixels from the origin and a mouse at 75 give 1.5. A lever under 4 pixels
        // gives 1, which also avoids a division by zero.
        return lever < kShortestLever ? 1.0f : static_cast<float>(std::max(now / lever, kSmallestFactor));
    };
    const double dx = distance(point.x, projectedOrigin.x), dy = distance(point.y, projectedOrigin.y);
    const double leverY = distance(start.y, projectedOrigin.y);
    const float across = factor(dx, distance(start.x, projectedOrigin.x));
    const float up = factor(dy, leverY);

    if (depthAxis)
        return Along(ViewAxisIndex(*mapping), up);
    // Neither distance is twice the other or more: 30 across and 20 up is diagonal, 50 across and
    // 15 up is not. That second case is also too far from both lines, so even with Shift it falls
    // through to the unconstrained factors at the end.
    const bool isDiagonal = dx < 2 * dy && dy < 2 * dx;
    if (uniform && isDiagonal) {
        const float all = leverY < kShortestLever ? across : up;
        return {all, all, all};
    }
    const int upright = AxisUpPage(*mapping);
    if (uniform && dy < kOnAxis)
        return Along(AxisAcrossPage(*mapping), across);
    if (uniform && dx < kOnAxis)
        return Along(upright, up);
    Vector3 factors(across, across, across);
    factors[upright] = up;
    return factors;
}

void ScaleFeedback::ShowScale(const Vector3& factors)
{
    dragReadout->ShowScale(factors, uniform);
    ShowSlowReadoutsIfDue();
}

void ScaleFeedback::ShowSlowReadouts()
{
    dragReadout->ShowCentre(TransformPoint3(box.GetCenter(), matrix));
}
