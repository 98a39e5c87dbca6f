/*
 * Checks the cutting of curves and lines at the near plane, where a depth equal to the near
 * distance still counts as visible. Curves are tested against a table with the expected number of
 * parts, and then, like the random ones, against a dense sampling that compares the ranges shown
 * with the depths. Lines are cut in place and compared exactly.
 */
#include "App/Geometry/View/NearClip.h"
#include "App/Geometry/Curves/Bezier3D.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr float kNear = 10;

// Its x is the parameter, so that a part shows where it comes from.
Bezier3D CurveOfDepths(float z0, float z1, float z2, float z3)
{
    // Evenly spaced control values from 0 to 1 make x equal to the parameter.
    return {{0, 0, z0}, {1 / 3.0f, 0, z1}, {2 / 3.0f, 0, z2}, {1, 0, z3}};
}

// Compares with a fine sampling. Next to the plane either answer will do.
void ExpectExactlyTheVisibleParts(const Bezier3D& curve, const std::string& what)
{
    Bezier3D parts[4];
    const int count = ClipCurveAtNear(curve, kNear, parts);
    for (int i = 0; i < count; i++) {
        // No tolerance here: an end that lies even slightly behind the plane is an error.
        EXPECT_GE(parts[i].p0.z, kNear) << what;
        EXPECT_GE(parts[i].p3.z, kNear) << what;
    }
    for (int step = 0; step <= 1000; step++) {
        const Vector3 point = curve.PointAt(step / 1000.0);
        // So close to the plane, rounding may put the sample on the other side of the cut.
        if (std::fabs(point.z - kNear) < 0.001)
            continue;
        const bool shown = std::any_of(
            parts, parts + count, [&](const Bezier3D& part) { return part.p0.x <= point.x && point.x <= part.p3.x; });
        ASSERT_EQ(shown, point.z >= kNear) << what << " at " << point.x;
    }
}

} // namespace

TEST(NearClip, ShowsTheVisiblePartsOfACurve)
{
    // Handles alone do not decide. With 14, 9, 9, 14 the lowest depth is (14 + 27 + 27 + 14) / 8 =
    // 10.25, so the curve stays whole. With 16, 8, 8, 16 it is exactly 10, and the curve is split
    // where it touches. A curve that starts on the plane and goes behind it yields no part for
    // that single point.
    const struct {
        const char* what;
        float z0, z1, z2, z3;
        int parts;
    } cases[] = {
        {"in view", 11, 12, 13, 14, 1},
        {"behind", 1, 2, 3, 4, 0},
        {"in the plane", 10, 10, 10, 10, 1},
        {"in a plane behind", 9, 9, 9, 9, 0},
        {"leaves", 14, 12, 8, 6, 1},
        {"enters", 6, 8, 12, 14, 1},
        {"dips", 14, 0, 0, 14, 2},
        {"rises", 6, 20, 20, 6, 1},
        {"crosses three times", 6, 26, -6, 14, 2},
        {"stays in view although its handles do not", 14, 9, 9, 14, 1},
        {"touches the plane", 16, 8, 8, 16, 2},
        {"starts on the plane and leaves", 10, 16, 12, 4, 1},
        {"starts on the plane and ends behind", 10, 8, 8, 6, 0},
        {"ends on the plane", 4, 12, 16, 10, 1},
    };
    for (const auto& c : cases) {
        const Bezier3D curve = CurveOfDepths(c.z0, c.z1, c.z2, c.z3);
        Bezier3D parts[4];
        EXPECT_EQ(ClipCurveAtNear(curve, kNear, parts), c.parts) << c.what;
        ExpectExactlyTheVisibleParts(curve, c.what);
    }

    std::mt19937 random(3);
    // Depths on both sides of 10 produce the different kinds of crossing. The fixed seed makes the
    // run repeatable.
    std::uniform_real_distribution<float> depth(0, 20);
    for (int i = 0; i < 300; i++)
        ExpectExactlyTheVisibleParts(CurveOfDepths(depth(random), depth(random), depth(random), depth(random)),
                                     "random curve " + std::to_string(i));
}

TEST(NearClip, CutsALineOnThePlane)
{
    // From depth 14 to 6 the plane at 10 is reached halfway, so (8, 16) shrinks to (4, 8). The end
    // in view stays as it is, and the direction of the line is kept.
    const struct {
        const char* what;
        Vector3 from, to;
        bool shown;
        Vector3 newFrom, newTo;
    } cases[] = {
        {"in view", {0, 0, 10}, {4, 4, 14}, true, {0, 0, 10}, {4, 4, 14}},
        {"behind", {0, 0, 9}, {4, 4, 5}, false, {}, {}},
        {"leaving", {0, 0, 14}, {8, 16, 6}, true, {0, 0, 14}, {4, 8, 10}},
        {"entering", {8, 16, 6}, {0, 0, 14}, true, {4, 8, 10}, {0, 0, 14}},
    };
    for (const auto& c : cases) {
        Vector3 from = c.from;
        Vector3 to = c.to;
        ASSERT_EQ(ClipLineAtNear(from, to, kNear), c.shown) << c.what;
        // The ends are compared only for a line that is shown; for a hidden one the result alone
        // counts.
        if (c.shown) {
            EXPECT_EQ(from, c.newFrom) << c.what;
            EXPECT_EQ(to, c.newTo) << c.what;
        }
    }
}
