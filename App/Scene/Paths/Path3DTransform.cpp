#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/Paths/Path3D.h"

#include <algorithm>
#include <utility>

namespace {

constexpr uint32_t kEndAnchorFlags = kSegCorner | kSegBuilder; // only the last piece of a curve keeps these
constexpr int kQuarters = 4;

bool IsStraight(const PathElem3D* knot)
{
    return knot->flags & kSegStraight;
}

// Of all curves of the path, in its order.
int CollectQuarters(const Path3D& path, OwningList<PathElem3D>& quarters)
{
    const auto curves = path.knots.Count() - std::ranges::count_if(path.knots, IsStraight);
    if (quarters.Reserve(kQuarters * static_cast<int32_t>(curves)))
        return 1;
    for (int32_t i = 0; i < path.knots.Count(); i++) {
        if (IsStraight(path.knots[i]))
            continue;
        Bezier3D pieces[kQuarters];
        SplitForProjection(path.GetCurve(i), true, pieces);
        for (const Bezier3D& piece : pieces) {
            PathCurve3D* const knot = new PathCurve3D(piece.p1, piece.p2, piece.p3);
            if (!knot)
                return 1;
            knot->flags = path.knots[i]->flags & (&piece == &pieces[kQuarters - 1] ? ~0u : ~kEndAnchorFlags);
            quarters.Append(knot);
        }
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
    if (!camera.IsPerspective() || std::ranges::all_of(knots, IsStraight)) {
        start = camera.Project(start);
        for (PathElem3D* knot : knots)
            knot->Project(camera);
        InvalidateBounds();
        return 0;
    }
    Path3D picture(camera.Project(start));
    OwningList<PathElem3D> quarters;
    if (CollectQuarters(*this, quarters) || picture.knots.Reserve(knots.Count() + quarters.Count()))
        return 1;

    const auto moveToPicture = [&](PathElem3D* knot) {
        knot->Project(camera);
        picture.AppendKnot(knot);
    };
    for (PathElem3D*& knot : knots) {
        if (IsStraight(knot))
            moveToPicture(std::exchange(knot, nullptr));
        else
            for (int i = 0; i < kQuarters; i++)
                moveToPicture(quarters.PopFront());
    }
    TakeKnots(picture);
    return 0;
}
