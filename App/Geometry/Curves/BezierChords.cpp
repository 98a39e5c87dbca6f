/*
 * Turns a plane cubic into straight chords by halving pieces on a small fixed stack.
 * WalkBezierChords scales the points into fixed point and looks at the top piece: the skip test
 * may drop it, a piece that passes the flatness tests goes to the chord callback, and another is
 * replaced by its second half with the first half pushed above it. That order delivers the chords
 * along the curve. Points are scaled back by the same unit before a callback sees them.
 */
#include "App/Geometry/Curves/BezierChords.h"

#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/FixedVectorMath.h"
#include "App/Geometry/Rect2D.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

constexpr int kStackSize = 10; // so a piece is halved nine times at most

// Differences of Fixed coordinates need more than their 32 bits.
struct Difference {
    Difference(const FixedVector& from, const FixedVector& to)
        : x(static_cast<int64_t>(to.x) - from.x),
          y(static_cast<int64_t>(to.y) - from.y)
    {
    }

    int64_t x;
    int64_t y;
};

// Compares whole parts only. The shift rounds down, so -0.5 and 0.5 lie in different units.
bool SameUnit(const FixedVector& a, const FixedVector& b)
{
    return a.x >> 16 == b.x >> 16 && a.y >> 16 == b.y >> 16;
}

Point2D ToPoint(const FixedVector& p, double unit)
{
    return {static_cast<float>(FixedToDouble(p.x) * unit), static_cast<float>(FixedToDouble(p.y) * unit)};
}

// 1, or the power of two that brings a curve from farther out into the range of Fixed.
double UnitFor(const Bezier2D& curve)
{
    constexpr int kBits = 15; // of a Fixed, before the point
    const Rect2D box = curve.GetBounds();
    const float farthest = std::max({-box.x0, -box.y0, box.x1, box.y1});
    const bool fits = farthest < (1 << kBits) || !std::isfinite(farthest);
    // A farthest coordinate of 40000 has the exponent 15, so the unit is 2 to the power 15 + 1 -
    // 15, which is 2, and 40000 is stored as 20000.
    return fits ? 1 : std::ldexp(1, std::ilogb(farthest) + 1 - kBits);
}

struct Piece {
    Bezier2D ToBezier(double unit) const
    {
        return {ToPoint(curve.p0, unit), ToPoint(curve.p1, unit), ToPoint(curve.p2, unit), ToPoint(curve.p3, unit)};
    }
    void Halve(Piece& first, Piece& second) const;
    bool HullHolds(Fixed tolerance) const;
    bool IsFlat(Fixed tolerance) const;

    Fixed t0;
    Fixed t1;
    FixedBezier curve;
    bool hullPassed; // holds for its halves too
};

void Piece::Halve(Piece& first, Piece& second) const
{
    // The walk passes the piece itself as `second`. The copy keeps the source values intact
    // whichever half is written first.
    const Piece whole = *this;
    const Fixed middle = Halfway(whole.t0, whole.t1);
    const auto [firstHalf, secondHalf] = whole.curve.Halves();
    first = {whole.t0, middle, firstHalf, whole.hullPassed};
    second = {middle, whole.t1, secondHalf, whole.hullPassed};
}

// Whether the control points lie in the box of the ends, grown by the tolerance.
bool Piece::HullHolds(Fixed tolerance) const
{
    // The 64-bit parameters keep the sums with the tolerance from overflowing near the ends of the
    // Fixed range.
    const auto holds = [tolerance](int64_t end1, int64_t end2, int64_t control) {
        return std::min(end1, end2) - tolerance <= control && control <= std::max(end1, end2) + tolerance;
    };
    return holds(curve.p0.x, curve.p3.x, curve.p1.x) && holds(curve.p0.x, curve.p3.x, curve.p2.x) &&
           holds(curve.p0.y, curve.p3.y, curve.p1.y) && holds(curve.p0.y, curve.p3.y, curve.p2.y);
}

// Whether the control points lie within the tolerance of the chord, whose length is estimated.
bool Piece::IsFlat(Fixed tolerance) const
{
    const Difference control1(curve.p0, curve.p1);
    const Difference control2(curve.p0, curve.p2);
    const Difference chord(curve.p0, curve.p3);
    const auto [shorter, longer] = std::minmax({std::abs(chord.x), std::abs(chord.y)});
    // Avoids a square root and does not fall below the true length beyond rounding: sides of 3 and
    // 4 give 4 + 1.5 = 5.5 instead of 5. The excess is at most about 12 percent.
    const int64_t length = longer + shorter / 2;

    if (tolerance == kFixedOne) { // whole units do
        // A cross product is the control point's distance from the chord times the chord's length,
        // so it is compared with length times tolerance. Here the tolerance is 1 and drops out.
        const int64_t limit = length >> 16;
        const auto near = [&chord, limit](const Difference& control) {
            const int64_t cross = (control.x >> 16) * (chord.y >> 16) - (control.y >> 16) * (chord.x >> 16);
            return std::abs(cross) <= limit;
        };
        // A chord shorter than one unit counts as flat. HullHolds must therefore come first, or a
        // loop whose ends meet would pass.
        return limit == 0 || (near(control1) && near(control2));
    }

    const Fixed limit = SaturatingInt(static_cast<double>(length) / kFixedOne * tolerance);
    const auto near = [&chord, limit](const Difference& control) {
        const double cross = (static_cast<double>(control.x) * static_cast<double>(chord.y) -
                              static_cast<double>(control.y) * static_cast<double>(chord.x)) /
                             kFixedOne;
        const Fixed scaled = SaturatingInt(cross);
        // A saturated product has lost its true size, so it counts as too far.
        return scaled != kLargestFixed && scaled != kSmallestFixed && std::abs(scaled) <= limit;
    };
    return limit == 0 || (near(control1) && near(control2));
}

} // namespace

bool WalkBezierChords(const Bezier2D& curve, float tolerance, void* user, ChordCallback chord, PieceTest skipPiece)
{
    const double unit = UnitFor(curve);
    const auto toFixed = [unit](const Point2D& p) { return FixedPairFromFloats(p * (1 / unit)); };
    // Divided by the unit like the points, so that both are measured on the same scale.
    const Fixed fixedTolerance = FixedFromDouble(tolerance / unit);
    Piece stack[kStackSize];
    int top = 0;
    stack[0] = {0, kFixedOne, {toFixed(curve.p0), toFixed(curve.p1), toFixed(curve.p2), toFixed(curve.p3)}, false};

    while (top >= 0) {
        Piece& piece = stack[top];
        if (skipPiece && skipPiece(piece.ToBezier(unit), user)) {
            top--;
            continue;
        }

        const bool handlesVanish = SameUnit(piece.curve.p0, piece.curve.p1) && SameUnit(piece.curve.p2, piece.curve.p3);
        // The last slot has no room for a half above it, so a piece there becomes a chord whether
        // it is flat or not.
        if (top < kStackSize - 1 && !handlesVanish) {
            piece.hullPassed = piece.hullPassed || piece.HullHolds(fixedTolerance);
            if (!piece.hullPassed || !piece.IsFlat(fixedTolerance)) {
                piece.Halve(stack[top + 1], piece);
                top++;
                continue;
            }
        }

        const auto parameter = [](Fixed t) { return static_cast<float>(FixedToDouble(t)); };
        if (chord(ToPoint(piece.curve.p0, unit), ToPoint(piece.curve.p3, unit), parameter(piece.t0),
                  parameter(piece.t1), user))
            return true;
        top--;
    }
    return false;
}
