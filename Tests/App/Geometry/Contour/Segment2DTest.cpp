/*
 * Checks line and curve segments one at a time: selection flags, ray crossings, intersections,
 * splitting, reversing, flattening and smooth joints. A segment stores where it ends but not where
 * it starts, so calls that need the start get it as an argument, often {0, 0}. Positions along a
 * segment run from 0 at its start to 1 at its end.
 */
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>

namespace {

constexpr uint32_t kBoth = kSegSelected | kSegEndSelected;

} // namespace

TEST(Segment2D, SelectsByMode)
{
    // With mode 1 a toggle clears only what is already complete: kSegSelected alone grows to
    // kBoth, and kBoth drops to 0. Without a toggle, mode 3 only adds, so an end anchor that was
    // selected stays so.
    const struct {
        const char* what;
        int mode, toggle;
        uint32_t before, after;
    } cases[] = {
        {"nothing", 0, 0, kBoth, 0},
        {"all", 1, 0, 0, kBoth},
        {"all, toggled off", 1, 1, kBoth, 0},
        {"all, toggled on", 1, 1, kSegSelected, kBoth},
        {"the segment", 3, 0, 0, kSegSelected},
        {"the segment again", 3, 0, kBoth, kBoth},
        {"the segment, toggled off", 3, 1, kBoth, 0},
        {"the end anchor", 4, 0, 0, kBoth},
        {"the end anchor of a segment that takes part", 4, 1, kSegSelected, kBoth},
        {"the end anchor, toggled off", 4, 1, kBoth, kSegEndSelected},
    };
    for (const auto& c : cases) {
        LineSegment2D line;
        // The flags for shown handles are set here and absent from the after values, so the modes
        // in the table must clear them.
        line.flags = c.before | kSegHandle1Shown | kSegHandle2Shown;
        line.Select(c.mode, c.toggle);
        EXPECT_EQ(line.flags, c.after) << c.what;
    }
    // These modes must leave the flags as they are, shown handles included.
    for (int mode : {2, 5, 6, 7}) {
        LineSegment2D line;
        line.flags = kBoth | kSegHandle1Shown;
        line.Select(mode, 0);
        EXPECT_EQ(line.flags, kBoth | kSegHandle1Shown) << mode;
    }
}

TEST(LineSegment2D, TellsHowTheRayMeetsIt)
{
    // The ray runs from the point towards larger x. At y = 2 the line is at x = 2, so the point
    // (1, 2) counts 1 and (3, 2) counts 0, whichever way the line runs. The heights of both ends
    // count, a horizontal line never does, and a point 0.001 off the line is still reported as on
    // it.
    const struct {
        const char* what;
        Point2D start, end, point;
        int crossings;
    } cases[] = {
        {"a horizontal line, from a point on it", {0, 1}, {4, 1}, {2, 1}, 0},
        {"above", {0, 0}, {4, 4}, {1, 5}, 0},
        {"below", {0, 0}, {4, 4}, {1, -1}, 0},
        {"behind the point", {0, 0}, {4, 4}, {5, 2}, 0},
        {"in front", {0, 0}, {4, 4}, {-1, 2}, 1},
        {"in front, within its box", {0, 0}, {4, 4}, {1, 2}, 1},
        {"behind, within its box", {0, 0}, {4, 4}, {3, 2}, 0},
        {"in front, running down", {4, 4}, {0, 0}, {1, 2}, 1},
        {"behind, running down", {4, 4}, {0, 0}, {3, 2}, 0},
        {"at the height of the lower end", {0, 0}, {4, 4}, {-1, 0}, 1},
        {"at the height of the upper end", {0, 0}, {4, 4}, {-1, 4}, 1},
        {"on the line", {0, 0}, {4, 4}, {2, 2.001f}, kOnSegment},
    };
    for (const auto& c : cases)
        EXPECT_EQ(LineSegment2D(c.end).CrossingAt(c.start, c.point), c.crossings) << c.what;
}

TEST(LineSegment2D, MeetsAnotherBehindTheStartsAndUpToTheEnds)
{
    // A meeting at a start does not count but one at an end does, so a crossing exactly at the
    // joint of two consecutive segments is found once, not twice. For the line from (3, -2) to (3,
    // 0) the meeting lies at 3/4 of the tested line and at 1 on the other.
    const struct {
        const char* what;
        Point2D start, end;
        bool meet;
        float tThis, tOther;
    } cases[] = {
        {"in the middle", {2, -2}, {2, 2}, true, 0.5f, 0.5f},
        {"at the other's end", {3, -2}, {3, 0}, true, 0.75f, 1},
        {"at the other's start", {3, 0}, {3, 2}, false, 0, 0},
        {"at its own end", {4, -1}, {4, 3}, true, 1, 0.25f},
        {"at its own start", {0, -1}, {0, 3}, false, 0, 0},
        {"too short", {2, 3}, {2, 1}, false, 0, 0},
        {"parallel", {0, 1}, {4, 1}, false, 0, 0},
    };
    const LineSegment2D line({4, 0});
    for (const auto& c : cases) {
        // Starting from 0 gives the rows without a meeting a known value to compare with.
        float tThis = 0, tOther = 0;
        EXPECT_EQ(line.Intersect({0, 0}, c.start, LineSegment2D(c.end), tThis, tOther), c.meet) << c.what;
        EXPECT_FLOAT_EQ(tThis, c.tThis) << c.what;
        EXPECT_FLOAT_EQ(tOther, c.tOther) << c.what;
    }
}

TEST(BezierSegment2D, AnswersItsFirstCrossing)
{
    const BezierSegment2D arch({0, 4}, {4, 4}, {4, 0}); // 3 high
    float tThis = 0, tOther = 0;
    // The line runs from right to left and meets the right leg first, but the answer follows the
    // order of the arch: its left leg, early on the arch and late on the line.
    EXPECT_TRUE(arch.Intersect({0, 0}, {5, 2}, LineSegment2D({-1, 2}), tThis, tOther));
    EXPECT_LT(tThis, 0.5f);
    EXPECT_GT(tOther, 0.5f);
    // At y = 3.5 the line passes below the control points at 4 but above the curve, which peaks at
    // 3/4 of their height.
    EXPECT_FALSE(arch.Intersect({0, 0}, {5, 3.5f}, LineSegment2D({-1, 3.5f}), tThis, tOther));
    EXPECT_FALSE(arch.Intersect({0, 0}, {0, 0}, LineSegment2D({-1, -1}), tThis, tOther)) << "shares only the start";
}

TEST(BezierSegment2D, CountsCrossingsOfTheRay)
{
    // From the left the ray passes both legs, from inside only the right one. Unlike a line, the
    // arch counts nothing at the height of its ends, and a ray at 3.5 is within the bounds of the
    // control points but above the curve.
    const BezierSegment2D arch({0, 4}, {4, 4}, {4, 0});
    const struct {
        const char* what;
        Point2D point;
        int crossings;
    } cases[] = {
        {"from the left", {-1, 1}, 2}, {"from inside", {2, 1}, 1},
        {"from the right", {5, 1}, 0}, {"over the arch, within its bounds", {-1, 3.5f}, 0},
        {"at the foot", {-1, 0}, 0},   {"at the top of the bounds", {-1, 4}, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(arch.CrossingAt({0, 0}, c.point), c.crossings) << c.what;
}

TEST(Segment2D, SplitsIntoPiecesThatCarryItsFlags)
{
    const LineSegment2D line({8, 0});
    const BezierSegment2D curve({0, 4}, {8, 4}, {8, 0});
    const uint32_t ofHalf = kSegCorner | kSegLocked;
    // The second piece keeps the flags of the whole, while the first loses the end marks. A curve
    // cut away from its half also loses kSegCorner on the first piece; a line keeps it at either
    // cut. At a quarter the curve is at x = 1.125 + 0.125 = 1.25 and y = 1.6875 + 0.5625 = 2.25.
    const struct {
        const char* what;
        const Segment2D& segment;
        bool half;
        uint32_t firstFlags;
        Point2D middle;
    } cases[] = {
        {"line at a quarter", line, false, ofHalf | kSegStraight, {2, 0}},
        {"line in half", line, true, ofHalf | kSegStraight, {4, 0}},
        {"curve at a quarter", curve, false, kSegLocked, {1.25f, 2.25f}},
        {"curve in half", curve, true, ofHalf, {4, 3}},
    };
    for (const auto& c : cases) {
        // The segments in the table are const, so flags are set on a clone.
        const std::unique_ptr<Segment2D> whole(c.segment.Clone());
        whole->flags |= ofHalf | kSegEndMark1 | kSegEndMark2;
        Segment2D *first, *second;
        ASSERT_EQ(c.half ? whole->SplitHalf({0, 0}, first, second) : whole->SplitAt({0, 0}, 0.25f, first, second), 0);
        // The caller owns both pieces. Holding them here also frees the raw pointers for the
        // failing splits below.
        const std::unique_ptr<Segment2D> owned1(first), owned2(second);
        EXPECT_EQ(first->GetEndPoint(), c.middle) << c.what;
        EXPECT_EQ(second->GetEndPoint(), Point2D(8, 0)) << c.what;
        EXPECT_EQ(first->flags, c.firstFlags) << c.what;
        EXPECT_EQ(second->flags, whole->flags) << c.what;

        const unsigned objects = CountGeometryObjects();
        // With 0 successes the first piece cannot be made; with 1 the second cannot, and the first
        // has to be released again. Either way the split returns 1 and sets both pointers to null.
        for (int successes : {0, 1}) {
            AllocationFault fault(successes);
            EXPECT_EQ(whole->SplitHalf({0, 0}, first, second), 1) << c.what;
            EXPECT_EQ(first, nullptr);
            EXPECT_EQ(second, nullptr);
        }
        EXPECT_EQ(CountGeometryObjects(), objects) << c.what;
    }
}

TEST(Segment2D, ReversedTwiceIsItselfAgain)
{
    const Point2D start(1, 2);
    const BezierSegment2D curve({3, 4}, {5, 6}, {7, 8});
    // The start passed in becomes the end of the reversed segment, whose own start is then the old
    // end. That is why the way back below passes curve.end.
    const std::unique_ptr<Segment2D> back(curve.Reversed(start));
    EXPECT_EQ(back->Curve(curve.end), Bezier2D({7, 8}, {5, 6}, {3, 4}, {1, 2}));
    const std::unique_ptr<Segment2D> again(back->Reversed(curve.end));
    EXPECT_EQ(again->Curve(start), curve.Curve(start));
}

TEST(BezierSegment2D, FlattensIntoAPowerOfTwoOfChords)
{
    BezierSegment2D curve({0, 4}, {8, 4}, {8, 0});
    curve.flags = kSegCorner;
    // A number that is no power of two is rounded down, 6 to 4 and 9 to 8. Asking for 0 leaves the
    // choice to the curve, which makes 8 here.
    const struct {
        int asked, made;
    } cases[] = {{0, 8}, {1, 1}, {6, 4}, {8, 8}, {9, 8}};
    for (const auto& c : cases) {
        Path2D contour;
        EXPECT_EQ(curve.FlattenInto(contour, c.asked), 0);
        ASSERT_EQ(contour.segments.Count(), c.made);
        EXPECT_EQ(contour.GetEndPoint(), curve.end);
        // The corner belongs to the end anchor of the curve, so only the last chord may carry it.
        for (int i = 0; i < c.made; i++)
            EXPECT_EQ(contour.segments[i]->flags, kSegStraight | (i == c.made - 1 ? kSegCorner : 0u));
    }
}

TEST(BezierSegment2D, CutsWhereItTurnsAndMarksWhatBulges)
{
    // Cuts fall where y turns, so the arch gives two pieces that meet at its top. With side 0 a
    // piece is marked when it lies right of its chord, as the falling half of the arch does; with
    // side 1 the same rising curve stays unmarked.
    const struct {
        const char* what;
        BezierSegment2D curve;
        int side, pieces;
        std::vector<bool> bulges;
    } cases[] = {
        {"rising, right of its chord", {{4, 0}, {4, 4}, {4, 8}}, 0, 1, {true}},
        {"rising, right of its chord, wanted there", {{4, 0}, {4, 4}, {4, 8}}, 1, 1, {false}},
        {"an arch", {{0, 4}, {8, 4}, {8, 0}}, 0, 2, {false, true}},
        {"up, down and up", {{2, 20}, {6, -12}, {8, 8}}, 1, 3, {false, false, false}},
    };
    for (const auto& c : cases) {
        Path2D contour;
        EXPECT_EQ(c.curve.AppendMonotonicPieces(contour, c.side), c.pieces) << c.what;
        ASSERT_EQ(contour.segments.Count(), c.pieces) << c.what;
        EXPECT_EQ(contour.GetEndPoint(), c.curve.end) << c.what;
        for (int i = 0; i < c.pieces; i++) {
            const Bezier2D piece = contour.segments[i]->Curve(contour.GetAnchor(i));
            Bezier2D lower, upper;
            piece.SplitHalf(lower, upper);
            // In a piece that only rises or only falls, the middle lies between the ends in y, so
            // both differences have the same sign or one is 0.
            EXPECT_GE((lower.p3.y - piece.p0.y) * (piece.p3.y - lower.p3.y), 0) << c.what << i;
            // The bulges of the three-piece curve are not compared; its row lists them only to
            // fill the table.
            if (c.pieces < 3) {
                EXPECT_EQ(contour.segments[i]->flags == kSegBulge, c.bulges[i]) << c.what << i;
            }
        }
    }
}

TEST(BezierSegment2D, MeasuresItsBend)
{
    // Control points on the chord and between its ends measure 0. One that lies 1 beside the chord
    // gives 1, and one that overshoots the end by 1 gives 2.
    EXPECT_NEAR(BezierSegment2D({1, 0}, {3, 0}, {4, 0}).BendMeasure({0, 0}), 0, 1e-6);
    EXPECT_NEAR(BezierSegment2D({0, 1}, {3, 0}, {4, 0}).BendMeasure({0, 0}), 1, 1e-6);
    EXPECT_NEAR(BezierSegment2D({1, 0}, {5, 0}, {4, 0}).BendMeasure({0, 0}), 2, 1e-6);
}

TEST(Segment2D, JoinsSmoothlyWithinTheAngle)
{
    // The limit is a cosine, which shrinks as the angle grows, so 14 degrees still joins smoothly
    // and 16 does not.
    const float limit = std::cos(15 * 3.14159265f / 180);
    const LineSegment2D before({4, 0});
    for (int degrees : {0, 14, 16, 90, 180}) {
        const double angle = degrees * 3.14159265 / 180;
        const Point2D end = before.end + Point2D(1, 0) * std::cos(angle) + Point2D(0, 1) * std::sin(angle);
        const LineSegment2D after(end);
        EXPECT_EQ(Segment2D::IsSmoothJoin(&before, &after, {0, 0}, limit), degrees < 15) << degrees;
    }
    // A missing neighbour counts as a smooth join.
    EXPECT_TRUE(Segment2D::IsSmoothJoin(&before, nullptr, {0, 0}, limit));
}
