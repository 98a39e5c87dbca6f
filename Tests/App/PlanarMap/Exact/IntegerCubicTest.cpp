/*
 * Checks integer cubic curves by comparing them with a slower reference that evaluates the
 * Bernstein form in 128-bit arithmetic. Random cubics from a fixed seed feed two of the tests: one
 * compares stepped points with the reference, the other takes a depth for a tolerance and measures
 * how far the curve leaves its chords. The remaining tests use small tables of curves whose depths
 * and pieces can be worked out by hand.
 */
#include "App/PlanarMap/Exact/IntegerCubic.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <vector>

namespace {

using Cubic = std::vector<iplpnt>;

Cubic RandomCubic(std::mt19937& random, int32_t size)
{
    // The remainder is taken unsigned and shifted down afterwards, so both borders can occur: size
    // 100 gives 0 to 200, then -100 to 100.
    const auto coordinate = [&] { return int32_t(random() % (2 * uint32_t(size) + 1)) - size; };
    Cubic cubic(4);
    for (iplpnt& p : cubic)
        p = {coordinate(), coordinate()};
    return cubic;
}

// The point at step / 2^k, rounded, from the Bernstein form.
int32_t Evaluate(int64_t c0, int64_t c1, int64_t c2, int64_t c3, int64_t step, int32_t k)
{
    // The two weights add up to 2^k, which makes the sum of the four products 2^(3k) times the
    // coordinate.
    const __int128 t = step, u = (int64_t(1) << k) - step;
    const __int128 scaled = c0 * u * u * u + 3 * c1 * u * u * t + 3 * c2 * u * t * t + c3 * t * t * t;
    const __int128 whole = __int128(1) << (3 * k);
    // Adding half a unit before the shift rounds halves upward, for negative values too. With 0,
    // 0, 800, 800 at step 1 and k = 1, scaled is 3200 and whole is 8, so 6408 >> 4 gives 400.
    return static_cast<int32_t>((2 * scaled + whole) >> (3 * k + 1));
}

void ExpectEqual(const Cubic& a, const Cubic& b, const char* what)
{
    for (int i = 0; i < 4; ++i)
        EXPECT_TRUE(iplpnteq(&a[i], &b[i])) << what << ": point " << i << " is " << a[i].x << ", " << a[i].y;
}

} // namespace

TEST(IntegerCubic, StepsRunExactlyAlongTheCurve)
{
    std::mt19937 random(4);
    for (int i = 0; i < 500; ++i) {
        // A curve cut into 2^k steps has 2^k + 1 points, both ends included.
        const int32_t k = i % (IPLBC3DEPTH1 + 1), n = (1 << k) + 1;
        const Cubic c = RandomCubic(random, i % 2 ? IPLPNTMAXCD : 100);
        iplbc3fd state;
        std::vector<iplpnt> points(n);
        // The points are fetched in two calls, so the state has to carry the position on from the
        // first to the second. For k = 3 that is 4 points, then 5.
        iplbc3pnts(iplbc3set(&state, k, c.data()), n / 2, points.data());
        iplbc3pnts(&state, n - n / 2, points.data() + n / 2);
        for (int32_t step = 0; step < n; ++step) {
            ASSERT_EQ(points[step].x, Evaluate(c[0].x, c[1].x, c[2].x, c[3].x, step, k)) << k << ' ' << step;
            ASSERT_EQ(points[step].y, Evaluate(c[0].y, c[1].y, c[2].y, c[3].y, step, k)) << k << ' ' << step;
        }
    }
    iplbc3fd state;
    const Cubic c(4);
    EXPECT_STREQ(catch1([&] { iplbc3set(&state, 11, c.data()); }).message,
                 "(\"iplbc3set\", 0 <= k && k <= IPLBC3DEPTH1)");
}

TEST(IntegerCubic, DepthFollowsTheBend)
{
    const int32_t far = IPLPNTMAXCD;
    // A depth k stands for 2^k chords, so the arch needs 32 of them at a tolerance of 1. The
    // second case has unevenly spaced control points but still runs along a line, and needs no
    // split.
    const struct {
        const char* what;
        Cubic cubic;
        int32_t eps, depth;
    } cases[] = {
        {"evenly spaced on a line", {{0, 0}, {3, 1}, {6, 2}, {9, 3}}, 1, 0},
        {"handles on the ends", {{0, 0}, {0, 0}, {10, 10}, {10, 10}}, 1, 0},
        {"an arch", {{0, 0}, {0, 1000}, {1000, 1000}, {1000, 0}}, 1, 5},
        {"a coarse arch", {{0, 0}, {0, 1000}, {1000, 1000}, {1000, 0}}, 1000, 0},
        {"the deepest", {{far, far}, {-far, -far}, {far, far}, {-far, -far}}, 1, 16},
        {"the deepest at a coarse tolerance", {{far, far}, {-far, -far}, {far, far}, {-far, -far}}, far, 2},
    };
    for (const auto& c : cases)
        EXPECT_EQ(iplbc3dph(c.cubic.data(), c.eps), c.depth) << c.what;
    EXPECT_EQ(catch1([&] { iplbc3dph(cases[0].cubic.data(), 0); }).code, kEngineCheck);
}

TEST(IntegerCubic, ChordsStayWithinTheTolerance)
{
    std::mt19937 random(5);
    for (int i = 0; i < 300; ++i) {
        const Cubic c = RandomCubic(random, 20000);
        const int32_t eps = 1 + random() % 300, k = iplbc3dph(c.data(), eps);
        // Halfway between two steps the curve is farthest from their chord.
        for (int32_t step = 0; step < 1 << k; ++step) {
            const auto away = [&](int64_t c0, int64_t c1, int64_t c2, int64_t c3) {
                // At depth k + 1 the chord's ends are the even steps and its middle is the odd
                // step between them.
                const int32_t from = Evaluate(c0, c1, c2, c3, 2 * step, k + 1);
                const int32_t to = Evaluate(c0, c1, c2, c3, 2 * step + 2, k + 1);
                return std::abs((from + to) / 2.0 - Evaluate(c0, c1, c2, c3, 2 * step + 1, k + 1));
            };
            // The extra 1 covers rounding: the mean of the two ends can be off by a half, and so
            // can the middle point.
            ASSERT_LE(away(c[0].x, c[1].x, c[2].x, c[3].x), eps + 1) << k;
            ASSERT_LE(away(c[0].y, c[1].y, c[2].y, c[3].y), eps + 1) << k;
        }
    }
}

TEST(IntegerCubic, CutsOutPiecesEitherWay)
{
    const Cubic c{{0, 0}, {0, 800}, {800, 800}, {800, 0}};
    const Cubic reversed(c.rbegin(), c.rend());
    // A position means (i + num / 4) / 8 of the curve, because the depth passed is 3. Thus (3, 4)
    // and (4, 0) both name the middle, once as an end and once as a start.
    const auto piece = [&](uint16_t i0, int64_t num0, uint16_t i1, int64_t num1) {
        const iplpvl q0{0, 0, i0, num0, 4}, q1{0, 0, i1, num1, 4};
        Cubic out(4);
        iplbc3sub(c.data(), 3, &q0, &q1, out.data());
        return out;
    };
    ExpectEqual(piece(0, 0, 7, 4), c, "the whole");
    ExpectEqual(piece(7, 4, 0, 0), reversed, "the whole backwards");
    ExpectEqual(piece(0, 0, 4, 0), {{0, 0}, {0, 400}, {200, 600}, {400, 600}}, "the first half");
    ExpectEqual(piece(3, 4, 0, 0), {{400, 600}, {200, 600}, {0, 400}, {0, 0}}, "the first half backwards");
    ExpectEqual(piece(4, 0, 6, 0), {{400, 600}, {500, 600}, {600, 550}, {675, 450}}, "the third quarter");

    Cubic out(4), left(4), right(4);
    iplbc3rep1(c.data(), 0, 1, 1, 1, out.data());
    ExpectEqual(out, c, "all of the parameters");
    // The bounds are the fractions 2/4 and 9/12, which are the same half and three quarters as in
    // the piece compared below.
    iplbc3rep1(c.data(), 2, 4, 9, 12, out.data());
    ExpectEqual(out, piece(4, 0, 6, 0), "between two parameters");
    EXPECT_EQ(catch1([&] { iplbc3rep1(c.data(), 2, 1, 1, 1, out.data()); }).code, kEngineCheck);

    const Cubic line{{0, 0}, {1, 0}, {2, 0}, {3, 0}};
    // Rounding up at each averaging stage adds up: 0 1 2 3 becomes 1 2 3, then 2 3, then 3,
    // although the exact middle is 1.5.
    iplbc3hlv(line.data(), left.data(), right.data());
    ExpectEqual(left, line, "left half, rounded upward");
    ExpectEqual(right, {{3, 0}, {3, 0}, {3, 0}, {3, 0}}, "right half, rounded upward");
}
