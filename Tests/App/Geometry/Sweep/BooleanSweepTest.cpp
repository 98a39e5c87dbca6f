/*
 * Runs outlines through CombinePathSets and SweepCombine and checks areas, vertex order, crossings
 * and cleanup. The random tests build two PathSets from a seed, combine them and let
 * FindWrongPoint sample points, judging each by winding numbers computed here and not by the
 * sweep. The seed goes into the failure message, so that one case can be repeated. ElementsInUse
 * looks at the shared pools of edges and events, which must be empty again after a sweep, even one
 * that ran out of memory.
 */
#include "App/Geometry/Sweep/BooleanSweep.h"

#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Geometry/Sweep/SweepOutlines.h"

#include <cmath>
#include <gtest/gtest.h>
#include <string>

namespace {

// How often the contour goes around the point counter-clockwise.
int WindingAt(const SweepContour& contour, const SweepVertex& p)
{
    int winding = 0;
    for (int32_t i = 0; i < contour.Count(); ++i) {
        // For the first vertex the previous one is the last, which brings in the closing edge.
        const SweepVertex& a = contour[i ? i - 1 : contour.Count() - 1];
        const SweepVertex& b = contour[i];
        // An end at exactly p.y counts as below, so two edges meeting there are not counted twice.
        // Horizontal edges drop out here too, which keeps the next step from dividing by zero.
        if ((a.y <= p.y) == (b.y <= p.y))
            continue;
        if (a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y) > p.x)
            winding += b.y > a.y ? 1 : -1;
    }
    return winding;
}

bool LiesIn(const PathSet& set, const SweepVertex& p)
{
    // Bit i is set when the contour i goes around the point an odd number of times. With
    // groupValue 1 and two contours, the point must be in the first and outside the second; with 0
    // it must be outside all.
    int32_t mask = 0;
    for (int32_t i = 0; i < set.Count(); ++i)
        mask |= (WindingAt(*set[i], p) & 1) << i;
    return mask == set.groupValue;
}

// Everywhere the result goes around once, clockwise, what lies in both operands, and nothing else.
std::string FindWrongPoint(Draw& draw, const PathSet& a, const PathSet& b, const PathSet& result, double low = -5,
                           double high = 105)
{
    for (int i = 0; i < 300; ++i) {
        const SweepVertex p(draw.Between(low, high), draw.Between(low, high));
        // Once around clockwise is -1. Result contours lying over each other would give -2 and a
        // wrongly directed one 1, so both are caught.
        const int expected = LiesIn(a, p) && LiesIn(b, p) ? -1 : 0;
        int winding = 0;
        for (const SweepContour* contour : result)
            winding += WindingAt(*contour, p);
        if (winding != expected)
            return "(" + std::to_string(p.x) + ", " + std::to_string(p.y) + ")";
    }
    return "";
}

unsigned ElementsInUse()
{
    return SweepEdge::Pool().ElementsInUse() + SweepStartEvent::Pool().ElementsInUse() +
           SweepQueryEvent::Pool().ElementsInUse() + SweepCrossingEvent::Pool().ElementsInUse() +
           SweepContinueEvent::Pool().ElementsInUse();
}

std::string ToText(const PathSet& set)
{
    std::string text;
    for (const SweepContour* contour : set) {
        for (const SweepVertex& v : *contour)
            text += std::to_string(std::lround(v.x)) + "," + std::to_string(std::lround(v.y)) + " ";
        text += "/ ";
    }
    return text;
}

bool InsideTheFirst(uint32_t mask)
{
    // Bit 0 alone: inside contour 0 and no other.
    return mask == 1;
}

TEST(BooleanSweep, CombinesTheAreasOfAnyOutlines)
{
    for (unsigned seed = 0; seed < 2000; ++seed) {
        Draw draw(seed);
        PathSet a;
        PathSet b;
        if (seed % 2) {
            a.Add(Tangle(draw, 3 + draw.Below(12), kVertexOfRegion));
            b.Add(Tangle(draw, 3 + draw.Below(12), kVertexOfArt));
        } else {
            // Every hundredth seed draws large stars of up to 1504 vertices; the others have at
            // most 44.
            const int most = seed % 100 ? 40 : 1500;
            a.Add(Star(draw, 45, 50, 50, 5 + draw.Below(most), kVertexOfRegion));
            a.Add(Star(draw, 45, 50, 15, 5 + draw.Below(9), kVertexOfRegion));
            b.Add(Star(draw, 55, 45, 45, 5 + draw.Below(most), kVertexOfArt));
            b.Add(Star(draw, 45, 55, 20, 5 + draw.Below(9), kVertexOfArt));
            b.Add(Star(draw, 65, 55, 20, 5 + draw.Below(9), kVertexOfArt));
        }
        a.SetGroup(draw.Below(1 << a.Count()));
        // b never gets 0, the unbounded outside, so the common area stays finite even when a gets
        // it.
        b.SetGroup(1 + draw.Below((1 << b.Count()) - 1));
        PathSet result;
        CombinePathSets(a, b, result);
        ASSERT_EQ(FindWrongPoint(draw, a, b, result), "") << "case " << seed;
        ASSERT_EQ(ElementsInUse(), 0u);
    }
}

TEST(BooleanSweep, CombinesOutlinesThatTouchAndOverlap)
{
    for (unsigned seed = 0; seed < 1000; ++seed) {
        Draw draw(seed);
        PathSet a;
        PathSet b;
        if (seed % 2) {
            a.Add(GridRectangle(draw, kVertexOfRegion));
            b.Add(GridRectangle(draw, kVertexOfArt));
        } else {
            // Two generators with one seed yield the same star twice, so that all edges coincide.
            const unsigned star = draw.Below(1000);
            Draw first(star);
            Draw second(star);
            a.Add(Star(first, 50, 50, 50, 12, kVertexOfRegion));
            b.Add(Star(second, 50, 50, 50, 12, kVertexOfArt));
        }
        b.SetGroup(draw.Below(2));
        PathSet result;
        CombinePathSets(a, b, result);
        ASSERT_EQ(FindWrongPoint(draw, a, b, result), "") << "case " << seed;
    }
}

// The grid is turned, and its points are floats: edges miss each other by no more than rounding. Surfaces have small
// coordinates.
TEST(BooleanSweep, CombinesTanglesWhoseEdgesNearlyCoverEachOther)
{
    const struct {
        double scale;
        unsigned firstSeed;
    } cases[] = {{1, 10500}, {0.0005, 100}};
    for (const auto& c : cases) {
        const auto addTurned = [&c](PathSet& set, const SweepContour* grid) {
            // The factors 0.8 and 0.6 turn the grid and keep its lengths. x then runs from 0 to
            // 140 and y from -60 to 80, which is why the points below are drawn between -60 and
            // 140. The set takes the new contour, and the grid is deleted here.
            VertexList vertices;
            for (const SweepVertex& v : *grid)
                vertices.emplace_back(static_cast<float>(c.scale * (0.8 * v.x + 0.6 * v.y)),
                                      static_cast<float>(c.scale * (0.8 * v.y - 0.6 * v.x)), v.flags);
            set.Add(new SweepContour(vertices));
            delete grid;
        };
        for (unsigned seed = c.firstSeed; seed < c.firstSeed + 100; ++seed) {
            Draw draw(seed);
            PathSet a;
            PathSet b;
            addTurned(a, GridTangle(draw, 5 + draw.Below(40), kVertexOfRegion));
            addTurned(b, GridTangle(draw, 5 + draw.Below(40), kVertexOfArt));
            b.SetGroup(draw.Below(2));
            PathSet result;
            CombinePathSets(a, b, result);
            ASSERT_EQ(FindWrongPoint(draw, a, b, result, -60 * c.scale, 140 * c.scale), "") << "case " << seed;
        }
    }
}

// Half an outline that runs back over itself lies on a side of the other one; or, in the last two, next to it.
TEST(BooleanSweep, KeepsAreasWhoseEdgesOthersCover)
{
    const struct {
        SweepContour whole, spike;
    } cases[] = {
        {{{2, 0, 1}, {2, 3, 1}, {0, 2, 1}}, {{2, 1, 2}, {2, 0, 2}, {2, 2, 2}}},
        {{{3, 3, 1}, {3, 2, 1}, {0, 2, 1}, {3, 2, 1}, {0, 0, 1}, {1, 2, 1}}, {{0, 2, 2}, {2, 2, 2}, {1, 2, 2}}},
        {{{2, 1, 1}, {1.2f, 1.6f, 1}, {2.4f, -1.8f, 1}, {3.6f, -0.2f, 1}, {0.8f, -0.6f, 1}},
         {{2.4f, -1.8f, 2}, {2.8f, 0.4f, 2}, {2.4f, -1.8f, 2}, {2, 1, 2}, {2.2f, -0.4f, 2}}},
        {{{3.6f, -0.2f, 1}, {2, 1, 1}, {0.6f, 0.8f, 1}, {3.4f, 1.2f, 1}, {3, -1, 1}, {0.8f, -0.6f, 1}},
         {{2.2f, -0.4f, 2}, {1.8f, 2.4f, 2}, {3.4f, 1.2f, 2}, {2.4f, -1.8f, 2}}},
    };
    for (const auto& c : cases) {
        PathSet a;
        PathSet b;
        a.Add(new SweepContour(c.whole));
        b.Add(new SweepContour(c.spike));
        // Group 0 asks for what lies outside the second outline. In the first case that outline is
        // a line without area, so all of the first one must remain.
        b.SetGroup(0);
        PathSet result;
        CombinePathSets(a, b, result);
        Draw draw(0);
        EXPECT_EQ(FindWrongPoint(draw, a, b, result, -2, 4), "");
    }
}

TEST(BooleanSweep, FollowsAnOutlineClockwiseFromItsLowerRightCorner)
{
    // Both directions give the same clockwise answer, a vertex 5e-10 from its neighbour is merged
    // with it, and outlines without area leave no contour.
    const struct {
        const char* what;
        SweepContour contour;
        const char* result;
    } cases[] = {
        {"clockwise", {{0, 0}, {0, 1}, {1, 1}, {1, 0}}, "1,0 0,0 0,1 1,1 / "},
        {"counter-clockwise", {{0, 0}, {1, 0}, {1, 1}, {0, 1}}, "1,0 0,0 0,1 1,1 / "},
        {"closed by its last vertex", {{0, 0}, {0, 1}, {1, 1}, {1, 0}, {0, 0}}, "1,0 0,0 0,1 1,1 / "},
        {"with repeated vertices", {{0, 0}, {0, 1}, {5e-10, 1}, {1, 1}, {1, 0}, {1, 0}}, "1,0 0,0 0,1 1,1 / "},
        {"a line", {{0, 0}, {1, 1}, {0, 0}}, ""},
        {"a point", {{1, 1}, {1, 1}, {1, 1}}, ""},
        {"nothing", {}, ""},
    };
    for (const auto& c : cases) {
        PathSet set;
        set.Add(new SweepContour(c.contour));
        PathSet result;
        SweepCombine(set, nullptr, InsideTheFirst, result, nullptr);
        EXPECT_EQ(ToText(result), c.result) << c.what;
    }
}

TEST(BooleanSweep, ComesToAnEndWhereVerticesCreepOnByLessThanTheTolerance)
{
    // Consecutive vertices are less than 0.9e-9 apart, but the chain as a whole is about 15.6e-9
    // long. The test checks that the sweep ends and empties the pools, not what it returns.
    VertexList vertices;
    for (int i = 0; i < 40; ++i)
        vertices.emplace_back(i * 0.4e-9, i % 3 * 0.4e-9);
    PathSet set;
    set.Add(new SweepContour(vertices));
    PathSet result;
    SweepCombine(set, nullptr, InsideTheFirst, result, nullptr);
    EXPECT_EQ(ElementsInUse(), 0u);
}

TEST(BooleanSweep, CountsAndMarksTheCrossingsOfTheTwoOperands)
{
    PathSet a;
    PathSet b;
    a.Add(new SweepContour{{0, 0, 1}, {0, 2, 1}, {2, 2, 1}, {2, 0, 1}});
    b.Add(new SweepContour{{1, 1, 2}, {1, 3, 2}, {3, 3, 2}, {3, 1, 2}});
    PathSet common;
    // The outlines cross at (2, 1) and (1, 2); the count may be higher, but not lower.
    EXPECT_GE(CombinePathSets(a, b, common), 2);
    EXPECT_EQ(ToText(common), "2,1 1,1 1,2 2,2 / ");
    ASSERT_EQ(common.Count(), 1);
    // Both crossings carry 7, while the corner (1, 1) keeps the mark of the art and (2, 2) that of
    // the region.
    const uint32_t flags[] = {7, kVertexOfArt, 7, kVertexOfRegion};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ((*common[0])[i].flags, flags[i]) << i;

    PathSet far;
    far.Add(new SweepContour{{5, 5, 2}, {5, 6, 2}, {6, 6, 2}});
    EXPECT_EQ(CombinePathSets(a, far, common), 0);
}

TEST(BooleanSweep, LocatesPointsAmongTheFirstFifteenContours)
{
    PathSet nested;
    // Square i runs from i to 100 - i. The places follow the parity of the squares around a point,
    // not InsideTheFirst: (1.5, 50) is in two and counts as outside. (50, 50) is in all sixteen
    // and yet inside, because the last square is ignored and fifteen is odd.
    for (int i = 0; i < 16; ++i)
        nested.Add(
            new SweepContour{{0.0 + i, 0.0 + i}, {0.0 + i, 100.0 - i}, {100.0 - i, 100.0 - i}, {100.0 - i, 0.0 + i}});
    const struct {
        double x, y;
        SweepLocation place;
    } cases[] = {
        {-1, 50, kLocatedOutside}, {0.5, 50, kLocatedInside}, {1.5, 50, kLocatedOutside}, {50, 50, kLocatedInside},
        {50, 100, kLocatedOnEdge}, {3, 50, kLocatedOnEdge},   {2, 2, kLocatedOnEdge},     {200, 50, kLocatedOutside},
    };
    VertexList queries;
    for (const auto& c : cases)
        queries.emplace_back(c.x, c.y);
    PathSet result;
    SweepCombine(nested, nullptr, InsideTheFirst, result, &queries);
    // Each answer comes back in the flags of its own query, in the order in which the queries were
    // added.
    for (const auto& c : cases) {
        EXPECT_EQ(queries.front().flags, c.place) << c.x << ", " << c.y;
        queries.pop_front();
    }
}

TEST(BooleanSweep, GivesEverythingBackWhenMemoryRunsOut)
{
    Draw draw(7);
    PathSet a;
    PathSet b;
    a.Add(Tangle(draw, 12, kVertexOfRegion));
    b.Add(Tangle(draw, 12, kVertexOfArt));
    for (int successes = 0;; ++successes) {
        // Each round lets one more allocation succeed before the failure, so the failure moves
        // through the whole combination. The loop ends with the first run that the fault does not
        // reach.
        AllocationFault fault(successes);
        const int failure = FailureTrap::Run([&] {
            PathSet result;
            CombinePathSets(a, b, result);
        });
        ASSERT_EQ(failure, fault.Struck() ? kFailOutOfMemory : kFailNone);
        ASSERT_EQ(ElementsInUse(), 0u);
        if (!fault.Struck())
            break;
    }
}

} // namespace
