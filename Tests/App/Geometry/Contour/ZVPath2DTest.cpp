/*
 * Checks the view of a path as numbered knots with an in and an out handle, on top of contours
 * that store lines and curves. Reads are turned into a compact text by Handles. Edits are kept as
 * functions in a table, run in order on a parsed contour, and the result is compared as operator
 * text. The last test covers bad knots, null arguments and failed allocations.
 */
#include "App/Geometry/Contour/ZVPath2D.h"

#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

// A handle that lies on its anchor is left out, and coordinates are cut to whole numbers, so the
// contours read here use whole coordinates.
std::string Handles(const Path2D& path)
{
    std::string text;
    for (int32_t knot = 0; knot < ZVPath2D::CountPoints(&path); ++knot) {
        Point2D in, at, out;
        ZVPath2D::GetInHandle(&path, knot, &in);
        ZVPath2D::GetPoint(&path, knot, &at);
        ZVPath2D::GetOutHandle(&path, knot, &out);
        const auto number = [](const Point2D& p) { return std::to_string(int(p.x)) + ',' + std::to_string(int(p.y)); };
        text +=
            (knot ? "  " : "") + (in == at ? "" : number(in) + '<') + number(at) + (out == at ? "" : '>' + number(out));
    }
    return text;
}

} // namespace

// An anchor with the handles that do not lie on it: "in<anchor>out".
TEST(ZVPath2D, ReadsAnchorsAndHandles)
{
    TextContour loose("0 0 m 10 0 l");
    loose.startHandle = {-1, 0};
    loose.endHandle = {2, 2};
    // The third contour ends on its start, so its first and last knot are the same anchor and both
    // show the in handle of the last curve and the out handle of the first.
    const struct {
        TextContour contour;
        const char* expected;
    } cases[] = {
        {TextContour("0 0 m 10 0 l 10 10 l"), "0,0  10,0  10,10"},
        {TextContour("0 0 m 3 1 7 1 10 0 c 10 10 l"), "0,0>3,1  7,1<10,0  10,10"},
        {TextContour("0 0 m 3 1 7 1 10 0 c 9 9 1 9 0 0 c"), "1,9<0,0>3,1  7,1<10,0>9,9  1,9<0,0>3,1"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Handles(c.contour), c.expected);
    // The outer handles of an open path are stored as offsets from their anchors: (10, 0) plus (2,
    // 2) reads as 12,2.
    EXPECT_EQ(Handles(loose), "-1,0<0,0  10,0>12,2");
}

// Curves in contours with small letters are no corners.
TEST(ZVPath2D, KeepsLinesAndCurvesApart)
{
    using Edit = std::function<int32_t(Path2D&)>;
    // The builders capture by value, because an edit runs long after the arguments that built it
    // are gone.
    const auto setPoint = [](int32_t knot, Point2D p) {
        return Edit([=](Path2D& path) { return ZVPath2D::SetPoint(&path, knot, &p); });
    };
    const auto setIn = [](int32_t knot, Point2D p) {
        return Edit([=](Path2D& path) { return ZVPath2D::SetInHandle(&path, knot, &p); });
    };
    const auto setOut = [](int32_t knot, Point2D p) {
        return Edit([=](Path2D& path) { return ZVPath2D::SetOutHandle(&path, knot, &p); });
    };
    const auto append = [](Point2D p) { return Edit([=](Path2D& path) { return ZVPath2D::AppendPoint(&path, &p); }); };
    const auto insert = [](int32_t knot, Point2D p) {
        return Edit([=](Path2D& path) { return ZVPath2D::InsertPoint(&path, knot, &p); });
    };
    const auto remove = [](int32_t knot) {
        return Edit([=](Path2D& path) { return ZVPath2D::DeletePoint(&path, knot); });
    };
    constexpr const char *kLines = "0 0 m 10 0 l 10 10 l", *kCurve = "0 0 m 3 1 7 1 10 0 c";
    // Handles keep their place when a knot moves: with (10, 0) moved to (20, 0) they stay at (10,
    // 0), so both lines become curves, and moving back makes them lines again. Removing an end
    // knot leaves the facing handle of its neighbour as the outer handle of the path, which the
    // next knot added there picks up. Segments that change kind come out with capitals, as
    // corners, unless they touch a curve in small letters.
    const struct {
        const char *what, *contour;
        std::vector<Edit> edits;
        const char* expected;
    } cases[] = {
        {"handles stay when their knot moves",
         kLines,
         {setPoint(1, {20, 0})},
         "0 0 m 0 0 10 0 20 0 C 10 0 10 10 10 10 C"},
        {"and it can move back onto them",
         kLines,
         {setPoint(1, {20, 0}), setPoint(1, {10, 0})},
         "0 0 m 10 0 L 10 10 L"},
        {"the first knot", kLines, {setPoint(0, {-5, 0})}, "-5 0 m 0 0 10 0 10 0 C 10 10 l"},
        {"a handle makes a curve", kLines, {setIn(2, {9, 5})}, "0 0 m 10 0 l 10 0 9 5 10 10 C"},
        {"a curve without handles is a line", kCurve, {setOut(0, {0, 0}), setIn(1, {10, 0})}, "0 0 m 10 0 L"},
        {"the last handle bends what is appended",
         kLines,
         {setOut(2, {12, 12}), append({0, 20}), append({0, 30})},
         "0 0 m 10 0 l 10 10 l 12 12 0 20 0 20 c 0 30 L"},
        {"nothing is appended on the spot", kLines, {append({10, 10})}, kLines},
        {"a knot in a line", kLines, {insert(1, {5, 5})}, "0 0 m 5 5 l 10 0 l 10 10 l"},
        {"a knot in a curve has no handles",
         "9 9 m 0 0 l 3 1 7 1 10 0 c 9 9 l",
         {insert(2, {5, 5})},
         "9 9 m 0 0 l 3 1 5 5 5 5 c 5 5 7 1 10 0 c 9 9 l"},
        {"a knot before the first",
         kLines,
         {setIn(0, {-1, -1}), insert(0, {-5, 0})},
         "-5 0 m -5 0 -1 -1 0 0 c 10 0 l 10 10 l"},
        {"a knot behind the last", kLines, {insert(7, {0, 10})}, "0 0 m 10 0 l 10 10 l 0 10 L"},
        {"a knot nowhere", kLines, {insert(-1, {0, 10})}, kLines},
        {"without its middle knot a line stays a line", kLines, {remove(1)}, "0 0 m 10 10 l"},
        {"a curve keeps the handles of the knots that stay",
         "0 0 m 3 1 7 1 10 0 c 10 10 l",
         {remove(1)},
         "0 0 m 3 1 10 10 10 10 c"},
        {"the last knot leaves its handle", kCurve, {remove(1), append({4, 4})}, "0 0 m 3 1 4 4 4 4 c"},
        {"the first knot leaves its handle",
         "0 0 m 3 1 7 1 10 0 c 10 10 l",
         {remove(0), insert(0, {0, 0})},
         "0 0 m 0 0 7 1 10 0 c 10 10 l"},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        for (const Edit& edit : c.edits) {
            // Asking before each edit gives the contour a chance to keep its bounds, so an edit
            // that leaves old ones in place can show up in the comparison with a copy below.
            contour.GetBounds();
            // An edit that changes nothing, such as appending on the last knot or inserting at -1,
            // also answers 1.
            EXPECT_EQ(edit(contour), 1) << c.what;
        }
        EXPECT_EQ(ToText(contour), c.expected) << c.what;
        EXPECT_EQ(contour.GetBounds(), Path2D(contour).GetBounds()) << c.what;
    }
}

TEST(ZVPath2D, RefusesWhatDoesNotExist)
{
    TextContour contour("0 0 m 10 0 l");
    // Reads that are refused must leave the output alone, so this value has to survive the four
    // calls below. The contour has knots 0 and 1, which makes 2 the first that does not exist.
    Point2D p(7, 7);
    ZVPath2D::GetPoint(&contour, 2, &p);
    ZVPath2D::GetInHandle(&contour, -1, &p);
    ZVPath2D::GetOutHandle(nullptr, 0, &p);
    ZVPath2D::GetPoint(&contour, 0, nullptr);
    EXPECT_EQ(p, Point2D(7, 7));
    EXPECT_EQ(ZVPath2D::SetPoint(&contour, 2, &p), 0);
    EXPECT_EQ(ZVPath2D::SetInHandle(&contour, 1, nullptr), 0);
    EXPECT_EQ(ZVPath2D::SetOutHandle(nullptr, 0, &p), 0);
    EXPECT_EQ(ZVPath2D::DeletePoint(&contour, 2), 0);
    EXPECT_EQ(ZVPath2D::CountPoints(nullptr), 0);
    EXPECT_EQ(ToText(contour), "0 0 m 10 0 l");

    // From here on allocations fail. The out handle would turn the line into a curve and the
    // append needs a new segment, so both must answer 0 and leave the contour whole.
    AllocationFault fault(0);
    EXPECT_EQ(ZVPath2D::SetOutHandle(&contour, 0, &p), 0);
    EXPECT_EQ(ZVPath2D::AppendPoint(&contour, &p), 0);
    EXPECT_EQ(ToText(contour), "0 0 m 10 0 l");
    EXPECT_EQ(ZVPath2D::NewPath(), nullptr);
}
