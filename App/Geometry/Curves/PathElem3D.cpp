/*
 * Holds what outline elements share: selection, bounds grown by a point, the handover of split
 * halves and the crossing test as seen along z. For that test each element becomes one or four
 * chords, which are tried pair by pair, and the first pair that meets gives the parameters on both
 * elements.
 */
#include "App/Geometry/Curves/PathElem3D.h"

#include "App/Geometry/DVector2.h"
#include "App/Geometry/Rect2D.h"

#include <algorithm>

namespace {

constexpr double kParallel = 1e-8; // a smaller cross product of two chords is none

// An element seen along z: one chord for a line, four for a curve.
struct Chords {
    Chords(const Vector3& start, const PathElem3D& element)
    {
        count = element.flags & kSegStraight ? 1 : 4;
        points[0] = Point2DFromPoint3D(start);
        for (int i = 1; i < count; i++)
            points[i] = Point2DFromPoint3D(element.Lerp(start, static_cast<double>(i) / count));
        // Taken from the element instead of from Lerp, so the last chord ends exactly on the
        // stored point.
        points[count] = Point2DFromPoint3D(element.GetEndPoint());
    }

    Point2D points[5];
    int count;
};

bool LiesBeside(const Point2D* p, const Point2D* q)
{
    Rect2D box(p[0]);
    box.Extend(p[1]);
    // The strict comparisons let boxes that only touch go on to the exact test.
    return std::max(q[0].x, q[1].x) < box.x0 || std::max(q[0].y, q[1].y) < box.y0 ||
           std::min(q[0].x, q[1].x) > box.x1 || std::min(q[0].y, q[1].y) > box.y1;
}

// The chords from p[0] to p[1] and from q[0] to q[1].
bool ChordsMeet(const Point2D* p, const Point2D* q, double& t, double& s)
{
    if (LiesBeside(p, q))
        return false;
    const DVector2 along = DVector2(p[1]) - DVector2(p[0]);
    const DVector2 back = DVector2(q[0]) - DVector2(q[1]);
    const DVector2 between = DVector2(q[0]) - DVector2(p[0]);
    // Solves t * along + s * back = between. For chords from (0, 0) to (2, 0) and from (1, -1) to
    // (1, 1) the determinant is -4, and t and s are both 0.5.
    const double determinant = DVector2Cross(along, back);
    if (std::fabs(determinant) < kParallel)
        return false;
    t = DVector2Cross(between, back) / determinant;
    s = DVector2Cross(along, between) / determinant;
    // Leaving out 0 but not 1 gives a joint between two chords to the one that ends there.
    return t > 0 && t <= 1 && s > 0 && s <= 1;
}

} // namespace

void PathElem3D::Select(int mode, int toggle)
{
    // A nonzero toggle overrides the mode.
    const bool selected = toggle ? !IsSelected() : mode != 0;
    flags = selected ? flags | kSegSelected : flags & ~kSegSelected;
}

Vector3 PathElem3D::ExtendMax(const Vector3& point) const
{
    return ComponentMax(GetMax(), point);
}

Vector3 PathElem3D::ExtendMin(const Vector3& point) const
{
    return ComponentMin(GetMin(), point);
}

int PathElem3D::HandOutHalves(PathElem3D* half1, PathElem3D* half2, PathElem3D*& first, PathElem3D*& second)
{
    const bool complete = half1 && half2;
    // Deletes the half that was made, if any, so the caller has nothing to free after a failure.
    if (!complete) {
        delete half1;
        delete half2;
    }
    first = complete ? half1 : nullptr;
    second = complete ? half2 : nullptr;
    return !complete;
}

bool IntersectPathElemsXY(const Vector3& startA, const Vector3& startB, const PathElem3D& a, const PathElem3D& b,
                          float& tA, float& tB)
{
    const Chords chordsA(startA, a);
    const Chords chordsB(startB, b);
    for (int i = 0; i < chordsA.count; i++) {
        for (int j = 0; j < chordsB.count; j++) {
            double t, s;
            if (ChordsMeet(chordsA.points + i, chordsB.points + j, t, s)) {
                // Chords cover equal parts of the parameter: the middle of the third of four gives
                // (2 + 0.5) / 4 = 0.625.
                tA = static_cast<float>((i + t) / chordsA.count);
                tB = static_cast<float>((j + s) / chordsB.count);
                return true;
            }
        }
    }
    // Both parameters keep their former values here.
    return false;
}
