/*
 * Breaks the stroked parts of a contour into paths that follow a pattern of dash and gap lengths.
 * The pattern is first normalised into a place that knows how much is left of its current dash or
 * gap. For each unbroken run of stroked segments the cutter starts from a fresh copy of that place
 * and walks the segments chord by chord, ending and beginning dashes as lengths are used up. A run
 * needs BeginRun, then Add for its segments in order, then EndRun, which may join its last dash to
 * its first.
 */
#include "App/Geometry/Contour/Dashes.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <memory>
#include <numeric>
#include <vector>

namespace {

constexpr int32_t kMostDashes = 2000;      // of one contour
constexpr float kShortestDash = 1.0f / 64; // a dot still has a direction, which its ends need
constexpr double kMeasuringError = 0.01;   // of places on a curve
constexpr double kMostChords = 1000;

// A place in the pattern, which goes round and round.
class DashPlace {
public:
    explicit DashPlace(const DashPattern& pattern)
    {
        std::ranges::copy_if(pattern.lengths, std::back_inserter(lengths), [](float length) { return length >= 0; });
        if (lengths.size() % 2 != 0) { // the second round has gaps for dashes
            // Insert must not read from the vector it is growing, hence the copy. For example 3 1
            // 2 becomes 3 1 2 3 1 2, with dashes 3, 2, 1 and gaps 1, 3, 2.
            const std::vector<float> round = lengths;
            lengths.insert(lengths.end(), round.begin(), round.end());
        }
        for (std::size_t i = 0; i < lengths.size(); i += 2)
            WidenDot(lengths[i], lengths[i + 1]);
        // Without an open gap, Begin would take a remainder by zero for an empty pattern, or skip
        // closed gaps forever. The place then stays at its defaults and must not be advanced.
        if (HasGaps())
            Begin(pattern.phase);
    }

    bool HasGaps() const
    {
        for (std::size_t gap = 1; gap < lengths.size(); gap += 2)
            if (lengths[gap] > 0)
                return true;
        return false;
    }
    bool IsInDash() const { return index % 2 == 0; }

    void Next()
    {
        index = (index + 1) % lengths.size();
        remaining = lengths[index];
        SkipClosedGaps();
    }

    double remaining = 0; // of the dash or the gap

private:
    // The gap gives up what the dash gains, so the period stays the same unless the gap is too
    // short for that.
    static void WidenDot(float& dash, float& gap)
    {
        const float missing = std::max(kShortestDash - dash, 0.0f);
        dash += missing;
        gap = std::max(gap - missing, 0.0f);
    }

    // With lengths 4 2, a phase of 5 leaves 1 of the gap, and so does a phase of -1, which becomes
    // 5. A phase right on a boundary belongs to what follows it.
    void Begin(double phase)
    {
        const double period = std::accumulate(lengths.begin(), lengths.end(), 0.0);
        phase = std::fmod(phase, period);
        if (phase < 0)
            phase += period;
        for (; phase >= lengths[index]; index = (index + 1) % lengths.size())
            phase -= lengths[index];
        remaining = lengths[index] - phase;
        SkipClosedGaps();
    }

    // Makes one dash of those with nothing between them: at the first dash of 4 0 3 2, remaining
    // grows from 4 to 7. The loop ends because some gap is open, and index + 1 exists because the
    // number of lengths is even.
    void SkipClosedGaps()
    {
        while (IsInDash() && lengths[index + 1] == 0) {
            index = (index + 2) % lengths.size();
            remaining += lengths[index];
        }
    }

    std::vector<float> lengths; // dashes at even places, gaps at odd ones
    std::size_t index = 0;
};

int CountChords(const Segment2D& segment, const Point2D& start)
{
    if (!segment.IsCurve())
        return 1;
    const Bezier2D curve = segment.Curve(start);
    // One of n equal parts of a cubic strays at most 0.75 * bend / (n * n) from its chord. A bend
    // of 3 thus gives 1 + sqrt(225) = 16 chords.
    const double bend =
        std::max((curve.p0 - 2 * curve.p1 + curve.p2).Length(), (curve.p1 - 2 * curve.p2 + curve.p3).Length());
    return static_cast<int>(std::min(kMostChords, 1 + std::sqrt(0.75 * bend / kMeasuringError)));
}

// The part of a segment between two of its parameters, which are not the same.
Segment2D* NewPiece(const Segment2D& segment, const Point2D& start, double from, double to)
{
    // A line segment holds no start: the piece begins wherever the dash's path has got to, so
    // `from` is not needed.
    if (!segment.IsCurve())
        return new LineSegment2D(Interpolate(start, segment.GetEndPoint(), to));
    Bezier2D before, piece, behind;
    segment.Curve(start).SplitAt(to, piece, behind);
    // The piece now ends at `to`, so `from` must be rescaled: for 0.6 to 0.8 the second split is
    // at 0.75.
    piece.SplitAt(from / to, before, piece);
    return new BezierSegment2D(piece);
}

// Cuts one run of segments after the other.
class DashCutter {
public:
    DashCutter(const DashPlace& begin, OwningList<Path2D>& dashes) : begin(begin), place(begin), dashes(dashes) {}

    void BeginRun(const Point2D& start)
    {
        place = begin;
        firstOfRun = dashes.Count();
        dash.reset(place.IsInDash() ? new Path2D(start) : nullptr);
    }
    void Add(const Segment2D& segment, const Point2D& start);
    void EndRun(bool isClosed);

    bool HasTooMany() const { return dashes.Count() > kMostDashes; }

private:
    void EndDash()
    {
        if (dash)
            dashes.Append(dash.release());
    }

    const DashPlace begin;
    DashPlace place;
    OwningList<Path2D>& dashes;
    int32_t firstOfRun = 0;
    std::unique_ptr<Path2D> dash; // that has begun
};

void DashCutter::Add(const Segment2D& segment, const Point2D& start)
{
    const int chords = CountChords(segment, start);
    double cut = 0; // the parameter of the last one
    Point2D from = start;
    for (int i = 0; i < chords; i++) {
        const Point2D to = segment.PointAt(start, static_cast<float>(i + 1) / static_cast<float>(chords));
        const double length = (to - from).Length();
        double done = 0;
        // Strictly greater, so that a chord without length never reaches the divisions below, and
        // a dash that just fits stays open for the next segment. The limit stops the work early
        // when a fine pattern meets a long contour.
        while (length - done > place.remaining && !HasTooMany()) {
            done += place.remaining;
            const double t = (i + done / length) / chords;
            // A dash that ends on a corner still turns there.
            const double earliestEnd = std::min(cut + kShortestDash / length / chords, 1.0);
            // When a dash was used up exactly at the end of the segment before, t equals cut here.
            // The minimum gives the piece 1/64 of length in the new direction and keeps its two
            // parameters apart.
            if (dash)
                dash->AppendNew(NewPiece(segment, start, cut, std::max(t, earliestEnd)));
            EndDash();
            place.Next();
            if (place.IsInDash())
                dash.reset(new Path2D(segment.PointAt(start, static_cast<float>(t))));
            cut = t;
        }
        place.remaining -= length - done;
        from = to;
    }
    if (dash)
        dash->AppendNew(NewPiece(segment, start, cut, 1));
}

// The dash that arrives at the start of a closed contour goes on with the one that has begun there, which may be
// itself.
void DashCutter::EndRun(bool isClosed)
{
    // A run that began in a gap has no dash at the contour's start to join.
    const bool arrivesInDash = dash && isClosed && begin.IsInDash();
    if (arrivesInDash && dashes.Count() == firstOfRun) {
        dash->flags |= kPathClosed;
    } else if (arrivesInDash) {
        // On a closed contour of length 40 with dashes 6, gaps 2 and phase 3, the last dash brings
        // 3 units to the start and the first adds its own 3. TakeSegments deletes what the first
        // dash held, so the copies must be made before it.
        Path2D& first = *dashes[firstOfRun];
        dash->AppendCopies(first.segments);
        first.TakeSegments(*dash);
        first.start = dash->start;
        dash.reset();
    }
    EndDash();
}

} // namespace

bool CutIntoDashes(const Path2D& contour, const DashPattern& pattern, OwningList<Path2D>& dashes)
{
    const DashPlace begin(pattern);
    if (!begin.HasGaps())
        return false;
    DashCutter cutter(begin, dashes);
    bool isRunning = false;
    bool isWhole = true;
    Point2D from = contour.start;
    for (const Segment2D* segment : contour.segments) {
        const bool isStroked = !(segment->flags & kSegNoStroke);
        if (isStroked && !isRunning)
            cutter.BeginRun(from);
        if (isStroked)
            cutter.Add(*segment, from);
        else if (isRunning)
            cutter.EndRun(false);
        isRunning = isStroked;
        // A single unstroked segment keeps the ends from being joined, even if the contour is
        // closed.
        isWhole &= isStroked;
        from = segment->GetEndPoint();
    }
    if (isRunning)
        cutter.EndRun(isWhole && contour.IsClosed());
    if (!cutter.HasTooMany())
        return true;
    dashes.DeleteAll();
    return false;
}
