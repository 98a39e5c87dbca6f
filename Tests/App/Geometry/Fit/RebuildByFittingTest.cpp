/*
 * Rebuilds polylines with Path2D::RebuildByFitting and checks that few curves replace many lines,
 * that they stay close and that corners survive. The contours are sampled from a shape function or
 * read from text, and they need kPathWarped, without which the rebuild changes nothing. It works
 * in place, so a test that compares before and after has to copy the contour, its text or its
 * anchors first.
 */
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/DVector2.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <memory>
#include <numbers>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

using Shape = std::function<DVector2(double)>; // of a parameter from 0 to 1

DVector2 Circle(double t)
{
    return {50 * std::cos(kTurn * t), 50 * std::sin(kTurn * t)};
}

DVector2 Flower(double t)
{
    const double radius = 40 + 10 * std::sin(5 * kTurn * t);
    return {radius * std::cos(kTurn * t), radius * std::sin(kTurn * t)};
}

DVector2 Wave(double t)
{
    return {100 * t, 30 * std::sin(2 * kTurn * t)};
}

std::unique_ptr<Path2D> MakeContour(const Shape& shape, int count)
{
    auto contour = std::make_unique<Path2D>(shape(0).ToPoint2D());
    // The shape is compared with a margin because the sine of a full turn is not exactly zero in
    // floating point. The last line then takes the stored start, so that the contour closes
    // exactly.
    const bool isClosed = DVector2Distance(shape(0), shape(1)) < 1e-6;
    for (int i = 1; i < count; i++)
        contour->AppendNew(new LineSegment2D(shape(static_cast<double>(i) / count).ToPoint2D()));
    contour->AppendNew(new LineSegment2D(isClosed ? contour->start : shape(1).ToPoint2D()));
    contour->flags |= kPathWarped;
    return contour;
}

// Walks each segment in 100 chords. PointAt needs the start of the segment, which is the end of
// the one before.
double DistanceTo(const Path2D& contour, const Point2D& point)
{
    constexpr int kSteps = 100;
    double least = INFINITY;
    Point2D from = contour.start;
    for (const Segment2D* segment : contour.segments) {
        Point2D a = from;
        for (int i = 1; i <= kSteps; i++) {
            const Point2D b = segment->PointAt(from, static_cast<float>(i) / kSteps);
            least = std::min(least, DistanceToChord(point, a, b));
            a = b;
        }
        from = segment->GetEndPoint();
    }
    return least;
}

// There is one more anchor than there are segments, hence the inclusive bound. Just the vertices
// of the original are measured, not the lines between them.
double FarthestVertex(const Path2D& original, const Path2D& rebuilt)
{
    double farthest = 0;
    for (int i = 0; i <= original.segments.Count(); i++)
        farthest = std::max(farthest, DistanceTo(rebuilt, original.GetAnchor(i)));
    return farthest;
}

// Compares exactly, since a kept corner must not move at all.
bool HasAnchor(const Path2D& contour, const Point2D& point)
{
    for (int i = 0; i <= contour.segments.Count(); i++)
        if (contour.GetAnchor(i) == point)
            return true;
    return false;
}

std::string Rebuild(const char* text)
{
    TextContour contour(text);
    contour.flags |= kPathWarped;
    contour.RebuildByFitting(0);
    return ToText(contour);
}

} // namespace

// With a tolerance of 0 the circle of 400 lines may become at most 4 curves and stray by less than
// 1, a hundredth of its width. An explicit 0.02 buys closeness with up to 16 curves. A tolerance
// of 50 has to meet the same bounds as 0 on the wave, so a large value must not loosen the fit.
TEST(RebuildByFitting, MakesFewCurvesCloseToTheContour)
{
    const struct {
        const char* what;
        Shape shape;
        int segments;
        float tolerance;
        double farthest;
        int mostCurves;
    } cases[] = {
        {"circle", Circle, 400, 0, 1, 4},
        {"a coarse one", Circle, 24, 0, 1, 4},
        {"an exact one", Circle, 400, 0.02f, 0.03, 16},
        {"flower", Flower, 1500, 0, 1.1, 30},
        {"open wave", Wave, 300, 0, 1.1, 14},
        {"a tolerance above a hundredth of the extent", Wave, 300, 50, 1.1, 14},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<Path2D> contour = MakeContour(c.shape, c.segments);
        const Path2D original(*contour);
        contour->RebuildByFitting(c.tolerance);
        EXPECT_LT(FarthestVertex(original, *contour), c.farthest) << c.what;
        EXPECT_LE(contour->segments.Count(), c.mostCurves) << c.what;
        EXPECT_EQ(contour->GetEndPoint(), original.GetEndPoint()) << c.what;
        // The new segments must point back to the contour that holds them.
        for (const Segment2D* segment : contour->segments)
            EXPECT_EQ(segment->owner, contour.get()) << c.what;
    }
}

TEST(RebuildByFitting, ClosesSmoothlyWhereTheContourDoes)
{
    // Its start lies at no round coordinate.
    const std::unique_ptr<Path2D> contour = MakeContour([](double t) { return Flower(t + 0.1234567); }, 700);
    contour->RebuildByFitting(0);
    Point2D start = contour->GetStartTangent();
    Point2D end = contour->GetEndTangent();
    Normalize2(start);
    Normalize2(end);
    EXPECT_EQ(contour->GetEndPoint(), contour->start);
    // For unit vectors this allows the two tangents to differ by about a quarter of a degree.
    EXPECT_GT(Dot(start, end), 0.99999);
}

TEST(RebuildByFitting, KeepsCorners)
{
    const std::unique_ptr<Path2D> contour = MakeContour(Wave, 300);
    // Segment 50 ends at anchor 51, so the flag on a segment speaks for its end point. The same
    // holds for segment 200 and anchor 201.
    contour->segments[50]->flags |= kSegCorner; // marked as one
    contour->segments[200]->flags |= kSegBuilder;
    const Point2D marked = contour->GetAnchor(51);
    const Point2D built = contour->GetAnchor(201);
    contour->RebuildByFitting(0);
    EXPECT_TRUE(HasAnchor(*contour, marked));
    EXPECT_TRUE(HasAnchor(*contour, built));

    // A right angle without a mark, in a contour of short pieces.
    const std::unique_ptr<Path2D> angle = MakeContour(
        [](double t) { return t < 0.5 ? DVector2(100 * t, 3 * std::sin(7 * t)) : DVector2(50, 100 * t - 50); }, 100);
    // At anchor 50 the parameter is exactly 0.5, where the second branch takes over, so the corner
    // lies at (50, 0).
    const Point2D corner = angle->GetAnchor(50);
    angle->RebuildByFitting(0);
    EXPECT_TRUE(HasAnchor(*angle, corner));
}

TEST(RebuildByFitting, LeavesWhatIsNoPolylineAlone)
{
    const char* const curves = "0 0 m 10 0 20 10 20 20 c 20 90 90 90 90 20 c";
    EXPECT_EQ(Rebuild(curves), ToText(TextContour(curves)));
    const char* const loop = "0 0 m 50 0 L 90 50 10 50 50 0 c 100 0 L"; // the curve ends where it starts
    EXPECT_NE(Rebuild(loop).find("90 50 10 50 50 0 c"), std::string::npos);

    TextContour unmarked("0 0 m 10 0 l 20 1 l 30 3 l 40 6 l");
    const std::string before = ToText(unmarked);
    unmarked.RebuildByFitting(0);
    EXPECT_EQ(ToText(unmarked), before);

    // The hidden second line must stay a line of its own. Three segments remain because the fit
    // may not reach across it: the first line, the hidden one, and one for the two lines behind
    // it.
    TextContour hidden("0 0 m 10 0 l 20 0 l 30 5 l 40 15 l");
    hidden.flags |= kPathWarped;
    hidden.segments[1]->flags |= kSegNoStroke;
    hidden.RebuildByFitting(0);
    ASSERT_EQ(hidden.segments.Count(), 3);
    EXPECT_EQ(hidden.segments[1]->GetType(), kTypeLineSegment2D);
    EXPECT_TRUE(hidden.segments[1]->flags & kSegNoStroke);
}

TEST(RebuildByFitting, GoesOnToTheEnd)
{
    // No place may stand for "the contour ends here", and a tiny rest behind a corner is no end either.
    EXPECT_EQ(Rebuild("-61 -1 m -31 -1 L -1 -1 L 29 29 L 59 29 L"), "-61 -1 m -31 -1 l -1 -1 l 29 29 l 59 29 l");
    EXPECT_EQ(Rebuild("0 0 m 50 0 L 100 0 L 100 0.25 L"), "0 0 m 50 0 l 100 0 l 100 0.25 l");
    // Just the last operator differs from the case above, l in place of L, and now a curve has to
    // reach the end point.
    const std::string unmarked = Rebuild("0 0 m 50 0 L 100 0 L 100 0.25 l");
    EXPECT_NE(unmarked.find(" 100 0.25 c"), std::string::npos) << unmarked;
}
