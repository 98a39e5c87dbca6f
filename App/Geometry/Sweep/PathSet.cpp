/*
 * Answers questions about areas by running SweepCombine with different classifiers. Intersection
 * accepts the regions that match both operands' patterns; the rectangle test and the clipping
 * accept none and use only the crossing count or the located queries. Locations come back in the
 * flags of the vertex list handed in, so a caller fills the list, has it located and then reads it
 * in the same order.
 */
#include "App/Geometry/Sweep/PathSet.h"

#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Fit/SplitPolyline.h"
#include "App/Geometry/Sweep/BooleanSweep.h"

#include <algorithm>

namespace {

// A set of one contour that belongs to somebody else.
class BorrowedContour : public PathSet {
public:
    explicit BorrowedContour(SweepContour& contour) { Add(&contour); }
    // Takes the contour out before the base class would delete it, since it stays the caller's.
    ~BorrowedContour() { PopFront(); }
};

// The regions that match the patterns of both operands: those that lie inside a contour exactly when its
// bit is set. The contours of b follow those of a.
class GroupPatterns {
public:
    GroupPatterns(const PathSet& a, const PathSet& b)
        : maskA(FirstBits(a.Count())),
          valueA(static_cast<uint32_t>(a.groupValue)),
          maskB(FirstBits(b.Count()) << Shift(a.Count())),
          valueB(uint64_t{static_cast<uint32_t>(b.groupValue)} << Shift(a.Count()))
    {
    }

    // With one contour each and both patterns 1, only mask 3, inside both, matches; pattern 0 for
    // b leaves mask 1, inside a alone. The values are not cut to their masks, so an empty operand
    // with pattern 1 matches nothing.
    bool MatchGroupPatterns(uint32_t mask) const { return (mask & maskA) == valueA && (mask & maskB) == valueB; }

private:
    // Contours beyond those that take part leave the masks wide enough.
    static int32_t Shift(int32_t count) { return std::min(count, 31); }
    static uint64_t FirstBits(int32_t count) { return (uint64_t{1} << Shift(count)) - 1; }

    uint64_t maskA;
    uint64_t valueA;
    uint64_t maskB;
    uint64_t valueB;
};

bool AcceptNothing(uint32_t)
{
    return false;
}

void LocateQueries(const PathSet& set, VertexList& queries)
{
    PathSet nothing;
    SweepCombine(set, nullptr, AcceptNothing, nothing, &queries);
}

} // namespace

int32_t CombinePathSets(const PathSet& a, const PathSet& b, PathSet& result)
{
    const GroupPatterns patterns(a, b);
    const auto classifier = [&patterns](uint32_t mask) { return patterns.MatchGroupPatterns(mask); };
    return SweepCombine(a, &b, classifier, result, nullptr);
}

int32_t PathSet::CombineWithContour(SweepContour& contour, PathSet& result) const
{
    return CombinePathSets(*this, BorrowedContour(contour), result);
}

PathSet::RectPlace PathSet::ClassifyRect(const Rect2D& rect) const
{
    VertexList corners;
    for (const Point2D& corner :
         {Point2D(rect.x0, rect.y0), Point2D(rect.x0, rect.y1), Point2D(rect.x1, rect.y1), Point2D(rect.x1, rect.y0)})
        corners.emplace_back(corner.x, corner.y, kVertexOfArt);
    PathSet rectangle;
    rectangle.Add(new SweepContour(corners));
    PathSet nothing;
    if (SweepCombine(*this, &rectangle, AcceptNothing, nothing, nullptr))
        return kRectCrosses;

    // This overwrites the flags of the corners; the rectangle above has its own copy of them.
    LocateQueries(*this, corners);
    const auto countAt = [&corners](SweepLocation place) {
        return std::count_if(corners.begin(), corners.end(), [place](const auto& c) { return c.flags == place; });
    };
    // Corners on an edge speak for neither side: three inside and one on an edge make it inside,
    // and so do four on edges.
    if (countAt(kLocatedOutside) == 0)
        return kRectInside;
    return countAt(kLocatedInside) == 0 ? kRectOutside : kRectCrosses;
}

void PathSet::ClipPolyline(const SweepContour& polyline, OwningList<Path2D>& pieces, int32_t& dropped) const
{
    OwningList<Path2D> all;
    SplitPolylineAtCrossings(*this, polyline, all);
    VertexList middles;
    for (const Path2D* piece : all) {
        // The pieces are already cut at the outlines, so one point of the first segment decides
        // for the whole piece.
        const Point2D middle = (piece->start + piece->segments[0]->GetEndPoint()) * 0.5;
        middles.emplace_back(middle.x, middle.y);
    }
    LocateQueries(*this, middles);

    dropped = 0;
    for (const SweepVertex& middle : middles) {
        // Pieces and middles have the same order, so each middle takes the piece at the front. One
        // that runs along an edge is dropped too.
        Path2D* const piece = all.PopFront();
        if (middle.flags == kLocatedInside) {
            pieces.Append(piece);
        } else {
            delete piece;
            ++dropped;
        }
    }
}
