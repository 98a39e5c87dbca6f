/*
 * Collects a path as device segments: user points go through the matrix as they arrive, and what
 * leaves the device range is pressed onto its border. Points that map inside are stored directly;
 * the others take the functions ending in Exactly, which clip in doubles. The segments lie in a
 * store that paths can share, where first and count mark this path's run and pinned guards what
 * must not be overwritten. A subpath needs a move first: without a current point, the drawing
 * calls succeed and do nothing.
 */
#include "Graphics/Raster/Path.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

constexpr Fixed kLimit = kDeviceLimit * kFixedOne;
constexpr double kFarthest = 1e12;     // in pixels; what lies farther counts as lying there
constexpr int kMostCurveHalvings = 32; // by then the piece at the border is a dot

bool IsInside(PVXPoint p)
{
    return p.x >= -kLimit && p.x <= kLimit && p.y >= -kLimit && p.y <= kLimit;
}

bool IsInside(PVXExactPoint p)
{
    return std::fabs(p.x) <= kDeviceLimit && std::fabs(p.y) <= kDeviceLimit;
}

Fixed ClampToDevice(Fixed value)
{
    return std::clamp(value, -kLimit, kLimit);
}

PVXPoint ClampToDevice(PVXPoint p)
{
    return {ClampToDevice(p.x), ClampToDevice(p.y)};
}

Fixed ClampToDevice(double value)
{
    // Clamping in pixels comes first, because FixedFromUnits needs a value that fits.
    return FixedFromUnits(std::clamp(value, -double(kDeviceLimit), double(kDeviceLimit)) * kFixedOne);
}

PVXPoint ClampToDevice(PVXExactPoint p)
{
    return {ClampToDevice(p.x), ClampToDevice(p.y)};
}

double Reachable(double value)
{
    // Infinity becomes 1e12 and not-a-number 0, so the differences and quotients of the clipping
    // stay finite.
    return value == value ? std::clamp(value, -kFarthest, kFarthest) : 0;
}

PVXExactPoint Reachable(PVXExactPoint p)
{
    return {Reachable(p.x), Reachable(p.y)};
}

// Where the line crosses the sides of the device range, prolonged, as parameters in order.
int32_t FindCrossings(PVXExactPoint from, PVXExactPoint to, double crossings[4])
{
    int32_t count = 0;
    const auto cross = [&](double start, double end, double side) {
        // Equal answers mean that both ends lie on the same side. Past this test start and end
        // differ, so the division has no zero divisor.
        if ((start < side) == (end < side))
            return;
        const double crossing = (side - start) / (end - start);
        // Inserts in ascending order, as the line meets the sides. From (0, 0) to (65534, 100)
        // only x = 32767 is crossed, at 32767 / 65534 = 0.5.
        int32_t at = count++;
        for (; at > 0 && crossings[at - 1] > crossing; --at)
            crossings[at] = crossings[at - 1];
        crossings[at] = crossing;
    };
    for (const double side : {-double(kDeviceLimit), double(kDeviceLimit)}) {
        cross(from.x, to.x, side);
        cross(from.y, to.y, side);
    }
    return count;
}

// The points after `from` of the line as it runs within the device range, with what lies beyond pressed flat onto
// the border: between two crossings that is a straight piece again.
int32_t ClipLine(PVXExactPoint from, PVXExactPoint to, PVXPoint out[5])
{
    double crossings[4];
    const int32_t count = FindCrossings(from, to, crossings);
    // The same line yields (32767, 50) here and (32767, 100) as its end: it runs to the border and
    // then along it.
    for (int32_t i = 0; i < count; ++i)
        out[i] = ClampToDevice(Between(from, to, crossings[i]));
    out[count] = ClampToDevice(to);
    // Four sides give at most four crossings, so with the end five points are enough.
    return count + 1;
}

bool LiesBeyondOneSide(const PVXExactPoint curve[4])
{
    // A curve stays within the hull of its four points, so when these lie beyond one side, the
    // whole curve does.
    const auto [left, right] = std::minmax({curve[0].x, curve[1].x, curve[2].x, curve[3].x});
    const auto [top, bottom] = std::minmax({curve[0].y, curve[1].y, curve[2].y, curve[3].y});
    return left > kDeviceLimit || top > kDeviceLimit || right < -kDeviceLimit || bottom < -kDeviceLimit;
}

void Halve(const PVXExactPoint c[4], PVXExactPoint head[4], PVXExactPoint tail[4])
{
    // De Casteljau's construction at parameter 0.5: both halves are exact curves that share the
    // middle point. For x values of 0, 0, 8, 8 they are 0, 0, 2, 4 and 4, 6, 8, 8.
    const PVXExactPoint middle = Between(c[1], c[2], 0.5);
    head[0] = c[0];
    head[1] = Between(c[0], c[1], 0.5);
    head[2] = Between(head[1], middle, 0.5);
    tail[3] = c[3];
    tail[2] = Between(c[2], c[3], 0.5);
    tail[1] = Between(middle, tail[2], 0.5);
    head[3] = tail[0] = Between(head[2], tail[1], 0.5);
}

PVXSegment Segment(PVXPoint point, PVXSegmentKind kind)
{
    return {point.x, point.y, kind};
}

} // namespace

PVXPath::PVXPath(const PVXMemRecord* memory, const PVXMatrix& matrix) : memory(memory), matrix(matrix)
{
}

PVXPath::PVXPath(const PVXMemRecord* memory, const PVXFixedMatrix& values) : memory(memory)
{
    PVXSetPVXMatrix(matrix, values);
}

// Shares the segments instead of duplicating them. The source must outlive the copy, whose
// destructor writes to it. Several copies must end in reverse order, since each restores the
// pinned mark it found.
PVXPath::PVXPath(PVXPath& source)
    : memory(source.memory),
      matrix(source.matrix),
      hasCurrent(source.hasCurrent),
      current(source.current),
      start(source.start),
      store(source.store),
      first(source.first),
      count(source.count),
      inverseState(source.inverseState),
      inverse(source.inverse)
{
    if (!store)
        return;
    store->Retain();
    this->source = &source;
    ++source.copies;
    sourcePinned = store->pinned;
    // Pins all that is stored so far, so that neither path overwrites segments the other still
    // reads.
    store->pinned = store->used;
}

PVXPath::~PVXPath()
{
    if (source) {
        --source->copies;
        store->pinned = sourcePinned;
        // Drops what the copy has added: the store ends again where the source does, though never
        // before the restored mark.
        store->used = std::max(sourcePinned, source->first + source->count);
    }
    if (store)
        store->Release();
}

void PVXPath::AttachSegmentStore(PVXSegmentStore* newStore)
{
    // Retain comes before Release, so that attaching the store already in use cannot let go of its
    // last owner in between.
    newStore->Retain();
    if (store)
        store->Release();
    store = newStore;
    first = store->used;
    count = 0;
}

void PVXPath::NewPath()
{
    hasCurrent = false;
    count = 0;
    if (!store)
        return;
    // Without copies the room behind the pinned mark can be used again. With copies, the old
    // segments are still read, and the new path begins behind them.
    if (copies == 0)
        store->used = store->pinned;
    first = store->used;
}

// Room for more segments behind those of the path, already counted; null when memory is exhausted.
inline PVXSegment* PVXPath::Extend(int32_t added)
{
    // A path is one unbroken run, so it can grow in place only when it ends where the used part of
    // the store ends.
    const bool fits = store && first + count == store->used && added <= store->capacity - store->used;
    if (!fits && !MakeRoom(added))
        return nullptr;
    // Taken only now, as MakeRoom may have made the store or let it grow.
    PVXSegment* room = store->segments + store->used;
    count += added;
    store->used += added;
    // Pins the new segments at once. Otherwise a copy that calls NewPath would set the used part
    // back to before them and write over them.
    if (copies > 0)
        store->pinned = store->used;
    return room;
}

// Moves the path to the end of its store, if it is not there, and lets the store grow.
bool PVXPath::MakeRoom(int32_t added)
{
    if (!store && !(store = PVXSegmentStore::New(memory)))
        return false;
    if (first + count == store->used)
        return store->Reserve(added);
    // The move needs room for the old segments and the new ones together. The old run stays where
    // it is, as other paths may read it.
    if (!store->Reserve(count + added))
        return false;
    std::copy_n(store->segments + first, count, store->segments + store->used);
    first = store->used;
    store->used += count;
    return true;
}

inline bool PVXPath::Append(PVXPoint point, PVXSegmentKind kind)
{
    PVXSegment* segment = Extend(1);
    if (!segment)
        return false;
    *segment = Segment(point, kind);
    return true;
}

bool PVXPath::AppendCurve(const PVXPoint points[3])
{
    // Asks for all three at once, so running out of memory cannot leave a part of a curve.
    PVXSegment* segments = Extend(3);
    if (!segments)
        return false;
    for (int i = 0; i < 3; ++i)
        segments[i] = Segment(points[i], kCurveTo);
    current = {points[2], false, {}};
    return true;
}

inline bool PVXPath::MapsInside(PVXPoint& point) const
{
    // Map changes the point even when it does not fit, so callers that fall back to exact mapping
    // start again from the coordinates they were given.
    return matrix.Map(point) && IsInside(point);
}

PVXExactPoint PVXPath::ExactlyAt(const Place& place)
{
    // The exact place counts only while outside is set; for many inside places it is left at zero.
    if (place.outside)
        return place.exact;
    return {FixedToDouble(place.point.x), FixedToDouble(place.point.y)};
}

int32_t PVXPath::BorderSegments(PVXSegment out[kMostBorderSegments]) const
{
    // An open subpath is closed by a straight line from current to start. If both lie inside, so
    // does that line, and no extra pieces are needed.
    if (count == 0 || !hasCurrent || !(current.outside || start.outside))
        return 0;
    const int32_t last = Segments()[count - 1].kind;
    if (last == kMoveTo || last == kClosePath)
        return 0;
    PVXPoint points[kMostBorderSegments];
    // Runs between the true places and not between the pressed points, so the pieces follow the
    // border where the real closing line would leave the range.
    const int32_t added = ClipLine(ExactlyAt(current), ExactlyAt(start), points);
    for (int32_t i = 0; i < added; ++i)
        out[i] = Segment(points[i], kBorderTo);
    return added;
}

// One right behind another takes its place. When the old one belongs to other paths too, this path moves away from it.
inline bool PVXPath::AppendMoveTo(PVXPoint point)
{
    if (count == 0 || Segments()[count - 1].kind != kMoveTo)
        return Append(point, kMoveTo);
    const int32_t last = first + count - 1;
    if (copies == 0 && last + 1 == store->used && last >= store->pinned) {
        store->segments[last] = Segment(point, kMoveTo);
        return true;
    }
    // Without the old move the path ends before the used part does, which makes Append copy it to
    // a new place. The old segment remains for the other paths.
    --count;
    if (Append(point, kMoveTo))
        return true;
    // A failed Append has not changed first, so putting the count back restores the path.
    ++count;
    return false;
}

inline bool PVXPath::StartSubpath(Place place)
{
    PVXSegment border[kMostBorderSegments];
    // Must precede the move and the assignments below, because BorderSegments reads the start and
    // current place of the subpath that ends here.
    if (count > 0 && !Add(border, BorderSegments(border)))
        return false;
    if (!AppendMoveTo(place.point))
        return false;
    hasCurrent = true;
    start = place;
    current = place;
    return true;
}

bool PVXPath::MoveTo(PVXPoint point)
{
    PVXPoint mapped = point;
    if (MapsInside(mapped))
        return StartSubpath({mapped, false, {}});
    return MoveToExactly(matrix.MapExactly(FixedToDouble(point.x), FixedToDouble(point.y)));
}

bool PVXPath::MoveTo(float x, float y)
{
    return MoveToExactly(matrix.MapExactly(x, y));
}

bool PVXPath::MoveToExactly(PVXExactPoint to)
{
    to = Reachable(to);
    // The pressed point goes into the segment, while the true place is remembered for the lines
    // that follow.
    return StartSubpath({ClampToDevice(to), !IsInside(to), to});
}

bool PVXPath::RMoveTo(PVXPoint offset)
{
    if (!hasCurrent)
        return true;
    // Starts from the true place: from x = 40000 an offset of -10000 leads to 30000, not to 22767
    // as from the pressed point.
    const PVXExactPoint from = ExactlyAt(current);
    const PVXExactPoint moved = matrix.MapVectorExactly(FixedToDouble(offset.x), FixedToDouble(offset.y));
    return MoveToExactly({from.x + moved.x, from.y + moved.y});
}

bool PVXPath::LineTo(PVXPoint point)
{
    if (!hasCurrent)
        return true;
    PVXPoint mapped = point;
    // When the current place is outside, even a line to a point inside has to be clipped on its
    // way in.
    if (current.outside || !MapsInside(mapped))
        return LineToExactly(matrix.MapExactly(FixedToDouble(point.x), FixedToDouble(point.y)));
    if (!Append(mapped, kLineTo))
        return false;
    current.point = mapped;
    return true;
}

bool PVXPath::LineTo(float x, float y)
{
    return !hasCurrent || LineToExactly(matrix.MapExactly(x, y));
}

bool PVXPath::LineToExactly(PVXExactPoint to)
{
    if (!current.outside && IsInside(to)) {
        const PVXPoint point = ClampToDevice(to);
        if (!Append(point, kLineTo))
            return false;
        current.point = point;
        return true;
    }
    to = Reachable(to);
    PVXPoint points[5];
    const int32_t added = ClipLine(ExactlyAt(current), to, points);
    // Reserves the pieces together, so a failure leaves both the path and the current place as
    // they were.
    PVXSegment* segments = Extend(added);
    if (!segments)
        return false;
    for (int32_t i = 0; i < added; ++i)
        segments[i] = Segment(points[i], kLineTo);
    // After a line to (65534, 100) the point is (32767, 100), but exact keeps 65534, so the next
    // line comes back at the right angle.
    current = {points[added - 1], !IsInside(to), to};
    return true;
}

bool PVXPath::CurveTo(PVXPoint control1, PVXPoint control2, PVXPoint end)
{
    if (!hasCurrent)
        return true;
    PVXPoint points[3] = {control1, control2, end};
    // With its control points and both ends inside, the curve cannot leave the range and is stored
    // whole. A failed test may leave some of the points mapped and others not, which is why the
    // exact call uses the arguments.
    if (current.outside || !MapsInside(points[0]) || !MapsInside(points[1]) || !MapsInside(points[2]))
        return CurveToExactly(matrix.MapExactly(FixedToDouble(control1.x), FixedToDouble(control1.y)),
                              matrix.MapExactly(FixedToDouble(control2.x), FixedToDouble(control2.y)),
                              matrix.MapExactly(FixedToDouble(end.x), FixedToDouble(end.y)));
    return AppendCurve(points);
}

bool PVXPath::CurveTo(float x1, float y1, float x2, float y2, float x3, float y3)
{
    return !hasCurrent ||
           CurveToExactly(matrix.MapExactly(x1, y1), matrix.MapExactly(x2, y2), matrix.MapExactly(x3, y3));
}

bool PVXPath::CurveToExactly(PVXExactPoint control1, PVXExactPoint control2, PVXExactPoint end)
{
    const PVXExactPoint curve[4] = {ExactlyAt(current), Reachable(control1), Reachable(control2), Reachable(end)};
    const int32_t before = count;
    const Place from = current;
    if (CurvePiece(curve, 0))
        return true;
    // Memory can run out after several pieces have been stored. They are taken back, and current
    // with them, since each piece has moved it on.
    store->used -= count - before;
    count = before;
    current = from;
    return false;
}

// Keeps the parts within the device range as curves; the others only matter for where they go around it.
bool PVXPath::CurvePiece(const PVXExactPoint curve[4], int depth)
{
    if (IsInside(curve[0]) && IsInside(curve[1]) && IsInside(curve[2]) && IsInside(curve[3])) {
        const PVXPoint points[3] = {ClampToDevice(curve[1]), ClampToDevice(curve[2]), ClampToDevice(curve[3])};
        return AppendCurve(points);
    }
    // The limit on the depth ends the recursion for pieces that keep straddling the border. Such a
    // piece becomes a line to its end, clipped like any other.
    if (depth == kMostCurveHalvings || LiesBeyondOneSide(curve))
        return LineToExactly(curve[3]);
    PVXExactPoint head[4], tail[4];
    Halve(curve, head, tail);
    // The head must come first: each piece is stored without its start and relies on current being
    // there.
    return CurvePiece(head, depth + 1) && CurvePiece(tail, depth + 1);
}

bool PVXPath::CurveToV(PVXPoint control2, PVXPoint end)
{
    if (!hasCurrent)
        return true;
    // The current point serves as the first control point. It is in device space already and must
    // not be mapped again.
    PVXPoint points[3] = {current.point, control2, end};
    if (current.outside || !MapsInside(points[1]) || !MapsInside(points[2]))
        return CurveToExactly(ExactlyAt(current),
                              matrix.MapExactly(FixedToDouble(control2.x), FixedToDouble(control2.y)),
                              matrix.MapExactly(FixedToDouble(end.x), FixedToDouble(end.y)));
    return AppendCurve(points);
}

bool PVXPath::CurveToV(float x2, float y2, float x3, float y3)
{
    return !hasCurrent || CurveToExactly(ExactlyAt(current), matrix.MapExactly(x2, y2), matrix.MapExactly(x3, y3));
}

bool PVXPath::ClosePath()
{
    if (!hasCurrent || count == 0 || Segments()[count - 1].kind == kClosePath)
        return true;
    // The closing segment alone would join the pressed points directly. This line first leads
    // along the border to where the true one would go.
    if ((current.outside || start.outside) && !LineToExactly(ExactlyAt(start)))
        return false;
    if (!Append(start.point, kClosePath))
        return false;
    // Takes over the exact place too, so drawing can go on from a start outside the range.
    current = start;
    return true;
}

bool PVXPath::DeviceMoveTo(PVXPoint point)
{
    // Once clamped the point counts as inside, and its distance beyond the border is forgotten.
    return StartSubpath({ClampToDevice(point), false, {}});
}

bool PVXPath::Add(const PVXSegment* segments, int32_t added)
{
    if (added <= 0)
        return true;
    PVXSegment* room = Extend(added);
    if (!room)
        return false;
    // The matrix is not applied, so the segments must hold device points.
    std::memcpy(room, segments, size_t(added) * sizeof(PVXSegment));
    // Looks for the last move, as that begins the subpath a later ClosePath returns to. Without
    // one, the old start stays.
    for (int32_t i = added; i-- > 0;) {
        if (room[i].kind == kMoveTo) {
            start = {room[i].Point(), false, {}};
            break;
        }
    }
    current = {room[added - 1].Point(), false, {}};
    hasCurrent = true;
    return true;
}

bool PVXPath::HintedMoveTo(const PVXHintedPoint& hinted)
{
    PVXPoint point;
    // The result can be ignored: a point beyond 16.16 has become the nearest within, and
    // DeviceMoveTo clamps it further.
    ResolveHintedPoint(hinted, point, &matrix);
    return DeviceMoveTo(point);
}

bool PVXPath::HintedLineTo(const PVXHintedPoint& hinted)
{
    if (!hasCurrent)
        return true;
    PVXPoint point;
    ResolveHintedPoint(hinted, point, &matrix);
    // The point has been through the matrix already, so it goes straight to the clipping.
    return LineToExactly({FixedToDouble(point.x), FixedToDouble(point.y)});
}

bool PVXPath::HintedCurveTo(const PVXHintedPoint& control1, const PVXHintedPoint& control2, const PVXHintedPoint& end)
{
    if (!hasCurrent)
        return true;
    PVXPoint points[3];
    ResolveHintedPoint(control1, points[0], &matrix);
    ResolveHintedPoint(control2, points[1], &matrix);
    ResolveHintedPoint(end, points[2], &matrix);
    return CurveToExactly({FixedToDouble(points[0].x), FixedToDouble(points[0].y)},
                          {FixedToDouble(points[1].x), FixedToDouble(points[1].y)},
                          {FixedToDouble(points[2].x), FixedToDouble(points[2].y)});
}

void PVXPath::SetMatrix(const PVXMatrix& newMatrix)
{
    matrix = newMatrix;
    // The cached inverse belongs to the old matrix; whatever changes the matrix must reset this.
    inverseState = Inverse::unknown;
}

void PVXPath::SetMatrix(const PVXFixedMatrix& newMatrix)
{
    PVXSetPVXMatrix(matrix, newMatrix);
    inverseState = Inverse::unknown;
}

void PVXPath::SetMatrix(const PVXFloatMatrix& newMatrix)
{
    PVXSetPVXMatrixFloat(matrix, newMatrix);
    inverseState = Inverse::unknown;
}

void PVXPath::Concat(const PVXFixedMatrix& before)
{
    PVXConcatFixedMatrix(matrix, before, matrix);
    inverseState = Inverse::unknown;
}

void PVXPath::Concat(const PVXFloatMatrix& before)
{
    PVXConcatFloatMatrix(matrix, before, matrix);
    inverseState = Inverse::unknown;
}

const PVXMatrix* PVXPath::InverseMatrix() const
{
    if (inverseState == Inverse::unknown) {
        inverse = matrix;
        // Singular is remembered as well, so a failed inversion is not repeated until the matrix
        // changes.
        inverseState = PVXInvertMatrix(inverse) ? Inverse::known : Inverse::singular;
    }
    return inverseState == Inverse::known ? &inverse : nullptr;
}

bool PVXPath::CurrentPoint(PVXPoint& out) const
{
    // For a place outside the range this is the point pressed onto the border. Without a current
    // point, `out` stays untouched.
    if (hasCurrent)
        out = current.point;
    return hasCurrent;
}

const PVXSegment* PVXPath::Segments() const
{
    // Adding segments can move the path within its store, so the address must be asked for again
    // afterwards.
    return store ? store->segments + first : nullptr;
}

bool PVXPath::Bounds(PVXRect& out) const
{
    if (count == 0)
        return false;
    const PVXSegment* segments = Segments();
    // Control points and moves count too, so the box encloses the curves but can be larger than
    // they are.
    out = {segments->x, segments->y, segments->x, segments->y};
    for (int32_t i = 1; i < count; ++i) {
        out.x0 = std::min(out.x0, segments[i].x);
        out.y0 = std::min(out.y0, segments[i].y);
        out.x1 = std::max(out.x1, segments[i].x);
        out.y1 = std::max(out.y1, segments[i].y);
    }
    return true;
}
