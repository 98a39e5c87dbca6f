/*
 * Tests positions on a polyline, each a segment index plus a fraction num / den of that segment.
 * They are ordered, classified as start, end or inside, and turned into rounded points. Tables
 * hold the cases, many with numerators near 2^61, where plain 64-bit products would overflow.
 */
#include "App/PlanarMap/Exact/ParameterValue.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <gtest/gtest.h>

namespace {

iplpvl At(uint16_t i, int64_t num, int64_t den)
{
    return {0, 0, i, num, den};
}

constexpr int64_t kHuge = int64_t(1) << 61;

} // namespace

TEST(ParameterValue, ComparesPositionsExactly)
{
    // The end of segment 3 equals the start of segment 4, so comparing indices alone is not
    // enough. The pair near 2^61 has cross products that differ by just 1, and a fraction of 0/0
    // counts as a start.
    const struct {
        const char* what;
        iplpvl q0, q1;
        int32_t order;
    } cases[] = {
        {"the end of a segment is the start of the next", At(3, 1, 1), At(4, 0, 1), 0},
        {"inside before the next start", At(3, 1, 2), At(4, 0, 1), -1},
        {"inside behind the previous end", At(3, 1, 2), At(2, 1, 1), 1},
        {"an end before the inside of the next", At(3, 1, 1), At(4, 1, 9), -1},
        {"equal fractions", At(5, 1, 3), At(5, 2, 6), 0},
        {"different fractions", At(5, 1, 3), At(5, 1, 2), -1},
        {"two starts with different denominators", At(5, 0, 3), At(5, 0, 8), 0},
        {"two ends with different denominators", At(5, 3, 3), At(5, 8, 8), 0},
        {"start and end of one segment", At(5, 0, 3), At(5, 8, 8), -1},
        {"far apart", At(5, 0, 1), At(7, 0, 1), -1},
        {"one part in 2^61 apart", At(5, kHuge - 2, kHuge - 1), At(5, kHuge - 1, kHuge), -1},
        {"a repeated point", At(5, 0, 0), At(5, 1, 7), -1},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(iplpvlcmp(&c.q0, &c.q1), c.order) << c.what;
        // Swapping the operands must negate the result, or sorting by this comparison would be
        // inconsistent.
        EXPECT_EQ(iplpvlcmp(&c.q1, &c.q0), -c.order) << c.what;
    }
}

TEST(ParameterValue, KnowsThePointsAroundIt)
{
    // Type 0 is a start, 1 an end and 2 a place inside. For an end such as 4/4 on segment 2, floor
    // and ceiling are both point 3.
    const struct {
        iplpvl q;
        int32_t type, floor, ceiling;
    } cases[] = {{At(2, 0, 1), 0, 2, 2}, {At(2, 1, 2), 2, 2, 3}, {At(2, 4, 4), 1, 3, 3}};
    for (const auto& c : cases) {
        EXPECT_EQ(iplpvltyp(&c.q), c.type);
        EXPECT_EQ(iplpvlflr(&c.q), c.floor);
        EXPECT_EQ(iplpvlcel(&c.q), c.ceiling);
    }
    iplpvl q;
    EXPECT_EQ(iplpvltyp(iplpvlset(&q, 7, 1)), 1);
    // An end keeps its own segment index and is not rewritten as the start of segment 8.
    EXPECT_EQ(q.i, 7);
    EXPECT_STREQ(catch1([&] { iplpvlset(&q, 7, 2); }).message, "(\"iplpvlset\", 0 <= t && t <= 1)");
}

TEST(ParameterValue, RoundsToTheNearestPointHalvesUpward)
{
    // Halves go toward positive infinity: 1.5 becomes 2 and -1.5 becomes -1. With k set, one chord
    // is divided into k equal parts, so At(3, 1, 2) with k = 4 is 3.5 / 4 of 800, which is 700.
    const struct {
        iplpvl q;
        iplpnt a, b;
        int32_t k; // 0: the plain fraction
        iplpnt point;
    } cases[] = {
        {At(0, 1, 2), {0, 0}, {3, -3}, 0, {2, -1}},
        {At(9, 1, 3), {10, 10}, {20, 0}, 0, {13, 7}},
        {At(0, kHuge / 2, kHuge), {-536870911, 0}, {536870911, 1}, 0, {0, 1}},
        {At(0, kHuge - 1, kHuge), {-536870911, 0}, {536870911, 9}, 0, {536870911, 9}},
        {At(3, 1, 2), {0, 0}, {800, -800}, 4, {700, -700}},
        {At(3, 5, 5), {1, 2}, {7, 8}, 4, {7, 8}},
        {At(0, 0, 5), {1, 2}, {7, 8}, 4, {1, 2}},
        {At(32767, kHuge / 4, kHuge), {-536870911, 536870911}, {536870911, -536870911}, 65536, {-12288, 12288}},
    };
    for (const auto& c : cases) {
        iplpnt point;
        if (c.k)
            iplpvlpnt1(&c.q, &c.a, &c.b, c.k, &point);
        else
            iplpvlpnt(&c.q, &c.a, &c.b, &point);
        EXPECT_TRUE(iplpnteq(&point, &c.point)) << point.x << ", " << point.y;
    }
    // With four parts the valid indices are 0 to 3, so index 4 must be refused.
    const iplpvl beyond = At(4, 1, 2);
    iplpnt p{0, 0};
    EXPECT_EQ(catch1([&] { iplpvlpnt1(&beyond, &p, &p, 4, &p); }).code, kEngineCheck);
}
