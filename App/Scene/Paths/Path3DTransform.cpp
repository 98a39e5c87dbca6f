/*
 * Moves outlines in space and projects them onto the page. Knots are changed in place wherever
 * their points can be projected one by one. Curves in perspective are first split into pieces,
 * from which a second path is built and then taken over. All memory is obtained before the first
 * knot leaves this path, so a failure loses none of them.
 */
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/Paths/Path3D.h"

#include <algorithm>
#include <utility>

namespace {

constexpr uint32_t kEndAnchorFlags = kSegCorner | kSegBuilder; // only the last piece of a curve keeps these
constexpr int32_t kMostPieces = 4;

bool IsStraight(const PathElem3D* knot)
{
    return knot->flags & kSegStraight;
}

// The pieces of all curves of a path, in its order.
struct CurvePieces {
    OwningList<PathElem3D> knots;
    IntList counts; // for each curve
};

int CollectPieces(const Path3D& path, const Camera& camera, CurvePieces& collected)
{
    const int32_t curves = path.knots.Count() - static_cast<int32_t>(std::ranges::count_if(path.knots, IsStraight));
    // Room for the most pieces possible, 12 for three curves, so the results of the Append calls
    // below need no check.
    if (collected.counts.Reserve(curves) || collected.knots.Reserve(kMostPieces * curves))
        return 1;
    for (int32_t i = 0; i < path.knots.Count(); i++) {
        if (IsStraight(path.knots[i]))
            continue;
        Bezier3D pieces[kMostPieces];
        const int count = SplitForProjection(path.GetCurve(i), camera, pieces);
        collected.counts.Append(count);
        for (int piece = 0; piece < count; piece++) {
            PathCurve3D* const knot = new PathCurve3D(pieces[piece].p1, pieces[piece].p2, pieces[piece].p3);
            if (!knot)
                return 1;
            // Joints between pieces are no anchors of the original curve. Of four pieces, the
            // first three lose the end anchor flags and the fourth keeps them.
            knot->flags = path.knots[i]->flags & (piece == count - 1 ? ~0u : ~kEndAnchorFlags);
            collected.knots.Append(knot);
        }
    }
    return 0;
}

// What was cut at the near plane may still reach through it, by as much as the cut is inexact. Behind the eye it would
// appear upside down, and cover the page.
void KeepBeyondNearPlane(Path3D& path, const Camera& camera)
{
    const auto keep = [&camera](Vector3& point) { point.z = std::max(point.z, camera.GetNear()); };
    keep(path.start);
    for (PathElem3D* knot : path.knots)
        for (int i = 0; i <= 2; i++)
            keep(knot->GetPoint(i));
}

} // namespace

void Path3D::Translate(const Vector3& vector)
{
    // The two handles are relative to their anchors, so a shift leaves them alone.
    start += vector;
    for (PathElem3D* knot : knots)
        knot->Translate(vector);
    InvalidateBounds();
}

void Path3D::TransformBy(const Matrix4& matrix)
{
    // Both are taken as absolute points before anything moves. Scaled by 3, an anchor at 10 with a
    // handle of 2 gives 36 - 30 = 6.
    const Vector3 beforeStart = StartInHandle();
    const Vector3 behindEnd = EndOutHandle();
    start = TransformPoint3(start, matrix);
    for (PathElem3D* knot : knots)
        knot->Transform(matrix);
    startHandle = TransformPoint3(beforeStart, matrix) - start;
    // GetEndPoint must be asked after the knots were transformed.
    endHandle = TransformPoint3(behindEnd, matrix) - GetEndPoint();
    InvalidateBounds();
}

int Path3D::Project(const Camera& camera)
{
    if (camera.IsPerspective())
        KeepBeyondNearPlane(*this, camera);
    // Without perspective, projected control points give the exact curve, and straight lines stay
    // straight in either case.
    if (!camera.IsPerspective() || std::ranges::all_of(knots, IsStraight)) {
        start = camera.Project(start);
        for (PathElem3D* knot : knots)
            knot->Project(camera);
        InvalidateBounds();
        return 0;
    }
    Path3D picture(camera.Project(start));
    CurvePieces pieces;
    // The reserve covers every knot and piece, so AppendKnot cannot fail below, where its answer
    // is ignored.
    if (CollectPieces(*this, camera, pieces) || picture.knots.Reserve(knots.Count() + pieces.knots.Count()))
        return 1;

    // Projected first, because AppendKnot compares ends on the page. Knots whose ends coincide
    // there are dropped.
    const auto moveToPicture = [&](PathElem3D* knot) {
        knot->Project(camera);
        picture.AppendKnot(knot);
    };
    // Straight knots move over and leave null behind. Curves stay in the list, to be deleted by
    // TakeKnots, while their pieces are fetched in the order they were collected.
    for (PathElem3D*& knot : knots) {
        if (IsStraight(knot))
            moveToPicture(std::exchange(knot, nullptr));
        else
            for (int count = pieces.counts.PopFront(); count > 0; count--)
                moveToPicture(pieces.knots.PopFront());
    }
    TakeKnots(picture);
    return 0;
}
