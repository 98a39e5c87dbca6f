/*
 * Edits paths through the 2D and 3D path suites and checks the results as text. The first tests
 * work on paths from NewPath, which must be given back with DisposePath; the later ones pass a
 * TextContour by its face, so that the suite works on the test's own object. One rule runs through
 * the expected texts: a segment is a line while the handles at its two ends lie on their knots,
 * and a curve otherwise.
 */
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/Scene/Paths/Path3DKnots.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <functional>
#include <gtest/gtest.h>
#include <sstream>

namespace {

// Edits as text, on a path that starts as the line 0, 10, 20 along x. Each is a letter, a knot and an x; the answer
// lists each knot as in/anchor/out, and between two knots - for a line or ~ for a curve.
template<class Path, class Point, class Suite>
std::string Edit(const Suite& suite, const std::string& edits)
{
    auto* const path = suite.NewPath();
    // A new path already has one knot at 0, so these two steps complete the line of three knots.
    std::istringstream steps("a 0 10 a 0 20 " + edits);
    char step;
    int32_t knot;
    for (Point point; steps >> step >> knot >> point.x;) {
        // The letter d falls through to the deletion; its x is not used, but must be there for the
        // loop to go on.
        const int done = step == 'a'   ? suite.AppendPoint(path, &point)
                         : step == 'p' ? suite.SetPoint(path, knot, &point)
                         : step == 'i' ? suite.SetInHandle(path, knot, &point)
                         : step == 'o' ? suite.SetOutHandle(path, knot, &point)
                         : step == 'n' ? suite.InsertPoint(path, knot, &point)
                                       : suite.DeletePoint(path, knot);
        if (!done) {
            suite.DisposePath(path);
            return "refused";
        }
    }
    std::ostringstream text;
    for (int32_t k = 0; k < suite.CountPoints(path); ++k) {
        Point in, anchor, out;
        suite.GetInHandle(path, k, &in);
        suite.GetPoint(path, k, &anchor);
        suite.GetOutHandle(path, k, &out);
        // Segment k - 1 lies between the knots k - 1 and k. The handles alone would not show which
        // kind of segment is stored, so the path behind the face is asked.
        if (k > 0)
            text << (PathKind<Path>::Segments(*FromFace<Path>(path))[k - 1]->IsCurve() ? " ~ " : " - ");
        text << in.x << '/' << anchor.x << '/' << out.x;
    }
    suite.DisposePath(path);
    return text.str();
}

TEST(PathSuites, EditsTurnLinesIntoCurvesAndBack)
{
    // Moving a knot leaves its handles: p 1 12 keeps both at 10, so 10/12/10 bends the segments on
    // both sides, and moving back to 10 straightens them. After a 0 0 the path is closed and its
    // first knot shows the in handle of the last; i 0 9 is accepted, yet both read 4. Inserting at
    // 9 appends, inserting at -1 changes nothing, and the third deletion is refused, as one knot
    // must remain.
    const std::pair<const char*, const char*> cases[] = {
        {"", "0/0/0 - 10/10/10 - 20/20/20"},
        {"a 0 20", "0/0/0 - 10/10/10 - 20/20/20"},
        {"p 1 12", "0/0/0 ~ 10/12/10 ~ 20/20/20"},
        {"p 1 12 p 1 10", "0/0/0 - 10/10/10 - 20/20/20"},
        {"p 0 1", "0/1/0 ~ 10/10/10 - 20/20/20"},
        {"p 2 25", "0/0/0 - 10/10/10 ~ 20/25/20"},
        {"i 1 7", "0/0/0 ~ 7/10/10 - 20/20/20"},
        {"o 1 13 o 1 10", "0/0/0 - 10/10/10 - 20/20/20"},
        {"o 2 22 a 0 30", "0/0/0 - 10/10/10 - 20/20/22 ~ 30/30/30"},
        {"a 0 0 i 3 4 i 0 9", "4/0/0 - 10/10/10 - 20/20/20 ~ 4/0/0"},
        {"n 0 -5", "-5/-5/-5 - 0/0/0 - 10/10/10 - 20/20/20"},
        {"i 0 -2 n 0 -5", "-5/-5/-5 ~ -2/0/0 - 10/10/10 - 20/20/20"},
        {"o 0 2 n 1 5", "0/0/2 ~ 5/5/5 - 10/10/10 - 20/20/20"},
        {"i 1 8 n 1 5", "0/0/0 - 5/5/5 ~ 8/10/10 - 20/20/20"},
        {"n 9 30 n -1 5", "0/0/0 - 10/10/10 - 20/20/20 - 30/30/30"},
        {"i 1 8 d 0 0", "8/10/10 - 20/20/20"},
        {"o 0 3 d 1 0", "0/0/3 ~ 20/20/20"},
        {"o 1 13 d 1 0", "0/0/0 - 20/20/20"},
        {"o 1 13 d 2 0", "0/0/0 - 10/10/13"},
        {"d 0 0 d 0 0 d 0 0", "refused"},
        {"p 3 1", "refused"},
    };
    for (const auto& [edits, expected] : cases) {
        EXPECT_EQ((Edit<Path2D, ZVPoint2D>(kZVPath2D, edits)), expected) << edits;
        EXPECT_EQ((Edit<Path3D, ZVPoint3D>(kZVPath3D, edits)), expected) << edits;
    }
}

TEST(PathSuites, BoundsFollowAnEdit)
{
    ZVPath2D* const path = kZVPath2D.NewPath();
    const ZVPoint2D end = {10, 0}, handle = {5, 9};
    ZVPoint2D min, max;
    kZVPath2D.AppendPoint(path, &end);
    // The bounds are asked for before the edit as well, so that remembered ones would show up as
    // stale.
    kZVPath2D.GetTightBounds(path, &min, &max);
    kZVPath2D.SetOutHandle(path, 0, &handle);
    kZVPath2D.GetTightBounds(path, &min, &max);
    // With one handle at y = 9 and the other at 0, the height is 27 t (1 - t)^2, which peaks at t
    // = 1/3 with 27 * 1/3 * 4/9 = 4. The control bounds below take in the handle itself, hence 9.
    EXPECT_NEAR(max.y, 4, 0.25);
    kZVPath2D.GetControlBounds(path, &min, &max);
    EXPECT_EQ(max.y, 9);
    kZVPath2D.DisposePath(path);
}

// An anchor with the handles that do not lie on it: "in<anchor>out".
std::string Handles(Path2D& path)
{
    std::string text;
    for (int32_t knot = 0; knot < kZVPath2D.CountPoints(ToFace(&path)); ++knot) {
        Point2D in, at, out;
        kZVPath2D.GetInHandle(ToFace(&path), knot, ToFace(&in));
        kZVPath2D.GetPoint(ToFace(&path), knot, ToFace(&at));
        kZVPath2D.GetOutHandle(ToFace(&path), knot, ToFace(&out));
        const auto number = [](const Point2D& p) { return std::to_string(int(p.x)) + ',' + std::to_string(int(p.y)); };
        text +=
            (knot ? "  " : "") + (in == at ? "" : number(in) + '<') + number(at) + (out == at ? "" : '>' + number(out));
    }
    return text;
}

TEST(PathSuites, ReadsAnchorsAndHandles)
{
    TextContour loose("0 0 m 10 0 l");
    // The contour keeps these two relative to their knots, while the suite answers with positions:
    // 2, 2 at the end knot 10, 0 is read as 12, 2.
    loose.startHandle = {-1, 0};
    loose.endHandle = {2, 2};
    // The last contour ends where it starts, so the knot at 0, 0 is listed at both ends, with the
    // handle 1, 9 from the last curve and 3, 1 from the first.
    struct {
        TextContour contour;
        const char* expected;
    } cases[] = {
        {TextContour("0 0 m 10 0 l 10 10 l"), "0,0  10,0  10,10"},
        {TextContour("0 0 m 3 1 7 1 10 0 c 10 10 l"), "0,0>3,1  7,1<10,0  10,10"},
        {TextContour("0 0 m 3 1 7 1 10 0 c 9 9 1 9 0 0 c"), "1,9<0,0>3,1  7,1<10,0>9,9  1,9<0,0>3,1"},
    };
    for (auto& c : cases)
        EXPECT_EQ(Handles(c.contour), c.expected);
    EXPECT_EQ(Handles(loose), "-1,0<0,0  10,0>12,2");
}

using Step = std::function<int32_t(ZVPath2D*)>;

// The knot and the point are captured by value, since the step runs after the arguments are gone;
// the suite gets the address of the captured copy.
Step AtKnot(int32_t (*edit)(ZVPath2D*, int32_t, const ZVPoint2D*), int32_t knot, ZVPoint2D point)
{
    return [=](ZVPath2D* path) { return edit(path, knot, &point); };
}

// Curves in contours with small letters are no corners.
TEST(PathSuites, KeepsLinesAndCurvesApart)
{
    const auto setPoint = [](int32_t knot, ZVPoint2D p) { return AtKnot(kZVPath2D.SetPoint, knot, p); };
    const auto setIn = [](int32_t knot, ZVPoint2D p) { return AtKnot(kZVPath2D.SetInHandle, knot, p); };
    const auto setOut = [](int32_t knot, ZVPoint2D p) { return AtKnot(kZVPath2D.SetOutHandle, knot, p); };
    const auto insert = [](int32_t knot, ZVPoint2D p) { return AtKnot(kZVPath2D.InsertPoint, knot, p); };
    const auto append = [](ZVPoint2D p) -> Step { return [=](ZVPath2D* to) { return kZVPath2D.AppendPoint(to, &p); }; };
    const auto remove = [](int32_t k) -> Step { return [=](ZVPath2D* of) { return kZVPath2D.DeletePoint(of, k); }; };
    constexpr const char *kLines = "0 0 m 10 0 l 10 10 l", *kCurve = "0 0 m 3 1 7 1 10 0 c";
    // A knot put into the curve 3 1 7 1 10 0 leaves 3, 1 to the first part and 7, 1 to the second,
    // and its own handles lie on itself. A deletion keeps the outer handles of the neighbours:
    // without knot 1, knot 0 still has 3, 1 even when no segment follows, and the next append
    // starts with it. A handle left at the end bends one appended segment; the one after that is a
    // line again.
    const struct {
        const char *what, *contour;
        std::vector<Step> edits;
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
        for (const Step& edit : c.edits) {
            // Makes the contour work out its bounds before the edit, so that an edit which fails
            // to discard them is caught by the comparison at the end.
            contour.GetBounds();
            EXPECT_EQ(edit(ToFace(&contour)), 1) << c.what;
        }
        EXPECT_EQ(ToText(contour), c.expected) << c.what;
        EXPECT_EQ(contour.GetBounds(), Path2D(contour).GetBounds()) << c.what;
    }
}

TEST(PathSuites, RefusesWhatDoesNotExist)
{
    TextContour contour("0 0 m 10 0 l");
    // Stands for a caller's variable: the next three calls have no answer to give and must leave
    // it at 7, 7, and the fourth must bear a null.
    Point2D p(7, 7);
    kZVPath2D.GetPoint(ToFace(&contour), 2, ToFace(&p));
    kZVPath2D.GetInHandle(ToFace(&contour), -1, ToFace(&p));
    kZVPath2D.GetOutHandle(nullptr, 0, ToFace(&p));
    kZVPath2D.GetPoint(ToFace(&contour), 0, nullptr);
    EXPECT_EQ(p, Point2D(7, 7));
    EXPECT_EQ(kZVPath2D.SetPoint(ToFace(&contour), 2, ToFace(&p)), 0);
    EXPECT_EQ(kZVPath2D.SetInHandle(ToFace(&contour), 1, nullptr), 0);
    EXPECT_EQ(kZVPath2D.SetOutHandle(nullptr, 0, ToFace(&p)), 0);
    EXPECT_EQ(kZVPath2D.DeletePoint(ToFace(&contour), 2), 0);
    EXPECT_EQ(kZVPath2D.CountPoints(nullptr), 0);
    EXPECT_EQ(ToText(contour), "0 0 m 10 0 l");

    // Memory is short from here on. The knot exists and the point is given, so a 0 now means the
    // failed allocation, and the contour must come out of it unchanged.
    AllocationFault fault(0);
    EXPECT_EQ(kZVPath2D.SetOutHandle(ToFace(&contour), 0, ToFace(&p)), 0);
    EXPECT_EQ(kZVPath2D.AppendPoint(ToFace(&contour), ToFace(&p)), 0);
    EXPECT_EQ(ToText(contour), "0 0 m 10 0 l");
    EXPECT_EQ(kZVPath2D.NewPath(), nullptr);
}

} // namespace
