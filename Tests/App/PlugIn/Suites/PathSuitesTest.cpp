#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/Scene/Paths/Path3DKnots.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

// Edits as text, on a path that starts as the line 0, 10, 20 along x. Each is a letter, a knot and an x; the answer
// lists each knot as in/anchor/out, and between two knots - for a line or ~ for a curve.
template<class Path, class Point, class Suite>
std::string Edit(const Suite& suite, const std::string& edits)
{
    auto* const path = suite.NewPath();
    std::istringstream steps("a 0 10 a 0 20 " + edits);
    char step;
    int32_t knot;
    for (Point point; steps >> step >> knot >> point.x;) {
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
        if (k > 0)
            text << (PathKind<Path>::Segments(*FromFace<Path>(path))[k - 1]->IsCurve() ? " ~ " : " - ");
        text << in.x << '/' << anchor.x << '/' << out.x;
    }
    suite.DisposePath(path);
    return text.str();
}

TEST(PathSuites, EditsTurnLinesIntoCurvesAndBack)
{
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
    kZVPath2D.GetTightBounds(path, &min, &max);
    kZVPath2D.SetOutHandle(path, 0, &handle);
    kZVPath2D.GetTightBounds(path, &min, &max);
    EXPECT_NEAR(max.y, 4, 0.25);
    kZVPath2D.GetControlBounds(path, &min, &max);
    EXPECT_EQ(max.y, 9);
    kZVPath2D.DisposePath(path);
}

} // namespace
