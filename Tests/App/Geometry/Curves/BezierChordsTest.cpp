/*
 * Checks the walk that breaks a curve into chords, and the hit tests for points, segments and
 * curves. The walk hands each chord to a callback together with a user pointer, through which the
 * tests gather chords or count calls. A callback that returns true ends the walk, and the walk
 * returns true in turn.
 */
#include "App/Geometry/Curves/BezierChords.h"
#include "App/Geometry/Contour/HitNear.h"
#include "App/Geometry/Curves/Bezier2D.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

struct Chord {
    Point2D from, to;
    float t0, t1;
};

// Returns false to keep the walk going. The cast is unchecked, so user must point to a vector of
// Chord.
bool Collect(const Point2D& from, const Point2D& to, float t0, float t1, void* user)
{
    static_cast<std::vector<Chord>*>(user)->push_back({from, to, t0, t1});
    return false;
}

// Also expects false from the walk, which says that it ran to its end without being stopped.
std::vector<Chord> ChordsOf(const Bezier2D& curve, float tolerance)
{
    std::vector<Chord> chords;
    EXPECT_FALSE(WalkBezierChords(curve, tolerance, &chords, Collect));
    return chords;
}

const Bezier2D kArch({0, 0}, {0, 100}, {200, 100}, {200, 0});

} // namespace

TEST(BezierChords, StraightCurveIsOneChord)
{
    for (float tolerance : {1.0f, 0.25f}) {
        const std::vector<Chord> chords = ChordsOf({{0, 0}, {10, 10}, {20, 20}, {30, 30}}, tolerance);
        ASSERT_EQ(chords.size(), 1u);
        EXPECT_EQ(chords[0].to, Point2D(30, 30));
        EXPECT_EQ(chords[0].t1, 1);
    }
}

TEST(BezierChords, FollowTheCurveWithoutGaps)
{
    // Far from the origin floats are about 0.004 apart, so chord ends computed twice in different
    // ways could leave gaps there.
    for (const Point2D& place : {Point2D(), Point2D(50000, -40000)}) {
        const Bezier2D arch(kArch.p0 + place, kArch.p1 + place, kArch.p2 + place, kArch.p3 + place);
        for (float tolerance : {1.0f, 0.1f}) {
            const std::vector<Chord> chords = ChordsOf(arch, tolerance);
            ASSERT_GT(chords.size(), 4u);
            Point2D end = arch.p0;
            float t = 0;
            for (const Chord& chord : chords) {
                // Ends and parameters are compared exactly: each chord has to start with the very
                // values at which the last one ended.
                EXPECT_EQ(chord.from, end);
                EXPECT_EQ(chord.t0, t);
                end = chord.to;
                t = chord.t1;
                const Point2D middle = arch.PointAt((chord.t0 + chord.t1) / 2);
                // The middle of the piece in t is compared with the middle of its chord, which
                // also catches parameters that do not suit the points.
                EXPECT_LT((middle - Interpolate(chord.from, chord.to, 0.5)).Length(), 2 * tolerance);
            }
            EXPECT_EQ(end, arch.p3);
            EXPECT_EQ(t, 1);
        }
    }
    EXPECT_GT(ChordsOf(kArch, 0.1f).size(), ChordsOf(kArch, 1).size());
}

TEST(BezierChords, LeaveOutRefusedPiecesAndStopOnRequest)
{
    std::vector<Chord> chords;
    // The arch moves steadily to the right and reaches x = 100 at t = 0.5. Pieces that start in
    // the right half are refused, so the last chord must end exactly at 0.5.
    WalkBezierChords(kArch, 1, &chords, Collect, [](const Bezier2D& piece, void*) { return piece.p0.x >= 100; });
    ASSERT_FALSE(chords.empty());
    EXPECT_EQ(chords.back().t1, 0.5f);

    int calls = 0;
    // Without captures the lambda converts to a plain function pointer, so the count has to travel
    // through user.
    const auto stop = [](const Point2D&, const Point2D&, float, float, void* user) {
        return ++*static_cast<int*>(user) == 2;
    };
    EXPECT_TRUE(WalkBezierChords(kArch, 1, &calls, stop));
    EXPECT_EQ(calls, 2);
}

TEST(HitNear, FindsASegmentWithinThreePixels)
{
    // Distance 2 is a hit and 3 is not. Beyond the ends the parameter is held to 0 or 1. The point
    // (10, 90) is in the box of the slanted segment but about 57 away from it. In the last case x2
    // - x1 is 2³² - 1, which overflows a 32-bit int.
    const struct {
        const char* what;
        int px, py, x1, y1, x2, y2;
        bool hit;
        float parameter;
    } cases[] = {
        {"beside the middle", 50, 2, 0, 0, 100, 0, true, 0.5f},
        {"too far", 50, 3, 0, 0, 100, 0, false, 0},
        {"before the start", -2, 0, 0, 0, 100, 0, true, 0},
        {"behind the end", 102, 1, 0, 0, 100, 0, true, 1},
        {"a point, near", 2, 0, 0, 0, 0, 0, true, 0},
        {"a point, far", 4, 0, 0, 0, 0, 0, false, 0},
        {"in the box of a slanted one", 10, 90, 0, 0, 100, 100, false, 0},
        {"across the whole range", 5, 0, INT32_MIN, 0, INT32_MAX, 0, true, 0.5f},
    };
    for (const auto& c : cases) {
        float parameter = 0;
        EXPECT_EQ(HitSegmentNearParam(c.px, c.py, c.x1, c.y1, c.x2, c.y2, parameter), c.hit) << c.what;
        EXPECT_NEAR(parameter, c.parameter, 1e-6) << c.what;
    }
    // The reach of a point is taken along each axis and includes 3: (3, -3) is a hit though it is
    // more than 4 away in a straight line.
    EXPECT_TRUE(HitPointNear(3, -3, 0, 0));
    EXPECT_FALSE(HitPointNear(4, 0, 0, 0));
}

TEST(HitNear, FindsACurveAndWhereItWasHit)
{
    const Point2D onCurve = kArch.PointAt(0.3);
    // Dropping the fractions moves the point by less than a pixel on either axis, which stays
    // within reach.
    const int x = static_cast<int>(onCurve.x);
    const int y = static_cast<int>(onCurve.y);
    float parameter = 0;
    EXPECT_TRUE(HitCurveNear(x, y, kArch, parameter));
    EXPECT_NEAR(parameter, 0.3, 0.03);
    EXPECT_TRUE(HitBezierNear(x, y, kArch));
    // At x = 100 the curve is at its top, y = 75, so this point lies well below it.
    EXPECT_FALSE(HitCurveNear(100, 40, kArch, parameter));
    EXPECT_FALSE(HitBezierNear(100, 40, kArch));
}

TEST(HitNear, FindsACurveThatIsShownVeryLarge)
{
    const Bezier2D large(kArch.p0 * 40, kArch.p1 * 40, kArch.p2 * 40, kArch.p3 * 40);
    for (double t = 0.01; t < 1; t += 0.01) {
        // Normal is not of unit length, so it is divided by its own length to step 8 pixels aside.
        // That remains out of reach after the fractions are dropped.
        const Point2D on = large.PointAt(t), beside = on + large.Normal(t) * (8 / large.Normal(t).Length());
        EXPECT_TRUE(HitBezierNear(static_cast<int>(on.x), static_cast<int>(on.y), large)) << t;
        EXPECT_FALSE(HitBezierNear(static_cast<int>(beside.x), static_cast<int>(beside.y), large)) << t;
    }
}
