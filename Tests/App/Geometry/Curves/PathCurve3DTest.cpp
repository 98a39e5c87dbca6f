/*
 * Checks how a curve element, which holds two handles and an end but takes its start from the
 * caller, is halved and selected.
 */
#include "App/Geometry/Curves/PathCurve3D.h"

#include <gtest/gtest.h>

TEST(PathCurve3D, SplitsInTheMiddle)
{
    const PathCurve3D curve({0, 8, 0}, {8, 8, 16}, {8, 0, 16});
    PathCurve3D first, second;
    // Set before the split to show that splitting leaves the flags of its target alone.
    first.flags = kSegCorner;
    curve.SplitHalfFrom({0, 0, 0}, first, second);
    EXPECT_EQ(first.handle1, Vector3(0, 4, 0));
    EXPECT_EQ(first.handle2, Vector3(2, 6, 4));
    EXPECT_EQ(first.end, Vector3(4, 6, 8));
    EXPECT_EQ(second.handle1, Vector3(6, 6, 12));
    EXPECT_EQ(second.handle2, Vector3(8, 4, 16));
    EXPECT_EQ(second.end, Vector3(8, 0, 16));
    EXPECT_EQ(first.flags, kSegCorner);
}

TEST(PathCurve3D, IsSelectedAsAWhole)
{
    PathCurve3D curve;
    const struct {
        // Without toggle the mode decides, and repeating it changes nothing; with toggle the state
        // flips whatever the mode.
        int mode, toggle;
        bool selected;
    } steps[] = {{1, 0, true}, {1, 0, true}, {1, 1, false}, {0, 1, true}, {0, 0, false}};
    for (const auto& step : steps) {
        curve.Select(step.mode, step.toggle);
        EXPECT_EQ(curve.IsSelected(), step.selected) << step.mode << step.toggle;
    }
}
