/*
 * Checks how polylines and cubics become runs of points, and how long those points stay available.
 * A curve is created with bounds for its coordinates, a run is acquired from it by segment range,
 * and each acquired run is released again with the same curve. Approximations of cubics share a
 * cache of limited size, which the fixture sets before each test and frees after the curves are
 * gone. Failures are caught and compared by code or message.
 */
#include "App/PlanarMap/Exact/Curve.h"

#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <gtest/gtest.h>

#include <functional>
#include <vector>

namespace {

ipmcrv* Polyline(const std::vector<iplpnt>& points)
{
    return ipmcrviplcre(points.data(), int32_t(points.size()) - 1, 2, 1, IPMPNTMINCD, IPMPNTMAXCD);
}

ipmcrv* Cubic(const std::vector<iplpnt>& b, int32_t flatness = 1)
{
    return ipmcrvbc3cre(b.data(), flatness, 2, 1, IPMPNTMINCD, IPMPNTMAXCD);
}

const std::vector<iplpnt> kArch = {{0, 0}, {0, 1000}, {1000, 1000}, {1000, 0}}; // depth 5
const std::vector<iplpnt> kPoint = {{0, 0}, {1, 0}, {0, 0}, {0, 0}};            // never leaves its pixel

class CurveTest : public testing::Test {
protected:
    CurveTest() { ipmcrvcchset(20480); }
    ~CurveTest() override
    {
        for (ipmcrv* c : curves)
            ipmcrvdes(c);
        ipmcrvfre();
        alloc1flush();
    }

    ipmcrv* Keep(ipmcrv* c)
    {
        curves.push_back(c);
        return c;
    }

    std::vector<ipmcrv*> curves;
};

// Gives an empty string when nothing failed, so a missing failure shows up as a plain mismatch.
std::string MessageOf(const std::function<void()>& body)
{
    const EngineFailure failure = catch1(body);
    return failure ? failure.message : "";
}

} // namespace

TEST_F(CurveTest, DropsRepeatedPoints)
{
    // Four points, one of them repeated, leave three points and two segments, so index 2 is the
    // last point.
    ipmcrv* c = Keep(Polyline({{0, 0}, {5, 5}, {5, 5}, {7, 1}}));
    EXPECT_EQ(ipmcrvlen(c), 2);
    EXPECT_EQ(ipmcrviplp(c)[2].x, 7);
    EXPECT_EQ(ipmcrvlen(Keep(Polyline({{3, 3}, {3, 3}, {3, 3}}))), 0);
}

TEST_F(CurveTest, ApproximatesCubicsInSteps)
{
    // Depth 5 gives 2^5 = 32 segments. The last case has 2048 = 2^11, one level more than a piece
    // may have, so it consists of two pieces of 1024 that meet in the middle.
    const struct {
        const char* what;
        std::vector<iplpnt> b;
        int32_t segments;
    } cases[] = {
        {"the depth's steps", kArch, 32},
        {"straight, without handles", {{0, 0}, {0, 0}, {10, 10}, {10, 10}}, 1},
        {"all in one point", {{4, 4}, {4, 4}, {4, 4}, {4, 4}}, 0},
        {"rounded to one point", kPoint, 0},
        {"cut into pieces of ten levels", {{0, 0}, {0, 4000000}, {4000000, 4000000}, {4000000, 0}}, 2048},
    };
    for (const auto& c : cases) {
        ipmcrv* curve = Keep(Cubic(c.b));
        ASSERT_EQ(ipmcrvlen(curve), c.segments) << c.what;
        if (c.segments == 0)
            continue;
        ipmmonipl run;
        ipmcrvacq(curve, ipmmoniplset(&run, nullptr, 0, c.segments));
        EXPECT_TRUE(iplpnteq(&run.p[0], &c.b[0]) && iplpnteq(&run.p[c.segments], &c.b[3])) << c.what;
        // The middle of a cubic, and no gap where its pieces meet.
        if (c.segments % 2 == 0) {
            // For the arch this is (0 + 3000 + 3000 + 0) / 8 = 750, give or take one for rounding.
            EXPECT_NEAR(run.p[c.segments / 2].y, (c.b[0].y + 3.0 * c.b[1].y + 3.0 * c.b[2].y + c.b[3].y) / 8, 1)
                << c.what;
        }
        // A cubic moves at most three times its longest control leg per unit of its parameter. For
        // the arch a step may thus be 3 * 1001 / 32 + 2 = 95 long, and a gap between pieces would
        // exceed such a limit.
        for (int32_t i = 0; i < c.segments; ++i)
            ASSERT_LE(iplpntdis(&run.p[i], &run.p[i + 1]), 3 * (c.b[3].x + 1) / c.segments + 2) << c.what << i;
        ipmcrvrel(curve, &run);
    }
}

TEST_F(CurveTest, RefusesMoreSegmentsThanItCanCount)
{
    const int32_t far = IPMPNTMAXCD;
    ipmcrv* c = Keep(Cubic({{-far, -far}, {far, far}, {-far, -far}, {far, far}}));
    // The depth can still be told, but 2^16 = 65536 segments are one more than the largest 16-bit
    // number, so asking for the length fails.
    EXPECT_EQ(ipmcrvbc3d(c), 16);
    EXPECT_EQ(catch1([&] { ipmcrvlen(c); }).code, kEngineCheck);
}

TEST_F(CurveTest, HandsOutMonotoneRuns)
{
    // x rises up to point 3 and then falls, while y rises throughout. An end beyond the four
    // segments, such as 100, is cut back to the next turn; an end within the curve is kept, even
    // if the run then passes the turn.
    ipmcrv* c = Keep(Polyline({{0, 0}, {2, 1}, {4, 3}, {6, 4}, {5, 7}}));
    const struct {
        const char* what;
        int32_t i, j, end;
    } cases[] = {
        {"up to the turn", 0, 100, 3},
        {"from the turn to the end", 3, 100, 4},
        {"what was asked for", 1, 4, 4},
        {"nothing at the end", 4, 100, 0},
    };
    for (const auto& asked : cases) {
        ipmmonipl run;
        ipmcrvacq(c, ipmmoniplset(&run, nullptr, asked.i, asked.j));
        EXPECT_EQ(run.j, asked.end) << asked.what;
        ipmcrvrel(c, &run);
    }
    // The loop has released all it acquired, so one more release must be refused.
    ipmmonipl run;
    ipmmoniplset(&run, nullptr, 0, 1);
    EXPECT_EQ(MessageOf([&] { ipmcrvrel(c, &run); }), R"(("ipmcrvrel", c && p && c->l > 0))");
}

TEST_F(CurveTest, ChecksWhatItIsGiven)
{
    // Only the last point is out of bounds, by one unit, so the check has to reach the end of the
    // array.
    const iplpnt p[4] = {{0, 0}, {1, 0}, {1, 1}, {IPMPNTMAXCD + 1, 0}};
    const std::string bound =
        R"(("ipmcrv::ipmcrvbnd", min <= p[i].x && p[i].x <= max && min <= p[i].y && p[i].y <= max))";
    EXPECT_EQ(MessageOf([&] { ipmcrviplcre(p, 3, 2, 1, IPMPNTMINCD, IPMPNTMAXCD); }), bound);
    EXPECT_EQ(MessageOf([&] { ipmcrvbc3cre(p, 1, 2, 1, IPMPNTMINCD, IPMPNTMAXCD); }), bound);
    EXPECT_EQ(catch1([&] { ipmcrviplcre(p, 0, 2, 1, IPMPNTMINCD, IPMPNTMAXCD); }).code, kEngineCheck);
    EXPECT_EQ(catch1([&] { ipmcrvbc3cre(p, 0, 2, 1, IPMPNTMINCD, IPMPNTMAXCD); }).code, kEngineCheck);
}

// 3276 points may be held, a hundred cubics of 33 points are more.
TEST_F(CurveTest, BoundsWhatIsHeldButNotWhatIsCached)
{
    std::vector<ipmmonipl> held;
    EngineFailure failure;
    for (int i = 0; i < 101 && !failure; ++i) {
        ipmcrv* c = Keep(Cubic(kArch));
        ipmmonipl run;
        // Room is checked before an approximation is added: after 99 cubics 99 * 33 = 3267 points
        // are held, still below 3276, so the hundredth goes in. That makes 3300, and the next one
        // fails.
        failure = catch1([&] { ipmcrvacq(c, ipmmoniplset(&run, nullptr, 0, 1)); });
        if (!failure)
            held.push_back(run);
    }
    EXPECT_EQ(held.size(), 100u);
    EXPECT_STREQ(failure.message, R"(("ipmcrv::ipmcrvbc3cchins", ipmcrvbc3cchsiz < ipmcrvbc3cchmax))");
    // Curves and runs were stored in the same order, so equal indices belong together.
    for (std::size_t i = 0; i < held.size(); ++i)
        ipmcrvrel(curves[i], &held[i]);
    // This is the curve that was refused. With the others released, their approximations may give
    // way to its own.
    EXPECT_EQ(ipmcrvlen(curves.back()), 32);
}

TEST_F(CurveTest, KeepsADestroyedCubicUntilItsApproximationGoes)
{
    // Not handed to Keep, because the test destroys the curve itself and the fixture would do so
    // again.
    ipmcrv* c = Cubic(kArch);
    ipmmonipl run;
    ipmcrvacq(c, ipmmoniplset(&run, nullptr, 0, 32));
    ipmcrvdes(c);
    // The run is still held, so its points must outlive the curve.
    EXPECT_EQ(run.p[32].x, 1000);
    ipmcrvfre();
}
