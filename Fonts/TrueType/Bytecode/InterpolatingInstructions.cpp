/*
 * Moves points to follow others that have been moved already. Shifting adds the reference point's
 * displacement, or a given amount, to popped points, a contour or a zone. Interpolation instead
 * places points between two references in proportion to the design. The last kind works on whole
 * contours and relies on the touched flags that earlier moves have left, so it belongs after them.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

namespace {

using State = LocalGraphicsState;

// ---- Shifting

// How far the reference point that the opcode names has been moved.
struct Displacement {
    // The displacement is measured along the projection vector, then turned into a step along the
    // freedom vector.
    explicit Displacement(const State& s)
        : reference(s.HasFlag() ? CheckedAt(s.zp0->points, s.rp1) : CheckedAt(s.zp1->points, s.rp2)),
          step(s.StepFor(s.projection.Project(reference.current - reference.original)))
    {
    }

    // This must be declared before `step`, whose initialiser reads it.
    const ZonePoint& reference;
    const ScalerVector step;
};

void Shift(ZonePoint& point, ScalerVector step, uint8_t touches)
{
    point.current = point.current + step;
    point.touched |= touches;
}

// The step is fixed before the first point is popped, so it stays the same even if the reference
// is among the points. For kSHPIX, the amount thus lies above the points on the stack.
void ShiftPoppedPoints(State& s, ScalerVector step)
{
    s.Loop([&] { Shift(s.PopPoint(s.zp2), step, s.freedom.Touches()); });
}

void ShiftAllButReference(State& s, std::span<ZonePoint> points, uint8_t touches)
{
    const Displacement displacement(s);
    s.Spend(points.size());
    for (ZonePoint& point : points) {
        // The reference has made this move already and would go twice as far.
        if (&point != &displacement.reference)
            Shift(point, displacement.step, touches);
    }
}

void ShiftContour(State& s)
{
    // A negative number becomes a huge unsigned one. Numbers beyond the last contour are ignored
    // and don't panic.
    if (const uint32_t contour = s.Pop(); contour < s.zp2->contours.size())
        ShiftAllButReference(s, s.zp2->PointsOf(s.zp2->contours[contour]), s.freedom.Touches());
}

void ShiftZone(State& s)
{
    // Points after the last contour stay where they are. No point is marked as touched, so kIUP
    // still treats them as free to place.
    if (const Zone& zone = *s.PopZone(); !zone.contours.empty())
        ShiftAllButReference(s, zone.PointsOf({zone.contours.front().start, zone.contours.back().end}), 0);
}

// ---- Between rp1 and rp2

void InterpolatePoints(State& s)
{
    const bool inTwilight = s.IsTwilight(s.zp0) || s.IsTwilight(s.zp1) || s.IsTwilight(s.zp2);
    // Once one of the zones is the twilight zone, distances come from the scaled originals instead
    // of font units, for the points of each zone alike, as the ratio needs one measure.
    const auto design = inTwilight ? &ZonePoint::original : &ZonePoint::unscaled;
    const ZonePoint &first = CheckedAt(s.zp0->points, s.rp1), &second = CheckedAt(s.zp1->points, s.rp2);
    const int32_t designedRange = s.dual.Project(second.*design - first.*design);
    const F26Dot6 range = s.CurrentDistance(first, second);
    s.Loop([&] {
        ZonePoint& point = s.PopPoint(s.zp2);
        const int32_t designed = s.dual.Project(point.*design - first.*design);
        // With a designed range of 1000, a current range of 640 and a point designed at 250, the
        // point is wanted at 160 from the first. Without a range there is no ratio, so the
        // designed distance itself is kept, scaled if it is in font units.
        const F26Dot6 wanted = designedRange != 0 ? MultiplyDivide(designed, range, designedRange)
                               : inTwilight       ? designed
                                                  : s.global.scale(designed);
        s.Move(point, wanted - s.CurrentDistance(first, point));
    });
}

// ---- Between the touched points of each contour

template<int32_t ScalerVector::*axis, TouchFlag touched>
class UntouchedPoints {
public:
    static void InterpolateContour(std::span<ZonePoint> contour)
    {
        ZonePoint *const begin = contour.data(), *const end = begin + contour.size();
        const auto touchedFrom = [&](ZonePoint* from) {
            return std::find_if(from, end, [](const ZonePoint& point) { return point.touched & touched; });
        };
        // A contour without a touched point on this axis is left as it is.
        ZonePoint* const first = touchedFrom(begin);
        if (first == end)
            return;
        ZonePoint* last = first;
        for (ZonePoint* next; (next = touchedFrom(last + 1)) != end; last = next)
            Interpolate({last + 1, next}, *last, *next);
        // The contour is closed, so the points after the last touched one and those before the
        // first lie between the same two. With a single touched point both ends are that point,
        // and the others shift along with it.
        Interpolate({last + 1, end}, *last, *first);
        Interpolate({begin, first}, *last, *first);
    }

private:
    // Points between the two keep their proportions; those outside move with the nearer one.
    static void Interpolate(std::span<ZonePoint> points, const ZonePoint& one, const ZonePoint& other)
    {
        if (points.empty())
            return;
        // Contours run either way, so the two are sorted by their design places before the
        // comparisons below.
        const bool ascends = one.unscaled.*axis <= other.unscaled.*axis;
        const ZonePoint low = ascends ? one : other, high = ascends ? other : one;
        const int32_t designedRange = high.unscaled.*axis - low.unscaled.*axis;
        // The ratio is 16.16 pixel fractions for each font unit. If 100 and 300 now lie at 64 and
        // 192, it is 0.64, and a point at 200 comes to 64 + 64 = 128.
        const Fixed ratio = MultiplyDivide(high.current.*axis - low.current.*axis, kFixedOne, designedRange);
        for (ZonePoint& point : points) {
            // Places are computed from the original and not from the current one, so earlier moves
            // that left no touch on this axis are overwritten.
            const F26Dot6 original = point.original.*axis;
            if (original <= low.original.*axis)
                point.current.*axis = original + (low.current - low.original).*axis;
            else if (original >= high.original.*axis)
                point.current.*axis = original + (high.current - high.original).*axis;
            else
                point.current.*axis =
                    low.current.*axis + ShiftRounding(Multiply32To64((point.unscaled - low.unscaled).*axis, ratio), 16);
        }
    }
};

void InterpolateUntouchedPoints(State& s)
{
    // This takes the glyph zone whatever the zone pointers say.
    const Zone& glyph = s.GlyphZone();
    s.Spend(glyph.points.size());
    for (const ZoneContour& contour : glyph.contours) {
        if (s.HasFlag())
            UntouchedPoints<&ScalerVector::x, kTouchedInX>::InterpolateContour(glyph.PointsOf(contour));
        else
            UntouchedPoints<&ScalerVector::y, kTouchedInY>::InterpolateContour(glyph.PointsOf(contour));
    }
}

constexpr InstructionEntry kInstructions[] = {
    {kSHP, [](State& s) { ShiftPoppedPoints(s, Displacement(s).step); }, 2},
    {kSHPIX, [](State& s) { ShiftPoppedPoints(s, s.freedom.Times(s.Pop())); }},
    {kSHC, ShiftContour, 2},
    {kSHZ, ShiftZone, 2},
    {kIP, InterpolatePoints},
    {kIUP, InterpolateUntouchedPoints, 2},
};

} // namespace

InstructionList InterpolatingInstructions()
{
    return kInstructions;
}
