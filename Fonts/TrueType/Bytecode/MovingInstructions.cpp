/*
 * Moves points to a coordinate or to a distance from the point rp0, aligns them, puts one on the
 * crossing of two lines, and changes their flags. A handler pops point numbers and values, works
 * out in 26.6 how far the projection is from where it should be, and hands that difference to
 * s.Move. The relative moves share Link, which finds both points and updates the reference points
 * as it is built. Pops follow the order of the operands on the stack, so they can't be rearranged.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

namespace {

using State = LocalGraphicsState;

// In the opcodes of MDRP and MIRP.
enum RelativeFlag : uint8_t { kDistanceKind = 3, kRounds = 4, kKeepsMinimum = 8, kSetsRp0 = 16, kRelativeForms = 32 };

// ---- To a coordinate

ZonePoint& PopAnchor(State& s)
{
    s.rp0 = s.rp1 = s.Pop();
    return CheckedAt(s.zp0->points, s.rp0);
}

void MoveDirectAbsolute(State& s)
{
    // Without the flag the shift is 0, but Move is called all the same, since MDAP touches its
    // point even where it stays.
    ZonePoint& point = PopAnchor(s);
    const F26Dot6 place = s.projection.Project(point.current);
    s.Move(point, s.HasFlag() ? s.parameters.rounding.Round(place, 0) - place : 0);
}

// A control value is not for what differs too much from it.
F26Dot6 CutInControlValue(const State& s, F26Dot6 controlValue, F26Dot6 measured)
{
    // With a cut-in of 68, a control value of 200 gives way to a measured 100, but holds against
    // 140. A difference of exactly 68 still keeps the control value.
    return Magnitude(controlValue - measured) > s.parameters.controlValueCutIn ? measured : controlValue;
}

void MoveIndirectAbsolute(State& s)
{
    // The index of the control value lies above the point number, so it is read before PopAnchor
    // pops.
    F26Dot6 wanted = s.ReadControlValue(s.Pop());
    ZonePoint& point = PopAnchor(s);
    // A twilight point is placed by the control value itself, before cut-in and rounding. The
    // place measured next therefore already agrees with it, and only the rounding is left to move.
    if (s.IsTwilight(s.zp0))
        point.current = point.original = s.projection.Times(wanted);
    const F26Dot6 place = s.projection.Project(point.current);
    if (s.HasFlag())
        wanted = s.parameters.rounding.Round(CutInControlValue(s, wanted, place), 0);
    s.Move(point, wanted - place);
}

void SetCoordinate(State& s)
{
    const F26Dot6 wanted = s.Pop();
    ZonePoint& point = s.PopPoint(s.zp2);
    s.Move(point, wanted - s.projection.Project(point.current));
    // Later instructions measure original distances from this point too, so its original place has
    // to follow.
    if (s.IsTwilight(s.zp2))
        point.original = point.current;
}

// ---- To a distance from rp0

// The point on top of the stack and rp0, which become rp2 and rp1.
class Link {
public:
    // Members are initialized in the order of their declaration, so from is found with the old rp0
    // before the body can change it.
    Link(State& s, bool setsRp0)
        : s(s),
          from(CheckedAt(s.zp0->points, s.rp0)),
          to(CheckedAt(s.zp1->points, s.rp2 = s.Pop()))
    {
        // The old rp0 must be saved in rp1 before it is replaced. With rp0 = 5 and 9 popped, rp1
        // becomes 5, rp2 becomes 9, and rp0 becomes 9 only if asked for.
        s.rp1 = s.rp0;
        if (setsRp0)
            s.rp0 = s.rp2;
    }

    F26Dot6 OriginalDistance() const { return s.dual.Project(to.original - from.original); }

    F26Dot6 DesignedDistance() const
    {
        // If either point is in the twilight zone, the distance comes from the scaled original
        // places instead of the unscaled outline.
        if (s.IsTwilight(s.zp0) || s.IsTwilight(s.zp1))
            return OriginalDistance();
        return s.global.scale(s.dual.Project(to.unscaled - from.unscaled));
    }

    // A point of the twilight zone has no place until it is given one.
    void CreateIfTwilight(F26Dot6 distance) const
    {
        if (s.IsTwilight(s.zp1)) {
            to.original = from.original + s.projection.Times(distance);
            // The current place starts on the other point, without the distance; SetDistance then
            // covers all of it.
            to.current = from.current;
        }
    }

    // Only what is missing is moved: for a wanted distance of 100 where 90 is measured, the shift
    // is 10.
    void SetDistance(F26Dot6 distance) const { s.Move(to, distance - s.CurrentDistance(from, to)); }

private:
    State& s;
    const ZonePoint& from;
    ZonePoint& to;
};

F26Dot6 CutInSingleWidth(const State& s, F26Dot6 distance)
{
    // A cut-in of 0 switches the single width off. Otherwise it replaces a distance that is less
    // than the cut-in away: with a width of 100 and a cut-in of 10, 109 becomes 100 but 110 stays.
    if (s.parameters.singleWidthCutIn == 0)
        return distance;
    const F26Dot6 width = s.Stretched(s.parameters.singleWidth);
    if (Magnitude(distance - width) >= s.parameters.singleWidthCutIn)
        return distance;
    return distance < 0 ? -width : width;
}

// Rounded and kept from getting too small, as the opcode says.
F26Dot6 FitDistance(const State& s, F26Dot6 distance, F26Dot6 measured)
{
    // The two lowest bits of the opcode choose the compensation. It is applied even without the
    // rounding flag, through the mode that only adds it and doesn't let the distance change its
    // sign.
    const F26Dot6 compensation = s.global.engineCompensation[s.opcode & kDistanceKind];
    if (s.HasFlag(kRounds))
        distance = s.parameters.rounding.Round(distance, compensation);
    else if (compensation != 0)
        distance = RoundState(RoundingMode::off).Round(distance, compensation);
    if (!s.HasFlag(kKeepsMinimum))
        return distance;
    const F26Dot6 minimum = s.parameters.minimumDistance;
    // The side is taken from the measured distance, because the rounded one may be 0. For a
    // measured -20 that was rounded to 0, a minimum of 64 gives -64.
    return measured >= 0 ? std::max(distance, minimum) : std::min(distance, -minimum);
}

void MoveDirectRelative(State& s)
{
    const Link link(s, s.HasFlag(kSetsRp0));
    const F26Dot6 measured = CutInSingleWidth(s, link.DesignedDistance());
    link.SetDistance(FitDistance(s, measured, measured));
}

void MoveIndirectRelative(State& s)
{
    // The control value index is on top of the stack and the point beneath it, so this must run
    // before Link pops the point.
    F26Dot6 wanted = CutInSingleWidth(s, s.ReadControlValue(s.Pop()));
    const Link link(s, s.HasFlag(kSetsRp0));
    link.CreateIfTwilight(wanted);
    const F26Dot6 measured = link.OriginalDistance();
    // The exclusive or is negative just when the signs differ, with 0 counting as positive.
    // Flipping has to precede the cut-in test: 100 against a measured -90 becomes -100, which
    // differs by 10 and not by 190.
    if (s.parameters.autoFlip && (wanted ^ measured) < 0)
        wanted = -wanted;
    if (s.HasFlag(kRounds))
        wanted = CutInControlValue(s, wanted, measured);
    link.SetDistance(FitDistance(s, wanted, measured));
}

void MoveStackIndirectRelative(State& s)
{
    // Here the distance is on top and the point beneath, and the distance is used without
    // rounding, cut-in or minimum.
    const F26Dot6 wanted = s.Pop();
    const Link link(s, s.HasFlag());
    link.CreateIfTwilight(wanted);
    link.SetDistance(wanted);
}

// ---- To other points

void AlignToReferencePoint(State& s)
{
    const ZonePoint& reference = CheckedAt(s.zp0->points, s.rp0);
    // The reference is looked up once, and each round pops another point and moves it by its
    // remaining distance to that reference.
    s.Loop([&] {
        ZonePoint& point = s.PopPoint(s.zp1);
        s.Move(point, s.CurrentDistance(point, reference));
    });
}

void AlignPoints(State& s)
{
    ZonePoint &second = s.PopPoint(s.zp0), &first = s.PopPoint(s.zp1);
    const F26Dot6 distance = s.CurrentDistance(first, second);
    // The second shift is what the first leaves over, so an odd distance is covered in full: for
    // 5, one point goes 2 forward and the other 3 back.
    s.Move(first, distance >> 1);
    s.Move(second, (distance >> 1) - distance);
}

void MoveToIntersection(State& s)
{
    // The ends of the lines are popped in reverse, the last end of b first, and the point to be
    // moved lies beneath all four.
    const ScalerVector b1 = s.PopPoint(s.zp0).current, b0 = s.PopPoint(s.zp0).current;
    const ScalerVector a1 = s.PopPoint(s.zp1).current, a0 = s.PopPoint(s.zp1).current;
    ZonePoint& point = s.PopPoint(s.zp2);
    const auto cross = [](ScalerVector u, ScalerVector v) { return double(u.x) * v.y - double(u.y) * v.x; };
    const ScalerVector a = a1 - a0, b = b1 - b0, sum = a0 + a1 + b0 + b1;
    // Parallel lines, or a line without length, have no single crossing, and dividing by 0 is
    // avoided by taking the middle of the four ends.
    if (cross(a, b) == 0) {
        point.current = {sum.x / 4, sum.y / 4};
    } else {
        // This is the fraction of line a at which b crosses it. For a from (0, 0) to (64, 64) and
        // b from (0, 64) to (64, 0) it is -4096 / -8192 = 0.5, so the point lands on (32, 32).
        const double along = cross(b0 - a0, b) / cross(a, b);
        const auto part = [&](int32_t whole) {
            // Nearly parallel lines can cross very far away, and converting a double that int32_t
            // can't hold is undefined, hence the clamp.
            return static_cast<int32_t>(std::clamp<double>(std::round(whole * along), INT32_MIN, INT32_MAX));
        };
        point.current = a0 + ScalerVector{part(a.x), part(a.y)};
    }
    // The point is placed without regard to the freedom vector, so it counts as touched in both
    // directions.
    point.touched = kTouchedInX | kTouchedInY;
}

// ---- The flags of points

void FlipPoints(State& s)
{
    s.Loop([&] { s.PopPoint(s.zp0).isOnCurve ^= true; });
}

void FlipRange(State& s)
{
    // The end of the range is on top of the stack and its start beneath. Both ends are included,
    // and a range that runs backwards changes nothing.
    ZonePoint *const last = &s.PopPoint(s.zp0), *point = &s.PopPoint(s.zp0);
    // One instruction can cover a whole zone, so the length is accounted for before the loop runs.
    s.Spend(Magnitude(last - point));
    for (; point <= last; ++point)
        point->isOnCurve = s.opcode == kFLIPRGON;
}

// The last number tells how many opcodes in a row share a handler: MDRP and MIRP have 32, as their
// five low bits are all flags.
constexpr InstructionEntry kInstructions[] = {
    {kMDAP, MoveDirectAbsolute, 2},
    {kMIAP, MoveIndirectAbsolute, 2},
    {kSCFS, SetCoordinate},
    {kMDRP, MoveDirectRelative, kRelativeForms},
    {kMIRP, MoveIndirectRelative, kRelativeForms},
    {kMSIRP, MoveStackIndirectRelative, 2},
    {kALIGNRP, AlignToReferencePoint},
    {kALIGNPTS, AlignPoints},
    {kISECT, MoveToIntersection},
    {kUTP, [](State& s) { s.PopPoint(s.zp0).touched &= ~s.freedom.Touches(); }},
    {kFLIPPT, FlipPoints},
    {kFLIPRGON, FlipRange, 2},
};

} // namespace

InstructionList MovingInstructions()
{
    return kInstructions;
}
