/*
 * Checks whether contours meet each other or themselves, and what a contour answers at its joints.
 * Contours are written as operator text that TextContour parses, so a table row holds a whole
 * shape in a string. The joint tests place the segment cursor first, because NextIndexWrapped and
 * IsSmoothAt answer for the segment under it.
 */
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

namespace {

// The last line runs back to the start because z only sets the closed flag and adds no segment.
constexpr char kSquare[] = "0 0 m 8 0 l 8 8 l 0 8 l 0 0 l z";

} // namespace

TEST(PathsCross, FindsWhereOutlinesMeet)
{
    // Only outlines count, so a square wholly inside another does not cross it. The arch rises to
    // y = 6, so the line at y = 1 from x = 2 to 6 passes beneath it although their bounds overlap.
    const struct {
        const char* what;
        const char *a, *b;
        bool cross;
    } cases[] = {
        {"overlapping squares", kSquare, "4 4 m 12 4 l 12 12 l 4 12 l 4 4 l z", true},
        {"one inside the other", kSquare, "2 2 m 6 2 l 6 6 l 2 6 l 2 2 l z", false},
        {"arches that cross", "0 0 m 0 8 8 8 8 0 c", "0 8 m 0 0 8 0 8 8 c", true},
        {"an arch over a line", "0 0 m 0 8 8 8 8 0 c", "2 1 m 6 1 l", false},
        {"nothing", kSquare, "4 4 m", false},
    };
    for (const auto& c : cases) {
        const TextContour a(c.a), b(c.b);
        EXPECT_EQ(PathsCross(a, b), c.cross) << c.what;
        EXPECT_EQ(PathsCross(b, a), c.cross) << c.what;
    }
}

TEST(PathsCross, FindsWhereAContourCrossesItself)
{
    // Segments that merely join, also at the closing point, do not count. The eight crosses at (4,
    // 4), where its diagonals meet, while the loop crosses within a single curve.
    const struct {
        const char* what;
        const char* contour;
        bool crosses;
    } cases[] = {
        {"a square", kSquare, false},
        {"a figure of eight", "0 0 m 8 8 l 8 0 l 0 8 l 0 0 l z", true},
        {"a lens of two curves", "0 0 m 2 4 6 4 8 0 c 6 -4 2 -4 0 0 c z", false},
        {"a curve that makes a loop", "0 0 m 12 8 -4 8 8 0 c 4 -8 l 0 0 l z", true},
    };
    for (const auto& c : cases) {
        const TextContour contour(c.contour);
        EXPECT_EQ(CrossesItself(contour), c.crosses) << c.what;
    }
}

TEST(PathsCross, LeavesNothingBehindWithoutMemory)
{
    const TextContour arch("0 0 m 0 8 8 8 8 0 c"), hanging("0 8 m 0 0 8 0 8 8 c");
    const unsigned objects = CountGeometryObjects();
    // Lets one more allocation succeed in each round until the call gets through. A round that was
    // struck must answer false, although the arches do cross, and must give back what it took.
    for (int successes = 0;; ++successes) {
        AllocationFault fault(successes);
        const bool cross = PathsCross(arch, hanging);
        EXPECT_EQ(cross, !fault.Struck());
        EXPECT_EQ(CountGeometryObjects(), objects);
        if (!fault.Struck())
            break;
    }
}

TEST(Path2DJoints, ContoursWrapWhenTheyEndOnTheirStart)
{
    // The end point decides, not the closed flag: a contour that ends 0.001 off its start gets -1
    // despite its z.
    const struct {
        const char* contour;
        int afterLast;
    } cases[] = {{"0 0 m 8 0 l 8 8 l 0 0 l", 0}, {"0 0 m 8 0 l 8 8 l 0 0.001 l z", -1}};
    for (const auto& c : cases) {
        const TextContour contour(c.contour);
        contour.segments.SetCursor(1);
        EXPECT_EQ(contour.NextIndexWrapped(), 2);
        contour.segments.SetCursor(2);
        EXPECT_EQ(contour.NextIndexWrapped(), c.afterLast);
    }
}

TEST(Path2DJoints, AreSmoothBesideCurvesOrWhereMarked)
{
    // Two lines in the same direction make no smooth joint unless the first is marked with
    // kSegJointCounts; beside a curve the direction is enough. A previous of -1 stands for no
    // segment before the cursor.
    const struct {
        const char* what;
        const char* contour;
        uint32_t flagsOfFirst;
        int previous, cursor;
        int smooth;
    } cases[] = {
        {"straight on", "0 0 m 4 0 l 8 0 l 12 0 l", 0, 0, 1, 0},
        {"straight on, marked", "0 0 m 4 0 l 8 0 l 12 0 l", kSegJointCounts, 0, 1, kSmoothStart},
        {"curves that go on", "0 0 m 4 0 l 6 0 7 1 7 3 c 7 9 l", 0, 0, 1, kSmoothStart | kSmoothEnd},
        {"a corner at the end", "0 0 m 4 0 l 6 0 7 1 7 3 c 9 3 l", 0, 0, 1, kSmoothStart},
        {"a run of curves", "0 0 m 4 0 l 6 0 7 1 7 3 c 7 4 6 6 5 6 c 0 6 l", 0, 0, 2, kSmoothStart | kSmoothEnd},
        {"round the start", "0 0 m 4 0 l 4 4 l -4 4 -4 0 0 0 c", 0, 2, 0, kSmoothStart},
        {"no neighbours", "0 0 m 1 1 2 1 4 0 c", 0, -1, 0, 0},
    };
    for (const auto& c : cases) {
        const TextContour contour(c.contour);
        contour.segments[0]->flags |= c.flagsOfFirst;
        contour.segments.SetCursor(c.cursor);
        EXPECT_EQ(contour.IsSmoothAt(c.previous), c.smooth) << c.what;
    }
}
