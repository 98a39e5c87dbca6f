/*
 * Derives curves of constant u or v directly from the control points, without using the cached
 * coefficients. Each of the four rows or columns is evaluated at the fixed parameter, and the four
 * results are the control points of the new curve. Lengths and sub-curves build on that.
 */
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "App/Scene/Mesh/BezierPatch.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kLengthTolerance = 0.001;

// The point of a row or a column that an iso-curve has as a control point. The ends are exact.
Vector3 PointAcross(Bezier3D line, float w, const Matrix4* matrix)
{
    if (matrix)
        for (Vector3* point : {&line.p0, &line.p1, &line.p2, &line.p3})
            *point = TransformPoint3(*point, *matrix);
    // Returning the control point itself gives patches with equal border points an identical curve
    // there. A w above 1 counts as 1.
    if (w == 0)
        return line.p0;
    return w >= 1 ? line.p3 : line.PointAt(w);
}

// For 0 <= from <= to.
Bezier3D PieceBetween(Bezier3D curve, double from, double to)
{
    Bezier3D before, behind;
    if (from != 0) {
        curve.SplitAt(from, before, behind);
        curve = behind;
        // Leaving here avoids a division by zero below.
        if (from == 1)
            return curve;
        // The rest runs from 0 to 1 again: 0.25 to 0.75 of the whole ends at 0.5 / 0.75, two
        // thirds of the rest.
        to = (to - from) / (1 - from);
    }
    if (to == 1)
        return curve;
    curve.SplitAt(to, before, behind);
    return before;
}

} // namespace

Bezier3D BezierPatch::IsoCurveU(float u, const Matrix4* matrix) const
{
    const auto point = [&](int column) { return PointAcross(Column(column), u - paramOrigin.x, matrix); };
    return {point(0), point(1), point(2), point(3)};
}

Bezier3D BezierPatch::IsoCurveV(float v, const Matrix4* matrix) const
{
    const auto point = [&](int row) { return PointAcross(Row(row), v - paramOrigin.y, matrix); };
    return {point(0), point(1), point(2), point(3)};
}

double BezierPatch::IsoLengthU(float u, const Matrix4* matrix) const
{
    return IsoCurveU(u, matrix).ArcLength(0, 1, kLengthTolerance);
}

double BezierPatch::IsoLengthV(float v, const Matrix4* matrix) const
{
    return IsoCurveV(v, matrix).ArcLength(0, 1, kLengthTolerance);
}

PathElem3D* BezierPatch::SubCurve(IsoDirection direction, float w, float from, float to) const
{
    Bezier3D curve = direction == kConstantV ? IsoCurveV(w, nullptr) : IsoCurveU(w, nullptr);
    // Mesh parameters become those of one cell: 2.25 to 3 has base 2 and gives 0.25 to 1.
    const double base = std::max(std::trunc(std::min(from, to)), 0.0f);
    double first = std::max(from - base, 0.0);
    double last = std::max(to - base, 0.0);
    // PieceBetween needs rising parameters. From 2.75 to 2.25 gives 0.75 and 0.25, which become
    // 0.25 and 0.75 on the reversed curve.
    if (to < from) {
        first = 1 - first;
        last = 1 - last;
        curve.Reverse();
    }
    const Bezier3D piece = PieceBetween(curve, first, last);
    // A straight piece needs only its end point. Neither knot receives piece.p0.
    if (flags & (direction == kConstantV ? kPatchStraightU : kPatchStraightV))
        return new PathPoint3D(piece.p3);
    return new PathCurve3D(piece.p1, piece.p2, piece.p3);
}
