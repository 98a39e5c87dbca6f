/*
 * Checks where SplitPolylineAtCrossings cuts a polyline. For random outlines CountCuts finds the
 * expected number by trying each pair of segments, and a polyline with n cuts must fall into n + 1
 * pieces that join end to start. Small outlines with known answers cover touching, overlap, corner
 * flags and steep segments, and the last test lets allocations fail one after another.
 */
#include "App/Geometry/Fit/SplitPolyline.h"

#include "App/Geometry/Contour/Path2D.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/Sweep/SweepOutlines.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace {

std::string ToText(const PtrList<Path2D>& pieces)
{
    std::string text;
    for (const Path2D* piece : pieces)
        text += (text.empty() ? "" : " / ") + ToText(*piece);
    return text;
}

// Counts the places at which the target is cut, pair by pair of segments.
int CountCuts(const PathSet& cutters, const SweepContour& target)
{
    const auto same = [](const SweepVertex& a, const SweepVertex& b) {
        return std::hypot(a.x - b.x, a.y - b.y) < 1e-6;
    };
    int count = 0;
    bool cutAtVertex = true; // the target's own ends are none
    for (int32_t i = 1; i < target.Count(); ++i) {
        const SweepVertex& from = target[i - 1];
        const SweepVertex& to = target[i];
        // A repeated vertex is passed over without touching cutAtVertex, so a cut there is still
        // known when the next real segment starts.
        if (same(from, to))
            continue;
        std::vector<SweepVertex> cuts;
        SweepVertex first;
        SweepVertex last;
        // An overlap adds both of its ends. Equal points, such as those from two sides that share
        // a corner, are merged after sorting.
        for (const SweepContour* cutter : cutters)
            for (int32_t j = 1; j < cutter->Count(); ++j)
                if (!same((*cutter)[j - 1], (*cutter)[j]) &&
                    SegmentIntersectCopies(from, to, (*cutter)[j - 1], (*cutter)[j], first, last))
                    cuts.insert(cuts.end(), {first, last});
        // Sorting by the distance still to go, largest first, puts the cuts in the order of
        // travel, so front and back can be compared with the ends of the segment.
        const auto toGo = [&to](const SweepVertex& p) { return std::hypot(p.x - to.x, p.y - to.y); };
        std::ranges::sort(cuts, std::ranges::greater(), toGo);
        cuts.erase(std::unique(cuts.begin(), cuts.end(), same), cuts.end());
        const bool atStart = !cuts.empty() && same(cuts.front(), from);
        // A cut at a shared vertex turns up on both segments but counts once. For a cutter through
        // b in a, b, c the first segment counts 1 and the second 1 - 1. As cutAtVertex starts out
        // true, a cut at the very start is dropped the same way, and the return drops one at the
        // very end.
        count += static_cast<int>(cuts.size()) - (atStart && cutAtVertex);
        cutAtVertex = !cuts.empty() && same(cuts.back(), to);
    }
    return count - cutAtVertex;
}

TEST(SplitPolyline, CutsAtEveryCrossing)
{
    for (unsigned seed = 0; seed < 2000; ++seed) {
        Draw draw(seed);
        PathSet cutters;
        PathSet target;
        if (seed % 2) {
            cutters.Add(Closed(GridTangle(draw, 3 + draw.Below(5), kVertexOfRegion)));
            target.Add(GridTangle(draw, 2 + draw.Below(5), kVertexOfArt));
        } else {
            cutters.Add(Closed(Star(draw, 50, 50, 50, 5 + draw.Below(seed % 100 ? 40 : 900), kVertexOfRegion)));
            cutters.Add(Closed(Tangle(draw, 3 + draw.Below(9), kVertexOfRegion)));
            target.Add(Tangle(draw, 2 + draw.Below(20), kVertexOfArt));
        }
        OwningList<Path2D> pieces;
        SplitPolylineAtCrossings(cutters, *target[0], pieces);

        const bool isPoint = pieces.IsEmpty();
        ASSERT_EQ(pieces.Count(), isPoint ? 0 : CountCuts(cutters, *target[0]) + 1) << "case " << seed;
        // The ends must match exactly, without the margin used for counting.
        for (int32_t i = 1; i < pieces.Count(); ++i)
            ASSERT_EQ(pieces[i]->start, pieces[i - 1]->GetEndPoint()) << "case " << seed;
    }
}

// Meeting two sides at their shared corner makes one cut, and running along a side makes one at
// each end of the overlap. Where the target crosses itself, at (2, 2), it stays whole.
TEST(SplitPolyline, CutsWhereOutlinesTouchAndOverlap)
{
    const struct {
        const char* what;
        SweepContour target;
        const char* pieces;
    } cases[] = {
        {"no meeting", {{5, 0}, {6, 1}, {7, 0}}, "5 0 m 6 1 l 7 0 l"},
        {"through a side, from the right", {{6, 1}, {2, 1}}, "6 1 m 4 1 l / 4 1 m 2 1 l"},
        {"once at a corner", {{3, 3}, {5, 5}}, "3 3 m 4 4 l / 4 4 m 5 5 l"},
        {"along a side", {{-2, 4}, {6, 4}}, "-2 4 m 0 4 l / 0 4 m 4 4 l / 4 4 m 6 4 l"},
        {"its own crossing", {{1, 1}, {3, 3}, {3, 1}, {1, 3}}, "1 1 m 3 3 l 3 1 l 1 3 l"},
        {"a point", {{1, 1}}, ""},
        {"nothing", {}, ""},
    };
    PathSet square;
    square.Add(new SweepContour{{0, 0}, {0, 4}, {4, 4}, {4, 0}, {0, 0}});
    for (const auto& c : cases) {
        OwningList<Path2D> pieces;
        SplitPolylineAtCrossings(square, c.target, pieces);
        EXPECT_EQ(ToText(pieces), c.pieces) << c.what;
    }
}

// The cut falls at (1, 0), so the second piece runs from there over (2, 0) to (3, 3). The corner
// flag of a vertex moves to the segment that ends there, and the cut itself gets none.
TEST(SplitPolyline, KeepsTheCornersOfTheTarget)
{
    PathSet cutter;
    cutter.Add(new SweepContour{{1, -1}, {1, 1}});
    OwningList<Path2D> pieces;
    SplitPolylineAtCrossings(cutter, {{0, 0}, {2, 0, kVertexCorner}, {3, 3}}, pieces);
    ASSERT_EQ(pieces.Count(), 2);
    EXPECT_FALSE(pieces[0]->segments[0]->flags & kSegBuilder);
    EXPECT_TRUE(pieces[1]->segments[0]->flags & kSegBuilder);
    EXPECT_FALSE(pieces[1]->segments[1]->flags & kSegBuilder);
}

// The target drops by 1 while moving sideways by 5e-8 or less, yet the cut halfway down must be
// found.
TEST(SplitPolyline, CopesWithSegmentsSteeperThanItsTolerance)
{
    PathSet cutter;
    cutter.Add(new SweepContour{{-1, 0.5}, {1, 0.5}});
    for (const double lean : {5e-8, -5e-8, 5e-10}) {
        OwningList<Path2D> pieces;
        SplitPolylineAtCrossings(cutter, {{0, 1}, {lean, 0}}, pieces);
        EXPECT_EQ(pieces.Count(), 2) << lean;
    }
}

TEST(SplitPolyline, GivesEverythingBackWhenMemoryRunsOut)
{
    Draw draw(3);
    PathSet cutters;
    cutters.Add(Closed(Tangle(draw, 8, kVertexOfRegion)));
    PathSet target;
    target.Add(Tangle(draw, 6, kVertexOfArt));
    const unsigned before = CountGeometryObjects();
    // Each round lets one more allocation succeed before the fault strikes. The loop ends with the
    // first round that finishes without it, so by then each allocation on the way has failed once.
    // The object count must return to its old value after failures and after the final success.
    for (int successes = 0;; ++successes) {
        AllocationFault fault(successes);
        const int failure = FailureTrap::Run([&] {
            OwningList<Path2D> pieces;
            int32_t dropped = 0;
            cutters.ClipPolyline(*target[0], pieces, dropped);
        });
        ASSERT_EQ(failure, fault.Struck() ? kFailOutOfMemory : kFailNone);
        ASSERT_EQ(CountGeometryObjects(), before);
        if (!fault.Struck())
            break;
    }
}

} // namespace
