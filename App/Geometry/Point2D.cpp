/*
 * Normalizes and bisects 2D directions and reads and writes points as text.
 */
#include "App/Geometry/Point2D.h"

#include <istream>
#include <ostream>
#include <utility>

namespace {

// Below this sum of their unit vectors' product and 1, two directions count as opposite.
constexpr double kNearlyOpposite = 0.1;

} // namespace

void SwapPoints(Point2D& a, Point2D& b)
{
    std::swap(a, b);
}

void Normalize2(Point2D& v)
{
    const double length = v.Length();
    v = length == 0 ? Point2D() : Point2D(static_cast<float>(v.x / length), static_cast<float>(v.y / length));
}

Point2D UnitBisector(Point2D a, Point2D b)
{
    Normalize2(a);
    Normalize2(b);
    // The sum of nearly opposite directions is too short to normalize well. The limit is a dot
    // product under -0.9, an angle over about 154 degrees.
    if (std::fabs(Dot(a, b) + 1) < kNearlyOpposite)
        return {-a.y, a.x};
    return Normalized(a + b);
}

std::ostream& operator<<(std::ostream& stream, const Point2D& p)
{
    return stream << static_cast<double>(p.x) << ' ' << static_cast<double>(p.y);
}

std::istream& operator>>(std::istream& stream, Point2D& p)
{
    double x = 0;
    double y = 0;
    // When either number fails to read, p keeps its value.
    if (stream >> x >> y)
        p = {static_cast<float>(x), static_cast<float>(y)};
    return stream;
}
