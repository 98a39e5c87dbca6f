/*
 * Carries out the work of a cubic segment that does not store its own start. The start comes in as
 * an argument, or is the end point of the contour that pieces are appended to. Curve joins it to
 * the three stored points, and the resulting Bezier2D does the splitting, evaluating and
 * intersecting. Each appended piece moves the contour's end point on, so the whole curve is taken
 * before the first append.
 */
#include "App/Geometry/Contour/BezierSegment2D.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/PathOutput.h"

#include <algorithm>
#include <cmath>
#include <ostream>

namespace {

constexpr int kUsualPieces = 8;
constexpr float kBehindStart = 0.0001f; // crossings closer to a start belong to the segment before it
constexpr float kRayBeyond = 2.0f;      // how far the ray of CrossingAt goes past the curve's bounds

// Halves the curve until there is one chord for each piece.
int AppendChords(Path2D& contour, const Bezier2D& curve, int pieces)
{
    // The count is halved with integer division, so it is rounded down to a power of two: 8 gives
    // 8 chords, but 6 gives 3 + 3 and then 4 chords.
    if (pieces <= 1)
        return contour.AppendNew(new LineSegment2D(curve.p3));
    Bezier2D first, second;
    curve.SplitHalf(first, second);
    // The first half must go first, as each chord starts at the end of the one before. A failure,
    // which is not 0, stops the rest.
    return AppendChords(contour, first, pieces / 2) || AppendChords(contour, second, pieces / 2);
}

// Cuts the curve where it turns in y. Answers the number of pieces.
int CutAtYExtrema(const Bezier2D& curve, Bezier2D (&pieces)[3])
{
    float extrema[3];
    const int found = curve.FindYExtrema(extrema);
    if (found == 0) {
        pieces[0] = curve;
        return 1;
    }
    curve.SplitAt(extrema[0], pieces[0], pieces[1]);
    if (found == 1)
        return 2;
    // A copy, because the split below overwrites pieces[1]. The second turn is looked up anew, as
    // its parameter differs in the rest: turns at 0.25 and 0.75 of the whole leave the second at
    // 0.5 / 0.75, about 0.67.
    const Bezier2D rest = pieces[1];
    if (rest.FindYExtrema(extrema) == 0)
        return 2;
    rest.SplitAt(extrema[0], pieces[1], pieces[2]);
    return 3;
}

// Whether both control points lie on one side of the chord, seen from its lower end.
bool KeepsToSide(const Bezier2D& piece, int side)
{
    // Ordering the ends by height makes the sign independent of the curve's direction. For a chord
    // from (0, 0) up to (0, 10) a control point at x = 3 gives 30, so positive values lie towards
    // greater x. A point on the chord gives 0 and suits both sides.
    const bool falls = piece.p0.y >= piece.p3.y;
    const Point2D& low = falls ? piece.p3 : piece.p0;
    const Point2D& high = falls ? piece.p0 : piece.p3;
    const auto value = [&](const Point2D& p) {
        return p.x * (static_cast<double>(high.y) - low.y) + p.y * (static_cast<double>(low.x) - high.x) +
               Cross(high, low);
    };
    return side ? value(piece.p1) >= 0 && value(piece.p2) >= 0 : value(piece.p1) <= 0 && value(piece.p2) <= 0;
}

} // namespace

BezierSegment2D* BezierSegment2D::NewEmpty() const
{
    return new BezierSegment2D;
}

BezierSegment2D* BezierSegment2D::Clone() const
{
    return new BezierSegment2D(control1, control2, end, flags);
}

BezierSegment2D* BezierSegment2D::Duplicate() const
{
    return Clone();
}

BezierSegment2D* BezierSegment2D::Reversed(const Point2D& start) const
{
    // The old start becomes the stored end. The old end is not kept here: it has to be the anchor
    // before the new segment.
    return new BezierSegment2D(control2, control1, start, flags);
}

const Point2D& BezierSegment2D::GetPoint(int index) const
{
    // Every index but 0 and 1 answers the end.
    return index == 0 ? control1 : index == 1 ? control2 : end;
}

Point2D& BezierSegment2D::GetPoint(int index)
{
    return index == 0 ? control1 : index == 1 ? control2 : end;
}

Point2D BezierSegment2D::GetMaxCorner() const
{
    // Covers the stored points only. The start is left out, and as control points count, the
    // corner may lie beyond the curve itself.
    return {std::max({control1.x, control2.x, end.x}), std::max({control1.y, control2.y, end.y})};
}

Point2D BezierSegment2D::GetMinCorner() const
{
    return {std::min({control1.x, control2.x, end.x}), std::min({control1.y, control2.y, end.y})};
}

void BezierSegment2D::CopyFrom(const Segment2D& other)
{
    control1 = other.GetPoint(0);
    control2 = other.GetPoint(1);
    end = other.GetPoint(2);
    flags = other.flags;
}

void BezierSegment2D::Offset(const Point2D& vector)
{
    control1 += vector;
    control2 += vector;
    end += vector;
}

void BezierSegment2D::Scale(const Point2D& factors)
{
    for (Point2D* point : {&control1, &control2, &end})
        *point = {point->x * factors.x, point->y * factors.y};
}

void BezierSegment2D::MapPoints(void* context, PointCallback callback)
{
    for (Point2D* point : {&control1, &control2, &end}) {
        // The callback gets a copy of the old point, so that it can write to the target while it
        // still reads the source.
        const Point2D from = *point;
        callback(context, from, *point);
    }
}

void BezierSegment2D::Transform(const Matrix4& matrix)
{
    for (Point2D* point : {&control1, &control2, &end})
        *point = TransformPoint2(*point, matrix);
}

int BezierSegment2D::SplitAt(const Point2D& start, float t, Segment2D*& first, Segment2D*& second) const
{
    Bezier2D curve1, curve2;
    Curve(start).SplitAt(t, curve1, curve2);
    // The first piece ends at a new joint within the curve, so it loses the corner and the end
    // marks. The second keeps the old end, and with it all flags.
    return HandOutPieces(new BezierSegment2D(curve1, flags & ~(kSegCorner | kSegEndMark1 | kSegEndMark2)),
                         new BezierSegment2D(curve2, flags), first, second);
}

int BezierSegment2D::SplitHalf(const Point2D& start, Segment2D*& first, Segment2D*& second) const
{
    Bezier2D curve1, curve2;
    Curve(start).SplitHalf(curve1, curve2);
    return HandOutPieces(new BezierSegment2D(curve1, flags & ~(kSegEndMark1 | kSegEndMark2)),
                         new BezierSegment2D(curve2, flags), first, second);
}

Point2D BezierSegment2D::PointAt(const Point2D& start, float t) const
{
    return Curve(start).PointAt(t);
}

double BezierSegment2D::Length(const Point2D& start) const
{
    // The length of the control polygon, which is never less than that of the curve. For (0, 0),
    // (0, 4), (3, 4), (3, 0) it is 4 + 3 + 4 = 11.
    return (control1 - start).Length() + (control2 - control1).Length() + (end - control2).Length();
}

double BezierSegment2D::BendMeasure(const Point2D& start) const
{
    const Point2D chord = Normalized(end - start);
    const Point2D leaving = Normalized(control1 - start);
    const Point2D arriving = Normalized(control2 - end);
    // `arriving` points back from the end, so on a straight run its product with the chord is -1,
    // hence the plus. Each term is 0 when straight, 1 at a right angle and 2 when turned back; the
    // larger one counts.
    return std::max(std::fabs(1 - Dot(leaving, chord)), std::fabs(1 + Dot(arriving, chord)));
}

Point2D BezierSegment2D::StartTangent(const Point2D& start) const
{
    // Not normalized, and zero when the control point lies on the start.
    return control1 - start;
}

Point2D BezierSegment2D::EndTangent(const Point2D&) const
{
    return end - control2;
}

int BezierSegment2D::FlattenInto(Path2D& contour, int pieces) const
{
    const int32_t before = contour.segments.Count();
    const int failed = AppendChords(contour, Curve(contour.GetEndPoint()), pieces == 0 ? kUsualPieces : pieces);
    const int32_t after = contour.segments.Count();
    // Only the last chord ends where the curve did, so it alone inherits the corner. The counts
    // are compared so that a segment that was there before is not marked when nothing was
    // appended.
    if ((flags & kSegCorner) && after > before)
        contour.segments[after - 1]->flags |= kSegCorner;
    return failed;
}

int BezierSegment2D::AppendMonotonicPieces(Path2D& contour, int side) const
{
    Bezier2D pieces[3];
    const int count = CutAtYExtrema(Curve(contour.GetEndPoint()), pieces);
    for (int i = 0; i < count; i++) {
        // Marks a piece whose control points do not both lie on the side asked for.
        const uint32_t bulge = KeepsToSide(pieces[i], side) ? 0 : uint32_t{kSegBulge};
        // Pieces appended before a failure stay in the contour, though the answer is 0.
        if (contour.AppendNew(new BezierSegment2D(pieces[i], bulge)))
            return 0;
    }
    return count;
}

int BezierSegment2D::CrossingAt(const Point2D& start, const Point2D& point) const
{
    const Bezier2D curve = Curve(start);
    const Rect2D bounds = curve.GetBounds();
    // The lower bound is excluded and the upper one included, so that a shared height counts once:
    // of curves with y from 0 to 5 and from 5 to 9, only the first is tested for a point at y = 5.
    if (point.y <= bounds.y0 || point.y > bounds.y1 || point.x > bounds.x1)
        return 0;
    Point2D crossings[3];
    // The ray runs to the right and ends past the bounds, so that its end cannot fall on the
    // curve.
    return curve.IntersectLine(point, {bounds.x1 + kRayBeyond, point.y}, crossings);
}

bool BezierSegment2D::Intersect(const Point2D& start, const Point2D& otherStart, const Segment2D& other, float& tThis,
                                float& tOther) const
{
    float parameters[3];
    float fractions[3];
    // The other segment is taken as its chord, whatever its kind.
    const int count = Curve(start).IntersectSegment(otherStart, other.GetEndPoint(), parameters, fractions);
    bool found = false;
    for (int i = 0; i < count; i++) {
        const bool counts = parameters[i] > kBehindStart && fractions[i] > kBehindStart;
        // Keeps the crossing nearest to this curve's start. Without one, tThis and tOther stay as
        // they were.
        if (counts && (!found || parameters[i] < tThis)) {
            tThis = parameters[i];
            tOther = fractions[i];
            found = true;
        }
    }
    return found;
}

void BezierSegment2D::WritePS(PathOutput& output) const
{
    output.CurveTo(control1, control2, end, flags & kSegCorner);
}

int BezierSegment2D::WriteText(std::ostream& stream) const
{
    // The start is not written, being the end of the segment before. A capital C marks a corner.
    stream << control1 << ' ' << control2 << ' ' << end << (flags & kSegCorner ? " C\n" : " c\n");
    return 0;
}
