/*
 * Measures, moves and combines rectangles with y1 as the top edge, and tests them against points,
 * segments and curves. SegmentHits sorts both ends into nine zones with OutCode and looks up which
 * edges still have to be tested. BezierHits cuts the curve finer through MeetsPiece until the
 * pieces are tested as straight segments. ClipSegment intersects the line with the edges in turn
 * instead.
 */
#include "App/Geometry/Rect2D.h"

#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Matrix4.h"

#include <algorithm>

namespace {

constexpr double kRealOverlap = 0.001;
constexpr double kBorderTolerance = 0.0001; // as a fraction of the edge

// By the outcodes of a segment's ends: N misses, Y hits; a digit hits when the line crosses the top (1),
// bottom (7), left (3) or right (5) edge, the top or left one (0), the top or right one (2).
constexpr char SegmentHitTable[] = "NNNNY5N70"
                                   "NNN3Y51Y1"
                                   "NNN3YN27N"
                                   "N13NYYN73"
                                   "YYYYYYYYY"
                                   "51NYYN57N"
                                   "N12NY5NNN"
                                   "7Y73Y5NNN"
                                   "01N3YNNNN";

// The line through two points that differ in the coordinate that is asked for.
struct Line {
    double XAt(double y) const
    {
        const double k = (static_cast<double>(p.x) - q.x) / (static_cast<double>(p.y) - q.y);
        return p.x - p.y * k + k * y;
    }
    double YAt(double x) const
    {
        const double k = (static_cast<double>(p.y) - q.y) / (static_cast<double>(p.x) - q.x);
        return p.y - p.x * k + k * x;
    }

    const Point2D& p;
    const Point2D& q;
};

bool Between(double low, double value, double high)
{
    return low <= value && value <= high;
}

bool CrossesEdge(const Line& line, const Point2D& from, const Point2D& to, Point2D& crossing)
{
    const Point2D direction = line.q - line.p;
    const double slope = Cross(to - from, direction);
    if (slope == 0)
        return false;
    // The share of the edge where the line meets it: for the edge (0, 0) to (10, 0) and the line
    // through (5, -1) and (5, 1) it is 10 / 20 = 0.5, the point (5, 0). Crossings beyond p or q
    // count too.
    const double s = Cross(line.p - from, direction) / slope;
    if (!(-kBorderTolerance < s && s - kBorderTolerance < 1))
        return false;
    crossing = Interpolate(from, to, s);
    return true;
}

} // namespace

Point2D Rect2D::GetCenter() const
{
    return Interpolate(MinCorner(), MaxCorner(), 0.5);
}

void Rect2D::GetCorners(Point2D (&corners)[4]) const
{
    for (int i = 0; i < 4; i++)
        corners[i] = Point2D(i & 1 ? x0 : x1, i & 2 ? y0 : y1);
}

void Rect2D::SetFromCorners(const Point2D (&corners)[4])
{
    SetPoint(corners[0]);
    for (const Point2D& corner : corners)
        Extend(corner);
}

void Rect2D::Extend(const Point2D& p)
{
    x0 = std::min(x0, p.x);
    y0 = std::min(y0, p.y);
    x1 = std::max(x1, p.x);
    y1 = std::max(y1, p.y);
}

void Rect2D::Union(const Rect2D& other)
{
    const Point2D otherMax = other.MaxCorner(); // `other` may be this rectangle
    Extend(other.MinCorner());
    Extend(otherMax);
}

void Rect2D::Offset(const Point2D& vector)
{
    *this = Rect2D(MinCorner() + vector, MaxCorner() + vector);
}

void Rect2D::Inset(float dx, float dy)
{
    *this = Rect2D(x0 + dx, y0 + dy, x1 - dx, y1 - dy);
}

void Rect2D::InflateByFraction(const Point2D& fraction)
{
    const double dx = fraction.x * (static_cast<double>(x1) - x0);
    const double dy = fraction.y * (static_cast<double>(y1) - y0);
    *this = Rect2D(static_cast<float>(x0 - dx), static_cast<float>(y0 - dy), static_cast<float>(x1 + dx),
                   static_cast<float>(y1 + dy));
}

void Rect2D::Transform(const Matrix4& matrix)
{
    // The result is the upright box around the four moved corners, so turning a unit square by 45
    // degrees widens it to about 1.41.
    Point2D corners[4];
    GetCorners(corners);
    for (Point2D& corner : corners)
        corner = TransformPoint2(corner, matrix);
    SetFromCorners(corners);
}

void Rect2D::Split(int axis, float value, Rect2D& below, Rect2D& above) const
{
    // Copied first, as below or above may be this rectangle.
    const Rect2D whole = *this;
    below = above = whole;
    (axis == 0 ? below.x1 : below.y1) = value;
    (axis == 0 ? above.x0 : above.y0) = value;
}

bool Rect2D::Contains(const Point2D& p) const
{
    return Between(x0, p.x, x1) && Between(y0, p.y, y1);
}

bool Rect2D::Intersects(const Rect2D& other) const
{
    return x1 >= other.x0 && other.y0 <= y1 && other.x1 >= x0 && other.y1 >= y0;
}

bool Rect2D::Overlaps(const Rect2D& other) const
{
    // Unlike in Intersects, a shared edge is not enough; each must reach more than 0.001 past the
    // other's edges.
    return x0 + kRealOverlap < other.x1 && x1 - kRealOverlap > other.x0 && y0 + kRealOverlap < other.y1 &&
           y1 - kRealOverlap > other.y0;
}

int Rect2D::OutCode(const Point2D& p) const
{
    // Zones count row by row from 0 at the top left; 4 is inside or on the border and 8 is bottom
    // right.
    const int column = p.x < x0 ? 0 : p.x <= x1 ? 1 : 2;
    const int row = p.y < y0 ? 6 : p.y <= y1 ? 3 : 0;
    return column + row;
}

bool Rect2D::SegmentHits(const Point2D& p, const Point2D& q) const
{
    const Line line{p, q};
    // The table asks for top or bottom only when the ends differ in row, and for left or right
    // only when they differ in column, so XAt and YAt do not divide by 0.
    const auto top = [&] { return Between(x0, line.XAt(y1), x1); };
    const auto bottom = [&] { return Between(x0, line.XAt(y0), x1); };
    const auto left = [&] { return Between(y0, line.YAt(x0), y1); };
    const auto right = [&] { return Between(y0, line.YAt(x1), y1); };
    // An end at the left (3) and one above (1) give entry 28, a '1': the segment hits if it
    // crosses the top edge within the rectangle's width.
    switch (SegmentHitTable[9 * OutCode(p) + OutCode(q)]) {
    case 'Y':
        return true;
    case '1':
        return top();
    case '7':
        return bottom();
    case '3':
        return left();
    case '5':
        return right();
    case '0':
        return top() || left();
    case '2':
        return top() || right();
    default:
        return false;
    }
}

bool Rect2D::ClipSegment(const Point2D& p, const Point2D& q, Point2D& out1, Point2D& out2) const
{
    // Refers to p and q without copying them; out1 is written while edges remain to be tested, so
    // it must not be p or q itself.
    const Line line{p, q};
    const Point2D edges[4][2] = {
        {{x0, y0}, {x1, y0}}, {{x1, y0}, {x1, y1}}, {{x1, y1}, {x0, y1}}, {{x0, y1}, {x0, y0}}};
    int count = 0;
    // Walks round from the bottom edge, so the crossings come in the order of the edges, not from
    // p to q.
    for (const auto& [from, to] : edges) {
        if (CrossesEdge(line, from, to, count == 0 ? out1 : out2) && ++count == 2)
            return true;
    }
    return false;
}

static bool MeetsPiece(const Rect2D& rect, const Bezier2D& piece, int levels)
{
    if (rect.Contains(piece.p0) || rect.Contains(piece.p3))
        return true;
    if (!rect.Intersects(piece.GetBounds()))
        return false;
    // Three levels of eight cut the curve into up to 512 pieces, and here the chord stands in for
    // each piece.
    if (levels == 0)
        return rect.SegmentHits(piece.p0, piece.p3);
    Bezier2D pieces[8];
    piece.SplitIntoEighths(pieces);
    return std::ranges::any_of(pieces, [&](const Bezier2D& part) { return MeetsPiece(rect, part, levels - 1); });
}

bool Rect2D::BezierHits(const Bezier2D& curve) const
{
    constexpr int kLevels = 3; // so that no chord strays from the curve, however large it is shown
    return MeetsPiece(*this, curve, kLevels);
}
