#include "App/Geometry/Fit/SplitPolyline.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Sweep/PathSet.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>
#include <vector>

// No line sweeps over the segments here: its order of them breaks where rounding puts a vertex on the wrong
// side of a segment that it lies on, and then crossings elsewhere go unseen. Outlines drawn on a grid do that.

namespace {

struct SplitSegment {
    SweepVertex end1;
    SweepVertex end2;
};

// What lies in it, border included.
struct SplitBox {
    void Extend(double x, double y)
    {
        left = std::min(left, x);
        right = std::max(right, x);
        bottom = std::min(bottom, y);
        top = std::max(top, y);
    }
    void Extend(const SplitBox& other)
    {
        Extend(other.left, other.bottom);
        Extend(other.right, other.top);
    }
    bool Meets(const SplitBox& other) const
    {
        return left <= other.right + kSweepEpsilon && other.left <= right + kSweepEpsilon &&
               bottom <= other.top + kSweepEpsilon && other.bottom <= top + kSweepEpsilon;
    }

    double left = std::numeric_limits<double>::infinity();
    double right = -left;
    double bottom = left;
    double top = -left;
};

SplitBox BoxOf(const SplitSegment& segment)
{
    SplitBox box;
    box.Extend(segment.end1.x, segment.end1.y);
    box.Extend(segment.end2.x, segment.end2.y);
    return box;
}

// The segments of the cutting set. Neighbours along an outline lie close together, so the boxes around runs of
// them, and around runs of these boxes, let a search pass by what is far away.
class SplitCutters {
public:
    explicit SplitCutters(const PathSet& cuttingSet);

    template<class Visit>
    void ForEachNear(const SplitBox& box, const Visit& visit) const
    {
        Search(levels.size() - 1, 0, levels.back().size(), box, visit);
    }

private:
    static constexpr std::size_t kRun = 8;

    void AddPolylineSegments(const SweepContour& polyline);

    template<class Visit>
    void Search(std::size_t level, std::size_t first, std::size_t end, const SplitBox& box, const Visit& visit) const;

    std::vector<SplitSegment> segments;
    std::vector<std::vector<SplitBox>> levels; // of the segments, of runs of them, of runs of those
};

SplitCutters::SplitCutters(const PathSet& cuttingSet) : levels(1)
{
    for (const SweepContour* cutter : cuttingSet)
        AddPolylineSegments(*cutter);
    while (levels.back().size() > kRun) {
        const std::vector<SplitBox>& boxes = levels.back();
        std::vector<SplitBox> runs((boxes.size() + kRun - 1) / kRun);
        for (std::size_t i = 0; i < boxes.size(); ++i)
            runs[i / kRun].Extend(boxes[i]);
        levels.push_back(std::move(runs));
    }
}

void SplitCutters::AddPolylineSegments(const SweepContour& polyline)
{
    for (int32_t i = 1; i < polyline.Count(); ++i) {
        const SplitSegment segment = {polyline[i - 1], polyline[i]};
        if (SamePlace(segment.end1, segment.end2))
            continue;
        segments.push_back(segment);
        levels.front().push_back(BoxOf(segment));
    }
}

template<class Visit>
void SplitCutters::Search(std::size_t level, std::size_t first, std::size_t end, const SplitBox& box,
                          const Visit& visit) const
{
    for (std::size_t i = first; i < end; ++i) {
        if (!levels[level][i].Meets(box))
            continue;
        if (level == 0)
            visit(segments[i]);
        else
            Search(level - 1, i * kRun, std::min((i + 1) * kRun, levels[level - 1].size()), box, visit);
    }
}

// Where the segment meets cutters, both ends of a common stretch included, as one comes to them from end1.
std::vector<SweepVertex> FindCrossings(const SplitSegment& segment, const SplitCutters& cutters)
{
    std::vector<SweepVertex> crossings;
    if (SamePlace(segment.end1, segment.end2))
        return crossings;
    cutters.ForEachNear(BoxOf(segment), [&](const SplitSegment& cutter) {
        SweepVertex from;
        SweepVertex to;
        if (SegmentIntersectCopies(segment.end1, segment.end2, cutter.end1, cutter.end2, from, to))
            crossings.insert(crossings.end(), {from, to});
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
