/*
 * Joins loose segments in a mesh's parameters into polylines and answers small questions of
 * distance, border and crossing about them. Joining starts a line from the lowest segment still
 * free and lets it grow at both ends. Each step asks an index of segment ends for a neighbour and
 * marks it as taken, so a segment ends up in one line at most. The index holds positions in the
 * segment list, which therefore must not change in the meantime.
 */
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <array>
#include <deque>

namespace {

constexpr float kOnBorder = 1e-5f;
constexpr float kJoinTolerance = 0.0002f;
constexpr int kChordsPerCurve = 32;

// Finds segments by their ends, which it keeps sorted by the square of a fine grid that they lie in.
class SegmentIndex {
public:
    // The largest value, so that std::min prefers any real segment to it.
    static constexpr std::size_t kNone = SIZE_MAX;

    explicit SegmentIndex(const ParamSegments& segments);

    bool Take(std::size_t segment); // false when it has been taken before
    // The first segment not yet taken that has an end at the point.
    std::size_t FirstAt(const Point2D& point) const;

private:
    using Square = std::pair<int32_t, int32_t>;
    struct End {
        Square square;
        Point2D point;
        std::size_t segment;
    };

    // Strips are four tolerances wide, 0.0008, while a search spans only two, so it touches at
    // most two strips in each direction.
    static int32_t StripOf(double coordinate) { return SaturatingInt(coordinate / (4 * kJoinTolerance)); }

    std::vector<End> ends;
    std::vector<bool> taken;
};

SegmentIndex::SegmentIndex(const ParamSegments& segments) : taken(segments.size())
{
    ends.reserve(2 * segments.size());
    for (std::size_t i = 0; i < segments.size(); i++)
        for (const Point2D& point : {segments[i].start, segments[i].end})
            ends.push_back({{StripOf(point.x), StripOf(point.y)}, point, i});
    // Squares sort by x and then y, so those of one x strip between two y strips lie next to each
    // other and one binary search finds them.
    std::ranges::sort(ends, {}, &End::square);
}

bool SegmentIndex::Take(std::size_t segment)
{
    const bool wasFree = !taken[segment];
    taken[segment] = true;
    return wasFree;
}

std::size_t SegmentIndex::FirstAt(const Point2D& point) const
{
    std::size_t first = kNone;
    // The counter has 64 bits because a saturated strip may be the largest int32_t, beyond which a
    // 32-bit counter could not step.
    for (int64_t x = StripOf(point.x - kJoinTolerance); x <= StripOf(point.x + kJoinTolerance); x++) {
        const Square low(static_cast<int32_t>(x), StripOf(point.y - kJoinTolerance));
        const Square high(static_cast<int32_t>(x), StripOf(point.y + kJoinTolerance));
        for (auto end = std::ranges::lower_bound(ends, low, {}, &End::square); end != ends.end() && end->square <= high;
             ++end)
            if (!taken[end->segment] && Coincide(end->point, point, kJoinTolerance))
                first = std::min(first, end->segment);
    }
    // The lowest number wins, whatever order the sort left within a square, so the same input
    // gives the same lines.
    return first;
}

Point2D OtherEnd(const ParamSegment& segment, const Point2D& joint)
{
    // Segments may run either way, so the end nearer to the joint is taken as the one that touches
    // it.
    return (segment.start - joint).Length() <= (segment.end - joint).Length() ? segment.end : segment.start;
}

// Grows the line at both ends until nothing more fits. Segments shorter than the tolerance let its ends touch
// before it has gone anywhere, so being closed does not end it.
void Grow(std::deque<Point2D>& line, const ParamSegments& segments, SegmentIndex& index)
{
    for (;;) {
        const std::size_t before = index.FirstAt(line.front()), behind = index.FirstAt(line.back());
        if (before == SegmentIndex::kNone && behind == SegmentIndex::kNone)
            return;
        // Every round takes one free segment, so the loop ends. When one segment fits both ends,
        // before equals behind and it is added once, at the front. With segments (0, 0)-(1, 0) and
        // (2, 0)-(1, 0), the second fits behind and the line goes on to (2, 0).
        index.Take(std::min(before, behind));
        if (before <= behind)
            line.push_front(OtherEnd(segments[before], line.front()));
        else
            line.push_back(OtherEnd(segments[behind], line.back()));
    }
}

} // namespace

Point2D ParamSegment::ClosestTo(const Point2D& point) const
{
    // The projection onto the line, as a share of its length: for (0, 0)-(4, 0) and the point (1,
    // 3) it is 4 / 16 = 0.25, which gives (1, 0). For a segment without length it is 0 / 0, which
    // fails the test below and yields the start.
    const double along = Dot(point - start, end - start) / Dot(end - start, end - start);
    return along > 0 ? Interpolate(start, end, std::min(along, 1.0)) : start;
}

ParamSegment ClosestChord(std::span<const Point2D> points, const Point2D& point)
{
    // There must be at least two points. Of chords equally close, the first one stays.
    ParamSegment closest{points[0], points[1]};
    double least = HUGE_VAL;
    for (std::size_t i = 1; i < points.size(); i++) {
        const ParamSegment chord{points[i - 1], points[i]};
        const Point2D apart = chord.ClosestTo(point) - point;
        if (const double distance = Dot(apart, apart); distance < least) {
            least = distance;
            closest = chord;
        }
    }
    return closest;
}

ParamSegment ClosestChord(const Point2D& from, const Segment2D& segment, const Point2D& point)
{
    if (!segment.IsCurve())
        return {from, segment.GetEndPoint()};
    std::array<Point2D, kChordsPerCurve + 1> points = {from};
    for (int i = 1; i <= kChordsPerCurve; i++)
        points[i] = segment.PointAt(from, static_cast<float>(i) / kChordsPerCurve);
    return ClosestChord(points, point);
}

bool SegmentOnMeshBorder(const Point2D& meshSize, const ParamSegment& segment)
{
    for (int axis = 0; axis < 2; axis++) {
        const auto [low, high] = std::minmax({segment.start[axis], segment.end[axis]});
        // Both ends have to be near the same border: a segment from (0, 0.5) to (0.5, 0) cuts a
        // corner and is not on it. The subtraction is in double because at 1000 neighbouring
        // floats are about 6e-5 apart and the margin would vanish.
        if (high < kOnBorder || low > static_cast<double>(meshSize[axis]) - kOnBorder)
            return true;
    }
    return false;
}

void JoinSegmentsIntoPaths(const ParamSegments& segments, PtrListOfPath2D& paths)
{
    SegmentIndex index(segments);
    for (std::size_t i = 0; i < segments.size(); i++) {
        if (!index.Take(i))
            continue;
        std::deque<Point2D> line = {segments[i].start, segments[i].end};
        Grow(line, segments, index);
        // A line whose points all coincide has no extent and makes no path, though its segments
        // stay taken.
        if (std::ranges::all_of(line, [&line](const Point2D& point) { return Coincide(point, line.front()); }))
            continue;
        Path2D* const path = new Path2D(line.front());
        paths.Append(path);
        for (const Point2D& point : line)
            path->AppendNew(new LineSegment2D(point));
    }
}

bool IntersectSegments2D(const ParamSegment& a, const ParamSegment& b, Point2D& crossing)
{
    const Point2D alongA = a.end - a.start, alongB = b.end - b.start, between = b.start - a.start;
    const double turn = Cross(alongA, alongB);
    // The shares of a and b at which their lines meet. For a = (0, 0)-(4, 0) and b = (1, -1)-(1,
    // 3), turn is 16 and both shares are 4 / 16, so they cross at (1, 0).
    const double onA = Cross(between, alongB) / turn, onB = Cross(between, alongA) / turn;
    // Parallel lines make turn 0 and the shares infinite or not a number. Written as a negation,
    // the test rejects both, so segments that overlap on one line do not cross either.
    if (!(onA >= 0 && onA <= 1 && onB >= 0 && onB <= 1)) // nor when they are parallel
        return false;
    crossing = Interpolate(b.start, b.end, onB);
    return true;
}
