/*
 * Checks how a path stores its segments, shares them between copies and behaves when memory runs
 * out or coordinates are absurd. Points are transformed as they are added, so the tests read back
 * device coordinates, mostly as a short text. The counted memory shows whether blocks are shared
 * and returned; its count is read after the path's scope has closed.
 */
#include "Graphics/Raster/Path.h"

#include "Tests/Graphics/Raster/TestMemory.h"

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

namespace {

PVXPoint At(int x, int y)
{
    return {x * kFixedOne, y * kFixedOne};
}

// "M1,2 L3,4", in whole pixels.
std::string TextOf(const PVXPath& path)
{
    // The kind is an index into the letters, so their order must match the values of the kinds. A
    // curve takes three segments and shows as three C entries.
    std::string text;
    for (int32_t i = 0; i < path.SegmentCount(); ++i) {
        const PVXSegment& s = path.Segments()[i];
        text += (i ? " " : "") + std::string(1, "MLCZ?B"[s.kind]) + std::to_string(FixedFloor(s.x)) + "," +
                std::to_string(FixedFloor(s.y));
    }
    return text;
}

} // namespace

TEST(Path, KeepsDeviceSegments)
{
    TestMemory memory;
    // Doubles x and adds 10: (1, 1) is stored as (12, 1).
    PVXPath path(memory, PVXFixedMatrix{2 * kFixedOne, 0, 0, kFixedOne, 10 * kFixedOne, 0});
    PVXPoint point;
    EXPECT_FALSE(path.CurrentPoint(point));
    EXPECT_TRUE(path.LineTo(At(1, 1))); // has no point to start from
    path.MoveTo(At(9, 9));
    path.MoveTo(At(1, 1)); // takes the place of the last
    path.LineTo(At(2, 2));
    // The current point serves as the first control point, hence the C14,2 that repeats the line's
    // end.
    path.CurveToV(At(3, 3), At(4, 4));
    path.ClosePath();
    // A second close in a row adds nothing.
    path.ClosePath();
    // Moves from the point that the close returned to: 12 + 2 * 1 gives 14.
    path.RMoveTo(At(1, 0));
    EXPECT_EQ(TextOf(path), "M12,1 L14,2 C14,2 C16,3 C18,4 Z12,1 M14,1");
    EXPECT_TRUE(path.CurrentPoint(point));
    EXPECT_EQ(point, At(14, 1));
    // A new matrix applies to later points only; the stored ones stay where they are.
    path.SetMatrix(kIdentityFixedMatrix);
    path.LineTo(At(0, 0));
    EXPECT_EQ(TextOf(path), "M12,1 L14,2 C14,2 C16,3 C18,4 Z12,1 M14,1 L0,0");
    PVXRect bounds;
    EXPECT_TRUE(path.Bounds(bounds));
    EXPECT_EQ(bounds, PVXRect({0, 0, 18 * kFixedOne, 4 * kFixedOne}));
    path.NewPath();
    EXPECT_FALSE(path.Bounds(bounds));
}

TEST(Path, CopiesShareSegmentsAndNeverChangeEachOthers)
{
    TestMemory memory;
    {
        PVXPath path(memory, kIdentityFixedMatrix);
        path.MoveTo(At(1, 1));
        path.LineTo(At(2, 2));
        path.MoveTo(At(3, 3));
        const int blocks = memory.blocks;
        // Many rounds, so that anything a copy left behind would add up and show in the counts
        // below.
        for (int round = 0; round < 300; ++round) {
            // Held in an optional so that it can be destroyed in mid-round, before the source path
            // is used again.
            std::optional<PVXPath> copy(std::in_place, path);
            EXPECT_EQ(TextOf(*copy), "M1,1 L2,2 M3,3");
            copy->MoveTo(At(4, 4)); // the moveto it replaces is the source's as well
            copy->LineTo(At(5, 5));
            // Both paths now go on from the same shared start, and neither may see what the other
            // adds.
            path.LineTo(At(6, 6));
            {
                PVXPath second(*copy);
                copy->NewPath();
                copy->MoveTo(At(7, 7));
                EXPECT_EQ(TextOf(second), "M1,1 L2,2 M4,4 L5,5");
                second.NewPath();
                second.MoveTo(At(8, 8));
                EXPECT_EQ(TextOf(*copy), "M7,7");
            }
            copy->LineTo(At(9, 9));
            EXPECT_EQ(TextOf(*copy), "M7,7 L9,9");
            EXPECT_EQ(TextOf(path), "M1,1 L2,2 M3,3 L6,6");
            copy.reset();
            // Brings the path back to its first state, so that each round starts alike.
            path.NewPath();
            path.MoveTo(At(1, 1));
            path.LineTo(At(2, 2));
            path.MoveTo(At(3, 3));
        }
        EXPECT_EQ(memory.blocks, blocks);
        EXPECT_EQ(memory.allocs, 2) << "the store must not grow with the number of copies";
    }
    EXPECT_EQ(memory.blocks, 0);
}

TEST(Path, ARefusedBlockLeavesThePathAsItWas)
{
    TestMemory memory;
    {
        PVXPath path(memory, kIdentityFixedMatrix);
        memory.allowed = 0;
        EXPECT_FALSE(path.MoveTo(At(0, 0)));
        memory.allowed = 2;
        EXPECT_TRUE(path.MoveTo(At(0, 0)));
        // Counts the moveto as well. If the path ends up with 3 segments, they are at x = 0, 1 and
        // 2, so the last point is at count - 1.
        int32_t count = 1;
        while (path.LineTo(At(count, 0)))
            ++count;
        EXPECT_EQ(path.SegmentCount(), count);
        EXPECT_FALSE(path.CurveTo(At(1, 1), At(2, 2), At(3, 3)));
        // The curve far outside the device is refused as a whole too; no part of it stays.
        EXPECT_FALSE(path.CurveTo(0, 1e6f, 1e6f, 0, 3, 3));
        EXPECT_EQ(path.SegmentCount(), count);
        PVXPoint point;
        EXPECT_TRUE(path.CurrentPoint(point));
        EXPECT_EQ(point, At(count - 1, 0));
        // After a refusal the path can still be used as soon as memory is there again.
        memory.allowed = 1;
        EXPECT_TRUE(path.LineTo(At(5, 5)));
    }
    EXPECT_EQ(memory.blocks, 0);
}

TEST(Path, StaysWithinTheDeviceWhateverComesIn)
{
    // 0 / 0 gives a value that is not a number, and far * 10 below overflows a float to infinity.
    const float far = 3e38f, none = far * 0 / 0.0f;
    const struct {
        const char* what;
        float x, y;
    } cases[] = {
        {"far", 1e6f, -2e5f},
        {"as far as can be", far, far},
        {"infinite", far * 10, 0},
        {"not a number", none, 5},
    };
    for (const auto& c : cases) {
        TestMemory memory;
        PVXPath path(memory, kIdentityFixedMatrix);
        path.MoveTo(1.0f, 2.0f);
        path.LineTo(c.x, c.y);
        // The values serve as first control point and end here, and as second control point in the
        // next curve.
        path.CurveTo(c.y, c.x, 10, 10, c.x, -c.y);
        path.CurveTo(3, 4, c.x, c.y, 5, 6);
        path.ClosePath();
        EXPECT_LT(path.SegmentCount(), 2000) << c.what;
        PVXRect bounds;
        path.Bounds(bounds);
        constexpr Fixed limit = kDeviceLimit * kFixedOne;
        EXPECT_TRUE(bounds.x0 >= -limit && bounds.y0 >= -limit && bounds.x1 <= limit && bounds.y1 <= limit) << c.what;
        PVXPoint point;
        EXPECT_TRUE(path.CurrentPoint(point));
        // Closing leads back to the start of the subpath, whatever came in between.
        EXPECT_EQ(point, At(1, 2)) << c.what;
    }
}
