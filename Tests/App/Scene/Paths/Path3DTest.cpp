/*
 * Checks paths in space by writing them as short texts, changing them, and comparing the result as
 * text, as anchors or as calls to a recording view. TextPath turns a text into a path and Flat
 * turns a path back into a text without its z. Capital letters in the texts make corners and small
 * ones smooth knots. In kArch, knot 0 is the left side, 1 the curve, 2 the right side and 3 the
 * closing line, while anchor 0 is the start, so knot i ends at anchor i + 1.
 */
#include "App/Scene/Paths/Path3D.h"

#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Scene/Paths/FrontView.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

constexpr const char* kArch = "0 0 m 0 50 L 0 90 100 90 100 50 C 100 0 L 0 0 L";

struct TextPath : Path3D {
    explicit TextPath(const char* text) { FromPath2D(TextContour(text)); }
};

std::string Flat(const Path3D& path)
{
    Path2D contour;
    path.ToPath2D(contour);
    return ToText(contour);
}

TEST(Path3D, DropsKnotsThatGoNowhereAndJoinsPathsByALine)
{
    TextPath path("0 0 m 5 0 l");
    // The curve ends where the path already stands, so it is dropped although its handles lead far
    // away; the call still returns 0.
    EXPECT_EQ(path.AppendCurve({9, 9, 9}, {1, 9, 9}, {5, 0, 0}), 0);
    EXPECT_EQ(path.AppendPath(TextPath("5 5 m 0 5 l")), 0);
    EXPECT_EQ(Flat(path), ToText(TextContour("0 0 m 5 0 l 5 5 l 0 5 l")));
}

TEST(Path3D, ReversedRunsBackwardsWithItsHandlesExchanged)
{
    TextPath path("0 0 m 5 0 l 6 1 7 2 8 3 c");
    path.startHandle = {-1, 0, 0};
    const std::unique_ptr<Path3D> reversed(path.Reversed());
    EXPECT_EQ(Flat(*reversed), ToText(TextContour("8 3 m 7 2 6 1 5 0 c 0 0 l")));
    EXPECT_EQ(reversed->EndOutHandle(), Vector3(-1, 0, 0));
}

TEST(Path3D, TurnsCounterClockwiseAroundItsNormal)
{
    // Two knots have anchors that enclose nothing, so their handles must decide. The halves of the
    // bow tie cancel out (-81 + 81 in the sum over its corners), and such ties are expected to
    // give -1. Without knots the normal is the null vector.
    const struct {
        const char* what;
        const char* path;
        float z;
    } cases[] = {
        {"clockwise", kArch, -1},
        {"the other way", "0 0 m 9 0 L 9 9 L 0 0 L", 1},
        {"two knots that meet in corners", "0 0 m 0 9 9 9 9 0 C 0 0 L", -1},
        {"two that meet smoothly", "0 0 m 0 9 9 9 9 0 c 9 -9 0 -9 0 0 c", -1},
        {"a bow tie with equal halves", "0 0 m 9 9 L 9 0 L 0 9 L 0 0 L", -1},
        {"an eight of two curves", "0 0 m 0 20 20 -20 20 0 c 20 20 0 -20 0 0 c", -1},
        {"no knots", "1 1 m", 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(TextPath(c.path).ComputeNormal(), Vector3(0, 0, c.z)) << c.what;
}

TEST(Path3D, ItsBoundsAndHandlesFollowEveryChange)
{
    TextPath path("0 0 m 0 9 5 9 5 0 c");
    path.endHandle = {0, -1, 0};
    // Asked again after each change, so that a box kept from before would show. Handles count too:
    // the first curve rises only to 0.75 * 9 = 6.75, yet the top is 9.
    const auto top = [&] {
        BBox3D box;
        path.GetBounds(box);
        return box.max;
    };
    EXPECT_EQ(top(), Vector3(5, 9, 0));
    path.Translate({0, 0, 1});
    EXPECT_EQ(top(), Vector3(5, 9, 1));
    Matrix4 twice;
    twice.Scale(2, 2, 2);
    path.TransformBy(twice);
    EXPECT_EQ(top(), Vector3(10, 18, 2));
    EXPECT_EQ(path.EndOutHandle(), Vector3(10, -2, 2));
    path.AppendLine({20, 0, 0});
    EXPECT_EQ(top(), Vector3(20, 18, 2));
}

TEST(Path3D, ContainsWhatItsShadowAlongZContains)
{
    TextPath path(kArch);
    path.knots[0]->GetEndPoint().z = 70;
    EXPECT_TRUE(path.ContainsPoint2D({50, 20}));
    // At x = 50 the curve reaches 50 + 0.75 * 40 = 80, so 75 is inside; at x = 2 it is still below
    // 60.
    EXPECT_TRUE(path.ContainsPoint2D({50, 75}));
    EXPECT_FALSE(path.ContainsPoint2D({2, 75}));
}

TEST(Path3D, PerspectiveQuartersACurveThatRecedesOrChangesNothing)
{
    const struct {
        bool isPerspective;
        float depth; // of the curve's end
        int pieces;
    } cases[] = {{false, 60, 1}, {true, 0, 1}, {true, 60, 4}};
    for (const auto& c : cases) {
        const FrontView view(c.isPerspective);
        // Raises the number given to AllocationFault by one each round until Project returns 0, so
        // that it is made to fail at one allocation after another. Each failure has to leave the
        // curve's end as it was.
        for (int successes = 0;; successes++) {
            TextPath path(kArch);
            path.knots[1]->GetEndPoint().z = c.depth;
            path.TransformBy(view.mapping.camera.GetViewMatrix());
            const Vector3 before = path.GetAnchor(2);
            // Comes after the path is built, so that the path's own allocations are not affected.
            const AllocationFault fault(successes);
            if (path.Project(view.mapping.camera)) {
                EXPECT_EQ(path.GetAnchor(2), before);
                continue;
            }
            // The arch has three lines besides its curve. A divided curve ends at anchor 1 + 4 =
            // 5, and its first piece joins the next smoothly, so it has lost the corner flag.
            ASSERT_EQ(path.knots.Count(), 3 + c.pieces);
            EXPECT_EQ(Point2DFromPoint3D(path.GetAnchor(1 + c.pieces)), view.Sees({100, 50, c.depth}));
            EXPECT_EQ(path.knots[1]->flags, c.pieces > 1 ? 0u : kSegCorner);
            EXPECT_TRUE(path.IsClosed());
            break;
        }
    }
}

TEST(Path3D, AViewShowsAndHitsItsOutline)
{
    FrontView view;
    TextPath path(kArch);
    path.knots[3]->flags |= kSegNoStroke;
    path.DrawThroughMapping(view.mapping);
    EXPECT_EQ(view.TakeDrawn().size(), 3u);

    const struct {
        Vector3 point;
        int knot;
    } cases[] = {{{0, 25, 0}, 0}, {{50, 80, 0}, 1}, {{50, 25, 0}, -1}};
    for (const auto& c : cases) {
        Vector3 hitPoint;
        PathElem3D* knot;
        EXPECT_EQ(path.HitTestThroughCamera(view.mapping, view.Sees(c.point), hitPoint, &knot), c.knot >= 0);
        EXPECT_EQ(knot, c.knot >= 0 ? path.knots[c.knot] : nullptr);
        if (knot) {
            EXPECT_LT((view.mapping.camera.ScreenToWorld(hitPoint) - c.point).Length(), 4);
        }
        EXPECT_EQ(path.RectTestThroughCamera(view.mapping, view.Around(c.point)), c.knot >= 0);
    }

    view.mapping.camera.SetPerspective(true);
    // The eye is at z = -500 and the near distance is 100, so this anchor is only 50 away.
    path.knots[0]->GetEndPoint().z = -450; // nearer than the near plane
    path.DrawMarksThroughCamera(view.mapping, false);
    EXPECT_EQ(view.TakeDrawn().size(), 4u);
}

} // namespace
