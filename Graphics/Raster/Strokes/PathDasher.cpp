/*
 * Cuts a path into the dashes of a pattern and sends them to the block's output as segments. After
 * Begin, Add passes segments to the base class, which calls StartAt, AddLine, AddCurve and the
 * finishing methods. The place in the pattern, dashIndex and remaining, carries over from line to
 * line within a subpath. Dashes gather in a list that goes out in batches, so End must follow the
 * last segment to send the rest.
 */
#include "Graphics/Raster/Strokes/PathDasher.h"

#include <utility>

namespace {

constexpr int32_t kHandOverFrom = 1024; // segments
// A pattern that repeats within less than a device pixel cannot be seen and would take forever.
constexpr double kFinestPeriod = 1;
// A dash without length still has a direction, which its caps need.
constexpr double kDotLength = kFixedOne / 64.0;

// The curve's point for three equal parameters; the control points of its piece from s to t for (s, s, t) and (s, t,
// t).
PVXExactPoint Blossom(const PVXExactPoint c[4], double r, double s, double t)
{
    const PVXExactPoint first = Between(c[0], c[1], r), second = Between(c[1], c[2], r), third = Between(c[2], c[3], r);
    return Between(Between(first, second, s), Between(second, third, s), t);
}

PVXExactPoint DotAlong(PVXExactPoint from, PVXExactPoint to)
{
    const double length = std::hypot(to.x - from.x, to.y - from.y), scale = length > 0 ? kDotLength / length : 0;
    return {(to.x - from.x) * scale, (to.y - from.y) * scale};
}

} // namespace

PVXPathDasher* PVXNewPathDasher(const PVXMemRecord* memory)
{
    return PVXNew<PVXPathDasher>(memory, memory);
}

void PVXDeletePathDasher(PVXPathDasher* dasher)
{
    if (dasher)
        PVXDelete(dasher->memory, dasher);
}

bool PVXBeginDashPath(PVXPathDasher* dasher, const PVXDashBlock& block)
{
    dasher->Begin(block);
    return true;
}

bool PVXEndDashPath(PVXPathDasher* dasher)
{
    return dasher->End();
}

PVXSegmentSink* DasherInput(PVXPathDasher* dasher)
{
    return dasher;
}

void PVXPathDasher::Begin(const PVXDashBlock& newBlock)
{
    block = newBlock;
    toUser = block.matrix;
    // Lengths are measured in user space; without an inverse matrix there is no way to do so, and
    // the path passes undashed.
    solid = !PVXInvertMatrix(toUser);
    if (!solid)
        FindPeriod();
    dashes.Clear();
    hasStart = hasLine = inFirstDash = false;
    BeginPath();
}

// Where in the pattern a subpath begins.
void PVXPathDasher::FindPeriod()
{
    double sum = 0;
    for (int32_t i = 0; i < block.dashCount; ++i)
        sum += DashLength(i);
    // The negated comparison also makes a product that is not a number solid. An empty pattern
    // sums to 0 and ends here too, so nothing later divides by a zero period or dashCount.
    solid = !(sum * block.matrix.Scale() >= kFinestPeriod * kFixedOne) || !HasOpenGap();
    if (solid)
        return;
    // With an odd count, dashes and gaps swap in the second round: 3, 1, 2 gives 3 on, 1 off, 2
    // on, 3 off, 1 on, 2 off, a period of 12.
    period = block.dashCount & 1 ? 2 * sum : sum;
    double phase = std::fmod(double(block.phase), period);
    if (phase < 0)
        phase += period;
    firstIndex = 0;
    // With lengths 4 and 2, a phase of -1 has become 5 and ends in the gap at index 1 with 1
    // remaining. The test for phase > 0 keeps a first dash of length 0, which is to become a dot.
    while (phase > 0 && phase >= DashLength(firstIndex))
        phase -= DashLength(firstIndex++);
    firstRemaining = DashLength(firstIndex) - phase;
}

bool PVXPathDasher::HasOpenGap() const
{
    // One gap above closedGap is also what ends the loop in CloseGaps.
    for (int32_t gap = 1; gap < 2 * block.dashCount; gap += 2)
        if (DashLength(gap) > block.closedGap)
            return true;
    return false;
}

// The dash that has begun goes on over the gaps that nobody sees.
void PVXPathDasher::CloseGaps()
{
    // Expects dashIndex on a dash. With lengths 5, 1, 3, 4 and a closedGap of 1, a full first dash
    // grows to 5 + 1 + 3 = 9 and stops at the gap of 4.
    while (DashLength(dashIndex + 1) <= block.closedGap) {
        remaining += DashLength(dashIndex + 1) + DashLength(dashIndex + 2);
        dashIndex = (dashIndex + 2) % (2 * block.dashCount);
    }
}

// Of two rounds through the dashes.
double PVXPathDasher::DashLength(int32_t index) const
{
    return std::max(block.dashes[index % block.dashCount], 0);
}

bool PVXPathDasher::Add(const PVXSegment* segments, int32_t count)
{
    return solid ? block.output->Add(segments, count) : PathStage::Add(segments, count);
}

bool PVXPathDasher::End()
{
    if (solid)
        return true;
    const bool done = Finish(false) && HandOver();
    hasStart = false;
    return done;
}

void PVXPathDasher::StartAt(PVXExactPoint point)
{
    start = current = point;
    hasStart = true;
    hasLine = false;
    dashIndex = firstIndex;
    remaining = firstRemaining;
    inFirstDash = IsOn();
    if (inFirstDash)
        CloseGaps();
    firstDash.Clear();
}

bool PVXPathDasher::HandOver()
{
    const bool done = dashes.IsEmpty() || block.output->Add(dashes.Data(), dashes.Count());
    dashes.Clear();
    return done;
}

bool PVXPathDasher::Put(PVXExactPoint p, PVXSegmentKind kind)
{
    ClientArray<PVXSegment>& list = inFirstDash ? firstDash : dashes;
    // The list goes out only before a moveto, so no dash is split between two calls of the output.
    if (!inFirstDash && kind == kMoveTo && list.Count() >= kHandOverFrom && !HandOver())
        return false;
    if (!list.Reserve(1))
        return false;
    list.Add({FixedFromUnits(p.x), FixedFromUnits(p.y), kind});
    // On a curve this marks the parameter from which PutCurveUpTo cuts the next piece.
    if (kind == kMoveTo)
        bend.dashFrom = bend.at;
    return true;
}

bool PVXPathDasher::PutCurveUpTo(double to)
{
    const double from = std::exchange(bend.dashFrom, to);
    return Put(Blossom(bend.points, from, from, to), kCurveTo) && Put(Blossom(bend.points, from, to, to), kCurveTo) &&
           Put(Blossom(bend.points, to, to, to), kCurveTo);
}

bool PVXPathDasher::EndDash(PVXExactPoint point, PVXExactPoint dot)
{
    if (bend.points)
        return bend.at > bend.dashFrom ? PutCurveUpTo(bend.at) : PutDot(point, dot);
    // Nothing remains either when the dash ran out exactly at the last corner; it then gets a
    // dot's length along the new line.
    return remaining > 0 ? Put(point, kLineTo) : PutDot(point, dot);
}

bool PVXPathDasher::AddCurve(const PVXExactPoint points[4])
{
    if (!hasStart)
        return true;
    const int32_t steps = CurveSteps(points, std::max(block.flatness, 1));
    // With 4 steps, halfway along the second chord is parameter 0.25 + 0.25 * 0.5 = 0.375.
    bend = {points, 1.0 / steps, 0, 0, 0};
    bool added = true;
    FlattenCurve(points, steps, [&](PVXExactPoint to) {
        added = added && AddLine(to);
        bend.at = bend.chordFrom += bend.step;
    });
    // Chords put out no lines themselves, so a dash still on at the curve's end needs its last
    // piece here.
    added = added && (!IsOn() || PutCurveUpTo(1));
    bend = {};
    return added;
}

bool PVXPathDasher::AddLine(PVXExactPoint to)
{
    if (!hasStart)
        return true;
    const PVXExactPoint way = {to.x - current.x, to.y - current.y};
    const PVXExactPoint userWay = toUser.MapVectorExactly(way.x, way.y);
    const double length = std::hypot(userWay.x, userWay.y);
    // The moveto waits for the first line, so a subpath without one leaves nothing behind.
    if (!hasLine && IsOn() && !Put(current, kMoveTo))
        return false;
    hasLine = true;

    const double deviceLength = std::hypot(way.x, way.y);
    if (period * deviceLength < length * kFinestPeriod * kFixedOne)
        return AddSolidLine(to);
    double seenFrom = 0, seenTo = 0;
    if (!block.sight.Cut(current, to, seenFrom, seenTo))
        seenFrom = seenTo = 0;
    seenFrom *= length;
    seenTo *= length;
    double done = 0;
    // A dash that ends exactly with the line is not ended yet, so a closing line can still join it
    // to the first dash.
    while (length - done > remaining) {
        // Whole periods are left out where nobody sees them.
        const double unseen = done < seenFrom ? seenFrom - done : done >= seenTo ? length - done : 0;
        // With a period of 10 and 57 unseen, 40 are skipped. Whole periods leave dashIndex and
        // remaining valid, and the one held back keeps the walk from jumping into the seen part.
        if (unseen >= 2 * period)
            done += (std::floor(unseen / period) - 1) * period;
        done += remaining;
        PVXExactPoint end = Between(current, to, done / length), dot = DotAlong(current, to);
        if (bend.points) {
            const double t = bend.at = bend.chordFrom + bend.step * done / length;
            // Both points lie on the tangent at t, and the curve's point lies between them. Where
            // they coincide, the chord's direction stays.
            const PVXExactPoint before = Blossom(bend.points, t, t, 0), after = Blossom(bend.points, t, t, 1);
            end = Between(before, after, t);
            if (before.x != after.x || before.y != after.y)
                dot = DotAlong(before, after);
        }
        // EndDash must come first, as NextDash overwrites remaining.
        if ((IsOn() && !EndDash(end, dot)) || !NextDash(end, dot))
            return false;
    }
    remaining -= length - done;
    current = to;
    return !IsOn() || bend.points || Put(to, kLineTo);
}

// For a pattern that is too fine in the direction of the line.
bool PVXPathDasher::AddSolidLine(PVXExactPoint to)
{
    if (!IsOn()) {
        inFirstDash = false;
        dashIndex = (dashIndex + 1) % (2 * block.dashCount);
        if (!Put(current, kMoveTo))
            return false;
    }
    remaining = DashLength(dashIndex);
    current = to;
    return bend.points || Put(to, kLineTo);
}

// Goes on to the next dash or gap that has a length. A dash without one becomes a dot.
bool PVXPathDasher::NextDash(PVXExactPoint point, PVXExactPoint dot)
{
    // From here on Put writes to dashes instead of firstDash.
    inFirstDash = false;
    do {
        if (++dashIndex == 2 * block.dashCount)
            dashIndex = 0;
        remaining = DashLength(dashIndex);
        if (IsOn())
            CloseGaps();
        if (IsOn() && !(Put(point, kMoveTo) && (remaining > 0 || PutDot(point, dot))))
            return false;
    } while (remaining == 0);
    return true;
}

bool PVXPathDasher::PutDot(PVXExactPoint point, PVXExactPoint dot)
{
    return Put({point.x + dot.x, point.y + dot.y}, kLineTo);
}

bool PVXPathDasher::FinishClosed()
{
    const PVXExactPoint closing = start;
    const bool done = AddLine(closing) && Finish(true);
    // Segments that follow without a moveto start at the closing point, with the pattern from its
    // beginning.
    StartAt(closing);
    return done;
}

bool PVXPathDasher::Finish(bool closed)
{
    if (!hasStart || firstDash.IsEmpty())
        return true;
    const bool whole = inFirstDash;
    // If the first dash runs from A to B and the last from C to A, the output is moveto C, lineto
    // A, lineto B.
    const bool joins = closed && !whole && IsOn();
    inFirstDash = false;
    // The dash that arrives at the start goes on with what the first one had: all but its moveto.
    const int32_t skipped = joins ? 1 : 0;
    if (!dashes.Reserve(firstDash.Count() + 1))
        return false;
    for (int32_t i = skipped; i < firstDash.Count(); ++i)
        dashes.Add(firstDash[i]);
    // The first dash never ended, so the whole subpath is one dash and stays closed.
    if (closed && whole)
        dashes.Add({firstDash[0].x, firstDash[0].y, kClosePath});
    firstDash.Clear();
    return true;
}
