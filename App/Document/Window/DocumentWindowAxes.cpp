/*
 * Draws the small marker of the three axes at the scene's origin, each axis a line with its letter
 * behind the end. The strokes are fixed tables in a plane of their own, which DrawAxis places in
 * the scene and sends through the camera. DrawAxes first tests the update rectangle against a
 * cached rectangle around the marker, and sets the color or pen pattern back when it is done.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Views/Feedback/TrackFeedback.h"

#include <span>

namespace {

enum Axis { kX, kY, kZ };

// In units of the scene, up to the actual size; zoomed in further, the marker keeps its size on the screen.
constexpr float kLength = 40, kLetterSize = 8, kGap = 4;
// The letters run from 44 to 52 along the axis; the fork of the Y reaches on to 56.
constexpr float kLetterStart = kLength + kGap, kLetterEnd = kLetterStart + kLetterSize;

constexpr RgbaColor kMarkerGray = {127, 127, 127, 0}, kBlack = {0, 0, 0, 0};

// x runs along the axis, y across it.
struct Stroke {
    Point2D from, to;
};

constexpr Stroke kAxisX[] = {
    {{0, 0}, {kLength, 0}},
    {{kLetterStart, kLetterSize}, {kLetterEnd, -kLetterSize}},
    {{kLetterEnd, kLetterSize}, {kLetterStart, -kLetterSize}},
};
constexpr Stroke kAxisY[] = {
    {{0, 0}, {kLength, 0}},
    {{kLetterEnd + kGap, -kGap}, {kLetterEnd, 0}},
    {{kLetterEnd + kGap, kGap}, {kLetterEnd, 0}},
    {{kLetterEnd, 0}, {kLetterStart, 0}},
};
constexpr Stroke kAxisZ[] = {
    {{0, 0}, {kLength, 0}},
    {{kLetterEnd, kLetterSize}, {kLetterStart, kLetterSize}},
    {{kLetterEnd, kLetterSize}, {kLetterStart, -kLetterSize}},
    {{kLetterStart, -kLetterSize}, {kLetterEnd, -kLetterSize}},
};

// A letter lies in the plane of its axis and another one, which is not the one that is looked along.
struct LetteredAxis {
    std::span<const Stroke> strokes;
    // When the view looks along `across`, acrossOtherwise takes its place, as the letter would
    // otherwise be seen edge on and shrink to a line.
    Axis along, across, acrossOtherwise;
};

constexpr LetteredAxis kAxes[] = {{kAxisX, kX, kY, kZ}, {kAxisY, kY, kX, kZ}, {kAxisZ, kZ, kY, kX}};

float MarkerScale(const ViewWindow& window)
{
    // At a zoom of 2 the scale is 0.5, so an axis of 40 becomes 20 units and still shows as 40. At
    // a zoom of 0.5 the scale stays 1 and the axis shows as 20.
    return 1 / std::max(window.ZoomFactor(), 1.0f);
}

void DrawAxis(CameraMapping& view, const LetteredAxis& axis, float scale)
{
    const Axis across = axis.across == ViewAxisIndex(view) ? axis.acrossOtherwise : axis.across;
    const auto inScene = [&](const Point2D& point) {
        Vector3 place;
        place[axis.along] = point.x * scale;
        place[across] = point.y * scale;
        return place;
    };
    for (const Stroke& stroke : axis.strokes)
        view.DrawLine3D(inScene(stroke.from), inScene(stroke.to));
}

} // namespace

const IntRect& DocumentWindow::ComputeAxesRect()
{
    if (!axesRect) {
        const float scale = MarkerScale(*this);
        // From -8, for the half of a letter below its axis, up to the letter ends, with y going to
        // 56 for the fork of the Y. At a zoom of 2 that is -4 to 26, and 28 for y.
        BBox3D box(Vector3(-kLetterSize, -kLetterSize, -kLetterSize) * scale,
                   Vector3(kLetterEnd, kLetterEnd + kGap, kLetterEnd) * scale);
        box.ProjectThroughCamera(GetCamera());
        const IntPoint low = cameraMapping->PageToDevice(Point2DFromPoint3D(box.min));
        const IntPoint high = cameraMapping->PageToDevice(Point2DFromPoint3D(box.max));
        axesRect = IntRectFromPoints(low.x, low.y, high.x, high.y);
    }
    return *axesRect;
}

void DocumentWindow::DrawAxes(const IntRect& rect, bool forViewHandler)
{
    if (!IntRectOverlaps(rect, ComputeAxesRect()))
        return;
    if (forViewHandler)
        cameraMapping->SetColor(kMarkerGray);
    else
        viewPort->SetPenPattern(kPenGray);

    const bool looksAgainstAxis = GetCamera().GetViewAxisCode() != GetCamera().GetViewAxis();
    // The axis that is looked along is left out when the two answers of the camera differ; the
    // other two are drawn in any case.
    for (const LetteredAxis& axis : kAxes)
        if (axis.along != ViewAxisIndex(*cameraMapping) || !looksAgainstAxis)
            DrawAxis(*cameraMapping, axis, MarkerScale(*this));

    if (forViewHandler)
        cameraMapping->SetColor(kBlack);
    else
        viewPort->SetPenPattern(kPenSolid);
}
