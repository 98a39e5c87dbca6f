/*
 * Checks float and integer rectangles against results worked out by hand, and segment hits against
 * a second, independent method. ReallyMeets narrows the segment's parameter range to the
 * rectangle, and the grid test puts the same pairs of points to it and to SegmentHits. The other
 * tests cover borders, curves, transformations and the empty or saturated results of the integer
 * functions.
 */
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Matrix4.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

const Rect2D kRect(0, 0, 4, 2);

// Cuts the segment down to the rectangle side by side.
bool ReallyMeets(const Rect2D& rect, const Point2D& p, const Point2D& q)
{
    // The segment is p + t * (q - p); from and to bound the t that is still inside after the axes
    // handled so far.
    double from = 0;
    double to = 1;
    const double limits[2][2] = {{rect.x0, rect.x1}, {rect.y0, rect.y1}};
    for (int axis = 0; axis < 2; axis++) {
        const double start = p[axis];
        const double step = q[axis] - start;
        // The segment runs parallel to these limits and a division by step is impossible: it is
        // outside for every t, or this axis does not narrow the range.
        if (step == 0) {
            if (start < limits[axis][0] || start > limits[axis][1])
                return false;
            continue;
        }
        const double a = (limits[axis][0] - start) / step;
        const double b = (limits[axis][1] - start) / step;
        // A negative step reaches the upper limit first, hence min and max. From x = -1.2 to 5.3,
        // a is about 0.18 and b is 0.8, which leaves t from 0.18 to 0.8.
        from = std::max(from, std::min(a, b));
        to = std::min(to, std::max(a, b));
    }
    return from <= to;
}

} // namespace

TEST(Rect2D, BorderCountsAsInside)
{
    for (const Point2D& p : {Point2D(0, 0), Point2D(4, 2), Point2D(2, 0), Point2D(4, 1)}) {
        EXPECT_TRUE(kRect.Contains(p));
        EXPECT_EQ(kRect.OutCode(p), 4);
    }
    EXPECT_EQ(kRect.OutCode({-1, 3}), 0);
    EXPECT_EQ(kRect.OutCode({5, -1}), 8);
    EXPECT_TRUE(kRect.Intersects(Rect2D(4, 2, 5, 5)));
    EXPECT_FALSE(kRect.Overlaps(Rect2D(4, 2, 5, 5)));
}

TEST(Rect2D, KnowsWhichSegmentsMeetIt)
{
    // From and to every region around the rectangle, and off the grid so that no line runs through a corner.
    const float xs[] = {-3.1f, -1.2f, 0.7f, 2.9f, 5.3f, 9.2f};
    const float ys[] = {-2.3f, -0.9f, 0.4f, 1.7f, 2.6f, 5.8f};
    for (float x1 : xs)
        for (float y1 : ys)
            for (float x2 : xs)
                for (float y2 : ys) {
                    const Point2D p(x1, y1), q(x2, y2);
                    EXPECT_EQ(kRect.SegmentHits(p, q), ReallyMeets(kRect, p, q))
                        << p.x << ',' << p.y << " - " << q.x << ',' << q.y;
                }
}

TEST(Rect2D, ClipsALineRightEdgeBeforeLeft)
{
    Point2D first, second;
    // The two points only give the line: it is followed out to x = 4 and x = 0, though they span
    // just 1 to 2.
    EXPECT_TRUE(kRect.ClipSegment({1, 1}, {2, 1}, first, second));
    EXPECT_EQ(first, Point2D(4, 1));
    EXPECT_EQ(second, Point2D(0, 1));
    EXPECT_FALSE(kRect.ClipSegment({0, 3}, {1, 3}, first, second));
}

TEST(Rect2D, IsMetByACurveThatPassesThrough)
{
    EXPECT_TRUE(kRect.BezierHits({{-1, 1}, {1, 1.5f}, {3, 0.5f}, {5, 1}}));
    // The box of the control points overlaps the rectangle, but the curve is already near y = 3.25
    // when it reaches x = 0.
    EXPECT_FALSE(kRect.BezierHits({{-1, 1}, {-1, 5}, {5, 5}, {5, 1}})) << "passes above";
    EXPECT_FALSE(kRect.BezierHits({{6, 0}, {7, 0}, {8, 0}, {9, 0}}));

    const Bezier2D arch({0, 0}, {0, 100}, {200, 100}, {200, 0});
    for (double t = 0.01; t < 1; t += 0.01) {
        Rect2D speck(arch.PointAt(t));
        // Grows the point to a square 0.04 wide. The later shift by 0.1 exceeds its half diagonal
        // of about 0.028, so the square comes off the curve.
        speck.Inset(-0.02f, -0.02f);
        EXPECT_TRUE(speck.BezierHits(arch)) << t;
        speck.Offset(arch.Normal(t) * (0.1f / arch.Normal(t).Length()));
        EXPECT_FALSE(speck.BezierHits(arch)) << t;
    }
}

TEST(Rect2D, TransformsSplitsAndGrows)
{
    Rect2D rect = kRect;
    Matrix4 turn;
    // The corner (4, 2) goes to (-2, 4), which gives the new left and top.
    turn.RotateZ(90);
    rect.Transform(turn);
    EXPECT_NEAR(rect.x0, -2, 1e-6);
    EXPECT_NEAR(rect.y1, 4, 1e-6);

    Rect2D below, above;
    kRect.Split(1, 0.5f, below, above);
    EXPECT_EQ(below, Rect2D(0, 0, 4, 0.5f));
    EXPECT_EQ(above, Rect2D(0, 0.5f, 4, 2));

    rect = kRect;
    rect.InflateByFraction({0.5f, 0.25f});
    EXPECT_EQ(rect, Rect2D(-2, -0.5f, 6, 2.5f));
    EXPECT_EQ(Rect2D(Point2D(3, 1), Point2D(1, 4)), Rect2D(3, 1, 1, 4)) << "two points keep their order";
}

TEST(IntRect, TouchingOverlapsButHasNothingInCommon)
{
    const IntRect a{0, 0, 10, 10};
    const IntRect b{10, 0, 20, 10};
    IntRect common{1, 1, 1, 1};
    EXPECT_TRUE(IntRectOverlaps(a, b));
    // Sharing just x = 10 leaves no area, and the old value of common is replaced by the zero
    // rectangle.
    EXPECT_FALSE(IntRectIntersect(a, b, common));
    EXPECT_EQ(common, IntRect());
    EXPECT_TRUE(IntRectIntersect(a, {5, -5, 20, 5}, common));
    EXPECT_EQ(common, (IntRect{5, 0, 10, 5}));
    EXPECT_EQ(IntRectUnion(a, b), (IntRect{0, 0, 20, 10}));
}

TEST(IntRect, InsetStopsAtNothingAndOffsetAtTheRange)
{
    IntRect rect{0, 0, 10, 4};
    IntRectInset(rect, 2, 1);
    EXPECT_EQ(rect, (IntRect{2, 1, 8, 3}));
    // Taking 1 from both sides of a height of 2 leaves nothing, and the x range is then cleared
    // too.
    IntRectInset(rect, 0, 1);
    EXPECT_EQ(rect, IntRect());
    rect = {0, 0, INT32_MAX, 5};
    // The right edge stays at the limit while the left one moves, so the width shrinks by 10.
    IntRectOffset(rect, 10, 10);
    EXPECT_EQ(rect, (IntRect{10, 10, INT32_MAX, 15}));
}
