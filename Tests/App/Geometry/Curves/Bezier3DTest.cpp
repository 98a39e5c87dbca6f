/*
 * Checks a cubic curve in space: splitting, reversing, crossing a plane and measuring its length.
 * The plane tests include curves that lie in the plane and must report no crossing. Lengths are
 * compared with a fine polygon, which needs nothing from the curve but its points.
 */
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Plane.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

const Bezier3D kArch({0, 0, 1}, {0, 4, 1}, {6, 4, 1}, {6, 0, 1});

// Sums 20000 chords as an independent reference. A polygon is no longer than its curve, and the
// shortfall is far below the tolerance used here.
double PolygonLength(const Bezier3D& curve)
{
    constexpr int kSteps = 20000;
    double length = 0;
    Vector3 last = curve.p0;
    for (int i = 1; i <= kSteps; i++) {
        // Dividing i anew, instead of adding up a step, makes the last point fall exactly on t =
        // 1.
        const Vector3 next = curve.PointAt(static_cast<double>(i) / kSteps);
        length += (next - last).Length();
        last = next;
    }
    return length;
}

} // namespace

TEST(Bezier3D, SplitsAndRunsBackwards)
{
    Bezier3D first, second;
    kArch.SplitAt(0, first, second);
    EXPECT_EQ(first.p3, kArch.p0);
    EXPECT_EQ(second, kArch);
    kArch.SplitAt(1, first, second);
    EXPECT_EQ(first, kArch);
    EXPECT_EQ(second.p0, kArch.p3);
    kArch.SplitHalf(first, second);
    EXPECT_EQ(first.p3, Vector3(3, 3, 1));

    Bezier3D backwards = kArch;
    backwards.Reverse();
    // A reversed curve at t is the original at 1 - t.
    EXPECT_EQ(backwards.PointAt(0.25), kArch.PointAt(0.75));
}

TEST(Bezier3D, CrossesAPlaneUnlessItLiesInIt)
{
    double parameters[3];
    // The arch has the height 12t(1 - t), which is 2.25 at t = 0.25 and 0.75. The parameters are
    // sorted first, so their order is left open.
    ASSERT_EQ(kArch.IntersectPlane(Plane({0, 1, 0}, {0, 2.25f, 0}), parameters), 2);
    std::sort(parameters, parameters + 2);
    EXPECT_NEAR(parameters[0], 0.25, 1e-12);
    EXPECT_NEAR(parameters[1], 0.75, 1e-12);
    EXPECT_EQ(kArch.IntersectPlane(Plane({0, 1, 0}, {0, 3.1f, 0}), parameters), 0);
    // The whole arch lies in z = 1. Every t would be a crossing, so none is reported; the plane at
    // 3.1 just passes above its top.
    EXPECT_EQ(kArch.IntersectPlane(Plane({0, 0, 1}, {0, 0, 1}), parameters), 0);

    // A slanted plane, which floats meet only nearly.
    const Plane slanted({0.1f, 0.2f, 0.3f}, {7.7f, 0.4f, 0.9f}, {-3.1f, 5.3f, 0.7f});
    const auto onPlane = [&slanted](float x, float y) {
        return Vector3(x, y, static_cast<float>(slanted.SolveZ(x, y)));
    };
    // All four control points lie in the plane, and so does the curve, except that rounding z to
    // float leaves tiny distances of either sign. These must not pass for crossings.
    const Bezier3D within(onPlane(1, 1), onPlane(2.3f, 4.1f), onPlane(5.9f, -3.3f), onPlane(8.1f, 2.7f));
    EXPECT_EQ(within.IntersectPlane(slanted, parameters), 0);
}

TEST(Bezier3D, MeasuresItsLength)
{
    // The straight curve is 9 long. The cusp brings the speed down to zero at t = 0.5, and the
    // last curve reverses at about 0.28 and 0.72, so it is longer than the distance between its
    // ends.
    const struct {
        const char* what;
        Bezier3D curve;
    } cases[] = {
        {"straight", {{0, 0, 0}, {1, 2, 2}, {2, 4, 4}, {3, 6, 6}}},
        {"an arch", kArch},
        {"a twisted one", {{0, 0, 0}, {100, 0, 50}, {-40, 80, 0}, {60, 60, 60}}},
        {"with a cusp", {{0, 0, 0}, {10, 10, 0}, {0, 10, 0}, {10, 0, 0}}},
        {"turning back on itself", {{0, 0, 0}, {20, 0, 0}, {-10, 0, 0}, {10, 0, 0}}},
    };
    for (const auto& c : cases)
        EXPECT_NEAR(c.curve.ArcLength(0, 1, 0.001), PolygonLength(c.curve), 0.005) << c.what;
    EXPECT_NEAR(kArch.ArcLength(0, 0.5, 0.001) * 2, kArch.ArcLength(0, 1, 0.001), 0.002);
}

TEST(Bezier3D, MeasuringAnAbsurdCurveEnds)
{
    // At 1e30 even doubles lie about 1e14 apart, so a tolerance of 0.001 is out of reach. The
    // measurement must end all the same and give a length of the right size.
    EXPECT_GT(Bezier3D({0, 0, 0}, {1e30f, 0, 0}, {0, 1e30f, 0}, {1, 1, 1}).ArcLength(0, 1, 0.001), 1e29);
}
