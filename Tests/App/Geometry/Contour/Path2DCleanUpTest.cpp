#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>
#include <numbers>

namespace {

constexpr char kShield[] = "0 0 m 8 0 L 8 4 4 8 4 9 C 3 8 0 4 0 0 c z";

} // namespace

TEST(Path2DReversed, RunsThroughTheSameAnchorsBackwards)
{
    TextContour contour(kShield);
    contour.segments[1]->flags |= kSegHandle1Shown | kSegNoStroke;
    contour.flags |= kPathStartHandleShown | kPathHasNoStroke;
    contour.startHandle = {1, 2};
    contour.endHandle = {3, 4};
    SetSelected(contour, "o-*=o-o");
    const Rect2D bounds = contour.GetBounds();

    const std::unique_ptr<Path2D> reversed(contour.Reversed());
    EXPECT_EQ(ToText(*reversed), "0 0 m 0 4 3 8 4 9 C 4 8 8 4 8 0 C 0 0 l z");
    EXPECT_EQ(GetSelected(*reversed), "o-o=*-o");
    EXPECT_EQ(reversed->segments[1]->flags & (kSegHandle1Shown | kSegHandle2Shown | kSegNoStroke),
              kSegHandle2Shown | kSegNoStroke);
    EXPECT_EQ(reversed->startHandle, Point2D(3, 4));
    EXPECT_EQ(reversed->endHandle, Point2D(1, 2));
    EXPECT_EQ(reversed->flags, kPathClosed | kPathBoundsValid | kPathHasNoStroke | kPathEndHandleShown);
    EXPECT_EQ(reversed->GetBounds(), bounds);

    contour.Reverse();
    EXPECT_EQ(ToText(contour), ToText(*reversed));
    EXPECT_EQ(contour.startHandle, Point2D(3, 4));
    EXPECT_EQ(contour.flags, reversed->flags);
    EXPECT_EQ(contour.segments[0]->owner, &contour);
    contour.Reverse();
    EXPECT_EQ(ToText(contour), kShield);
}

TEST(Path2DReversed, TheStartAndTheLastAnchorExchangeTheirCorners)
{
    TextContour contour("0 0 m 4 0 l 4 4 L");
    contour.Reverse();
    EXPECT_EQ(ToText(contour), "4 4 m 4 0 l 0 0 l");
    EXPECT_TRUE(contour.flags & kPathStartCorner);
    contour.Reverse();
    EXPECT_EQ(ToText(contour), "0 0 m 4 0 l 4 4 L");
    EXPECT_FALSE(contour.flags & kPathStartCorner);

    TextContour point("3 4 m");
    point.startHandle = {1, 0};
    point.Reverse();
    EXPECT_EQ(point.start, Point2D(3, 4));
    EXPECT_EQ(point.startHandle, Point2D(1, 0));
}

TEST(Path2DCleanUp, WithoutMemoryTheContourStaysAsItWas)
{
    const auto reverse = [](Path2D& contour) { contour.Reverse(); };
    const auto flatten = [](Path2D& contour) { contour.Flatten(8); };
    const auto split = [](Path2D& contour) { contour.SplitMonotonic(0); };
    const unsigned objects = CountGeometryObjects();
    for (void (*change)(Path2D&) : {+reverse, +flatten, +split}) {
        for (int successes = 0;; successes++) {
            TextContour contour(kShield);
            contour.endHandle = {1, 1};
            AllocationFault fault(successes);
            change(contour);
            if (!fault.Struck())
                break;
            EXPECT_EQ(ToText(contour), kShield);
            EXPECT_EQ(contour.endHandle, Point2D(1, 1));
        }
    }
    for (int successes = 0;; successes++) {
        const TextContour contour(kShield);
        AllocationFault fault(successes);
        const std::unique_ptr<Path2D> reversed(contour.Reversed());
        EXPECT_EQ(!reversed, fault.Struck());
        if (reversed)
            break;
    }
    EXPECT_EQ(CountGeometryObjects(), objects);
}

TEST(Path2DCleanUp, ReplacesCurvesByPieces)
{
    const auto flatten = [](Path2D& contour, int pieces) { contour.Flatten(pieces); };
    const auto split = [](Path2D& contour, int side) { contour.SplitMonotonic(side); };
    const struct {
        const char* what;
        void (*change)(Path2D&, int);
        int argument;
        const char *contour, *result;
    } cases[] = {
        {"two chords", flatten, 2, "0 0 m 4 0 L 4 8 12 8 12 0 C z", "0 0 m 4 0 L 8 6 l 12 0 L z"},
        {"an arch turns at its top", split, 0, "0 0 m 4 0 L 4 8 12 8 12 0 C z",
         "0 0 m 4 0 L 4 4 6 6 8 6 c 10 6 12 4 12 0 c z"},
        {"lines stay", split, 0, "0 0 m 4 0 L 8 8 l", "0 0 m 4 0 L 8 8 l"},
        {"a point stays", flatten, 8, "3 4 m", "3 4 m"},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        contour.startHandle = {1, 2};
        contour.GetBounds();
        c.change(contour, c.argument);
        EXPECT_EQ(ToText(contour), c.result) << c.what;
        EXPECT_EQ(contour.startHandle, Point2D(1, 2)) << c.what;
        for (const Segment2D* segment : contour.segments)
            EXPECT_EQ(segment->owner, &contour) << c.what;
    }
}

TEST(Path2DCleanUp, RemovesSegmentsShorterThanA450thOfTheDiagonal)
{
    const struct {
        const char *what, *contour, *result;
    } cases[] = {
        {"a short one", "0 0 m 270 0 l 270 0.9 l 270 360 l", "0 0 m 270 0 l 270 360 l"},
        {"one long enough", "0 0 m 270 0 l 270 1.1 l 270 360 l", "0 0 m 270 0 l 270 1.1 l 270 360 l"},
        {"two that are long together", "0 0 m 270 0 l 270 0.6 l 270 1.2 l 270 360 l",
         "0 0 m 270 0 l 270 1.2 l 270 360 l"},
        {"the last of a closed contour", "0 0 m 270 0 l 270 360 l 0 0.5 l 0 0 l z",
         "0 0.5 m 270 0 l 270 360 l 0 0.5 l z"},
        {"the last of an open one", "0 0 m 270 0 l 270 360 l 270 359.5 l", "0 0 m 270 0 l 270 360 l"},
        {"a gap closes", "0 0 m 270 0 l 270 360 l 0 0.5 l", "0 0.5 m 270 0 l 270 360 l 0 0.5 l"},
        {"a loop of one curve stays", "0 0 m 270 0 0 360 0 0 c z", "0 0 m 270 0 0 360 0 0 c z"},
        {"a small loop goes", "0 0 m 0.2 0 0 0.2 0 0 c 270 360 l", "0 0 m 270 360 l"},
        {"handles of no length are drawn out", "0 0 m 0 0 270 360 270 360 c", "0 0 m 13.5 18 256.5 342 270 360 c"},
        {"each towards the other", "0 0 m 0 0 100 200 270 360 c", "0 0 m 5 10 100 200 270 360 c"},
        {"a point", "3 4 m", "3 4 m"},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        EXPECT_EQ(ToText(contour.RemoveTinySegments()), c.result) << c.what;
        EXPECT_FALSE(contour.flags & kPathAnyBoundsValid) << c.what;
    }
}

TEST(Path2DCleanUp, ThinsOutADenseOutlineAndKeepsItsShape)
{
    constexpr int kPoints = 3000;
    Path2D circle(Point2D(100, 0));
    for (int i = 1; i <= kPoints; i++) {
        const double angle = 2 * std::numbers::pi * (i % kPoints) / kPoints;
        circle.AppendNew(new LineSegment2D(
            Point2D(static_cast<float>(100 * std::cos(angle)), static_cast<float>(100 * std::sin(angle)))));
    }
    const double area = circle.Area();
    circle.RemoveTinySegments();
    EXPECT_LT(circle.segments.Count(), 1005);
    EXPECT_NEAR(circle.Area(), area, area * 1e-4);
    EXPECT_EQ(circle.GetEndPoint(), circle.start);
}

TEST(Path2DCleanUp, MapsEveryPointOnce)
{
    TextContour contour("1 2 m 3 4 l 5 6 7 8 9 10 c");
    contour.GetBounds();
    float shift = 100;
    contour.MapPoints(&shift, [](void* context, const Point2D& from, Point2D& to) {
        to = {from.y, from.x + *static_cast<float*>(context)};
    });
    EXPECT_EQ(ToText(contour), "2 101 m 4 103 l 6 105 8 107 10 109 c");
    EXPECT_EQ(contour.GetBounds(), Rect2D(2, 101, 10, 109));
}
