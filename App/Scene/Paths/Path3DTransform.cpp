#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/Paths/Path3D.h"

#include <algorithm>

namespace {

constexpr uint32_t kEndAnchorFlags = kSegCorner | kSegBuilder; // only the last piece of a curve keeps these

int AppendProjected(Path3D& path, PathElem3D* knot, const Camera& camera)
{
    if (knot)
        knot->Project(camera);
    return path.AppendNew(knot);
}

int AppendProjectedQuarters(Path3D& path, const Bezier3D& curve, uint32_t flags, const Camera& camera)
{
    Bezier3D pieces[4];
    const int count = SplitForProjection(curve, true, pieces);
    for (int i = 0; i < count; i++) {
        PathCurve3D* const knot = new PathCurve3D(pieces[i].p1, pieces[i].p2, pieces[i].p3);
        if (knot)
            knot->flags = i == count - 1 ? flags : flags & ~kEndAnchorFlags;
        if (AppendProjected(path, knot, camera))
            return 1;
    }
    return 0;
}

} // namespace

void Path3D::Translate(const Vector3& vector)
{
    start += vector;
    for (PathElem3D* knot : knots)
        knot->Translate(vector);
    InvalidateBounds();
}

void Path3D::TransformBy(const Matrix4& matrix)
{
    const Vector3 beforeStart = StartInHandle();
    const Vector3 behindEnd = EndOutHandle();
    start = TransformPoint3(start, matrix);
    for (PathElem3D* knot : knots)
        knot->Transform(matrix);
    startHandle = TransformPoint3(beforeStart, matrix) - start;
    endHandle = TransformPoint3(behindEnd, matrix) - GetEndPoint();
    InvalidateBounds();
}

int Path3D::Project(const Camera& camera)
{
    const auto isStraight = [](const PathElem3D* knot) { return (knot->flags & kSegStraight) != 0; };
    if (!camera.IsPerspective() || std::ranges::all_of(knots, isStraight)) {
        start = camera.Project(start);
        for (PathElem3D* knot : knots)
            knot->Project(camera);
        InvalidateBounds();
        return 0;
    }
    Path3D picture(camera.Project(start));
    for (int32_t i = 0; i < knots.Count(); i++) {
        const PathElem3D& knot = *knots[i];
        if (knot.flags & kSegStraight ? AppendProjected(picture, knot.Clone(), camera)
                                      : AppendProjectedQuarters(picture, GetCurve(i), knot.flags, camera))
            return 1;
    }
    TakeKnots(picture);
    return 0;
}
