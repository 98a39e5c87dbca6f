/*
 * Checks normalizing, bisecting and text streaming of 2D points, and the conversion of a double to
 * int32_t, on ordinary values and at the edges: the zero vector, opposite directions, broken text
 * and NaN.
 */
#include "App/Geometry/Point2D.h"
#include "App/Geometry/Saturate.h"

#include <gtest/gtest.h>

#include <limits>
#include <sstream>

TEST(Point2D, NormalizeLeavesTheZeroVector)
{
    Point2D zero;
    Normalize2(zero);
    EXPECT_EQ(zero, Point2D());
    Point2D v(3, -4);
    Normalize2(v);
    EXPECT_EQ(v, Point2D(0.6f, -0.8f));
}

TEST(Point2D, UnitBisectorTurnsTheFirstOfOppositeDirections)
{
    // Lengths do not weigh in: (5, 0) and (0, 0.1) still give the 45 degree direction. Nearly
    // opposite directions count as opposite, and the answer is then a turned by 90 degrees
    // counter-clockwise, so (0, 2) gives (-1, 0).
    const struct {
        Point2D a, b, bisector;
    } cases[] = {
        {{1, 0}, {-1, 0.01f}, {0, 1}},
        {{1, 0}, {0, 1}, {0.70710677f, 0.70710677f}},
        {{5, 0}, {0, 0.1f}, {0.70710677f, 0.70710677f}},
        {{0, 2}, {0, -2}, {-1, 0}},
    };
    for (const auto& c : cases) {
        const Point2D bisector = UnitBisector(c.a, c.b);
        EXPECT_FLOAT_EQ(bisector.x, c.bisector.x);
        EXPECT_FLOAT_EQ(bisector.y, c.bisector.y);
    }
}

TEST(Point2D, ReadsWhatItWrote)
{
    std::stringstream text;
    text << Point2D(-1.5f, 300);
    EXPECT_EQ(text.str(), "-1.5 300");
    Point2D p;
    text >> p;
    EXPECT_EQ(p, Point2D(-1.5f, 300));

    // The first number parses and the second does not; p must keep both old coordinates and not
    // take the 12.
    std::stringstream broken("12 x");
    EXPECT_FALSE(broken >> p);
    EXPECT_EQ(p, Point2D(-1.5f, 300));
}

TEST(SaturatingInt, TruncatesAndStopsAtTheEndsOfTheRange)
{
    const double infinity = std::numeric_limits<double>::infinity();
    const struct {
        double value;
        int32_t integer;
    } cases[] = {
        {1.9, 1},          {-1.9, -1},         {2147483647.5, INT32_MAX}, {-2147483648.5, INT32_MIN},
        {1e30, INT32_MAX}, {-1e30, INT32_MIN}, {infinity, INT32_MAX},     {-infinity, INT32_MIN},
        {std::nan(""), 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(SaturatingInt(c.value), c.integer) << c.value;
}
