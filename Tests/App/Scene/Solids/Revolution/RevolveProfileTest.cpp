/*
 * Checks the two steps that prepare a profile for revolving: cutting it where it crosses the axis
 * and snapping its ends onto the axis.
 */
#include "App/Scene/Solids/Revolution/RevolveProfile.h"

#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

namespace {

TEST(RevolveProfile, IsCutIntoPiecesThatEachLieOnOneSideAndRunUpward)
{
    // An empty list means that the contour isn't cut and SplitAtAxis returns false. The closed
    // rectangle is cut at (0, 0) and (0, 9), and each half keeps three segments, one of them
    // joined across the contour's start. A crossing within 0.002 of a vertex must not leave a
    // sliver as an extra segment.
    const struct {
        const char* what;
        const char* contour;
        std::vector<int> segments;
    } cases[] = {
        {"hardly beyond the axis", "-0.001 0 m 5 5 L", {}},
        {"a line", "5 10 m -5 0 L", {1, 1}},
        {"at a vertex", "-5 0 m 0 5 L 5 10 L", {1, 1}},
        {"just behind a vertex", "-5 0 m -0.002 5 L 5 10 L", {1, 1}},
        {"closed", "-5 0 m -5 9 L 5 9 L 5 0 L -5 0 L", {3, 3}},
        {"closed, crossing just behind its start", "-0.002 9 m 5 9 L 5 0 L -5 0 L -5 9 L -0.002 9 L", {3, 3}},
        {"a curve, twice", "-5 0 m 15 3 15 6 -5 9 c", {1, 1, 1}},
    };
    for (const auto& c : cases) {
        PtrListOfPath2D pieces;
        EXPECT_EQ(SplitAtAxis(TextContour(c.contour), 0, pieces), !c.segments.empty()) << c.what;
        std::vector<int> segments;
        for (const Path2D* piece : pieces) {
            segments.push_back(piece->segments.Count());
            const Rect2D& bounds = piece->GetExactBounds();
            EXPECT_TRUE(bounds.x0 > -0.01 || bounds.x1 < 0.01) << c.what;
            // The line drawn downward from (5, 10) must come out reversed.
            EXPECT_LT(piece->start.y, piece->GetEndPoint().y) << c.what;
        }
        EXPECT_EQ(segments, c.segments) << c.what;
    }
}

TEST(RevolveProfile, OnlyEndsCloserThanAQuarterSnapToTheAxis)
{
    // With the axis at 1, the first end is exactly 0.25 away and stays, and the last is 0.125 away
    // and snaps. The middle vertex is just as close but isn't an end.
    TextContour contour("1.25 0 m 1.125 5 L 0.875 9 L");
    SnapToAxis(contour, 1);
    EXPECT_EQ(ToText(contour), ToText(TextContour("1.25 0 m 1.125 5 L 1 9 L")));
}

} // namespace
