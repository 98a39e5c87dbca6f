/*
 * Draws an outline and tests it against a point or rectangle of the page, knot by knot. Drawing
 * passes points in space to the mapping, while the tests project them first. Knot i runs from
 * anchor i to anchor i + 1, so an open path gets no closing edge.
 */
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Paths/CurveInView.h"
#include "App/Scene/Paths/Path3D.h"

void Path3D::DrawThroughMapping(CameraMapping& mapping) const
{
    for (int32_t i = 0; i < knots.Count(); i++) {
        // Only drawing skips these knots; the tests below still find them.
        if (knots[i]->flags & kSegNoStroke)
            continue;
        if (knots[i]->flags & kSegStraight)
            mapping.DrawLine3D(GetAnchor(i), GetAnchor(i + 1));
        else
            mapping.DrawCurve3D(GetCurve(i));
    }
}

void Path3D::DrawMarksThroughCamera(CameraMapping& mapping, bool locked) const
{
    if (knots.IsEmpty())
        return;
    // Three knots have four anchors, hence the `<=`.
    for (int32_t i = 0; i <= knots.Count(); i++)
        DrawPointMark(mapping, GetAnchor(i), locked);
}

bool Path3D::HitTestThroughCamera(const CameraMapping& mapping, const Point2D& pagePoint, Vector3& hitPoint,
                                  PathElem3D** hitKnot) const
{
    PathElem3D* found = nullptr;
    // The first knot hit in path order wins, not the nearest. Without a hit, `hitPoint` keeps its
    // value.
    for (int32_t i = 0; i < knots.Count() && !found; i++)
        if (knots[i]->IsCurve() ? HitTestCurve(mapping, GetCurve(i), pagePoint, hitPoint)
                                : HitTestLine(mapping, Seen(mapping.camera, GetAnchor(i)),
                                              Seen(mapping.camera, GetAnchor(i + 1)), pagePoint, hitPoint))
            found = knots[i];
    if (hitKnot)
        *hitKnot = found;
    return found;
}

bool Path3D::RectTestThroughCamera(const CameraMapping& mapping, const Rect2D& pageRect) const
{
    for (int32_t i = 0; i < knots.Count(); i++) {
        const Bezier2D seen = OnPage(mapping.camera, GetCurve(i));
        // An end inside settles it, which includes knots that lie wholly inside.
        if (pageRect.Contains(seen.p0) || pageRect.Contains(seen.p3))
            return true;
        if (knots[i]->IsCurve() ? pageRect.BezierHits(seen) : pageRect.SegmentHits(seen.p0, seen.p3))
            return true;
    }
    return false;
}
