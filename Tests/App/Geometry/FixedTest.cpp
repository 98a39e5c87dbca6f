/*
 * Checks lengths, normalizing and conversions of fixed-point numbers, mostly at the edges where
 * results are cut off or limited to the range.
 */
#include "App/Geometry/Fixed.h"

#include <gtest/gtest.h>

TEST(Fixed, VectorLengthFollowsTheTable)
{
    const struct {
        double x, y, length;
    } cases[] = {
        {3, 4, 5}, {-3, 4, 5}, {4, -3, 5}, {0, 0, 0}, {0, -7, 7}, {2, 2, 2.8284271}, {16000, 16000, 22627.417}};
    // The margin grows with the length, from about 0.0002 at 5 to about 0.9 at 22627.
    for (const auto& c : cases) {
        const double length = FixedToDouble(FixedVectorLength(FixedFromDouble(c.x), FixedFromDouble(c.y)));
        EXPECT_NEAR(length, c.length, 2e-5 + c.length * 4e-5) << c.x << ',' << c.y;
    }
    EXPECT_EQ(FixedVectorLength(0, 0), 0);
    EXPECT_EQ(FixedVectorLength(kSmallestFixed, kSmallestFixed), kLargestFixed) << "longer than a Fixed can tell";
}

TEST(Fixed, NormalizesToFractions)
{
    const struct {
        FixedVector v, unit;
        Fixed length;
    } cases[] = {
        {{0, -kFixedOne}, {0, -kFractOne}, kFixedOne},
        {{0, 0}, {kLargestFixed, kLargestFixed}, 0},
    };
    // A zero vector has no direction: its length is 0 and both parts of the unit vector are set to
    // the largest value.
    for (const auto& c : cases) {
        FixedVector unit;
        EXPECT_EQ(FixedNormalize(c.v, unit), c.length);
        EXPECT_EQ(unit, c.unit);
    }
}

TEST(Fixed, ConversionsTruncateTowardZero)
{
    // -1.5 * 65536 is -98304 exactly, while 0.99999 * 65536 is about 65535.3 and loses its
    // fraction.
    EXPECT_EQ(FixedPairFromFloats({-1.5f, 0.99999f}), (FixedVector{-98304, 65535}));
    EXPECT_EQ(FixedPairFromFloats({-0.00001f, 1e9f}), (FixedVector{0, kLargestFixed}));
    EXPECT_EQ(MultiplyFixed(-3, kFixedOne / 2), -1);
    EXPECT_EQ(MultiplyFract(3 * kFixedOne, -kFractOne / 2), -3 * kFixedOne / 2);
    // Division by zero gives a limit by the sign of the numerator, and zero counts as positive.
    EXPECT_EQ(DivideToFract(-1, 0), kSmallestFixed);
    EXPECT_EQ(DivideToFixed(0, 0), kLargestFixed);
}
