#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Paths/ThinnestStroke.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/Dashes.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Fit/OffsetCurvePath.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>

namespace {

constexpr int32_t kSquareCap = 2;
constexpr double kLooseTolerance = 7430.8535433070865; // a tenth of the distance is always less

// A contour that only comes back to its start has two ends there.
bool IsLoop(const Path2D& path)
{
    return !path.segments.IsEmpty() && path.IsClosed() && path.EndsAtStart();
}

// Paint limits the distance between the tips on both sides of a miter, in widths of the stroke.
double TipLimitOf(const PaintAttribute& paint)
{
    const double limit = paint.miterLimit;
    return std::sqrt(std::max(0.0, limit * limit - 1));
}

OffsetJoinSettings JoinsOf(const PaintAttribute& paint, const Path2D& path)
{
    OffsetJoinSettings joins;
    joins.style = paint.lineJoin == 1   ? OffsetJoin::kRound
                  : paint.lineJoin == 2 ? OffsetJoin::kBevel
                                        : OffsetJoin::kMiter;
    joins.miterLimit = TipLimitOf(paint);
    joins.joinTinyPieces = true;
    joins.passInnerCorners = !IsLoop(path); // it may end shortly behind a corner
    return joins;
}

// Hands out the segments of a contour one by one.
class SegmentSource {
public:
    explicit SegmentSource(const Path2D& path) : path(path) {}

    bool operator()(OffsetInput& input)
    {
        const int32_t count = path.segments.Count();
        if (next > count || (next == count && !IsLoop(path)))
            return false;
        const Point2D& start = path.GetAnchor(next);
        input.startsContour = next == 0;
        input.closesContour = next == count;
        input.curve = input.closesContour ? Line(start, start) : CurveOf(*path.segments[next], start);
        ++next;
        return true;
    }

private:
    static DCubic2D Line(const Point2D& from, const Point2D& to) { return {DVector2(from), DVector2(to)}; }
    static DCubic2D CurveOf(const Segment2D& segment, const Point2D& start)
    {
        if (segment.GetType() == kTypeLineSegment2D)
            return Line(start, segment.GetEndPoint());
        return {DVector2(start), DVector2(segment.GetPoint(0)), DVector2(segment.GetPoint(1)),
                DVector2(segment.GetPoint(2))};
    }

    const Path2D& path;
    int32_t next = 0;
};

// The contour that runs beside another one; null without memory, and when there is none.
std::unique_ptr<ArtPath> MakeOffset(const Path2D& path, double distance, const OffsetJoinSettings& joins)
{
    std::unique_ptr<ArtPath> offset;
    bool isComplete = true;
    const auto append = [&](const OffsetOutput& output) {
        const DCubic2D& curve = output.curve;
        const Point2D points[] = {curve.GetPoint(0).ToPoint2D(), curve.GetPoint(1).ToPoint2D(),
                                  curve.GetPoint(2).ToPoint2D(), curve.GetPoint(3).ToPoint2D()};
        if (!offset && isComplete)
            offset.reset(new ArtPath(points[0]));
        const bool isLine = points[1] == points[0] && points[2] == points[3];
        if (!offset || offset->path.AppendNew(isLine ? static_cast<Segment2D*>(new LineSegment2D(points[3]))
                                                     : new BezierSegment2D(points[1], points[2], points[3])))
            isComplete = false;
    };
    OffsetCurvePath(SegmentSource(path), append, distance, kLooseTolerance, joins);
    if (!isComplete || !offset || offset->path.segments.IsEmpty())
        return nullptr;
    return offset;
}

// The contours along both sides of a stroke, running against each other. The outer side of a closed contour
// comes first, whichever way it runs.
struct StrokeSides {
    StrokeSides(const Path2D& path, const PaintAttribute& paint)
    {
        const double distance = (path.IsClockwise() ? -0.5 : 0.5) * paint.lineWidth;
        const OffsetJoinSettings joins = JoinsOf(paint, path);
        first = MakeOffset(path, distance, joins);
        if (first)
            second = MakeOffset(path, -distance, joins);
        if (second)
            second.reset(static_cast<ArtPath*>(second->Duplicate()));
    }

    std::unique_ptr<ArtPath> first;
    std::unique_ptr<ArtPath> second; // null when one of them could not be made
};

// What comes back to its start but for a rounding ends there; anything else gets a straight end.
int Close(Path2D& path)
{
    const Point2D gap = path.GetEndPoint() - path.start;
    if (gap.Length() < kSamePoint)
        path.segments[path.segments.Count() - 1]->GetEndPoint() = path.start;
    else if (path.AppendNew(new LineSegment2D(path.start)))
        return 1;
    path.flags |= kPathClosed;
    path.MarkCorners(); // or warping would round the blunt ones, each side of the stroke in its own way
    return 0;
}

// The area between the sides of a closed contour.
std::unique_ptr<Art> MakeRing(StrokeSides& sides)
{
    std::unique_ptr<ArtCompound> ring(new ArtCompound);
    if (!ring || Close(sides.first->path) || Close(sides.second->path) || ring->AppendNew(sides.first.release()) ||
        ring->AppendNew(sides.second.release()))
        return nullptr;
    ring->SetFlagsDeep(kArtCompoundMember | kArtStrokeOutline | kArtFilled);
    ring->ClearFlagsDeep(kArtGuide);
    ring->SyncFlags();
    return ring;
}

// Goes around the end of a stroke to its other side. `turn` is 1 where the stroke ends to the left of the way there,
// and -1 where it ends to the right.
int AppendCap(Path2D& band, const Point2D& to, float turn, int32_t lineCap)
{
    constexpr float kHandle = 0.5522847f; // of a quarter of a circle, for a radius of 1
    const Point2D from = band.GetEndPoint();
    const Point2D across = (to - from) * 0.5f;
    const Point2D outward = Point2D(-across.y, across.x) * turn;
    const Point2D tip = from + across + outward;
    if (lineCap == 1)
        return band.AppendNew(new BezierSegment2D(from + outward * kHandle, tip - across * kHandle, tip)) ||
               band.AppendNew(new BezierSegment2D(tip + across * kHandle, to + outward * kHandle, to));
    if (lineCap == kSquareCap &&
        (band.AppendNew(new LineSegment2D(from + outward)) || band.AppendNew(new LineSegment2D(to + outward))))
        return 1;
    return band.AppendNew(new LineSegment2D(to));
}

// The area between the sides of an open contour.
std::unique_ptr<Art> MakeBand(StrokeSides& sides, bool firstIsLeft, int32_t lineCap)
{
    Path2D& band = sides.first->path;
    const Path2D& back = sides.second->path;
    const float turn = firstIsLeft ? 1 : -1;
    if (AppendCap(band, back.start, turn, lineCap) || band.AppendCopies(back.segments) ||
        AppendCap(band, Point2D(band.start), turn, lineCap) || Close(band))
        return nullptr;
    sides.first->SetFlags(kArtStrokeOutline);
    return std::move(sides.first);
}

// The outline is filled, and otherwise what its source is.
void TakeLook(ArtPath& outline, const ArtPath& source)
{
    constexpr uint32_t kOfSource = kArtStroked | kArtBecomesOutline | kArtRaster;
    outline.TakeFlags((source.flags & ~kOfSource) | kArtFilled);
}

// What an unbroken stroke along the contour covers. Null without memory, and when it covers nothing.
std::unique_ptr<Art> MakeArea(const Path2D& contour, const PaintAttribute& paint, const ArtPath& source)
{
    StrokeSides sides(contour, paint);
    if (!sides.second)
        return nullptr;
    TakeLook(*sides.first, source);
    TakeLook(*sides.second, source);
    return IsLoop(contour) ? MakeRing(sides) : MakeBand(sides, contour.IsClockwise(), paint.lineCap);
}

// Square ends close all gaps where no dash or gap is longer than the stroke is wide.
bool IsDashed(const PaintAttribute& paint)
{
    const float* const lengths = paint.DashLengths();
    const auto isLong = [&paint](float length) { return length > paint.lineWidth; };
    return paint.DashCount() > 0 &&
           (paint.lineCap != kSquareCap || std::any_of(lengths, lengths + paint.DashCount(), isLong));
}

// Cuts the contour where its stroke is broken: between dashes, and at segments that are left out. False when it is not.
bool CutStroke(const Path2D& path, const PaintAttribute& paint, OwningList<Path2D>& pieces)
{
    constexpr float kEndlessDash[] = {std::numeric_limits<float>::max(), 1};
    const DashPattern dashes{{paint.DashLengths(), static_cast<std::size_t>(paint.DashCount())}, paint.DashPhase()};
    return (IsDashed(paint) && CutIntoDashes(path, dashes, pieces)) ||
           ((path.flags & kPathHasNoStroke) && CutIntoDashes(path, {kEndlessDash, 0}, pieces));
}

// What a broken stroke covers: a band for each piece, all in one group, which is empty when there are none. Null
// without memory.
std::unique_ptr<Art> MakeBrokenArea(const ArtPath& source, const PaintAttribute& paint)
{
    return std::unique_ptr<Art>(MakeWhole([&]() -> Art* {
        OwningList<Path2D> pieces;
        if (!CutStroke(source.path, paint, pieces))
            return MakeArea(source.path, paint, source).release();
        std::unique_ptr<ArtGroup> bands(new ArtGroup);
        for (const Path2D* piece : pieces)
            if (std::unique_ptr<Art> band = MakeArea(*piece, paint, source))
                bands->AppendChild(band.release());
        return bands.release();
    }));
}

} // namespace

Art* ArtPath::MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly)
{
    if ((flags & (kArtStroked | kArtGuide)) != kArtStroked)
        return nullptr;
    const PaintAttribute& paint = attributes[attrIndex];
    if (patternOnly && IsStoredAsStroke(paint))
        return nullptr;
    if (paint.lineWidth < kThinnestStroke) {
        ClearFlags(kArtStroked);
        return nullptr;
    }
    changed = true;

    const bool mayBeBroken = IsDashed(paint) || (path.flags & kPathHasNoStroke);
    std::unique_ptr<Art> outline = mayBeBroken ? MakeBrokenArea(*this, paint) : MakeArea(path, paint, *this);
    if (!outline)
        return nullptr;
    const int32_t strokeIndex = attributes.AddForColor(paint.strokeColor);
    const int32_t fillIndex = attributes.AddForColor(paint.fillColor);
    if (strokeIndex == PaintAttributeTable::kNoIndex || fillIndex == PaintAttributeTable::kNoIndex)
        return nullptr;
    outline->SetAttrIndex(nullptr, strokeIndex, false);
    attrIndex = fillIndex;
    ClearFlags(kArtStroked);
    return outline->HasLeaves() ? outline.release() : nullptr;
}
