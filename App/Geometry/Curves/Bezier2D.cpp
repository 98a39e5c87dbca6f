/*
 * Builds, splits, evaluates and intersects plane cubics. Points are stored as floats, while
 * derivatives, polynomials and roots are computed in double and rounded only on the way out.
 * Extremes and intersections share one path: a coordinate, or a combination of both, becomes a
 * polynomial, and its roots in the unit interval are the parameters sought. Those roots are then
 * filtered, since a root on the endless line may lie outside the segment. Result arrays belong to
 * the caller and must have the room that the declarations ask for.
 */
#include "App/Geometry/Curves/Bezier2D.h"

#include "App/Geometry/Curves/DeCasteljau.h"
#include "App/Geometry/DVector2.h"
#include "App/Geometry/Rect2D.h"
#include "App/System/SortArray.h"

#include <algorithm>

namespace {

// Extremes this close to an end, or to each other, in the parameter, are not worth a cut.
constexpr double kExtremeDistance = 0.01;

// A loop of more than this much of the parameter is the whole curve, as a closed contour.
constexpr double kWholeLoop = 0.9999;

// Segments that run along an axis to this extent are not tested across it.
constexpr float kAlongAxis = 0.001f;

DVector2 DerivativeAt(const Bezier2D& curve, double t)
{
    const double s = 1 - t;
    const DVector2 p0(curve.p0), p1(curve.p1), p2(curve.p2), p3(curve.p3);
    return 3 * ((p1 - p0) * (s * s) + (p2 - p1) * (2 * s * t) + (p3 - p2) * (t * t));
}

DVector2 SecondDerivativeAt(const Bezier2D& curve, double t)
{
    const DVector2 p0(curve.p0), p1(curve.p1), p2(curve.p2), p3(curve.p3);
    return 6 * ((p0 - 2 * p1 + p2) * (1 - t) + (p1 - 2 * p2 + p3) * t);
}

// Its roots are the parameters where the curve crosses the line through p1 and p2.
Polynomial DistanceFromLine(const Polynomial& x, const Polynomial& y, const DVector2& p1, const DVector2& p2)
{
    // The value is the distance from the line times the length p1-p2, with a sign for the side.
    // For p1 (0, 0) and p2 (2, 0) a point at height 3 gives -6. The factor does not move the
    // roots, so nothing is normalized. If p1 equals p2, the result is zero everywhere and its
    // roots mean nothing.
    return Polynomial(p2.y - p1.y) * x + Polynomial(p1.x - p2.x) * y + Polynomial(DVector2Cross(p2, p1));
}

bool Between(double a, double value, double b)
{
    // The ends may come in either order, and both count as inside.
    return std::min(a, b) <= value && value <= std::max(a, b);
}

} // namespace

// For a quarter turn from 0, the handle is 4/3 * tan(pi/8), about 0.5523, which gives (1, 0), (1,
// 0.5523), (0.5523, 1) and (0, 1). An end angle below the start makes the handle negative, so the
// arc runs the other way. Towards a full turn the tangent grows without limit.
void Bezier2D::SetUnitArc(double startAngle, double endAngle)
{
    const DVector2 start(std::cos(startAngle), std::sin(startAngle));
    const DVector2 end(std::cos(endAngle), std::sin(endAngle));
    // The handles that put the middle of the curve on the circle.
    const float handle = static_cast<float>(4.0 / 3 * std::tan((endAngle - startAngle) / 4));
    p0 = start.ToPoint2D();
    p1 = (start + handle * DVector2(-start.y, start.x)).ToPoint2D();
    p2 = (end - handle * DVector2(-end.y, end.x)).ToPoint2D();
    p3 = end.ToPoint2D();
}

void Bezier2D::SetEllipseArc(double startAngle, double endAngle, const Rect2D& rect)
{
    // The unit arc is stretched by half the sides and moved to the center: in a rectangle from (0,
    // 0) to (4, 2), angle 0 lands on (4, 1).
    SetUnitArc(startAngle, endAngle);
    const double halfWidth = (static_cast<double>(rect.x1) - rect.x0) * 0.5;
    const double halfHeight = (static_cast<double>(rect.y1) - rect.y0) * 0.5;
    const Point2D center = rect.GetCenter();
    for (Point2D* p : {&p0, &p1, &p2, &p3})
        *p = Point2D(static_cast<float>(p->x * halfWidth + center.x), static_cast<float>(p->y * halfHeight + center.y));
}

Rect2D Bezier2D::GetBounds() const
{
    Rect2D bounds(p0);
    bounds.Extend(p1);
    bounds.Extend(p2);
    bounds.Extend(p3);
    return bounds;
}

void Bezier2D::SplitHalf(Bezier2D& first, Bezier2D& second) const
{
    SplitAt(0.5, first, second);
}

void Bezier2D::SplitAt(double t, Bezier2D& first, Bezier2D& second) const
{
    const Bezier2D whole = *this; // one of the results may be this curve
    SplitCoordinate<&Point2D::x>(whole, t, first, second);
    SplitCoordinate<&Point2D::y>(whole, t, first, second);
}

void Bezier2D::SplitIntoEighths(Bezier2D (&pieces)[8]) const
{
    // Each round halves the pieces made so far and leaves room between them: slots 0 and 4, then
    // 0, 2, 4 and 6, then all eight. The pieces therefore end up in the order of the curve. The
    // first result overwrites its own source, which SplitAt allows by working on a copy.
    pieces[0] = *this;
    for (int step = 4; step >= 1; step /= 2)
        for (int i = 0; i < 8; i += 2 * step)
            pieces[i].SplitHalf(pieces[i], pieces[i + step]);
}

Point2D Bezier2D::PointAt(double t) const
{
    return {static_cast<float>(CoordinateAt<&Point2D::x>(*this, t)),
            static_cast<float>(CoordinateAt<&Point2D::y>(*this, t))};
}

Point2D Bezier2D::Derivative(double t) const
{
    return DerivativeAt(*this, t).ToPoint2D();
}

Point2D Bezier2D::SecondDerivative(double t) const
{
    return SecondDerivativeAt(*this, t).ToPoint2D();
}

Point2D Bezier2D::Normal(double t) const
{
    const DVector2 tangent = DerivativeAt(*this, t);
    return DVector2(-tangent.y, tangent.x).ToPoint2D();
}

double Bezier2D::Curvature(double t) const
{
    const DVector2 tangent = DerivativeAt(*this, t);
    const double speed = tangent.Length();
    // A circle of radius r would give 1 / r. At zero speed this is 0 / 0, a NaN.
    return std::fabs(DVector2Cross(tangent, SecondDerivativeAt(*this, t))) / (speed * speed * speed);
}

Polynomial Bezier2D::GetPolynomial(int coordinate) const
{
    return CubicPolynomial(p0[coordinate], p1[coordinate], p2[coordinate], p3[coordinate]);
}

bool Bezier2D::CrossesItself() const
{
    // With the curve a t^3 + b t^2 + c t + p0, points at t and u are the same when
    // a (t^2 + t u + u^2) + b (t + u) + c = 0. That gives the sum of t and u, and their product.
    const DVector2 q0(p0), q1(p1), q2(p2), q3(p3);
    const DVector2 a = q3 - 3 * q2 + 3 * q1 - q0, b = 3 * (q0 - 2 * q1 + q2), c = 3 * (q1 - q0);
    const double ab = DVector2Cross(a, b);
    // Crossing the equation with a removes its first term and leaves the sum; crossing it with b
    // leaves t^2 + t u + u^2, which is the squared sum less the product.
    const double sum = -DVector2Cross(a, c) / ab, product = sum * sum - DVector2Cross(b, c) / ab;
    const double difference = std::sqrt(sum * sum - 4 * product);
    const double t = (sum - difference) / 2, u = (sum + difference) / 2;
    // Where ab is 0 or the root is taken of a negative number, `difference` is NaN and the
    // comparisons answer false. No separate test for parallel vectors or for a curve without a
    // loop is needed.
    return t >= 0 && u <= 1 && difference > 0 && difference < kWholeLoop;
}

int Bezier2D::FindExtrema(double* parameters) const
{
    int count = 0;
    for (const int axis : {0, 1}) {
        double roots[Polynomial::kMaxDegree];
        // Each derivative is at most quadratic, so two axes give up to four parameters. Those of x
        // come first; the list is not sorted as a whole, and both axes may give the same one.
        const int found = GetPolynomial(axis).Derivative().RootsInInterval(roots, 0, 1);
        std::copy_n(roots, found, parameters + count);
        count += found;
    }
    return count;
}

int Bezier2D::FindYExtrema(float* parameters) const
{
    double roots[Polynomial::kMaxDegree];
    const int count = GetPolynomial(1).Derivative().RootsInInterval(roots, kExtremeDistance, 1 - kExtremeDistance);
    std::transform(roots, roots + count, parameters, [](double root) { return static_cast<float>(root); });
    if (count > 1)
        SortArray(parameters, static_cast<std::size_t>(count), CompareFloats);

    // Of neighbours that lie too close, the later one stays: 0.500 and 0.505 leave 0.505. Writing
    // in place works because `kept` never passes i.
    int kept = 0;
    for (int i = 0; i < count; i++)
        if (i + 1 == count || static_cast<double>(parameters[i + 1]) - parameters[i] > kExtremeDistance)
            parameters[kept++] = parameters[i];
    return kept;
}

int Bezier2D::IntersectLine(const Point2D& from, const Point2D& to, Point2D* points) const
{
    const Polynomial x = GetPolynomial(0);
    const Polynomial y = GetPolynomial(1);
    double roots[Polynomial::kMaxDegree];
    const int rootCount = DistanceFromLine(x, y, DVector2(from), DVector2(to)).RootsInInterval(roots, 0, 1);

    // On a level segment, rounding could put the crossing a hair above or below it and lose the
    // hit, so x alone decides. From (0, 5) to (10, 5), a crossing at (4, 5.0000001) counts.
    const bool level = std::fabs(from.y - to.y) <= kAlongAxis;
    int count = 0;
    for (int i = 0; i < rootCount; i++) {
        const float crossingX = static_cast<float>(x.Eval(roots[i]));
        const double crossingY = y.Eval(roots[i]);
        if (Between(from.x, crossingX, to.x) && (level || Between(from.y, crossingY, to.y)))
            points[count++] = Point2D(crossingX, static_cast<float>(crossingY));
    }
    return count;
}

int Bezier2D::IntersectSegment(const Point2D& from, const Point2D& to, float* parameters, float* fractions) const
{
    // Without a direction there is no line to intersect, and the length below would be a zero
    // divisor.
    if (from == to)
        return 0;
    double roots[Polynomial::kMaxDegree];
    const int rootCount =
        DistanceFromLine(GetPolynomial(0), GetPolynomial(1), DVector2(from), DVector2(to)).RootsInInterval(roots, 0, 1);

    const double length = DVector2Distance(DVector2(from), DVector2(to));
    const bool upright = std::fabs(from.x - to.x) <= kAlongAxis;
    const bool level = std::fabs(from.y - to.y) <= kAlongAxis;
    int count = 0;
    for (int i = 0; i < rootCount; i++) {
        // Only a root of exactly 1 is left out. The start, at 0, counts, so an anchor shared by
        // two pieces is not reported by both for this reason.
        if (roots[i] == 1)
            continue;
        const Point2D crossing = PointAt(roots[i]);
        if ((upright || Between(from.x, crossing.x, to.x)) && (level || Between(from.y, crossing.y, to.y))) {
            parameters[count] = static_cast<float>(roots[i]);
            // On a segment from (0, 0) to (10, 0), a crossing at (4, 0) gives 0.4.
            fractions[count] = static_cast<float>(DVector2Distance(DVector2(from), DVector2(crossing)) / length);
            count++;
        }
    }
    return count;
}

int CompareFloats(const void* a, const void* b)
{
    const float first = *static_cast<const float*>(a);
    const float second = *static_cast<const float*>(b);
    // Answers -1, 0 or 1. Converting the difference to int instead would make 0.2 and 0.7 equal.
    return (first > second) - (first < second);
}
