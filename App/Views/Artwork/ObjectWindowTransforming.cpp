/*
 * Scales and rotates the selected artwork about a reference point while the mouse is held. The
 * tool methods first settle that point, and TrackTransform then runs the drag, asking a function
 * for the matrix of each step. The artwork is changed only for show and is put back at the end, so
 * the lasting change is left to the returned command.
 */
#include "App/Art/Groups/ShownBounds.h"
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Commands/Paths/SavedGeometry.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/Geometry/Angles.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Views/Artwork/LiveDrag.h"
#include "App/Views/Editor/Clicks.h"
#include "App/Views/Feedback/AxisRotateTracker.h"
#include "App/Views/Feedback/DragReadout.h"
#include "App/Views/Feedback/DragVariant.h"
#include "App/Views/Feedback/ScaleFeedback.h"

#include <cmath>

namespace {

IntPoint Distances(const IntPoint& a, const IntPoint& b)
{
    return {std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

// From the distances of the press and of the mouse to the reference point. They never mirror.
Vector3 ScaleFactors(IntPoint base, IntPoint now, bool isConstrained)
{
    // A press too close to the reference point on one axis has no lever there; its zero makes the
    // ratio 1 instead of a huge factor.
    base = {base.x < kShortestLever ? 0 : base.x, base.y < kShortestLever ? 0 : base.y};
    if (isConstrained) {
        const int32_t longer = std::max(now.x, now.y);
        // The longer distance counts for both axes, unless the other is at most half of it and
        // drops out. With a base of 50, {100, 80} becomes {100, 100} and scales by 2 and 2, while
        // {100, 30} becomes {100, 0} and scales by 2 and 1.
        now = {now.y / 2 >= now.x ? 0 : longer, now.x / 2 >= now.y ? 0 : longer};
        base.x = base.y = std::max(base.x, base.y);
    }
    // A zero on either side answers 1, so there is neither a division by zero nor art squeezed to
    // nothing.
    const auto ratio = [](int32_t to, int32_t from) { return to && from ? static_cast<float>(to) / from : 1.0f; };
    return {ratio(now.x, base.x), ratio(now.y, base.y), 1};
}

// In degrees, counter-clockwise on the screen.
double AngleAbout(const IntPoint& centre, const IntPoint& point)
{
    // The y difference is taken the other way round because y grows downwards on the screen: a
    // point straight above the centre gives 90.
    return ToDegrees(std::atan2(centre.y - point.y, point.x - centre.x));
}

// Shows the selection under the change that each step answers, about the reference point, and leaves it as it was.
template<class Kind>
Command* TrackTransform(ObjectWindow& window, const IntPoint& press, const std::function<Matrix4(LiveDrag&)>& changeAt)
{
    Artwork& artwork = *window.artwork;
    SavedGeometry original;
    if (original.Save(artwork)) {
        window.owner->NoMemoryAlert();
        return nullptr;
    }
    // Taken before the first change, since the readout applies the whole matrix to it at each
    // step.
    const Vector3 centre = InSpace(CentreOfMovable(artwork));
    Matrix4 matrix;
    bool copies = false;
    {
        LiveDrag drag(window, press);
        for (bool hasMoved = false; drag.Poll();) {
            // Stays true once the mouse has moved, even if it comes back to the press. Alt makes
            // no copy before that.
            hasMoved = hasMoved || drag.Point() != press;
            copies = hasMoved && drag.AltDown();
            ShowDragVariant(drag.ShiftDown(), drag.AltDown(), CurrentTool);
            matrix = About(InSpace(window.referencePoint), changeAt(drag));
            drag.ShowChange([&] {
                // Each step starts from the saved geometry, because the matrix holds the whole
                // change since the press; without this the steps would pile up.
                original.Restore(artwork);
                artwork.Transform(matrix, true);
            });
            dragReadout->ShowCentre(TransformPoint3(centre, matrix));
        }
        original.Restore(artwork);
    }
    // Also true if no step ran. Then there is no command, not even for a copy.
    if (matrix == Matrix4())
        return nullptr;
    return copies ? window.NewTransformCommand(matrix, true, true) : window.NewCommand<Kind>(artwork, matrix);
}

} // namespace

// A mere click sets it.
bool ObjectWindow::TakeReferencePoint(const IntPoint& point)
{
    CountClicks(*this, point);
    const bool isClick = !BecomesDrag(*this);
    if (isClick)
        referencePoint = DeviceToPage(point);
    return isClick;
}

// After a mere click the tool becomes the one that drags about that point, and the answer is false.
bool ObjectWindow::BeginAboutSelection(const IntPoint& point, int32_t dragTool)
{
    if (!artwork->IsSelected())
        return false;
    if (TakeReferencePoint(point)) {
        CurrentTool = dragTool;
        return false;
    }
    // A real drag replaces any point set earlier with the centre of what can move.
    referencePoint = CentreOfMovable(*artwork);
    return true;
}

Command* ObjectWindow::ScaleToolDown(const IntPoint& point)
{
    return BeginAboutSelection(point, kScaleDragTool) ? TrackScaling(point) : nullptr;
}

Command* ObjectWindow::ScaleDrag(const IntPoint& point)
{
    // Keeps the point of an earlier click for a drag. The selection is tested first, so that
    // without one a click does not move the point.
    return artwork->IsSelected() && !TakeReferencePoint(point) ? TrackScaling(point) : nullptr;
}

Command* ObjectWindow::RotateToolDown(const IntPoint& point)
{
    return BeginAboutSelection(point, kRotate2DDragTool) ? TrackRotation(point) : nullptr;
}

Command* ObjectWindow::RotateDrag(const IntPoint& point)
{
    return artwork->IsSelected() && !TakeReferencePoint(point) ? TrackRotation(point) : nullptr;
}

Command* ObjectWindow::TrackScaling(const IntPoint& point)
{
    const IntPoint centre = viewMapping->PageToDevice(referencePoint);
    // The function refers to locals of this method, which works because TrackTransform has
    // finished calling it when it returns.
    return TrackTransform<ScaleCommand>(*this, point, [&](LiveDrag& drag) {
        const Vector3 factors =
            ScaleFactors(Distances(point, centre), Distances(drag.ScrollToPoint(), centre), drag.ShiftDown());
        dragReadout->ShowScale(factors, drag.ShiftDown() && factors.x == factors.y);
        Matrix4 change;
        change.Scale(factors);
        return change;
    });
}

Command* ObjectWindow::TrackRotation(const IntPoint& point)
{
    const IntPoint centre = viewMapping->PageToDevice(referencePoint);
    return TrackTransform<RotateCommand>(*this, point, [&](LiveDrag& drag) {
        // Both angles are taken about the same centre, so the press may lie in any direction: from
        // right of the centre to straight above it they are 0 and 90.
        const double angle = SweptAngle(AngleAbout(centre, point), AngleAbout(centre, drag.Point()), drag.ShiftDown());
        dragReadout->ShowAngles(ToRadians(angle), 0, 0);
        Matrix4 change;
        change.RotateZ(angle);
        return change;
    });
}
