/*
 * Checks how the arcs that tie half-edges to stretches of curves are sorted, and how they yield a
 * direction and a point. The tests hang arcs on two bare half-edges without any map, each arc at a
 * position given as a segment index and a fraction of that segment. The fixture keeps the curves
 * and clears whatever arcs are still listed before it destroys them.
 */
#include "App/PlanarMap/Exact/Arc.h"

#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

class ArcTest : public testing::Test {
protected:
    ~ArcTest() override
    {
        // Arcs go before the curves they refer to. Each round removes the head of the list, which
        // ends when the half-edge has no arc left.
        for (ipmedg* x : {&e, &twin})
            while (x->a)
                ipmarcdes(x->a, x);
        for (ipmcrv* c : curves)
            ipmcrvdes(c);
        alloc1flush();
    }

    ipmcrv* Curve(const std::vector<iplpnt>& points)
    {
        curves.push_back(ipmcrviplcre(points.data(), int32_t(points.size()) - 1, 2, 1, IPMPNTMINCD, IPMPNTMAXCD));
        return curves.back();
    }

    ipmarc* Arc(ipmedg& on, ipmcrv* c, uint32_t d, int32_t i, int64_t num = 0, int64_t den = 1)
    {
        const iplpvl q{0, 0, uint16_t(i), num, den};
        return ipmarccre(&on, c, ipmnmlarctyp, 0, d, &q);
    }

    ipmedg e{}, twin{};
    std::vector<ipmcrv*> curves;
};

} // namespace

TEST_F(ArcTest, ListsArcsByCurveThenPositionThenDirection)
{
    // Both curves have the same points, so geometry can't decide between their arcs. The arcs are
    // also created in the reverse of the expected order, so a list that merely appended them would
    // fail.
    ipmcrv* a = Curve({{0, 0}, {10, 0}});
    ipmcrv* b = Curve({{0, 0}, {10, 0}});
    const ipmarc* order[] = {Arc(e, b, 1, 0), Arc(e, a, 1, 0, 1, 2), Arc(e, a, 1, 0), Arc(e, a, 0, 0)};
    const ipmarc* listed = e.a;
    for (const int i : {3, 2, 1, 0}) {
        EXPECT_EQ(listed, order[i]) << i;
        listed = listed->a;
    }
    EXPECT_EQ(ipmcrvarcs(a), 3);
    EXPECT_STREQ(catch1([&] { Arc(e, a, 1, 0); }).message, R"(("ipmarc::ipmarccocmp", 0))");
    // The refused duplicate may not be counted on the curve.
    EXPECT_EQ(ipmcrvarcs(a), 3);
}

TEST_F(ArcTest, TakesItsDirectionFromTheFirstSegmentThatLeaves)
{
    // The repeated point is dropped, so segment 0 runs from (0, 0) to (3, 4) and segment 1 on to
    // (3, 9). The fractions below are halves: 1 is the middle of a segment and 2 its end. The
    // slope is that of the whole segment, even from its middle.
    ipmcrv* c = Curve({{0, 0}, {0, 0}, {3, 4}, {3, 9}});
    const struct {
        const char* what;
        int32_t from;
        int64_t fromNum;
        uint32_t d;
        int32_t to;
        int64_t toNum;
        iplpnt slope;
    } cases[] = {
        {"from the start, where a point is repeated", 0, 0, 1, 1, 0, {3, 4}},
        {"back from the end", 1, 2, 0, 0, 0, {0, -5}},
        {"back from the middle of a segment", 0, 1, 0, 0, 0, {-3, -4}},
        {"on from the end of a segment", 0, 2, 1, 1, 1, {0, 5}},
    };
    for (const auto& k : cases) {
        ipmarc* a0 = Arc(e, c, k.d, k.from, k.fromNum, 2);
        ipmarc* a1 = Arc(twin, c, !k.d, k.to, k.toNum, 2);
        iplpnt s;
        ipmarcslp(a0, a1, &s);
        EXPECT_TRUE(iplpnteq(&s, &k.slope)) << k.what << ": " << s.x << ',' << s.y;
        ipmarcdes(a0, &e);
        ipmarcdes(a1, &twin);
    }
}

TEST_F(ArcTest, KnowsItsPointAndWhetherItIsAnEnd)
{
    ipmcrv* c = Curve({{0, 0}, {3, 0}, {3, 8}});
    const struct {
        const char* what;
        int32_t i;
        int64_t num;
        iplpnt p;
        bool atPoint, atEnd;
    } cases[] = {
        {"start", 0, 0, {0, 0}, true, true},
        {"half a unit rounds up", 0, 1, {2, 0}, false, false},
        {"corner, as the end of a segment", 0, 2, {3, 0}, true, false},
        {"corner, as the start of the next", 1, 0, {3, 0}, true, false},
        {"end", 1, 2, {3, 8}, true, true},
        {"end, as the start of a segment that is not there", 2, 0, {3, 8}, true, true},
    };
    for (const auto& k : cases) {
        ipmarc* a = Arc(e, c, 1, k.i, k.num, 2);
        iplpnt p;
        EXPECT_TRUE(iplpnteq(ipmarcpnt(a, &e, &p), &k.p)) << k.what << ": " << p.x << ',' << p.y;
        EXPECT_EQ(ipmarcpvlend(a, &e), k.atPoint) << k.what;
        EXPECT_EQ(ipmarcend(a, &e), k.atEnd) << k.what;
        ipmarcdes(a, &e);
    }
}
