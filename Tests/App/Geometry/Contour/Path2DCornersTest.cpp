#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

namespace {

// The corners of all anchors: "x" is a corner, "o" a smooth one.
std::string GetCorners(const Path2D& contour)
{
    std::string corners = contour.flags & kPathStartCorner ? "x" : "o";
    for (const Segment2D* segment : contour.segments)
        corners += segment->flags & kSegCorner ? 'x' : 'o';
    return corners;
}

} // namespace

TEST(Path2DCorners, AnAnchorIsSmoothWhenItsHandlesFormOneLine)
{
    const struct {
        const char* what;
        Point2D in, out;
        bool corner;
    } cases[] = {
        {"opposite", {-1, 0}, {5, 0}, false},
        {"bent a little to the left", {-1, 0}, {1, 0.007f}, false},
        {"bent to the left", {-1, 0}, {1, 0.01f}, true},
        {"bent to the right", {-1, 0}, {1, -0.01f}, true},
        {"a cusp", {1, 0}, {2, 0}, true},
        {"no incoming handle", {0, 0}, {1, 0}, true},
        {"no outgoing handle", {1, 0}, {0, 0}, true},
    };
    const Point2D anchor(8, 4);
    for (const auto& c : cases)
        EXPECT_EQ(IsCornerAt(anchor, anchor + c.in, anchor + c.out), c.corner) << c.what;
}

TEST(Path2DCorners, AreMarkedWhereTheTangentTurns)
{
    const struct {
        const char *what, *contour, *corners;
    } cases[] = {
        {"smooth from a line into a curve", "0 0 m 4 0 l 6 0 8 2 8 4 c", "oox"},
        {"a line after a curve", "0 0 m 4 0 6 0 8 0 c 12 0 l", "oxx"},
        {"a bend", "0 0 m 4 0 6 0 8 0 c 9 1 9 2 9 3 c", "oxx"},
        {"a closed contour goes on at its start", "0 0 m 2 0 4 2 4 4 c 4 8 -4 0 0 0 c", "ooo"},
        {"a mark stays", "0 0 m 4 0 L 6 0 8 2 8 4 c", "oxx"},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        contour.segments.SetCursor(1);
        contour.MarkCorners();
        EXPECT_EQ(GetCorners(contour), c.corners) << c.what;
        EXPECT_EQ(contour.segments.Cursor(), 1);
    }
}

TEST(Path2DCorners, FollowTheHandles)
{
    const struct {
        const char *what, *contour;
        Point2D startHandle, endHandle;
        const char *corners, *closingOnly;
    } cases[] = {
        {"lines", "0 0 m 4 0 l 8 0 l", {}, {}, "xxx", "xoo"},
        {"smooth joint, ends without handles", "0 0 m 2 0 2 2 4 2 C 6 2 6 4 8 4 C", {}, {}, "ooo", "oxx"},
        {"ends with handles", "0 0 m 2 0 2 2 4 2 c 6 3 6 4 8 4 c", {-1, 0}, {1, 1}, "oxx", "ooo"},
        {"closed and smooth", "0 0 m 2 0 4 2 4 4 c 4 8 -4 0 0 0 c z", {}, {}, "ooo", "ooo"},
        {"closed with a corner at the start", "0 0 m 2 0 4 2 4 4 c 4 8 0 4 0 0 C z", {}, {}, "xox", "xox"},
        {"closed by a line", "0 0 m 2 0 4 2 4 4 c 0 0 l z", {}, {}, "xxx", "ooo"},
        {"a point with a bend", "0 0 m", {-1, 0}, {1, 1}, "x", "x"},
        {"a smooth point", "0 0 m", {-1, 0}, {1, 0}, "o", "o"},
        {"a point with one handle", "0 0 m", {-1, 0}, {-0.0f, 0}, "o", "o"},
    };
    for (const auto& c : cases)
        for (const bool closingOnly : {false, true}) {
            TextContour contour(c.contour);
            contour.startHandle = c.startHandle;
            contour.endHandle = c.endHandle;
            contour.UpdateCornerFlags(closingOnly);
            EXPECT_EQ(GetCorners(contour), closingOnly ? c.closingOnly : c.corners) << c.what << ' ' << closingOnly;
        }
}
