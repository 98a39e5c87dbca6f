/*
 * Draws what a drag shows: the selected objects under the drag's matrix, or a box with lettered
 * faces when they take too long. ProjectBox must run first for each matrix, because it sets the
 * area, the pixel corners, the visible faces and the clipped flag that the drawing relies on.
 * Frames are built in the beta buffer over a copy of the alpha buffer, and the caller brings them
 * to the screen. Once `boxOnly` is set, DrawFeedback keeps to the box until DrawObjects is called
 * directly and completes.
 */
#include "App/Views/Feedback/TrackFeedback.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/BusyTicker.h"
#include "App/Views/Feedback/BoxFaces.h"

namespace {

constexpr int32_t kAreaMargin = 3; // pixels
constexpr uint16_t kAllFaces = 0x3F;
constexpr double kLetterInset = 1.0 / 8; // of a face's diagonal

Vector3 Midpoint(const Vector3& a, const Vector3& b)
{
    return Interpolate(a, b, 0.5);
}

using ::Midpoint;

// In pixels or in space.
template<class Point, class DrawLine>
void DrawLetter(DrawingPortBase& port, std::size_t face, const std::array<Point, 4>& quad, DrawLine drawLine)
{
    // The strokes refer to six points: the four corners, the middle of the first edge as 4, and
    // the middle of the quad as 5.
    const Point foot = Midpoint(quad[0], quad[1]);
    const Point points[kLetterPointCount] = {quad[0], quad[1], quad[2],
                                             quad[3], foot,    Midpoint(foot, Midpoint(quad[2], quad[3]))};
    if (IsFirstOfPair(face))
        port.SetPenPattern(kPenGray);
    for (const LetterStroke& stroke : kBoxFaces[face].letter)
        drawLine(points[stroke.from], points[stroke.to]);
    if (IsFirstOfPair(face))
        port.SetPenPattern(kPenSolid);
}

// In a parallel projection one of two opposite faces shows, even when both are seen edge on.
uint16_t VisibleFaces(const std::array<IntPoint, 8>& corners, bool isPerspective)
{
    uint16_t mask = 0;
    bool shows = false;
    for (std::size_t face = 0; face < kBoxFaces.size(); ++face) {
        const auto [a, b, c] = kBoxFaces[face].turn;
        // In a parallel projection the second face of a pair takes the opposite of the first one's
        // result. This needs the two to be neighbours in kBoxFaces, the first one leading.
        shows = isPerspective || IsFirstOfPair(face) ? TurnsClockwise(corners[a], corners[b], corners[c]) : !shows;
        mask |= shows << face;
    }
    return mask;
}

} // namespace

void TrackFeedback::ProjectBox(const CameraMapping& view, const Matrix4& by)
{
    BBox3D seen = box;
    seen.Transform(by);
    boxClipped = seen.ProjectThroughCamera(view.camera);
    const auto pixelOf = [&](const Vector3& onPage) { return view.PageToDevice(Point2DFromPoint3D(onPage)); };
    const IntPoint low = pixelOf(seen.min), high = pixelOf(seen.max);
    area = IntRectFromPoints(low.x, low.y, high.x, high.y);
    // A negative inset widens the area by 3 pixels on each side, so that lines along its border
    // are copied and erased with it.
    IntRectInset(area, -kAreaMargin, -kAreaMargin);

    faceMask = 0;
    // `corners` keeps its old values here, so a clipped box has to be drawn from space and not
    // from them.
    if (boxClipped)
        return;
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = pixelOf(seen.GetCorners()[i]);
    faceMask = VisibleFaces(corners, view.camera.IsPerspective());
}

void TrackFeedback::ProjectBoxUntransformed(const CameraMapping& view)
{
    ProjectBox(view, {});
    // Has to follow ProjectBox, which works out a mask of its own.
    faceMask = kAllFaces;
}

void TrackFeedback::DrawFeedback(CameraMapping& view, Scene3D* scene, const Matrix4& by)
{
    if (scene && !boxOnly)
        return DrawObjects(view, *scene, by, preferences.feedbackSetting);
    view.Port()->BeginBeta();
    if (boxClipped)
        DrawClippedBox(view, by);
    else
        DrawBox(view);
    view.Port()->EndBeta();
}

void TrackFeedback::DrawObjects(CameraMapping& view, Scene3D& scene, const Matrix4& by, uint32_t timeLimit)
{
    DrawingPortBase& port = *view.Port();
    // Wipes the previous frame from the area before the objects are drawn.
    port.CopyAlphaToBeta(area);
    view.camera.SetFeedbackMatrix(by);
    // The limit covers the drawing of the scene alone. A nonzero result from DrawInView means that
    // the objects were not finished, and the box takes over.
    BusyTickerStart(this, timeLimit, 0);
    port.BeginBeta();
    boxOnly = scene.DrawInView(view, kDrawSkipUnselected) != 0;
    port.EndBeta();
    BusyTickerStop();
    // Must be undone before the box is drawn, since the box has the matrix worked in already and
    // would be moved twice.
    view.camera.ResetFeedbackMatrix();

    if (boxOnly) {
        // Removes the objects drawn so far. The call after it passes no scene, so it goes straight
        // to the box and cannot come back here.
        port.CopyAlphaToBeta(area);
        DrawFeedback(view, nullptr, by);
    }
}

void TrackFeedback::DrawBox(CameraMapping& view) const
{
    DrawingPortBase& port = *view.Port();
    const auto drawLine = [&](const IntPoint& from, const IntPoint& to) { port.DrawLine(from.x, from.y, to.x, to.y); };
    const auto shows = [this](std::size_t face) { return faceMask >> face & 1; };
    for (std::size_t face = 0; face < kBoxFaces.size(); ++face) {
        const auto [a, b, c, d] = kBoxFaces[face].quad;
        // A copy, because the inset changes the quad while the edges below still need the true
        // corners.
        std::array quad = {corners[a], corners[b], corners[c], corners[d]};
        if (shows(face) && InsetFaceQuad(quad))
            DrawLetter(port, face, quad, drawLine);
    }
    for (const BoxEdge& edge : kBoxEdges)
        if (shows(edge.face) || shows(edge.otherFace))
            drawLine(corners[edge.from], corners[edge.to]);
}

// All of it, in space, where each line is cut at the camera's near distance.
void TrackFeedback::DrawClippedBox(CameraMapping& view, const Matrix4& by) const
{
    BBox3D moved = box;
    moved.Transform(by);
    const Vector3* const corner = moved.GetCorners();
    const auto drawLine = [&](const Vector3& from, const Vector3& to) { view.DrawLine3D(from, to); };
    const auto inset = [&](int from, int opposite) {
        // With opposite corners at (0, 0, 0) and (8, 8, 0), the letter's corner lies at (1, 1, 0).
        return Interpolate(corner[from], corner[opposite], kLetterInset);
    };
    for (const BoxEdge& edge : kBoxEdges)
        drawLine(corner[edge.from], corner[edge.to]);
    for (std::size_t face = 0; face < kBoxFaces.size(); ++face) {
        const auto [a, b, c, d] = kBoxFaces[face].quad;
        DrawLetter(*view.Port(), face, std::array{inset(a, d), inset(b, c), inset(c, b), inset(d, a)}, drawLine);
    }
}
