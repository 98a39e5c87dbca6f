/*
 * Exercises lines and curves through their common base: reversing, splitting and crossing in the
 * xy plane. An element does not hold its start, so the calls are given it. Reversed and Split hand
 * out new objects that the caller must delete.
 */
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

TEST(PathElem3D, OnlyACurveKeepsItsFlagsWhenReversed)
{
    const PathPoint3D line({1, 2, 3}, kSegCorner);
    PathCurve3D curve({1, 0, 0}, {2, 0, 0}, {3, 0, 0});
    curve.flags = kSegCorner;
    const std::unique_ptr<PathElem3D> lineBack(line.Reversed({7, 8, 9})), curveBack(curve.Reversed({7, 8, 9}));
    // The new end is the old start, passed in by the caller. A line comes back as straight
    // although it was a corner; a curve keeps its flags and swaps its handles.
    EXPECT_EQ(lineBack->flags, kSegStraight);
    EXPECT_EQ(curveBack->flags, kSegCorner);
    EXPECT_EQ(curveBack->GetPoint(0), curve.handle2);
    EXPECT_EQ(curveBack->GetEndPoint(), Vector3(7, 8, 9));
}

TEST(PathElem3D, ASplitGivesBothHalvesOrNone)
{
    const PathPoint3D line({8, 0, 16});
    const PathCurve3D curve({0, 8, 0}, {8, 8, 16}, {8, 0, 16});
    const std::pair<const PathElem3D*, Vector3> cases[] = {{&line, {4, 0, 8}}, {&curve, {4, 6, 8}}};
    for (const auto& [element, middle] : cases) {
        // Left unset on purpose: the check for null shows that Split writes both pointers even
        // when it fails.
        PathElem3D *first, *second;
        {
            // The inner scope ends the fault before the same split is tried again and has to
            // succeed.
            const AllocationFault fault(1);
            EXPECT_EQ(element->Split({}, first, second), 1);
            EXPECT_FALSE(first || second);
        }
        ASSERT_EQ(element->Split({}, first, second), 0);
        EXPECT_EQ(first->GetEndPoint(), middle);
        // The second half starts at the middle, so its own 0.5 is 0.75 of the whole.
        EXPECT_EQ(second->Lerp(middle, 0.5), element->Lerp({}, 0.75));
        delete first;
        delete second;
    }
}

TEST(PathElem3D, CrossingsAreFoundAtTheEndOfAChordButNotAtItsStart)
{
    const PathPoint3D line({8, 0, 5});
    const PathCurve3D arch({0, 8, 0}, {8, 8, 0}, {8, 0, 0});
    // Heights are ignored: the first pair crosses at different z. A curve is taken as four chords;
    // its third runs from (4, 6) to (6.75, 4.5) and is met halfway at (5.375, 5.25), hence 0.625.
    const struct {
        const char* what;
        const PathElem3D& a;
        Vector3 from, to;
        bool crosses;
        float tA, tB;
    } cases[] = {
        {"in the middle", line, {2, -1, 0}, {2, 3, 9}, true, 0.25, 0.25},
        {"at the start", line, {0, -1, 0}, {0, 1, 0}, false, -1, -1},
        {"at the end", line, {8, -1, 0}, {8, 1, 0}, true, 1, 0.5},
        {"parallel", line, {1, 0, 0}, {5, 0, 0}, false, -1, -1},
        {"the third chord of a curve", arch, {5.375, 0, 0}, {5.375, 10.5, 0}, true, 0.625, 0.5},
    };
    for (const auto& c : cases) {
        // Without a crossing these stay at -1, so the call must leave them untouched.
        float tA = -1, tB = -1;
        EXPECT_EQ(IntersectPathElemsXY({}, c.from, c.a, PathPoint3D(c.to), tA, tB), c.crosses) << c.what;
        EXPECT_FLOAT_EQ(tA, c.tA) << c.what;
        EXPECT_FLOAT_EQ(tB, c.tB) << c.what;
    }
}

} // namespace
