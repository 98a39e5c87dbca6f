/*
 * Builds maps from random and hand-picked curves and holds them against the checker and against
 * each other. A new map only collects curves until ipminc builds it; from then on each insertion
 * or removal changes the built map, so several tests reach the same curves both ways and compare.
 * Fixed seeds make the random rounds repeatable. Lack of memory is staged by setting alloc1smax a
 * little above alloc1s for one step and back to 0 after it.
 */
#include "App/PlanarMap/Engine/Map.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Engine/Tracing.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/SpatialBins.h"
#include "App/PlanarMap/Support/Statistics.h"
#include "Tests/App/PlanarMap/Engine/MapCheck.h"

#include <gtest/gtest.h>

#include <functional>
#include <random>
#include <vector>

namespace {

// A cubic needs exactly four points, because ipminsbc3 is given no count.
struct TestCurve {
    std::vector<iplpnt> points;
    int32_t group;
    bool cubic;
};

ipmcrv* Insert(ipm* m, const TestCurve& curve)
{
    // ipminsipl takes the number of segments, one less than that of the points.
    return curve.cubic ? ipminsbc3(m, curve.points.data(), curve.group, 0)
                       : ipminsipl(m, curve.points.data(), int32_t(curve.points.size()) - 1, curve.group, 0);
}

std::string Text(const std::vector<TestCurve>& curves)
{
    std::string text;
    for (const TestCurve& curve : curves) {
        text += curve.cubic ? "cubic" : "line";
        for (const iplpnt& p : curve.points)
            text += " " + std::to_string(p.x) + "," + std::to_string(p.y);
        text += " group " + std::to_string(curve.group) + "\n";
    }
    return text;
}

// Closed rings of lines and cubics, now and then an open piece, all on a small grid.
std::vector<TestCurve> RandomCurves(std::mt19937& random, int32_t grid, int32_t unit)
{
    const auto pick = [&random](int32_t n) { return int32_t(random() % n); };
    // Braces evaluate from left to right, so x is drawn before y with every compiler and a seed
    // gives the same curves.
    const auto point = [&] { return iplpnt{pick(grid) * unit, pick(grid) * unit}; };
    std::vector<TestCurve> curves;
    const int32_t groups = 1 + pick(4);
    // Groups start at 2, because insertion refuses 1: it accepts 0 and those above ipminfg.
    for (int32_t g = 2; g < 2 + groups; ++g) {
        const iplpnt start = point();
        iplpnt current = start;
        const int32_t pieces = 1 + pick(5);
        const bool open = pick(8) == 0;
        for (int32_t i = 0; i < pieces; ++i) {
            // The last piece leads back to the start and closes the ring, except in an open group,
            // about one in eight. A closed ring of a single line thus has no extent, which the map
            // must bear too.
            const iplpnt end = i == pieces - 1 && !open ? start : point();
            switch (pick(3)) {
            case 0:
                curves.push_back({{current, end}, g, false});
                break;
            case 1:
                curves.push_back({{current, point(), point(), end}, g, true});
                break;
            case 2:
                curves.push_back({{current, point(), point(), end}, g, false});
                break;
            }
            current = end;
        }
    }
    return curves;
}

// Owns its map. A copy would destroy the same map twice, so there is none.
class MapOfCurves {
public:
    MapOfCurves() : map(ipmcre(0, 1, nullptr, nullptr)) {}
    MapOfCurves(const MapOfCurves&) = delete;
    MapOfCurves& operator=(const MapOfCurves&) = delete;
    ~MapOfCurves() { ipmdes(map); }

    operator ipm*() const { return map; }

private:
    ipm* map;
};

// What a client can see of a map.
std::vector<int32_t> VisibleCounts(ipm* m)
{
    return {ipmviscmps(m), ipmvisfacs(m), ipmvisedgs(m), ipmvisvtxs(m)};
}

} // namespace

TEST(Map, IsPlanarForEveryArrangement)
{
    std::mt19937 random(1);
    for (int32_t round = 0; round < 2500; ++round) {
        // The grid goes from 2 to 8 and the spacing is 1, 5 or 9. Round 5 has grid 7 and spacing
        // 9, so coordinates from 0 to 54. With so few places, shared ends and overlaps are
        // frequent.
        const auto curves = RandomCurves(random, 2 + round % 7, 1 + round % 3 * 4);
        MapOfCurves m;
        for (const TestCurve& curve : curves)
            Insert(m, curve);
        const EngineFailure failure = catch1([&] { ipminc(m); });
        ASSERT_FALSE(failure) << failure.message << "\n" << round << "\n" << Text(curves);
        ASSERT_EQ(FindFault(m), "") << round << "\n" << Text(curves);
    }
}

TEST(Map, IsPlanarWithThousandsOfCrossings)
{
    std::mt19937 random(7);
    MapOfCurves m;
    for (int32_t i = 0; i < 100; ++i) {
        const auto coordinate = [&random] { return int32_t(random() % 200); };
        Insert(m, {{{coordinate(), coordinate()}, {coordinate(), coordinate()}}, 2 + i, false});
    }
    ipminc(m);
    EXPECT_EQ(FindFault(m), "");
    EXPECT_GT(CountMap(m).vertices, 1000);
}

// Lines whose boxes all overlap, with others across some of them; also when memory runs out on the way.
TEST(Map, IsPlanarForHatchingsAndStars)
{
    std::mt19937 random(8);
    std::vector<TestCurve> hatching, star;
    for (int32_t i = 0; i < 1100; ++i) {
        // y follows the random shift at a slope of 1/2, so line i lies on the line through (100 *
        // i, 0) up to rounding, and all are parallel. For i = 3 and a shift of 1001 it starts in
        // (1301, 500).
        const int32_t x = i * 100 + int32_t(random() % 50000), y = (x - i * 100) / 2;
        hatching.push_back({{{x, y}, {x + 400000, y + 200000}}, 2 + i, false});
        const iplpnt end = {int32_t(random() % 200001) - 100000, int32_t(random() % 200001) - 100000};
        star.push_back({{{7, 7}, end}, 2 + i, false});
    }
    for (int32_t i = 0; i < 3; ++i) {
        hatching.push_back({{{i * 1000, 100000}, {100000 + i * 1000, 90000}}, 2000 + i, false});
        // These lie on one line of slope 1/2 through the star's centre (7, 7) and all end in
        // (2007, 1007), so they cover each other. For i = 2 the start is (-1993, -993).
        star.push_back({{{7 - i * 1000, 7 - i * 500}, {7 + 2000, 7 + 1000}}, 2000 + i, false});
        star.push_back({{{50000, i * 1000}, {51000, 30000}}, 2010 + i, false});
    }
    for (const auto& curves : {hatching, star}) {
        MapOfCurves whole;
        for (const TestCurve& curve : curves)
            Insert(whole, curve);
        int32_t failures = 0;
        const auto build = [&](int64_t allowed) {
            // The limit is relative to the present count, so a larger allowance gets further. It
            // must be lifted again before the checks allocate.
            alloc1smax = alloc1s + allowed;
            const EngineFailure failure = catch1([&] { ipminc(whole); });
            alloc1smax = 0;
            return !failure;
        };
        // The same map is tried again after each failure, so a build that broke off must leave it
        // fit for the next one.
        for (int64_t allowed = 1; !build(allowed); ++allowed)
            ++failures;
        EXPECT_GT(failures, 10);
        EXPECT_EQ(FindFault(whole), "");

        MapOfCurves grown;
        // Built while still empty, so that every curve is added to a built map on its own.
        ipminc(grown);
        for (const TestCurve& curve : curves)
            Insert(grown, curve);
        EXPECT_EQ(VisibleCounts(grown), VisibleCounts(whole));
    }
}

TEST(Map, IsPlanarAcrossTheWholeRange)
{
    std::mt19937 random(2);
    const auto coordinate = [&random]() -> int32_t {
        const int32_t ends[] = {IPMPNTMINCD, IPMPNTMINCD + 1, 0, IPMPNTMAXCD - 1, IPMPNTMAXCD};
        // One coordinate in three is 0 or at or next to an end of the range. The others are spread
        // over 1073741819 values from IPMPNTMINCD on.
        return random() % 3 == 0 ? ends[random() % 5] : int32_t(random() % 1073741819) + IPMPNTMINCD;
    };
    for (int32_t round = 0; round < 500; ++round) {
        MapOfCurves m;
        std::vector<TestCurve> curves;
        for (int32_t g = 2; g < 5; ++g) {
            const iplpnt a = {coordinate(), coordinate()}, b = {coordinate(), coordinate()},
                         c = {coordinate(), coordinate()};
            curves.push_back({{a, b}, g, false});
            curves.push_back({{b, c}, g, false});
            curves.push_back({{c, a}, g, false});
        }
        for (const TestCurve& curve : curves)
            Insert(m, curve);
        ipminc(m);
        ASSERT_EQ(FindFault(m), "") << round << "\n" << Text(curves);
    }
}

TEST(Map, IsTheSameHoweverItIsBuilt)
{
    std::mt19937 random(3);
    for (int32_t round = 0; round < 800; ++round) {
        const auto curves = RandomCurves(random, 2 + round % 6, 1 + round % 3 * 4);
        MapOfCurves whole, grown;
        for (const TestCurve& curve : curves)
            Insert(whole, curve);
        ipminc(whole);
        // The number of curves that are collected and built together; the rest are added one by
        // one. With 0 the empty map is built, and with curves.size() the build comes after the
        // loop.
        const std::size_t first = random() % (curves.size() + 1);
        for (std::size_t i = 0; i < curves.size(); ++i) {
            if (i == first)
                ipminc(grown);
            Insert(grown, curves[i]);
            ASSERT_EQ(FindFault(grown), "") << round << " " << first << " " << i << "\n" << Text(curves);
        }
        if (first == curves.size())
            ipminc(grown);
        ASSERT_EQ(VisibleCounts(grown), VisibleCounts(whole)) << round << "\n" << Text(curves);
    }
}

TEST(Map, LosesExactlyTheCurvesTakenOut)
{
    std::mt19937 random(4);
    for (int32_t round = 0; round < 800; ++round) {
        const auto curves = RandomCurves(random, 2 + round % 6, 1 + round % 3 * 4);
        MapOfCurves m;
        const MapCounts empty = CountMap(m);
        std::vector<ipmcrv*> inserted;
        for (const TestCurve& curve : curves)
            inserted.push_back(Insert(m, curve));
        ipminc(m);
        const int32_t kept = int32_t(random() % curves.size());
        // Takes curves out from the back: of five with two kept, 4, 3 and 2 go. kept is less than
        // the number of curves, so at least one goes.
        for (std::size_t i = curves.size(); i-- > std::size_t(kept);) {
            ipmdelcrv(m, inserted[i]);
            ASSERT_EQ(FindFault(m), "") << round << " " << i << "\n" << Text(curves);
        }
        MapOfCurves other;
        for (int32_t i = 0; i < kept; ++i)
            Insert(other, curves[i]);
        ipminc(other);
        ASSERT_EQ(VisibleCounts(m), VisibleCounts(other)) << round << " " << kept << "\n" << Text(curves);
        for (int32_t i = 0; i < kept; ++i)
            ipmdelcrv(m, inserted[i]);
        // With the last curve gone, the hidden edges must be as in a new map too, so this compares
        // all counts and not only the visible ones.
        EXPECT_EQ(CountMap(m), empty) << round << "\n" << Text(curves);
    }
}

TEST(Map, FindsEveryPoint)
{
    std::mt19937 random(5);
    for (int32_t round = 0; round < 1000; ++round) {
        const int32_t grid = 2 + round % 6, unit = 1 + round % 3 * 4;
        const auto curves = RandomCurves(random, grid, unit);
        MapOfCurves m;
        for (const TestCurve& curve : curves)
            Insert(m, curve);
        ipminc(m);
        for (int32_t i = 0; i < 10; ++i) {
            // Goes one step beyond the curves on each side: with grid 2 and spacing 1 they lie
            // within 0 and 1, the points within -1 and 2.
            const iplpnt p = {int32_t(random() % (grid * unit + 2)) - 1, int32_t(random() % (grid * unit + 2)) - 1};
            // The bins only give a half-edge to start from, and ipmtrcloc goes on from there to
            // the place itself.
            ipmedg* const near = static_cast<ipmedg*>(iplbinfin(static_cast<ipm*>(m)->bin, &p));
            ASSERT_EQ(FindLocationFault(m, ipmtrcloc(near, &p), p), "") << round << " " << p.x << "," << p.y << "\n"
                                                                        << Text(curves);
        }
    }
}

// However far it gets, a failure leaves the map as it was, ready for another try.
TEST(Map, SurvivesEveryFailedAllocation)
{
    std::mt19937 random(6);
    for (int32_t round = 0; round < 8; ++round) {
        const auto curves = RandomCurves(random, 3 + round % 4, 1);
        // Each step gets the same allowance, on a fresh map for each allowance. The loop ends at
        // the first allowance with which no step fails.
        for (int64_t allowed = 1;; ++allowed) {
            MapOfCurves m;
            // Half of the curves go in before the build and the rest after it, so that both kinds
            // of insertion get to fail.
            const std::size_t batch = curves.size() / 2;
            std::size_t inserted = 0;
            ipmcrv* last = nullptr;
            bool failed = false;
            // Runs one step under the limit. After a failure the map must be without fault, and
            // the step is run again without a limit, unless isDone tells that it took effect
            // before it failed.
            const auto attempt = [&](auto&& body, auto&& isDone) {
                alloc1smax = alloc1s + allowed;
                const EngineFailure failure = catch1(body);
                alloc1smax = 0;
                if (!failure)
                    return;
                failed = true;
                ASSERT_EQ(failure.code, kEngineExhausted) << failure.message;
                ASSERT_EQ(FindFault(m), "") << round << " " << allowed << "\n" << Text(curves);
                if (!isDone()) // the grid of the bins may be what failed
                    body();
            };
            const auto insert = [&] {
                // The number of curves tells whether an insertion that failed has still taken
                // hold. Running it again would then put the curve in twice.
                const int32_t before = ipmcrvs(m);
                attempt([&] { last = Insert(m, curves[inserted]); }, [&] { return ipmcrvs(m) > before; });
                ++inserted;
            };
            while (inserted < batch)
                insert();
            attempt([&] { ipminc(m); }, [&] { return ipmmod(m) == ipmincmod; });
            while (inserted < curves.size())
                insert();
            attempt([&] { ipmdelcrv(m, last); }, [&] { return ipmcrvs(m) < int32_t(curves.size()); });
            ASSERT_EQ(FindFault(m), "") << round << " " << allowed << "\n" << Text(curves);
            if (!failed)
                break;
        }
    }
}

TEST(Map, CrossingSegmentsMeetInOneVertex)
{
    MapOfCurves m;
    Insert(m, {{{0, 0}, {10, 10}}, 2, false});
    Insert(m, {{{0, 10}, {10, 0}}, 3, false});
    ipminc(m);
    const iplpnt crossing = {5, 5};
    ipmedg* const e = ipmtrcloc(static_cast<ipmedg*>(iplbinfin(static_cast<ipm*>(m)->bin, &crossing)), &crossing);
    int32_t degree = 0;
    ipmedg* x = e;
    // This counts the right vertex only because ipmtrcloc answers a vertex with a half-edge that
    // starts there. Two lines cut in two give four.
    do {
        EXPECT_TRUE(ipmedgvis(x));
        ++degree;
        x = x->v;
    } while (x != e);
    EXPECT_EQ(degree, 4);
}

TEST(Map, ACurveWithoutExtentCountsButIsNowhere)
{
    // Once the build meets the curves, once they are added to a map already built.
    for (const bool incremental : {false, true}) {
        MapOfCurves m;
        if (incremental)
            ipminc(m);
        const MapCounts before = CountMap(m);
        const ipmcrv* line = Insert(m, {{{3, 3}, {3, 3}, {3, 3}}, 2, false});
        Insert(m, {{{3, 3}, {3, 3}, {3, 3}, {3, 3}}, 2, true});
        if (!incremental)
            ipminc(m);
        EXPECT_EQ(ipmcrvs(m), 2);
        EXPECT_EQ(ipmchds(m), 0);
        EXPECT_EQ(ipmcrvarcs(line), 0);
        EXPECT_EQ(CountMap(m), before);
    }
}

TEST(Map, RefusesWhatItCannotDo)
{
    // One map still collects curves and the other is built, because some calls are allowed in only
    // one of these states.
    MapOfCurves waiting, built;
    ipmcrv* const c = Insert(waiting, {{{0, 0}, {9, 0}}, 2, false});
    Insert(built, {{{0, 0}, {9, 0}}, 2, false});
    ipminc(built);
    const iplpnt corner = {IPMPNTMAXCD, IPMPNTMAXCD}, outside = {IPMPNTMAXCD, IPMPNTMAXCD + 1};
    const iplpnt segment[] = {{0, 0}, {1, 1}};
    // The message holds the text of the engine's condition, so a change there must be made here
    // too. Null means that the call must succeed, which leaves the code at 0.
    const struct {
        std::function<void()> attempt;
        const char* message;
    } cases[] = {
        {[&] { ipmloc(built, &corner); }, nullptr},
        {[&] { ipmloc(built, &outside); }, "(\"ipmloc\", m->mod == ipmincmod && p && IPMPNTMINCD <= p->x && p->x <= "
                                           "IPMPNTMAXCD && IPMPNTMINCD <= p->y && "
                                           "p->y <= IPMPNTMAXCD)"},
        {[&] { ipmdelcrv(waiting, c); }, "(\"ipmdelcrv\", m->mod == ipmincmod && c)"},
        {[&] { ipminc(built); }, "(\"ipminc\", m->mod == ipmranmod)"},
        {[&] { ipminsipl(built, segment, 1, 1, 0); }, "(\"ipminsipl\", (g == 0 || g > ipminfg) && gc >= 0)"},
        {[&] { ipmcre(0, 0, nullptr, nullptr); }, "(\"ipmcre\", cch >= 0 && 1 <= flt && flt <= IPMPNTMAXCD)"},
    };
    for (const auto& refused : cases) {
        const EngineFailure failure = catch1(refused.attempt);
        EXPECT_EQ(failure.code, refused.message ? kEngineCheck : 0);
        EXPECT_STREQ(failure.message, refused.message);
    }
}

TEST(Map, ErasesWholeChains)
{
    // A bend across which the same curves go on, and a branch that ends the chain.
    MapOfCurves m;
    ipmcrv* const bent = Insert(m, {{{0, 0}, {5, 5}, {9, 0}, {12, 9}}, 2, false});
    Insert(m, {{{9, 0}, {9, -9}}, 3, false});
    ipminc(m);
    // The branch parts the bent curve at (9, 0), which makes three edges with the branch itself.
    // The bend at (5, 5) doesn't count as an end.
    EXPECT_EQ(ipmvisedgs(m), 3);
    // Erases from the start of the curve over the bend as far as the branch.
    ipmers(m, ipmcrvedg(bent), 1);
    EXPECT_EQ(ipmvisedgs(m), 1); // the other two go on as one
    const iplpnt bend = {5, 5};
    EXPECT_FALSE(ipmedgvis(ipmtrcloc(ipmcrvedg(bent), &bend)));
}

TEST(Surgery, JoinsEdgesOnlyWhereNothingNeedsTheVertex)
{
    // Two edges may become one only if no third leaves the vertex and no curve ends there. That
    // holds even on a straight line: at (5, 0) the shorter of two overlapping lines ends.
    const struct {
        const char* what;
        std::vector<TestCurve> curves;
        iplpnt vertex;
        bool joins;
    } cases[] = {
        {"a bend of one curve", {{{{0, 0}, {5, 5}, {9, 0}}, 2, false}}, {5, 5}, true},
        {"two curves that meet", {{{{0, 0}, {5, 5}}, 2, false}, {{{5, 5}, {9, 0}}, 2, false}}, {5, 5}, false},
        {"a third edge", {{{{0, 0}, {5, 5}, {9, 0}}, 2, false}, {{{5, 5}, {5, 9}}, 3, false}}, {5, 5}, false},
        {"the end of an overlap", {{{{0, 0}, {9, 0}}, 2, false}, {{{0, 0}, {5, 0}}, 3, false}}, {5, 0}, false},
        {"a loose end", {{{{0, 0}, {5, 5}}, 2, false}}, {5, 5}, false},
    };
    for (const auto& c : cases) {
        MapOfCurves m;
        ipmcrv* const first = Insert(m, c.curves[0]);
        for (std::size_t i = 1; i < c.curves.size(); ++i)
            Insert(m, c.curves[i]);
        ipminc(m);
        ipmedg* const start = ipmtrcloc(ipmcrvedg(first), &c.vertex);
        // start leaves the vertex, so its twin arrives there, and before->f is the next half-edge
        // out of it. These two are the ones to be joined.
        ipmedg* const before = ipmedgfv(start);
        EXPECT_EQ(ipmcpxjoi(before, before->f, false) != nullptr, c.joins) << c.what;
    }
}
