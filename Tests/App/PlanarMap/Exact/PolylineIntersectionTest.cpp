/*
 * Verifies the intersection of polylines at three levels. Single segment pairs are compared with
 * tables of exact fractions and sides. Random monotone runs are compared with a reference that
 * clips each segment of one against each segment of the other and merges the resulting intervals.
 * The last tests add several runs to one list, which must stay sorted and joined, and must keep
 * its contents when it cannot grow.
 */
#include "App/PlanarMap/Exact/PolylineIntersection.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <optional>
#include <random>
#include <vector>

namespace {

using Polyline = std::vector<iplpnt>;

// Ties the list's memory to the scope, so it is also released when a failed ASSERT leaves the test
// early.
struct List : iplintlst {
    ~List() { iplintfre(this); }
};

void Intersect(const Polyline& a, const Polyline& b, iplintlst* list)
{
    iplint(a.data(), int32_t(a.size()) - 1, 0, b.data(), int32_t(b.size()) - 1, 0, list);
}

// A second way to the common points, as a reference: every segment pair by itself gives an interval of
// positions on the first polyline, and the union of these intervals is the answer.
struct Fraction {
    int64_t num;
    int64_t den; // positive

    // Multiplying crosswise avoids division, so 1/3 and 2/6 compare equal. The order is right only
    // while both denominators are positive.
    bool operator<(const Fraction& other) const { return num * other.den < other.num * den; }
    bool operator==(const Fraction& other) const { return num * other.den == other.num * den; }
};

// Both ends belong to the interval. A single point has from equal to to, and an interval with to
// below from is empty.
struct Interval {
    Fraction from;
    Fraction to;
};

// Narrows the interval to where low <= start + t * step <= high.
void Clip(Interval& t, int64_t start, int64_t step, int64_t low, int64_t high)
{
    // With no step the value is the same everywhere, so either the whole interval stays or none of
    // it does. The range from 1 to 0 is empty, and later clips cannot make it hold a point again.
    if (step == 0) {
        if (start < low || start > high)
            t = {{1, 1}, {0, 1}};
        return;
    }
    // Mirroring the condition keeps the denominators positive. Start 4, step -4 and bounds 0 to 2
    // become -4, 4 and -2 to 0, which gives 1/2 to 1.
    if (step < 0)
        return Clip(t, -start, -step, -high, -low);
    t.from = std::max(t.from, Fraction{low - start, step});
    t.to = std::min(t.to, Fraction{high - start, step});
}

std::vector<Interval> CommonPoints(const Polyline& a, const Polyline& b)
{
    std::vector<Interval> found;
    for (std::size_t i = 0; i + 1 < a.size(); ++i) {
        for (std::size_t j = 0; j + 1 < b.size(); ++j) {
            const iplpnt a0 = a[i], a1 = a[i + 1], b0 = b[j], b1 = b[j + 1];
            // The side value changes linearly along a's segment and is zero on the line through b.
            // For (0, 0)-(4, 4) against (0, 4)-(4, 0) it runs from -16 to 16, so it vanishes at
            // 16/32. For segments on one line it is zero throughout, and the two box clips below
            // find the shared part.
            const int64_t side0 = iplpntcrs(&b0, &b1, &b0, &a0), side1 = iplpntcrs(&b0, &b1, &b0, &a1);
            Interval t{{0, 1}, {1, 1}};
            Clip(t, side0, side1 - side0, 0, 0);
            Clip(t, a0.x, a1.x - a0.x, std::min(b0.x, b1.x), std::max(b0.x, b1.x));
            Clip(t, a0.y, a1.y - a0.y, std::min(b0.y, b1.y), std::max(b0.y, b1.y));
            // An interval that shrank to one point still counts. The segment index is added to
            // each fraction so that positions from different segments can be compared.
            if (!(t.to < t.from))
                found.push_back(
                    {{t.from.num + int64_t(i) * t.from.den, t.from.den}, {t.to.num + int64_t(i) * t.to.den, t.to.den}});
        }
    }
    std::sort(found.begin(), found.end(), [](const Interval& x, const Interval& y) { return x.from < y.from; });
    std::vector<Interval> merged;
    for (const Interval& t : found) {
        // Intervals that merely touch are joined as well. A corner is found as the end of one
        // segment and the start of the next, both at the same position, and must count once.
        if (merged.empty() || merged.back().to < t.from)
            merged.push_back(t);
        else
            merged.back().to = std::max(merged.back().to, t.to);
    }
    return merged;
}

Fraction PositionOf(const iplpvl& q)
{
    return {q.i * q.den + q.num, q.den};
}

bool SamePoint(const Polyline& a, const iplpvl& qa, const Polyline& b, const iplpvl& qb)
{
    // Both coordinates are compared as exact fractions, since a crossing seldom falls on whole
    // numbers and rounding could hide a difference.
    const auto same = [&](int64_t a0, int64_t a1, int64_t b0, int64_t b1) {
        return Fraction{a0 * qa.den + (a1 - a0) * qa.num, qa.den} == Fraction{b0 * qb.den + (b1 - b0) * qb.num, qb.den};
    };
    return same(a[qa.i].x, a[qa.i + 1].x, b[qb.i].x, b[qb.i + 1].x) &&
           same(a[qa.i].y, a[qa.i + 1].y, b[qb.i].y, b[qb.i + 1].y);
}

// Monotone in x and in y; small steps, so that corners meet and pieces overlap.
Polyline RandomRun(std::mt19937& random)
{
    Polyline run{{int32_t(random() % 7), int32_t(random() % 7)}};
    const int32_t sx = random() % 2 ? 1 : -1, sy = random() % 2 ? 1 : -1;
    // The counter falls only when a step is accepted, so the run gets one to six segments, none of
    // zero length. The reference positions therefore have no zero denominators.
    for (int32_t n = 1 + random() % 6; n > 0;) {
        const int32_t dx = random() % 4, dy = random() % 4;
        if (!dx && !dy)
            continue;
        run.push_back({run.back().x + sx * dx, run.back().y + sy * dy});
        --n;
    }
    return run;
}

} // namespace

TEST(PolylineIntersection, OfTwoSegments)
{
    // Fractions are compared as returned, without reduction, so 16/32 is expected and 1/2 would
    // fail. Reversing the second segment of a crossing swaps the signs of both sides.
    struct Shared {
        int64_t an, ad, bn, bd; // the position on each
        int32_t as, bs;         // the side
    };
    const struct {
        const char* what;
        iplpnt a0, a1, b0, b1;
        std::vector<Shared> shared;
    } cases[] = {
        {"crossing", {0, 0}, {4, 4}, {0, 4}, {4, 0}, {{16, 32, 16, 32, 1, -1}}},
        {"crossing the other way", {0, 0}, {4, 4}, {4, 0}, {0, 4}, {{16, 32, 16, 32, -1, 1}}},
        {"passing by", {0, 0}, {4, 4}, {4, 3}, {9, 0}, {}},
        {"parallel", {0, 0}, {4, 4}, {1, 0}, {5, 4}, {}},
        {"touching at the second's start", {0, 0}, {4, 0}, {2, 0}, {2, 5}, {{10, 20, 0, 20, 0, 1}}},
        {"touching at the first's start", {2, 0}, {2, 5}, {0, 0}, {4, 0}, {{0, 20, 10, 20, 1, 0}}},
        {"overlap", {0, 0}, {10, 0}, {5, 0}, {15, 0}, {{5, 10, 0, 10, 0, 0}, {10, 10, 5, 10, 0, 0}}},
        {"overlap against", {0, 0}, {10, 0}, {15, 0}, {5, 0}, {{5, 10, 10, 10, 0, 0}, {10, 10, 5, 10, 0, 0}}},
        {"upright overlap", {3, 9}, {3, 0}, {3, 4}, {3, 5}, {{4, 9, 1, 1, 0, 0}, {5, 9, 0, 1, 0, 0}}},
        {"in line, end to end", {0, 0}, {3, 3}, {3, 3}, {4, 4}, {{3, 3, 0, 1, 0, 0}}},
        {"in line, apart", {0, 0}, {3, 3}, {4, 4}, {5, 5}, {}},
        {"a point on the first", {0, 0}, {4, 0}, {1, 0}, {1, 0}, {{1, 4, 0, 0, 0, 0}}},
        {"a point beside the first", {0, 0}, {4, 0}, {1, 1}, {1, 1}, {}},
        {"one point twice", {2, 3}, {2, 3}, {2, 3}, {2, 3}, {{0, 0, 0, 0, 0, 0}}},
        {"two points side by side", {2, 3}, {2, 3}, {4, 3}, {4, 3}, {}},
    };
    for (const auto& c : cases) {
        // Two segments share nothing, a point or a stretch, and a stretch is given by its two
        // ends, hence room for two results.
        iplintpvl found[2];
        ASSERT_EQ(iplintseg(&c.a0, &c.a1, 7, &c.b0, &c.b1, 9, found), int32_t(c.shared.size())) << c.what;
        for (std::size_t k = 0; k < c.shared.size(); ++k) {
            const Shared& s = c.shared[k];
            const iplpvl &a = found[k].a, &b = found[k].b;
            // The indices 7 and 9 must come back unchanged. The o field is 0 for a point or the
            // start of an overlap and 1 for the end of one, which is also the result's place in
            // the array.
            EXPECT_TRUE(a.i == 7 && a.num == s.an && a.den == s.ad && a.s == s.as && a.o == k) << c.what;
            EXPECT_TRUE(b.i == 9 && b.num == s.bn && b.den == s.bd && b.s == s.bs && b.o == k) << c.what;
        }
    }
}

TEST(PolylineIntersection, FindsEveryCommonPointOnceAndJoinsOverlaps)
{
    std::mt19937 random(11);
    int overlaps = 0;
    for (int i = 0; i < 100000; ++i) {
        const Polyline a = RandomRun(random), b = RandomRun(random);
        const std::vector<Interval> expected = CommonPoints(a, b);
        List list;
        Intersect(a, b, &list);
        int32_t k = 0;
        for (const Interval& t : expected) {
            const bool isOverlap = t.from < t.to;
            // Makes sure that one entry, or two for an overlap, is present before it is read.
            ASSERT_LT(k + isOverlap, list.n) << i;
            ASSERT_TRUE(PositionOf(list.v[k].a) == t.from && !list.v[k].a.o) << i;
            ASSERT_TRUE(SamePoint(a, list.v[k].a, b, list.v[k].b)) << i;
            if (isOverlap) {
                ++k, ++overlaps;
                ASSERT_TRUE(PositionOf(list.v[k].a) == t.to && list.v[k].a.o && list.v[k].b.o) << i;
                ASSERT_TRUE(SamePoint(a, list.v[k].a, b, list.v[k].b)) << i;
            }
            ++k;
        }
        // Entries beyond the expected ones would mean that a common point was reported twice or
        // invented.
        ASSERT_EQ(k, list.n) << i;
    }
    // Guards the test itself: without enough overlaps among the random runs, the branch for them
    // would prove little.
    EXPECT_GT(overlaps, 1000);
}

TEST(PolylineIntersection, CollectsSeveralRunsInOneList)
{
    const Polyline line{{0, 0}, {20, 0}};
    List list;
    // On this line the runs cover 5 to 10, cross at 12, cover 3 to 8, and touch at 1 and at 7. The
    // stretches join to 3 to 10, which swallows the touch at 7.
    const Polyline runs[] = {
        {{5, 0}, {10, 0}}, {{12, 4}, {12, -4}}, {{3, 0}, {8, 0}}, {{1, 1}, {1, 0}}, {{7, 0}, {7, 3}}};
    for (const Polyline& run : runs)
        Intersect(line, run, &list);
    const int64_t positions[] = {1, 3, 10, 12}; // the two overlaps are one
    ASSERT_EQ(list.n, 4);
    for (int k = 0; k < 4; ++k) {
        EXPECT_TRUE(PositionOf(list.v[k].a) == (Fraction{positions[k], 20})) << k;
        EXPECT_EQ(list.v[k].a.o, k == 2);
    }
}

TEST(PolylineIntersection, AListThatCannotGrowStaysAsItIs)
{
    const Polyline line{{0, 0}, {20, 0}};
    List list;
    const auto cross = [&](int32_t x) { Intersect(line, {{x, 1}, {x, -1}}, &list); };
    cross(9), cross(4);
    // Setting the limit to the current figure makes the next growth of the list fail.
    alloc1smax = alloc1s;
    // The refused overlap, 3 to 10, would have replaced both crossings already in the list, so a
    // half-finished merge would show below.
    const EngineFailure failure = catch1([&] { Intersect(line, {{3, 0}, {10, 0}}, &list); });
    // The limit is global, so it is lifted before any check can leave the test.
    alloc1smax = 0;
    EXPECT_EQ(failure.code, kEngineExhausted);
    ASSERT_EQ(list.n, 2);
    EXPECT_TRUE(PositionOf(list.v[0].a) == (Fraction{4, 20}));
    EXPECT_TRUE(PositionOf(list.v[1].a) == (Fraction{9, 20}));
}
