/*
 * Finds where a triangle is cut by planes, other triangles, polygons and rays. Cuts are found in
 * one of two ways: by clipping a line in the triangle's own (s, t) frame, or by crossing its three
 * edges with a plane; both end in a pair of points with their parameters. IntersectTriangle cuts
 * each triangle by the plane of the other and keeps the stretch that both segments cover. The
 * frame way relies on what PrepareFrame stored, while the edge way reads the vertices directly.
 */
#include "App/Geometry/Triangle3D.h"

#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Ray3D.h"

#include <algorithm>

namespace {

constexpr double kTouching = 0.0001; // overlaps and slopes below this are none

// On a tie of x and y alone x wins; a tie with z for the largest, or a zero vector, gives z.
int DominantAxis(const Vector3& difference)
{
    const float x = std::fabs(difference.x);
    const float y = std::fabs(difference.y);
    const float z = std::fabs(difference.z);
    return x >= y && x > z ? 0 : y > x && y > z ? 1 : 2;
}

// Where a point of the edge from `start` to `end` lies, 0 to 1.
double AlongEdge(const Vector3& start, const Vector3& end, const Vector3& p)
{
    const int axis = DominantAxis(end - start);
    return (static_cast<double>(p[axis]) - start[axis]) / (static_cast<double>(end[axis]) - start[axis]);
}

Point2D Params(double s, double t)
{
    return {static_cast<float>(s), static_cast<float>(t)};
}

// The crossings of the edges with a plane, in the order p0-p1, p1-p2, p2-p0. Answers their number.
int CrossEdges(const Triangle3D& triangle, const Plane& plane, Vector3 (&points)[3], Point2D (&params)[3])
{
    if (triangle.IsDegenerate())
        return 0;
    const Vector3* vertices[4] = {&triangle.p0, &triangle.p1, &triangle.p2, &triangle.p0};
    int count = 0;
    for (int edge = 0; edge < 3; edge++) {
        const Vector3& start = *vertices[edge];
        const Vector3& end = *vertices[edge + 1];
        if (!plane.IntersectSegment(start, end, points[count], 0))
            continue;
        const double f = AlongEdge(start, end, points[count]);
        // s runs towards p2 and t towards p1, so a point a quarter of the way from p1 to p2 is
        // (0.25, 0.75).
        params[count++] = edge == 0 ? Params(0, f) : edge == 1 ? Params(f, 1 - f) : Params(1 - f, 0);
    }
    return count;
}

// Two crossings of the edges that are not the same vertex.
bool DistinctCrossings(const Triangle3D& triangle, const Plane& plane, TriangleCut& cut)
{
    Vector3 points[3];
    Point2D params[3];
    const int count = CrossEdges(triangle, plane, points, params);
    // A plane through a vertex can cross two edges at the same place, so the second end is the
    // first crossing away from points[0].
    for (int i = 1; i < count; i++) {
        if (!Coincide(points[0], points[i])) {
            cut = {{points[0], points[i]}, {params[0], params[i]}};
            return true;
        }
    }
    return false;
}

Plane PlaneOf(const Triangle3D& triangle)
{
    return {triangle.p0, triangle.p1, triangle.p2};
}

// Cuts the line d3 + s d1 + t d2 = 0 off at the sides of a triangle's frame. Answers the number of points.
int ClipToFrame(double d1, double d2, double d3, Point2D (&ends)[3])
{
    const auto within = [](double value) { return value >= 0 && value <= 1; };
    const bool alongS = std::fabs(d1) < kTouching;
    const bool alongT = std::fabs(d2) < kTouching;
    if (alongS && alongT)
        return 0;
    int count = 0;
    if (alongS) {
        const double t = -d3 / d2;
        if (within(t)) {
            ends[count++] = Params(0, t);
            ends[count++] = Params(1 - t, t);
        }
        return count;
    }
    if (alongT) {
        const double s = -d3 / d1;
        if (within(s)) {
            ends[count++] = Params(s, 0);
            ends[count++] = Params(s, 1 - s);
        }
        return count;
    }
    const double onS = -d3 / d1;
    if (within(onS))
        ends[count++] = Params(onS, 0);
    const double onT = -d3 / d2;
    if (within(onT))
        ends[count++] = Params(0, onT);
    // On the slanted side t is 1 - s, which turns the line into s = (d3 + d2) / (d2 - d1); -1
    // stands for a parallel line, as it fails the range test. A line through a corner is found
    // twice: d1 = 1, d2 = 2, d3 = -1 gives (1, 0), (0, 0.5) and (1, 0) again.
    const double onSlope = std::fabs(d2 - d1) < kTouching ? -1 : (d3 + d2) / (d2 - d1);
    if (within(onSlope))
        ends[count++] = Params(onSlope, 1 - onSlope);
    return count;
}

} // namespace

void Triangle3D::PrepareFrame()
{
    // A vertex moved after the first call would leave the stored edges, origin and plane behind.
    if (frameReady)
        return;
    edge2 = p2 - p0;
    edge1 = p1 - p0;
    origin = p0;
    plane = PlaneOf(*this);
    frameReady = true;
}

// Answers zero vectors until PrepareFrame has run.
void Triangle3D::GetFrame(Vector3& frameEdge2, Vector3& frameEdge1, Vector3& frameOrigin) const
{
    frameEdge2 = edge2;
    frameEdge1 = edge1;
    frameOrigin = origin;
}

Vector3 Triangle3D::PointAt(double s, double t) const
{
    const Vector3 across = (p2 - p0) * s;
    const Vector3 start = p0 + across;
    return (p1 + across - start) * t + start;
}

Point2D Triangle3D::InterpolateParams(double s, double t) const
{
    // With s or t at 0 the point lies on a side at p0, and every kind takes the plain
    // interpolation below. Inside, a whole cell follows one parameter and ignores the other.
    if (s != 0 && t != 0 && kind != kTriangleRegular) {
        switch (kind) {
        case kTriangleWholeCell1:
            return (uv1 - uv0) * t + uv2 + uvOffset;
        case kTriangleWholeCell2:
            return (uv2 - uv0) * s + uv1 + uvOffset;
        default:
            return {};
        }
    }
    const Point2D across = (uv2 - uv0) * s;
    const Point2D start = uv0 + across;
    return (uv1 + across - start) * t + start + uvOffset;
}

Triangle3D::CutCode Triangle3D::CutByPlaneOf(Triangle3D& other, Point2D& start, Point2D& end)
{
    PrepareFrame();
    other.PrepareFrame();
    if (other.edge2.y == 0)
        return kNotApplicable;

    // Putting origin + s edge2 + t edge1 into the other plane's equation gives the line that
    // ClipToFrame takes: the factors of s and t first, then the constant.
    const Vector3& normal = other.plane.normal;
    Point2D ends[3];
    const int count = ClipToFrame(Dot(normal, edge2), Dot(normal, edge1), Dot(normal, origin - other.origin), ends);
    for (int i = 1; i < count; i++) {
        if (ends[i] != ends[0]) {
            start = ends[0];
            end = ends[i];
            return kSegment;
        }
    }
    return kNoSegment;
}

bool Triangle3D::EdgeCrossings(const Triangle3D& other, TriangleCut& cut) const
{
    return DistinctCrossings(*this, PlaneOf(other), cut);
}

bool Triangle3D::EdgeCrossings(const Plane& plane, TriangleCut& cut) const
{
    return DistinctCrossings(*this, plane, cut);
}

bool Triangle3D::CutBy(Triangle3D& other, TriangleCut& cut)
{
    switch (CutByPlaneOf(other, cut.params[0], cut.params[1])) {
    case kNotApplicable:
        return EdgeCrossings(other, cut);
    case kSegment:
        for (int i = 0; i < 2; i++)
            cut.points[i] = PointAt(cut.params[i].x, cut.params[i].y);
        return true;
    default:
        return false;
    }
}

bool Triangle3D::IntersectTriangle(Triangle3D& other, TriangleOverlap& overlap)
{
    TriangleCut own;
    TriangleCut others;
    if (IsDegenerate() || other.IsDegenerate() || !CutBy(other, own) || !other.CutBy(*this, others))
        return false;

    // Both segments lie on the line in which the planes meet.
    const int axis = DominantAxis(own.points[1] - own.points[0]);
    const double a0 = own.points[0][axis];
    const double a1 = own.points[1][axis];
    const double b0 = others.points[0][axis];
    const double b1 = others.points[1][axis];
    const auto [lowA, highA] = std::minmax({a0, a1});
    const auto [lowB, highB] = std::minmax({b0, b1});
    // The segments must reach past each other by at least kTouching. Equal lowB and highB would
    // make the division by b1 - b0 below fail.
    if (lowA + kTouching > highB || highA - kTouching < lowB || lowB == highB)
        return false;

    const double ends[2] = {std::max(lowA, lowB), std::min(highA, highB)};
    for (int i = 0; i < 2; i++) {
        // The fractions are measured from the unsorted a0 and b0, so they hold for either
        // direction: with a0 = 4, a1 = 0 and an end at 3, along is 0.25.
        const double along = (ends[i] - a0) / (a1 - a0);
        overlap.points[i] = Interpolate(own.points[0], own.points[1], along);
        overlap.params[i] = Interpolate(own.params[0], own.params[1], along);
        overlap.otherParams[i] = Interpolate(others.params[0], others.params[1], (ends[i] - b0) / (b1 - b0));
    }
    return true;
}

bool Triangle3D::CrossPlane(const Plane& plane, TriangleCut& cut) const
{
    Vector3 points[3];
    Point2D params[3];
    if (CrossEdges(*this, plane, points, params) < 2 || points[0] == points[1])
        return false;
    cut = {{points[0], points[1]}, {params[0], params[1]}};
    return true;
}

bool Triangle3D::CrossPolygon(const Vector3* points, int count, const Plane& plane, TriangleCut& cut) const
{
    TriangleCut own;
    if (!DistinctCrossings(*this, plane, own))
        return false;

    const Plane ownPlane = PlaneOf(*this);
    Vector3 through[2];
    int found = 0;
    // The count moves on only after a crossing, so a miss leaves its slot to the next edge. The
    // modulo closes the outline from the last point to the first.
    for (int i = 0; i < count && found < 2; i++)
        found += ownPlane.IntersectSegment(points[i], points[(i + 1) % count], through[found], 0);
    if (found < 2 || through[0] == through[1])
        return false;

    const int axis = DominantAxis(own.points[1] - own.points[0]);
    const auto [low, high] = std::minmax({own.points[0][axis], own.points[1][axis]});
    const auto [lowThrough, highThrough] = std::minmax({through[0][axis], through[1][axis]});
    if (lowThrough > high - kTouching || highThrough < low + kTouching)
        return false;
    // The answer is the triangle's whole cut, not trimmed to the polygon.
    cut = own;
    return true;
}

bool Triangle3D::HitByRay(const Ray3D& ray, const Path2D* trim, Vector3& hit) const
{
    double distance;
    if (IsDegenerate() || !PlaneOf(*this).IntersectRay(ray, distance))
        return false;
    const Vector3 point = ray.PointAt(distance);

    // Seen along the axis that shows the triangle largest.
    const int dropped = DominantAxis(Normal());
    const auto fromP0 = [&](const Vector3& p) {
        return Point2D((p - p0)[(dropped + 1) % 3], (p - p0)[(dropped + 2) % 3]);
    };
    const Point2D a = fromP0(point), e1 = fromP0(p1), e2 = fromP0(p2);
    // Solves a = s e2 + t e1 in the two axes left. With e1 = (0, 2), e2 = (4, 0) and a = (1, 1), s
    // is 0.25 and t is 0.5, which is inside.
    const double s = Cross(e1, a) / Cross(e1, e2), t = Cross(a, e2) / Cross(e1, e2);
    // The range test is negated so that NaN, as from a triangle without area, is refused as well.
    // With a trim, every answer but outside counts as a hit.
    if (!(s >= 0 && t >= 0 && s + t <= 1) || (trim && trim->Contains(InterpolateParams(s, t)) == kPointOutside))
        return false;
    hit = point;
    return true;
}
