/*
 * Checks fixed-point numbers, matrices and hinted points against results worked out by hand. A
 * Fixed has 16 bits of fraction, so a raw 1 is the smallest step and values end just below 32768.
 * In the matrix tests a setter fills the matrix, further calls change it in place, and mapping a
 * point shows the outcome. Results are compared exactly, except for the inverse, which gets a
 * tolerance.
 */
#include "Graphics/Raster/HintedPoint.h"
#include "Graphics/Raster/Matrix.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

constexpr Fixed F(double value)
{
    return FixedFromDouble(value);
}

} // namespace

TEST(Fixed, ProductsAndQuotientsAreCutTowardZeroAndNeverWrap)
{
    // A bare 1 or -1 is one raw step, 1/65536. The product of -1 and 0.99 is -0.99 steps and gives
    // 0, where a plain right shift would give -1. Division by zero goes to the limit with the
    // dividend's sign.
    const struct {
        const char* what;
        Fixed result, expected;
    } cases[] = {
        {"product", PVXFixMul(F(1.5), F(-2)), F(-3)},
        {"positive product cut", PVXFixMul(1, F(0.99)), 0},
        {"negative product cut", PVXFixMul(-1, F(0.99)), 0},
        {"product too large", PVXFixMul(F(30000), F(2)), INT32_MAX},
        {"product too small", PVXFixMul(F(30000), F(-2)), INT32_MIN},
        {"quotient", PVXFixDiv(F(-3), F(2)), F(-1.5)},
        {"negative quotient cut", PVXFixDiv(-1, F(2)), 0},
        {"quotient too large", PVXFixDiv(F(2), 1), INT32_MAX},
        {"by zero", PVXFixDiv(F(2), 0), INT32_MAX},
        {"negative by zero", PVXFixDiv(F(-2), 0), INT32_MIN},
        {"square root", FixedPower(F(2.25), F(0.5)), F(1.5)},
        {"power one", FixedPower(12345, kFixedOne), 12345},
        {"no real power", FixedPower(F(-2), F(0.5)), 0},
        {"power too large", FixedPower(F(200), F(9)), INT32_MAX},
        {"from a float, cut", FixedFromDouble(-0.99 / kFixedOne), 0},
        {"not a number", FixedFromDouble(std::numeric_limits<double>::quiet_NaN()), 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.result, c.expected) << c.what;
}

TEST(Matrix, ConcatenatesTheGivenMatrixBeforeItsOwn)
{
    PVXMatrix matrix;
    PVXSetPVXMatrix(matrix, {F(2), 0, 0, F(3), F(10), F(20)});
    PVXTranslateMatrix(matrix, F(1), F(1));
    PVXConcatFixedMatrix(matrix, {0, F(1), F(-1), 0, 0, 0}, matrix); // a quarter turn
    // The last change applies first: the turn takes (5, 7) to (-7, 5), the move to (-6, 6), scale
    // and offset to (-2, 38). A vector skips both moves, so (-7, 5) becomes (-14, 15).
    PVXPoint point = {F(5), F(7)}, vector = point;
    EXPECT_TRUE(matrix.Map(point));
    EXPECT_EQ(point, PVXPoint({F(2 * (-7 + 1) + 10), F(3 * (5 + 1) + 20)}));
    EXPECT_TRUE(matrix.MapVector(vector));
    EXPECT_EQ(vector, PVXPoint({F(-14), F(15)}));
}

TEST(Matrix, TakesFloatsOnlyForWhatDoesNotFit)
{
    PVXMatrix matrix;
    PVXFixedMatrix values;
    PVXSetPVXMatrixFloat(matrix, {1.5f, 0, 0, 2, 30000, 0});
    EXPECT_TRUE(PVXMatrixToFixedMatrix(matrix, values));
    EXPECT_EQ(values, PVXFixedMatrix({F(1.5), 0, 0, F(2), F(30000), 0}));

    PVXScaleMatrix(matrix, F(25000), F(1)); // a = 37500
    EXPECT_FALSE(PVXMatrixToFixedMatrix(matrix, values));
    EXPECT_EQ(matrix.real.a, 37500);
    PVXPoint point = {F(-0.5), F(4)};
    EXPECT_TRUE(matrix.Map(point));
    EXPECT_EQ(point, PVXPoint({F(11250), F(8)}));
    // 20 * 37500 + 30000 is out of range: x stops at the limit and Map returns false, yet y is
    // still written.
    point = {F(20), F(4)};
    EXPECT_FALSE(matrix.Map(point));
    EXPECT_EQ(point, PVXPoint({INT32_MAX, F(8)}));
}

TEST(Matrix, InvertsExactlyEnoughForTheWholeDevice)
{
    const PVXFixedMatrix cases[] = {{F(300), 0, 0, F(300), F(-5000), F(77)},
                                    {F(0.01), F(0.02), F(-3), F(7), F(12), F(-9)},
                                    {kFixedOne, 0, 0, kFixedOne, F(8), F(9)}};
    for (const PVXFixedMatrix& values : cases) {
        PVXMatrix matrix, inverse;
        PVXSetPVXMatrix(matrix, values);
        inverse = matrix;
        ASSERT_TRUE(PVXInvertMatrix(inverse));
        // Going from device to user space and back shows an error of the inverse in device units,
        // far out where a small error in a factor counts most.
        const PVXExactPoint user = inverse.MapExactly(30000, -30000), device = matrix.MapExactly(user.x, user.y);
        EXPECT_NEAR(device.x, 30000, 0.05);
        EXPECT_NEAR(device.y, -30000, 0.05);
    }
    PVXMatrix singular;
    // 2 * 2 - 4 * 1 is 0, so there is no inverse; tx shows that the refused matrix was not
    // overwritten.
    PVXSetPVXMatrix(singular, {F(2), F(4), F(1), F(2), F(3), 0});
    EXPECT_FALSE(PVXInvertMatrix(singular));
    EXPECT_EQ(singular.fixed.tx, F(3));
}

TEST(Matrix, MapsRectanglesToTheirBounds)
{
    PVXMatrix matrix;
    PVXRect16 out;
    // x becomes -2y + 0.25, from -9.75 to -3.75, and y becomes 1.5x, from 1.5 to 4.5; the bounds
    // round outward. With y at 20000, x comes near -40000, which 16 bits cannot hold.
    PVXSetPVXMatrix(matrix, {0, F(1.5), F(-2), 0, F(0.25), 0});
    EXPECT_TRUE(PVXMapInt16RectToBounds({1, 2, 3, 5}, matrix, out));
    EXPECT_EQ(out, PVXRect16({-10, 1, -3, 5}));
    EXPECT_FALSE(PVXMapInt16RectToBounds({0, 0, 3, 20000}, matrix, out));
}

TEST(HintedPoint, AddsItsTermsAndRoundsToPixelsUnderAMatrix)
{
    // Only the point is passed on, so its terms must follow it directly in memory. (10, 10) plus
    // (1, 2) plus half of (4, 2) gives (13, 13).
    struct {
        PVXHintedPoint point;
        PVXHintTerm terms[5];
    } hinted = {{{F(10), F(10)}, 5},
                {{0, F(1), F(2), 0},
                 {2, F(4), F(2), F(0.5)},
                 {2, F(100), F(100), F(-1)}, // a negative factor adds nothing
                 {0x80000001, F(0.2), 0, 0}, // (13.2, 13) becomes the anchor
                 {0, F(2), F(4), 0}}};
    PVXPoint point;
    EXPECT_TRUE(ResolveHintedPoint(hinted.point, point, nullptr));
    EXPECT_EQ(point, PVXPoint({F(10) + F(1) + F(2) + F(0.2) + F(2), F(17)}));

    hinted.terms[0] = {3, F(2), F(0.5), 0}; // scales what lies between the anchor and the point: nothing yet
    hinted.terms[1] = {0x80000000, F(1), F(1), 0};
    hinted.terms[2] = {0, F(2), F(4), 0};
    hinted.terms[3] = {3, F(3), F(0.5), 0};
    // The count leaves out the fifth term above. The second term puts the anchor at (11, 11), the
    // third moves the point to (13, 15), and the last scales the distance (2, 4) by 3 and 0.5 to
    // (6, 2).
    hinted.point.count = 4;
    EXPECT_TRUE(ResolveHintedPoint(hinted.point, point, nullptr));
    EXPECT_EQ(point, PVXPoint({F(11 + 6), F(11 + 2)}));

    PVXMatrix matrix;
    PVXSetPVXMatrix(matrix, {F(0.5), 0, 0, F(0.3), 0, 0});
    EXPECT_TRUE(ResolveHintedPoint(hinted.point, point, &matrix));
    EXPECT_EQ(point, PVXPoint({F(9), F(4)})); // 8.5 and 3.9
}
