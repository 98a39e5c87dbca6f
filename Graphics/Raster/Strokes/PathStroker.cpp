#include "Graphics/Raster/Strokes/PathStroker.h"

#include "Graphics/Raster/LineStepper.h"

#include <cstdlib>
#include <numbers>
#include <utility>

namespace {

// For each number of steps in which a half turn can be made, the cosine and sine of one.
constexpr int32_t kMostArcSteps = 256;
PVXExactPoint* arcSteps = nullptr;
int32_t arcStepsUsers = 0;

// More points than a join or a cap adds to a border, and the ends of the border with them.
constexpr int32_t kMostJoinPoints = kMostArcSteps + 8;

// Points closer than this to the last one are taken for it: a rounding error has no direction to speak of.
constexpr double kSamePoint = kFixedOne / 64.0;

constexpr double kFineArcStep = 0.99; // cosine of the steps of large pens

constexpr double kAlmostBack = 1e-6; // 1 + cosine of a turn so sharp that its borders do not meet

constexpr double kWidestChordTurn = 0.9; // cosine; a tangent farther from its chord belongs to a hook too small to see

double Dot(PVXExactPoint a, PVXExactPoint b)
{
    return a.x * b.x + a.y * b.y;
}

double Cross(PVXExactPoint a, PVXExactPoint b)
{
    return a.x * b.y - a.y * b.x;
}

PVXExactPoint LeftOf(PVXExactPoint direction)
{
    return {-direction.y, direction.x};
}

// a + b * factor
PVXExactPoint Plus(PVXExactPoint a, PVXExactPoint b, double factor = 1)
{
    return {a.x + b.x * factor, a.y + b.y * factor};
}

bool IsNoWay(PVXExactPoint way)
{
    return std::fabs(way.x) < kSamePoint && std::fabs(way.y) < kSamePoint;
}

// From an end of a curve into it.
PVXExactPoint TangentOf(PVXExactPoint end, PVXExactPoint nearControl, PVXExactPoint farControl)
{
    const PVXExactPoint toNear = Plus(nearControl, end, -1);
    return IsNoWay(toNear) ? Plus(farControl, end, -1) : toNear;
}

Fixed OnDevice(double value)
{
    constexpr double kLimit = double(kDeviceLimit) * kFixedOne;
    return FixedFromUnits(std::clamp(value, -kLimit, kLimit));
}

void Put(ClientArray<PVXSegment>& border, PVXExactPoint p, PVXSegmentKind kind = kLineTo)
{
    border.Add({OnDevice(p.x), OnDevice(p.y), kind});
}

// A point that lies between the same two rows of pixel centres as both its neighbours makes no difference to a fill.
bool IsBetweenRows(const ClientArray<PVXSegment>& border, int32_t point, PVXExactPoint next)
{
    const int32_t row = FirstCentreFrom(border[point].y);
    return FirstCentreFrom(border[point - 1].y) == row && FirstCentreFrom(OnDevice(next.y)) == row;
}

// So many that the chords of a circle stay within the flatness.
int32_t StepsOfHalfTurn(double radius, double flatness)
{
    const double steps = std::numbers::pi / std::sqrt(8 * std::max(flatness, 1.0) / radius);
    return int32_t(std::clamp(std::ceil(steps), 2.0, double(kMostArcSteps)));
}

} // namespace

bool PVXInitPathStroker()
{
    if (arcStepsUsers == 0) {
        arcSteps = static_cast<PVXExactPoint*>(std::malloc((kMostArcSteps + 1) * sizeof(PVXExactPoint)));
        if (!arcSteps)
            return false;
        arcSteps[0] = {1, 0};
        for (int32_t i = 1; i <= kMostArcSteps; ++i)
            arcSteps[i] = {std::cos(std::numbers::pi / i), std::sin(std::numbers::pi / i)};
    }
    ++arcStepsUsers;
    return true;
}

void PVXCleanupPathStroker()
{
    if (arcStepsUsers == 0 || --arcStepsUsers > 0)
        return;
    std::free(arcSteps);
    arcSteps = nullptr;
}

PVXPathStroker* PVXNewPathStroker(const PVXMemRecord* memory)
{
    return PVXNew<PVXPathStroker>(memory, memory);
}

void PVXDeletePathStroker(PVXPathStroker* stroker)
{
    if (stroker)
        PVXDelete(stroker->memory, stroker);
}

bool PVXBeginStrokePath(PVXPathStroker* stroker, const PVXStrokeBlock& block)
{
    if (!arcSteps)
        return false;
    stroker->Begin(block);
    return true;
}

bool PVXEndStrokePath(PVXPathStroker* stroker)
{
    return stroker->End();
}

PVXSegmentSink* StrokerInput(PVXPathStroker* stroker)
{
    return stroker;
}

void PVXPathStroker::Begin(const PVXStrokeBlock& newBlock)
{
    block = newBlock;
    pen = Pen(block);
    arcStep = arcSteps[StepsOfHalfTurn(pen.LongRadius(), block.flatness)];
    // A miter is 1 / sin (half the angle between the lines) long; that angle is what a turn leaves of a half turn.
    const double limit = FixedToDouble(std::max(block.miterLimit, kFixedOne));
    miterCosine = 2 / (limit * limit) - 1;
    sight = PenSight(block.limit, &pen, std::max(kCapRadii, block.join == kMiterJoin ? limit : 0));
    hasStart = hasLeg = hasDot = false;
    BeginPath();
}

bool PVXPathStroker::End()
{
    const bool done = FinishOpen();
    hasStart = false;
    return done;
}

void PVXPathStroker::StartAt(PVXExactPoint point)
{
    start = current = point;
    hasStart = true;
    hasLeg = hasDot = false;
    left.Clear();
    right.Clear();
}

bool PVXPathStroker::AddCurve(const PVXExactPoint points[4])
{
    if (sight.Misses(points))
        return AddLine(points[3]);
    const PVXExactPoint from = current;
    startTangent = TangentOf(points[0], points[1], points[2]);
    bool added = true, smooth = false;
    FlattenCurve(points, CurveSteps(points, std::max(block.flatness, 1)),
                 [&](PVXExactPoint to) { added = added && AddLine(to, std::exchange(smooth, true)); });
    startTangent = {0, 0};
    if (current.x != from.x || current.y != from.y)
        last = AlongTangent(last, Plus({0, 0}, TangentOf(points[3], points[2], points[1]), -1));
    return added;
}

PVXPathStroker::Leg PVXPathStroker::LegOf(PVXExactPoint deviceWay) const
{
    const PVXExactPoint way = pen.FromDevice(deviceWay);
    const double length = std::sqrt(Dot(way, way));
    const PVXExactPoint direction = {way.x / length, way.y / length};
    return {direction, pen.ToDevice(LeftOf(direction)), length};
}

// The first or last chord of a curve, as its cap or join is to see it. Where the curve bends more tightly than the pen
// is wide, the chord's inner border would run backward; it stays as it is then.
PVXPathStroker::Leg PVXPathStroker::AlongTangent(const Leg& chord, PVXExactPoint deviceTangent) const
{
    if (IsNoWay(deviceTangent))
        return chord;
    const Leg tangent = LegOf(deviceTangent);
    const bool fits = Dot(tangent.direction, chord.direction) > kWidestChordTurn &&
                      2 * std::fabs(Cross(tangent.direction, chord.direction)) <= chord.length;
    return fits ? Leg{tangent.direction, tangent.offset, chord.length} : chord;
}

bool PVXPathStroker::AddLine(PVXExactPoint to, bool smooth)
{
    if (!hasStart)
        return true;
    const PVXExactPoint deviceWay = Plus(to, current, -1);
    if (IsNoWay(deviceWay)) {
        hasDot = true;
        return true;
    }
    const Leg leg = LegOf(deviceWay), leaving = AlongTangent(leg, std::exchange(startTangent, {0, 0}));
    if (hasLeg) {
        if (!Join(current, last, leaving, smooth))
            return false;
    } else {
        if (!left.Reserve(kMostJoinPoints) || !right.Reserve(kMostJoinPoints))
            return false;
        Put(left, Plus(current, leaving.offset), kMoveTo);
        Put(right, Plus(current, leaving.offset, -1));
        first = leaving;
        hasLeg = true;
    }
    last = leg;
    current = to;
    return true;
}

bool PVXPathStroker::Join(PVXExactPoint corner, const Leg& in, const Leg& out, bool smooth)
{
    if (!left.Reserve(kMostJoinPoints) || !right.Reserve(kMostJoinPoints))
        return false;
    const double cosine = Dot(in.direction, out.direction), sine = Cross(in.direction, out.direction);
    const double spread = std::max(1 + cosine, kAlmostBack);
    // The lines of the left borders cross here, those of the right ones as far on the other side of the corner.
    const PVXExactPoint crossing = Plus({0, 0}, Plus(in.offset, out.offset), 1 / spread);
    const double side = sine > 0 ? 1 : -1; // where the inside of the turn is
    ClientArray<PVXSegment>& inside = sine > 0 ? left : right;
    ClientArray<PVXSegment>& outside = sine > 0 ? right : left;

    // On the inside the borders themselves cross when both legs are long enough; else they go by way of the corner.
    if (2 * std::fabs(sine) <= spread * std::min(in.length, out.length) && spread > kAlmostBack) {
        Put(inside, Plus(corner, crossing, side));
    } else {
        Put(inside, Plus(corner, in.offset, side));
        Put(inside, corner);
        Put(inside, Plus(corner, out.offset, side));
    }

    const int32_t join = smooth ? int32_t(kRoundJoin) : block.join;
    if (cosine >= (join == kMiterJoin ? miterCosine : arcStep.x) && spread > kAlmostBack)
        Put(outside, Plus(corner, crossing, -side));
    else
        JoinOutside(outside, corner, in, out, -side, join == kRoundJoin);
    return true;
}

void PVXPathStroker::JoinOutside(ClientArray<PVXSegment>& border, PVXExactPoint corner, const Leg& in, const Leg& out,
                                 double side, bool round)
{
    Put(border, Plus(corner, in.offset, side));
    if (round) {
        const PVXExactPoint from = LeftOf(in.direction), to = LeftOf(out.direction);
        AddArc(border, corner, {from.x * side, from.y * side}, {to.x * side, to.y * side}, -side);
    } else {
        Put(border, Plus(corner, out.offset, side));
    }
}

// From one point of the pen to another, not more than half around; `turn` is 1 when it goes to the left.
void PVXPathStroker::AddArc(ClientArray<PVXSegment>& border, PVXExactPoint centre, PVXExactPoint from, PVXExactPoint to,
                            double turn)
{
    if (block.arcsAsCurves) {
        AddCurvedArc(border, centre, from, to, turn);
        return;
    }
    constexpr double kSameStep = 1e-9;
    const double sine = arcStep.y * turn;
    // Long flat pens would leave hundreds of points between two rows.
    const bool dropsPoints = arcStep.x > kFineArcStep;
    const int32_t first = border.Count();
    const auto put = [&](PVXExactPoint onPen) {
        const PVXExactPoint next = Plus(centre, pen.ToDevice(onPen));
        const int32_t last = border.Count() - 1;
        if (dropsPoints && last >= first && IsBetweenRows(border, last, next))
            border.RemoveLast();
        Put(border, next);
    };
    PVXExactPoint p = from;
    for (int32_t i = 1; i < kMostArcSteps && Dot(p, to) < arcStep.x - kSameStep; ++i) {
        p = {p.x * arcStep.x - p.y * sine, p.x * sine + p.y * arcStep.x};
        put(p);
    }
    put(to);
}

void PVXPathStroker::AddCurvedArc(ClientArray<PVXSegment>& border, PVXExactPoint centre, PVXExactPoint from,
                                  PVXExactPoint to, double turn)
{
    const auto tangent = [turn](PVXExactPoint p) { return PVXExactPoint{-p.y * turn, p.x * turn}; };
    const auto addQuarter = [&](PVXExactPoint a, PVXExactPoint b) {
        // The controls lie 4/3 tan (angle / 4) along the tangents.
        const double halfTangent = std::fabs(Cross(a, b)) / (1 + Dot(a, b));
        const double reach = 4.0 / 3 * halfTangent / (1 + std::sqrt(1 + halfTangent * halfTangent));
        Put(border, Plus(centre, pen.ToDevice(Plus(a, tangent(a), reach))), kCurveTo);
        Put(border, Plus(centre, pen.ToDevice(Plus(b, tangent(b), -reach))), kCurveTo);
        Put(border, Plus(centre, pen.ToDevice(b)), kCurveTo);
    };
    if (Dot(from, to) < 0) {
        const PVXExactPoint middle = tangent(from);
        addQuarter(from, middle);
        from = middle;
    }
    addQuarter(from, to);
}

// Leads the left border around the end of the path to where the right one begins.
void PVXPathStroker::AddCap(PVXExactPoint end, PVXExactPoint direction, PVXExactPoint offset)
{
    if (block.cap == kSquareCap) {
        const PVXExactPoint ahead = Plus(end, pen.ToDevice(direction));
        Put(left, Plus(ahead, offset));
        Put(left, Plus(ahead, offset, -1));
    } else if (block.cap == kRoundCap) {
        const PVXExactPoint from = LeftOf(direction);
        AddArc(left, end, from, {-from.x, -from.y}, -1);
    }
}

// Appends a border from its end back to its point `first`.
void PVXPathStroker::AddReversed(const ClientArray<PVXSegment>& border, int32_t first, PVXSegmentKind begin)
{
    int32_t i = border.Count() - 1;
    left.Add({border[i].x, border[i].y, begin});
    while (i > first) {
        const int32_t kind = border[i].kind;
        for (int32_t points = kind == kCurveTo ? 3 : 1; points > 0; --points) {
            --i;
            left.Add({border[i].x, border[i].y, kind});
        }
    }
}

bool PVXPathStroker::FinishOpen()
{
    if (!hasStart)
        return true;
    if (!hasLeg)
        return PaintDot();
    if (!left.Reserve(right.Count() + 3 * kMostJoinPoints) || !right.Reserve(1))
        return false;
    Put(left, Plus(current, last.offset));
    Put(right, Plus(current, last.offset, -1));
    AddCap(current, last.direction, last.offset);
    AddReversed(right, 0, kLineTo);
    AddCap(start, {-first.direction.x, -first.direction.y}, {-first.offset.x, -first.offset.y});
    left.Add({left[0].x, left[0].y, kClosePath});
    return HandOver();
}

// A closed path has an outer and an inner border; the first points of both belonged to a start that it does not have.
bool PVXPathStroker::FinishClosed()
{
    if (!hasStart)
        return true;
    const PVXExactPoint closing = start;
    hasDot = true;
    bool done = AddLine(closing);
    if (done && !hasLeg) {
        done = PaintDot();
    } else if (done) {
        done = Join(current, last, first, false) && left.Reserve(right.Count() + 3);
        if (done) {
            left[1].kind = kMoveTo;
            left.Add({left[1].x, left[1].y, kClosePath});
            const int32_t second = left.Count();
            AddReversed(right, 1, kMoveTo);
            left.Add({left[second].x, left[second].y, kClosePath});
            done = block.output->Add(left.Data() + 1, left.Count() - 1);
        }
    }
    StartAt(closing);
    return done;
}

// A path without length has no direction, so only the round cap shows.
bool PVXPathStroker::PaintDot()
{
    if (!hasDot || block.cap != kRoundCap)
        return true;
    hasDot = false;
    left.Clear();
    if (!left.Reserve(2 * kMostJoinPoints))
        return false;
    const PVXExactPoint from = {1, 0}, to = {-1, 0};
    Put(left, Plus(start, pen.ToDevice(from)), kMoveTo);
    AddArc(left, start, from, to, 1);
    AddArc(left, start, to, from, 1);
    left.Add({left[0].x, left[0].y, kClosePath});
    return HandOver();
}

bool PVXPathStroker::HandOver()
{
    return block.output->Add(left.Data(), left.Count());
}
