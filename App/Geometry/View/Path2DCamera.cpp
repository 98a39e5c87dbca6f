/*
 * Draws a contour through a camera and tests what the mouse or a rectangle touches. Drawing hands
 * scene points with z = 0 to the 3D calls of CameraMapping. The tests instead project the points
 * of each segment to the page and work on that flat picture. These walks go from the start point
 * through the segments in order, since a segment stores no starting anchor and takes it from the
 * one before.
 */
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/System/BusyTicker.h"

// Artwork lies in the plane z = 0 of the scene.

namespace {

constexpr int kSelectedOnly = 8;         // draw the selected parts only
constexpr int kWithoutFullySelected = 4; // leave out what is selected with all its points

Vector3 InScene(const Point2D& point)
{
    return {point.x, point.y, 0};
}

Vector3 OnPage(const Camera& camera, const Point2D& point)
{
    Vector3 page;
    camera.PlanarToScreen(point, page);
    return page;
}

// Where a contour's anchor is seen; false in front of the near plane.
bool ProjectVisible(const Camera& camera, const Point2D& anchor, Point2D& page)
{
    // The page point is written even when the answer is false, so a caller must look at the answer
    // before using it.
    const Vector3 viewPoint = camera.ToViewSpace2D(anchor);
    page = Point2DFromPoint3D(camera.Project(viewPoint));
    return viewPoint.z >= camera.GetNear();
}

// As seen on the page, with depths; `start` lies there already.
Bezier3D PictureOf(const Camera& camera, const Segment2D& segment, const Vector3& start)
{
    // Points 0 and 1 of a segment are its controls and point 2 is its end; the beginning has to
    // come from the caller.
    return {start, OnPage(camera, segment.GetPoint(0)), OnPage(camera, segment.GetPoint(1)),
            OnPage(camera, segment.GetPoint(2))};
}

Bezier2D Flat(const Bezier3D& curve)
{
    return {Point2DFromPoint3D(curve.p0), Point2DFromPoint3D(curve.p1), Point2DFromPoint3D(curve.p2),
            Point2DFromPoint3D(curve.p3)};
}

bool HitPictureOfAnchor(const ViewMapping& mapping, const Point2D& point, const Vector3& anchor, Vector3& hitPoint)
{
    if (!mapping.HitPoint(point, Point2DFromPoint3D(anchor)))
        return false;
    hitPoint = anchor;
    return true;
}

bool HitPicture(const ViewMapping& mapping, const Point2D& point, const Bezier3D& picture, bool straight,
                Vector3& hitPoint)
{
    // The parameter is found on the flat picture and then applied to the points that still have
    // their depths, so hitPoint carries a depth too. On a miss hitPoint stays as it was.
    const Bezier2D flat = Flat(picture);
    float t;
    if (straight ? !mapping.HitSegmentParam(point, flat.p0, flat.p3, t) : !mapping.HitBezier(point, flat, t))
        return false;
    hitPoint = straight ? Interpolate(picture.p0, picture.p3, t) : picture.PointAt(t);
    return true;
}

} // namespace

int Path2D::DrawThroughCamera(CameraMapping& mapping, int mode) const
{
    // The two bits can be combined: mode 12 draws segments that are selected, but not fully.
    const bool selectedOnly = mode & kSelectedOnly;
    const bool withoutFullySelected = mode & kWithoutFullySelected;
    // The flags of the whole path settle these cases without a look at its segments.
    if ((selectedOnly && !(flags & kPathSomeSelected)) || (withoutFullySelected && (flags & kPathAllSelected)))
        return 0;
    // Polled once, before anything is drawn, so a nonzero answer means that nothing of this
    // contour was drawn.
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;

    Point2D page;
    if (segments.IsEmpty() && ProjectVisible(mapping.camera, start, page))
        mapping.DrawCross(page);
    Vector3 from = InScene(start);
    for (const Segment2D* segment : segments) {
        const Vector3 end = InScene(segment->GetEndPoint());
        const bool leftOut =
            (selectedOnly && !segment->IsSelected()) || (withoutFullySelected && segment->IsFullySelected());
        // A straight segment is drawn from its two ends alone; its control points are not read.
        if (!leftOut && (segment->flags & kSegStraight))
            mapping.DrawLine3D(from, end);
        else if (!leftOut)
            mapping.DrawCurve3D({from, InScene(segment->GetPoint(0)), InScene(segment->GetPoint(1)), end});
        // This must also happen for a segment left out, or the next one would begin at the wrong
        // anchor.
        from = end;
    }
    return 0;
}

int Path2D::DrawMarksThroughCamera(CameraMapping& mapping) const
{
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    if (!(flags & kPathSomeSelected))
        return 0;
    const auto drawAnchor = [&](const Point2D& anchor, bool selected) {
        Point2D page;
        if (ProjectVisible(mapping.camera, anchor, page))
            mapping.DrawHandle(page, selected, IsLocked(), false);
    };
    drawAnchor(start, true);
    for (const Segment2D* segment : segments)
        drawAnchor(segment->GetEndPoint(), segment->IsSelected());
    return 0;
}

PathHit Path2D::HitTestThroughCamera(const CameraMapping& mapping, const Point2D& point, Segment2D** hit,
                                     Vector3& hitPoint) const
{
    // Cleared first, so a hit on the start anchor answers kHitAnchor with a null segment. That is
    // how a caller tells it from the end anchor of a segment, which comes with its segment.
    if (hit)
        *hit = nullptr;
    Vector3 from = OnPage(mapping.camera, start);
    if (HitPictureOfAnchor(mapping, point, from, hitPoint))
        return kHitAnchor;
    // This walk uses the list's own cursor: a hit leaves it on the segment found, and other code
    // that moves the cursor of the same list must not run inside the loop.
    for (segments.SetCursor(0); segments.Remaining(); segments.StepCursor()) {
        Segment2D* const segment = segments.Current();
        const Bezier3D picture = PictureOf(mapping.camera, *segment, from);
        PathHit found = kHitNothing;
        // The anchor is tried before the segment, because a point near the end of a segment
        // usually hits both and the anchor has to win.
        if (HitPictureOfAnchor(mapping, point, picture.p3, hitPoint))
            found = kHitAnchor;
        else if (HitPicture(mapping, point, picture, segment->flags & kSegStraight, hitPoint))
            found = kHitSegment;
        if (found != kHitNothing) {
            if (hit)
                *hit = segment;
            return found;
        }
        from = picture.p3;
    }
    return kHitNothing;
}

bool Path2D::SelectInRectThroughCamera(const CameraMapping& mapping, const Rect2D& rect) const
{
    Vector3 from = OnPage(mapping.camera, start);
    if (segments.IsEmpty())
        return false;
    if (rect.Contains(Point2DFromPoint3D(from)))
        return true;
    // The first end point or piece that touches the rectangle decides. The start was tested above,
    // so only the end of each segment needs the point test.
    for (const Segment2D* segment : segments) {
        const Bezier3D picture = PictureOf(mapping.camera, *segment, from);
        const Bezier2D flat = Flat(picture);
        if (rect.Contains(flat.p3))
            return true;
        if (segment->flags & kSegStraight ? rect.SegmentHits(flat.p3, flat.p0) : rect.BezierHits(flat))
            return true;
        from = picture.p3;
    }
    return false;
}
