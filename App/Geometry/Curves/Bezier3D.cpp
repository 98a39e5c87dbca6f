/*
 * Splits, reverses, evaluates and measures cubics in space, and finds where they meet a plane.
 * Splitting and evaluation treat x, y and z separately, while plane and length queries first
 * combine the coordinate polynomials into a single one. Parameters come out as doubles, though the
 * control points are floats.
 */
#include "App/Geometry/Curves/Bezier3D.h"

#include "App/Geometry/Curves/DeCasteljau.h"
#include "App/Geometry/Plane.h"

#include <algorithm>
#include <utility>

void Bezier3D::SplitHalf(Bezier3D& first, Bezier3D& second) const
{
    SplitAt(0.5, first, second);
}

void Bezier3D::SplitAt(double t, Bezier3D& first, Bezier3D& second) const
{
    const Bezier3D whole = *this; // one of the results may be this curve
    SplitCoordinate<&Vector3::x>(whole, t, first, second);
    SplitCoordinate<&Vector3::y>(whole, t, first, second);
    SplitCoordinate<&Vector3::z>(whole, t, first, second);
}

void Bezier3D::Reverse()
{
    // Swapping both pairs keeps the shape; the point at t moves to 1 - t.
    std::swap(p0, p3);
    std::swap(p1, p2);
}

Vector3 Bezier3D::PointAt(double t) const
{
    return {static_cast<float>(CoordinateAt<&Vector3::x>(*this, t)),
            static_cast<float>(CoordinateAt<&Vector3::y>(*this, t)),
            static_cast<float>(CoordinateAt<&Vector3::z>(*this, t))};
}

Polynomial Bezier3D::CoordinatePolynomial(int coordinate) const
{
    return CubicPolynomial(p0[coordinate], p1[coordinate], p2[coordinate], p3[coordinate]);
}

int Bezier3D::IntersectPlane(const Plane& plane, double* parameters) const
{
    const auto liesInPlane = [&plane](const Vector3& p) {
        constexpr double kFloatRounding = 1.0 / (1 << 22); // of the coordinates, the normal and d
        // The allowance grows with the terms that are summed, because their rounding does. With
        // terms adding up to 1000 it is about 0.00024; a fixed limit would be too strict far from
        // the origin or too loose near it.
        const double magnitude = std::fabs(plane.d) + std::fabs(static_cast<double>(plane.normal.x) * p.x) +
                                 std::fabs(static_cast<double>(plane.normal.y) * p.y) +
                                 std::fabs(static_cast<double>(plane.normal.z) * p.z);
        return plane.AbsDot(p) <= magnitude * kFloatRounding;
    };
    // A cubic whose four points lie in the plane lies in it entirely, so every parameter would be
    // a root. Such a curve is reported as having no crossing.
    if (liesInPlane(p0) && liesInPlane(p1) && liesInPlane(p2) && liesInPlane(p3))
        return 0;

    // Putting the curve into the plane equation gives one cubic in t, so there are at most three
    // crossings and `parameters` needs room for three.
    Polynomial distance = Polynomial(plane.normal.x) * CoordinatePolynomial(0) +
                          Polynomial(plane.normal.y) * CoordinatePolynomial(1) +
                          Polynomial(plane.normal.z) * CoordinatePolynomial(2) + Polynomial(plane.d);
    double roots[Polynomial::kMaxDegree];
    const int count = distance.RootsInInterval(roots, 0, 1);
    std::copy_n(roots, count, parameters);
    return count;
}

// Trapezoid sums over ever finer steps, extrapolated along each row of a triangular table.
double Bezier3D::ArcLength(double t0, double t1, double tolerance) const
{
    constexpr int kMostRows = 20; // a million steps: floats hold no more detail

    // The sum of the squared derivatives has degree 4. Building it once leaves one evaluation and
    // one square root for each sample.
    Polynomial squaredSpeed;
    for (int axis = 0; axis < 3; axis++) {
        const Polynomial derivative = CoordinatePolynomial(axis).Derivative();
        squaredSpeed = squaredSpeed + derivative * derivative;
    }
    // Rounding can take the square below 0 where the curve stands still.
    const auto speed = [&squaredSpeed](double t) { return std::sqrt(std::max(0.0, squaredSpeed.Eval(t))); };

    double rows[2][kMostRows + 1];
    double* previous = rows[0];
    double* row = rows[1];
    double step = t1 - t0;
    // The first estimate is one trapezoid over the whole interval, from the speeds at its ends.
    previous[0] = step / 2 * (speed(t0) + speed(t1));
    for (int k = 1;; k++) {
        double sum = 0;
        for (int i = 0; i < 1 << (k - 1); i++)
            sum += speed(t0 + (i + 0.5) * step);
        // `sum` holds only the new midpoints, since the older samples are already in previous[0].
        // Row 3 adds four of them, and halving the total accounts for the halved step.
        row[0] = (previous[0] + step * sum) / 2;
        for (int j = 1; j <= k; j++)
            row[j] = row[j - 1] + (row[j - 1] - previous[j - 1]) / (4 * (j - 1) - 1);
        if (!(std::fabs(row[k] - row[k - 1]) >= tolerance) || k == kMostRows) // a NaN gets no better
            return row[k];
        // Only the row before is needed, so two buffers take turns.
        std::swap(previous, row);
        step /= 2;
    }
}

int Bezier3D::CompareParams(const void* a, const void* b)
{
    const double first = *static_cast<const double*>(a);
    const double second = *static_cast<const double*>(b);
    // Comparing instead of subtracting keeps the sign of small differences: 0.25 against 0.75
    // gives -1, where a difference cut to int would give 0.
    return (first > second) - (first < second);
}
