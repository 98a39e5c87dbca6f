/*
 * Builds matrices from a tilt, a stretch along z and a turn, and checks that the whole motion
 * found by StretchAndTurn rebuilds them, including flat, mirrored and half-circle cases.
 */
#include "App/Geometry/StretchAndTurn.h"

#include <gtest/gtest.h>

namespace {

TEST(StretchAndTurn, BothTogetherAreTheMatrix)
{
    // The axis has length 1 so that axis * degrees has the angle as its length.
    const Vector3 axis = Normalized(Vector3(1, 2, -1)), tilt(20, 0, 40);
    const struct {
        const char* what;
        Vector3 before;
        double thickness, degrees;
    } cases[] = {
        {"a turn", {}, 1, 50},
        {"all but half a circle", {}, 1, 179.95},
        {"half a circle", {}, 1, 180},
        {"thin", tilt, 0.01, 120},
        {"as flat as rounding lets it be", tilt, 1e-9, 120},
        {"mirrored", tilt, -2, 70},
    };
    for (const auto& c : cases) {
        Matrix4 matrix = TurnMatrix(c.before);
        matrix.Scale(1, 1, c.thickness);
        matrix *= TurnMatrix(axis * c.degrees);
        const Matrix4 whole = StretchAndTurn(matrix).Part(1);
        for (int i = 0; i < 11; ++i)
            EXPECT_NEAR(whole.m[i], matrix.m[i], 1e-5) << c.what;
    }
}

} // namespace
