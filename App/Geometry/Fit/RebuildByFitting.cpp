#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Fit/BezierFit.h"

#include <algorithm>
#include <optional>

namespace {

constexpr double kToleranceOfExtent = 0.01;
constexpr double kStepOfExtent = 0.005;
constexpr double kLongestStep = 10;       // a small part of a huge contour may fill the page
constexpr double kReachOfFixed = 0x4000;  // with room for what a fit adds
constexpr Fixed kSmallTolerance = 0x1999; // 0.1
constexpr Fixed kLeastTolerance = 0x200;  // 1/128
constexpr double kSmoothCosine = 0.7071067;
constexpr double kWideSmoothCosine = -0.34202015; // of 110 degrees
constexpr float kClosed = 0.001f;                 // ends this near, per coordinate, are one for the tangents
constexpr uint32_t kNeverSmooth = kSegCorner | kSegNoStroke | kSegBuilder;

double Distance(const Point2D& a, const Point2D& b)
{
    return (a - b).Length();
}

// The direction at the last point of the circle through the three.
Point2D DirectionOnCircle(const Point2D& a, const Point2D& b, const Point2D& c)
{
    const Point2D before = UnitDirection(a, b), chord = UnitDirection(a, c), last = UnitDirection(b, c);
    return Normalized(last * Dot(before, chord) + Point2D(-last.y, last.x) * Cross(before, chord));
}

// Where the segment leads to at first: the end of a line, the control point of a curve.
Point2D FirstPointOff(const Segment2D& segment, const Point2D& start)
{
    for (int i = 0; i < 2; i++)
        if (segment.GetPoint(i) != start)
            return segment.GetPoint(i);
    return segment.GetEndPoint();
}

// The points that one or more curves are to run along, and the segments of the contour that end there (-1 for
// its start).
class PointRun {
public:
    explicit PointRun(const Point2D& start) { Add(start, -1); }

    void Add(const Point2D& point, int segment)
    {
        if (count > 0 && points[count - 1] == point) {
            segments[count - 1] = segment;
            return;
        }
        points[count] = point;
        samples[count] = FixedPairFromFloats(point);
        segments[count] = segment;
        count++;
    }
    void Clear() { count = 0; }

    int Count() const { return count; }
    bool IsFull() const { return count == kMostFitSamples - 1; } // room for the last point
    const Point2D& LastPoint() const { return points[count - 1]; }
    Point2D EndTangent() const { return UnitDirection(points[count - 2], points[count - 1]); }
    // The tangents of a run that is known to be round, so that a few long chords tell how it begins and ends.
    Point2D RoundStartTangent() const
    {
        return count > 2 ? -DirectionOnCircle(points[2], points[1], points[0]) : UnitDirection(points[0], points[1]);
    }
    Point2D RoundEndTangent() const
    {
        return count > 2 ? DirectionOnCircle(points[count - 3], points[count - 2], points[count - 1]) : EndTangent();
    }

    Point2D points[kMostFitSamples];
    FixedVector samples[kMostFitSamples];
    int segments[kMostFitSamples];

private:
    int count = 0;
};

struct TangentPair {
    Point2D in;
    Point2D out;
};

// How a run ends at a segment.
enum class Break {
    kNone,
    kBefore, // the segment stays as it is
    kCorner,
    kSmooth,
};

// Makes the smooth version of a contour. The operations that append answer false without memory.
class PathRebuilder {
public:
    // The contour was scaled by so much; the tolerance is that of the original.
    PathRebuilder(const Path2D& contour, float scale, float tolerance, Path2D& output);

    bool Rebuild();

private:
    int LastSegment() const { return contour.segments.Count() - 1; }
    bool IsSmoothJoin(Point2D a, Point2D b) const;
    void SmoothJoin(TangentPair& tangents) const;

    bool IsKept(int index, const Point2D& from) const;
    std::optional<Point2D> NextRunPoint(int index, const Point2D& from) const;
    void FindStartTangent();

    Break BreakAt(int index) const;
    bool TurnsSharply(int index) const;
    bool EndRun(int index, Break kind);
    Point2D StartTangent() const { return isRound && startsAtCorner ? run.RoundStartTangent() : startTangent; }
    Point2D EndTangentAtCorner() const { return isRound ? run.RoundEndTangent() : run.EndTangent(); }

    bool FitPathRun(const Point2D& startTangent, const Point2D& endTangent, int first, int count, Fixed runTolerance);
    bool FitShortRun(const Point2D& startTangent, const Point2D& endTangent, int first, int count);
    bool IsCornerLine(int first) const;
    TangentPair SplitTangents(int runPoint) const;

    const Path2D& contour;
    Path2D& output;
    const bool isRound; // a band of shading
    double smoothCosine;
    double minimumStep;
    Fixed tolerance;
    Fixed smallTolerance;

    PointRun run;
    Point2D startTangent; // of the run
    bool startsAtCorner = false;
    std::optional<Point2D> closingTangent; // on both sides of the start, when the contour closes smoothly
};

PathRebuilder::PathRebuilder(const Path2D& contour, float scale, float wantedTolerance, Path2D& output)
    : contour(contour),
      output(output),
      isRound(contour.flags & kPathShaded),
      smoothCosine(isRound ? kWideSmoothCosine : kSmoothCosine),
      run(contour.start)
{
    const Point2D size = contour.GetBounds().MaxCorner() - contour.GetBounds().MinCorner();
    const double extent = std::max(size.x, size.y);
    minimumStep = std::min(extent * kStepOfExtent, kLongestStep * scale);
    tolerance = FixedFromDouble(extent * kToleranceOfExtent);
    if (wantedTolerance != 0 && FixedToDouble(tolerance) > wantedTolerance * scale)
        tolerance = FixedFromDouble(wantedTolerance * scale);
    smallTolerance = std::max(std::min(tolerance, kSmallTolerance), kLeastTolerance);
    tolerance = std::max(tolerance, kLeastTolerance);
}

bool PathRebuilder::Rebuild()
{
    FindStartTangent();
    for (int i = 0; i <= LastSegment(); i++) {
        if (!IsKept(i, run.LastPoint()) && i != LastSegment())
            continue;
        const Break kind = BreakAt(i);
        if (kind != Break::kNone && !EndRun(i, kind))
            return false;
        run.Add(contour.segments[i]->GetEndPoint(), i);
    }
    if (run.Count() < 2)
        return true;
    const bool isSmall = contour.segments[LastSegment()]->flags & kSegSmallTolerance;
    return FitPathRun(StartTangent(), closingTangent ? *closingTangent : EndTangentAtCorner(), 0, run.Count(),
                      isSmall ? smallTolerance : tolerance);
}

// --- Tangents

bool PathRebuilder::IsSmoothJoin(Point2D a, Point2D b) const
{
    return Dot(Normalized(a), Normalized(b)) > smoothCosine;
}

void PathRebuilder::SmoothJoin(TangentPair& tangents) const
{
    if (IsSmoothJoin(tangents.in, tangents.out))
        tangents.in = tangents.out = UnitBisector(tangents.in, tangents.out);
}

// Whether the segment leads far enough from a point to count.
bool PathRebuilder::IsKept(int index, const Point2D& from) const
{
    const Segment2D& segment = *contour.segments[index];
    return (segment.flags & kNeverSmooth) || Distance(segment.GetEndPoint(), from) >= minimumStep ||
           (segment.IsCurve() && segment.Length(contour.GetAnchor(index)) >= minimumStep);
}

// Where the contour goes on to behind segment `index`. Nothing when an open contour has no more to come than a
// tiny rest.
std::optional<Point2D> PathRebuilder::NextRunPoint(int index, const Point2D& from) const
{
    for (int i = index + 1; i <= LastSegment(); i++)
        if (IsKept(i, from))
            return FirstPointOff(*contour.segments[i], contour.GetAnchor(i));
    const Point2D gap = contour.GetEndPoint() - contour.start;
    if (std::fabs(gap.x) > kClosed || std::fabs(gap.y) > kClosed)
        return std::nullopt;
    return FirstPointOff(*contour.segments[0], contour.start);
}

void PathRebuilder::FindStartTangent()
{
    const std::optional<Point2D> next = NextRunPoint(-1, contour.start);
    startTangent = UnitDirection(contour.start, next.value_or(contour.GetEndPoint()));
    const bool mayCloseSmoothly = contour.EndsAtStart() && !(contour.segments[LastSegment()]->flags & kNeverSmooth);
    if (mayCloseSmoothly && IsSmoothJoin(contour.GetEndTangent(), startTangent))
        startTangent = *(closingTangent = UnitBisector(contour.GetEndTangent(), startTangent));
    startsAtCorner = !closingTangent;
}

// --- Runs

Break PathRebuilder::BreakAt(int index) const
{
    const Segment2D& segment = *contour.segments[index];
    if (segment.IsCurve() || (segment.flags & kSegNoStroke))
        return Break::kBefore;
    if (segment.flags & kNeverSmooth)
        return Break::kCorner;
    if (run.IsFull() || (index != LastSegment() && TurnsSharply(index)))
        return Break::kSmooth;
    return Break::kNone;
}

// By more than 45 degrees at the end of the segment, or by more than 135 since the start of the run.
bool PathRebuilder::TurnsSharply(int index) const
{
    const Point2D& point = contour.segments[index]->GetEndPoint();
    const std::optional<Point2D> next = NextRunPoint(index, point);
    if (!next)
        return false;
    const Point2D onwards = UnitDirection(point, *next);
    return Dot(onwards, UnitDirection(run.LastPoint(), point)) < kSmoothCosine ||
           Dot(startTangent, onwards) < -kSmoothCosine;
}

// Fits the run that ends at or before the segment and prepares the next one.
bool PathRebuilder::EndRun(int index, Break kind)
{
    const Segment2D& segment = *contour.segments[index];
    const Point2D& point = segment.GetEndPoint();
    if (kind != Break::kBefore)
        run.Add(point, index);

    TangentPair tangents;
    if (run.Count() > 1)
        tangents.in = kind == Break::kSmooth ? run.EndTangent() : EndTangentAtCorner();
    if (index == LastSegment() && contour.EndsAtStart()) {
        if (kind != Break::kBefore)
            tangents.in = closingTangent.value_or(tangents.in);
    } else {
        tangents.out = UnitDirection(point, NextRunPoint(index, point).value_or(contour.GetEndPoint()));
        if (kind == Break::kSmooth)
            SmoothJoin(tangents);
    }

    const bool isSmall = index > 0 && (segment.flags & contour.segments[index - 1]->flags & kSegSmallTolerance);
    if (run.Count() > 1 &&
        !FitPathRun(StartTangent(), tangents.in, 0, run.Count(), isSmall ? smallTolerance : tolerance))
        return false;
    if (kind == Break::kBefore && output.AppendNew(segment.Clone()))
        return false;
    run.Clear();
    startTangent = tangents.out;
    startsAtCorner = kind != Break::kSmooth;
    return true;
}

// --- Fitting

bool PathRebuilder::FitPathRun(const Point2D& startTangent, const Point2D& endTangent, int first, int count,
                               Fixed runTolerance)
{
    constexpr int kFewestToFit = 4;
    if (count < kFewestToFit)
        return FitShortRun(startTangent, endTangent, first, count);

    BezierFit fit;
    const FitResult result =
        FitBezierToRun({run.samples + first, static_cast<std::size_t>(count)}, FixedPairFromFloats(startTangent),
                       FixedPairFromFloats(endTangent), runTolerance, fit);
    const auto toPoint = [](const FixedVector& v) {
        return Point2D(static_cast<float>(FixedToDouble(v.x)), static_cast<float>(FixedToDouble(v.y)));
    };
    if (result == kFitAccepted && fit.error != 0)
        return !output.AppendNew(
            new BezierSegment2D(toPoint(fit.curve.p1), toPoint(fit.curve.p2), run.points[first + count - 1]));

    int split = fit.splitIndex;
    TangentPair tangents;
    if (fit.error != 0) {
        tangents.in = tangents.out = toPoint(fit.splitTangent);
    } else {
        if (split < 1 || split > count - 2)
            split = count / 2;
        tangents = SplitTangents(first + split);
    }
    return FitPathRun(startTangent, tangents.in, first, split + 1, runTolerance) &&
           FitPathRun(tangents.out, endTangent, first + split, count - split, runTolerance);
}

// The directions of the contour on both sides of a point inside the run.
TangentPair PathRebuilder::SplitTangents(int runPoint) const
{
    const int before = run.segments[runPoint];
    const Point2D& anchor = contour.GetAnchor(before + 1);
    TangentPair tangents{anchor - contour.GetAnchor(before),
                         FirstPointOff(*contour.segments[before + 1], anchor) - anchor};
    SmoothJoin(tangents);
    return tangents;
}

bool PathRebuilder::FitShortRun(const Point2D& startTangent, const Point2D& endTangent, int first, int count)
{
    constexpr double kHandleLength = 0.3; // of the chord
    const Point2D& start = run.points[first];
    const Point2D& end = run.points[first + count - 1];
    if (count == 2 && IsCornerLine(first))
        return !output.AppendNew(new LineSegment2D(end));
    const double handle = kHandleLength * Distance(start, end);
    return !output.AppendNew(new BezierSegment2D(start + UnitDirection({}, startTangent) * handle,
                                                 end - UnitDirection({}, endTangent) * handle, end));
}

// Whether the line between two points of the run has corners at both ends.
bool PathRebuilder::IsCornerLine(int first) const
{
    const auto isCorner = [this](int runPoint) {
        const int segment = run.segments[runPoint];
        return segment < 0 || (contour.segments[segment]->flags & (kSegCorner | kSegBuilder));
    };
    return isCorner(first) && isCorner(first + 1);
}

// A power of two, which changes no point, that brings the contour within the reach of Fixed.
float ScaleToFit(const Rect2D& box)
{
    float scale = 1;
    for (const float side : {box.x0, box.y0, box.x1, box.y1})
        while (std::fabs(side) * scale > kReachOfFixed && std::isfinite(side))
            scale /= 2;
    return scale;
}

} // namespace

void Path2D::RebuildByFitting(float tolerance)
{
    if (!(flags & kPathWarped) || segments.IsEmpty())
        return;
    const float scale = ScaleToFit(GetBounds());
    if (scale != 1)
        Scale({scale, scale});
    Path2D rebuilt(start);
    if (PathRebuilder(*this, scale, tolerance, rebuilt).Rebuild())
        TakeSegments(rebuilt);
    if (scale != 1)
        Scale({1 / scale, 1 / scale});
}
