#include "App/Geometry/Fit/SplitPolyline.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/RectTree.h"
#include "App/Geometry/Sweep/PathSet.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

// No line sweeps over the segments here: its order of them breaks where rounding puts a vertex on the wrong
// side of a segment that it lies on, and then crossings elsewhere go unseen. Outlines drawn on a grid do that.

namespace {

struct SplitSegment {
    SweepVertex end1;
    SweepVertex end2;
};

// Whatever lies within the margin of each other has boxes that meet, since rounding keeps their order.
Rect2D BoxOf(const SplitSegment& segment, double margin)
{
    const auto [left, right] = std::minmax(segment.end1.x, segment.end2.x);
    const auto [bottom, top] = std::minmax(segment.end1.y, segment.end2.y);
    return {SweepVertex(left - margin, bottom - margin).ToPoint2D(),
            SweepVertex(right + margin, top + margin).ToPoint2D()};
}

std::vector<SplitSegment> SegmentsOf(const PathSet& polylines)
{
    std::vector<SplitSegment> segments;
    for (const SweepContour* polyline : polylines)
        for (int32_t i = 1; i < polyline->Count(); ++i)
            if (!SamePlace((*polyline)[i - 1], (*polyline)[i]))
                segments.push_back({(*polyline)[i - 1], (*polyline)[i]});
    return segments;
}

// The segments of the cutting set.
struct SplitCutters {
    explicit SplitCutters(const PathSet& cuttingSet)
        : segments(SegmentsOf(cuttingSet)),
          boxes(static_cast<int32_t>(segments.size()), [this](int32_t i) { return BoxOf(segments[i], 0); })
    {
    }

    const std::vector<SplitSegment> segments;
    const RectTree boxes;
};

// Where the segment meets cutters, both ends of a common stretch included, as one comes to them from end1.
std::vector<SweepVertex> FindCrossings(const SplitSegment& segment, const SplitCutters& cutters)
{
    std::vector<SweepVertex> crossings;
    if (SamePlace(segment.end1, segment.end2))
        return crossings;
    const Rect2D box = BoxOf(segment, kSweepEpsilon);
    const auto isNear = [&box](const Rect2D& other) { return box.Intersects(other); };
    cutters.boxes.Find(isNear, [&](int32_t i) {
        const SplitSegment& cutter = cutters.segments[i];
        SweepVertex from;
        SweepVertex to;
        if (SegmentIntersectCopies(segment.end1, segment.end2, cutter.end1, cutter.end2, from, to))
            crossings.insert(crossings.end(), {from, to});
        return false;
    });
    const auto toGo = [&far = segment.end2](const SweepVertex& p) {
        return std::fabs(p.x - far.x) + std::fabs(p.y - far.y);
    };
    std::ranges::stable_sort(crossings, std::ranges::greater(), toGo);
    return crossings;
}

// --- The pieces

void AppendPiece(std::unique_ptr<Path2D> piece, OwningList<Path2D>& pieces)
{
    if (!piece->segments.IsEmpty() && pieces.Append(piece.get()) == 0)
        piece.release();
}

} // namespace

void SplitPolylineAtCrossings(const PathSet& cuttingSet, const SweepContour& target, OwningList<Path2D>& pieces)
{
    if (target.Count() == 0)
        return;
    const SplitCutters cutters(cuttingSet);
    std::unique_ptr<Path2D> piece(new Path2D(target[0].ToPoint2D()));
    for (int32_t i = 1; i < target.Count(); ++i) {
        const SweepVertex& far = target[i];
        SweepVertex last = target[i - 1];
        for (const SweepVertex& crossing : FindCrossings({last, far}, cutters)) {
            if (!SamePlace(crossing, last)) // several cutters may cross in one point, each a little beside it
                last = SamePlace(crossing, far) ? far : crossing;
            piece->AppendNew(new LineSegment2D(last.ToPoint2D()));
            AppendPiece(std::move(piece), pieces);
            piece.reset(new Path2D(last.ToPoint2D()));
        }
        piece->AppendNew(new LineSegment2D(far.ToPoint2D(), far.flags & kVertexCorner ? uint32_t{kSegBuilder} : 0));
    }
    AppendPiece(std::move(piece), pieces);
}
