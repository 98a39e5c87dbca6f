/*
 * Lets the user drag out a new object as a live preview in the scene. Track waits for a real drag,
 * clears the selection and adds the preview; TrackPreview then runs the tracking, whose steps turn
 * the mouse's place into size, centre and matrix, and takes the preview out again. The last size
 * and centre stay in the fields afterwards.
 */
#include "App/Views/Feedback/PrimitiveFeedback.h"

#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Views/Feedback/DragReadout.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

constexpr int32_t kDragThreshold = 4; // pixels
constexpr float kSmallestSize = 0.001f;

// By the viewing axis: the axis whose size the depth copies, without the Z key and with it.
constexpr int kDepthSource[3][2] = {{2, 1}, {0, 2}, {0, 1}};

// Polls until the mouse is 4 pixels off in either direction; false when the tracking ends first,
// so that a click makes nothing.
bool WaitForDrag(DrawingPort& port, const IntPoint& click)
{
    MouseTracker tracker(port, click.x, click.y);
    for (IntPoint point; tracker.Poll();) {
        tracker.GetPoint(point);
        if (std::abs(point.x - click.x) >= kDragThreshold || std::abs(point.y - click.y) >= kDragThreshold)
            return true;
    }
    return false;
}

// A view type that keeps a copy of the scene has to learn that the selected object has come or is about to go. The
// others draw what is dragged as an outline.
void TellViewType(ViewWindow& document, CommandProcessor::Stamp before, CommandProcessor::Stamp after)
{
    ViewHandlerAdapter* const handlers = document.GetViewHandlers();
    const auto isActive = [&](int name) { return handlers->IsNamed(handlers->ActiveIndex(), name); };
    // The null test has to stay first, because isActive goes through handlers.
    if (!handlers || isActive(kViewNameWireframe) || isActive(kViewNameVector) || isActive(kViewNameRaster))
        return;
    Command notice;
    notice.SetFlags(kCmdObjectsChanged);
    document.commandProcessor->SetCommandState(notice, before, after);
    handlers->Notify(notice);
}

} // namespace

bool DragFeedback3::Track(ViewWindow& document, const IntPoint& click, const Vector3& from, bool isFlat)
{
    SetCursorById(kCursorMove);
    anchor = centre = from;
    flat = isFlat;
    uniform = altDepth = fromCentre = false;
    // A unit cube about the origin, so that scaling by size and moving to centre gives the dragged
    // box.
    box = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    // Comes before the deselecting, so that a mere click leaves the selection as it was.
    if (!WaitForDrag(*document.viewPort, click))
        return false;

    Scene3D& scene = *document.GetScene();
    Command* const deselect = new SelectObjectCommand(&scene, kModeSelectGroup, SelectObjectCommand::kDeselect);
    if (deselect && document.DoCommand(deselect) != 0)
        return false;
    // Owned here for the length of the drag: TrackPreview has to take it out of the scene before
    // this pointer deletes it.
    const std::unique_ptr<GObject> preview(deselect ? BuildPreview(scene.attributeTable->currentIndex, anchor)
                                                    : nullptr);
    if (!preview || scene.AddChild(preview.get()) != 0) {
        application->NoMemoryAlert();
        return false;
    }
    return TrackPreview(document, click, *preview);
}

bool DragFeedback3::TrackPreview(ViewWindow& document, const IntPoint& click, GObject& preview)
{
    Scene3D& scene = *document.GetScene();
    preview.Select(1, 0);
    preview.ChildSelectionChanged(kModeRecount, nullptr);
    preview.Changed(kBoundsChangedBack);

    TellViewType(document, CommandProcessor::kStampNothing, CommandProcessor::kStampCurrent);
    const bool hasMoved = TrackWithFeedback(*this, document, click);
    // The stamps are swapped to announce the removal, while the preview is still in the scene.
    TellViewType(document, CommandProcessor::kStampCurrent, CommandProcessor::kStampNothing);

    // No record may name the preview once it is gone.
    liveCommand.reset();
    scene.RemoveChild(mapping, &preview);
    scene.Select(0, 0);
    document.commandProcessor->CaptureSelection();
    return hasMoved;
}

// The preview is built at the anchor, and scaled about the origin.
Matrix4 DragFeedback3::GetMatrix() const
{
    Matrix4 toOrigin;
    toOrigin.TranslateByVector(-anchor);
    return toOrigin;
}

bool DragFeedback3::Step(MouseTracker& tracker)
{
    if (tracker.LastEvent() == kTrackModifiersChanged)
        ReadModifierState(tracker);
    const bool hasMoved = Update(tracker);
    dragReadout->ShowSize(size);
    return hasMoved;
}

void DragFeedback3::ReadModifierState(const MouseTracker& tracker)
{
    // Z outranks Shift: with both held, the depth changes its source and the sizes aren't made
    // equal.
    altDepth = tracker.ZKeyDown();
    uniform = !altDepth && tracker.ShiftDown();
    fromCentre = tracker.AltDown();
}

bool DragFeedback3::Update(MouseTracker& tracker)
{
    IntPoint point, delta;
    const bool hasMoved = tracker.GetPoint(point);
    window->AutoScroll(point.x, point.y, false, false);
    tracker.GetDelta(delta);
    // A drag along one direction of the screen still has a size in the other.
    const Vector3 corner = DeviceToWorldAtTargetDepth(*mapping, {point.x + (delta.x == 0), point.y + (delta.y == 0)});

    const Vector3 span = corner - anchor;
    // The larger of span and its negative is its absolute value; the smallest size keeps a scale
    // of zero out of the matrix.
    const Vector3 extent =
        WithDepth(ComponentMax(ComponentMax(span, -span), {kSmallestSize, kSmallestSize, kSmallestSize}));
    // Along one axis, from an anchor at 10 to a corner at 4, the size is 6 and the centre 7; with
    // fromCentre they are 12 and 10.
    size = fromCentre ? 2 * extent : extent;
    centre = anchor;
    if (!fromCentre)
        for (int axis = 0; axis < 3; ++axis)
            centre[axis] += (span[axis] > 0 ? extent[axis] : -extent[axis]) / 2;

    // Scaling comes first, or it would stretch the centre's offset as well.
    matrix.SetIdentity();
    matrix.Scale(size);
    matrix.TranslateByVector(centre);
    return hasMoved;
}

Vector3 DragFeedback3::WithDepth(Vector3 extent) const
{
    const int axis = ViewAxisIndex(*mapping);
    // These are the two sizes across the view. Looking along z at 3 by 5, the depth becomes 3, or
    // 5 with the Z key, and with Shift all three become 5.
    const float plain = extent[kDepthSource[axis][0]], other = extent[kDepthSource[axis][1]];
    if (const float larger = std::max(plain, other); uniform)
        extent = {larger, larger, larger};
    else
        extent[axis] = altDepth ? other : plain;
    // Comes last, so that a flat object stays thin even when uniform has set all three sizes.
    if (flat)
        extent[axis] = 1 / window->ZoomFactor();
    return extent;
}
