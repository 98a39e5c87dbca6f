/*
 * Compares the engine's integers of several digits with the built-in 128-bit type. A number is an
 * array of 32-bit digits in two's complement, the most significant first. Of and ValueOf convert
 * between the two forms, Random mixes in digits at which carries and signs tip over, and the
 * operations are then checked against the same calculation in Wide. Sizes are chosen so that the
 * exact result fits 128 bits. Fixed seeds make a failure repeat.
 */
#include "App/PlanarMap/Support/BigInteger.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>
#include <vector>

namespace {

using Digits = std::vector<uint32_t>;
using Wide = __int128;

Digits Of(Wide value, int32_t n)
{
    Digits digits(n);
    // Fills from the last digit. Shifting a negative value brings in ones, so Of(-1, 2) is
    // {0xFFFFFFFF, 0xFFFFFFFF}. What doesn't fit n digits is dropped, which gives the wrapped
    // results expected of sums below.
    for (int32_t i = n - 1; i >= 0; --i, value >>= 32)
        digits[i] = static_cast<uint32_t>(value);
    return digits;
}

Wide ValueOf(const uint32_t* x, int32_t n)
{
    // Only the first digit carries a sign: {0xFFFFFFFF, 0} is -1 * 2^32.
    Wide value = static_cast<int32_t>(x[0]);
    for (int32_t i = 1; i < n; ++i)
        value = static_cast<Wide>(static_cast<unsigned __int128>(value) << 32 | x[i]);
    return value;
}

Wide ValueOf(const Digits& x)
{
    return ValueOf(x.data(), static_cast<int32_t>(x.size()));
}

// Of n digits, with many zeros, ones and borders among them.
Wide Random(std::mt19937& random, int32_t n)
{
    const uint32_t borders[] = {0, 1, 0xFFFFFFFF, 0x80000000, 0x7FFFFFFF, 2};
    Digits digits(n);
    for (uint32_t& digit : digits)
        digit = random() % 3 ? random() : borders[random() % 6];
    return ValueOf(digits);
}

int32_t Sign(Wide value)
{
    return (value > 0) - (value < 0);
}

} // namespace

TEST(BigInteger, AgreesWithTheMachinesArithmetic)
{
    std::mt19937 random(7);
    for (int i = 0; i < 100000; ++i) {
        // The second number never has more digits than the first, whose n digits also take the sum
        // and the difference.
        const int32_t n = 1 + random() % 3, m = 1 + random() % n;
        const Wide a = Random(random, n), b = Random(random, m);
        const Digits x = Of(a, n), y = Of(b, m);

        Digits z = x;
        mpiadd(z.data(), n, y.data(), m);
        ASSERT_EQ(z, Of(a + b, n));
        z = x;
        mpisub(z.data(), n, y.data(), m);
        ASSERT_EQ(z, Of(a - b, n));
        z = x;
        // The lowest number has no opposite of its own length: with one digit, -2^31 turns into
        // itself.
        mpineg(z.data(), n);
        ASSERT_EQ(z, Of(-a, n));
        // Both orders are asked, so the shorter number comes first too.
        ASSERT_EQ(mpicmp(x.data(), n, y.data(), m), Sign(a - b));
        ASSERT_EQ(mpicmp(y.data(), m, x.data(), n), Sign(b - a));
        ASSERT_EQ(mpisgn(x.data(), n), Sign(a));

        // Less than the number's width in bits. A positive shift goes left and a negative one
        // right, where it rounds down: -5 shifted by 1 is -3.
        const int32_t shift = random() % (32 * n);
        z = x;
        mpishf(z.data(), n, shift);
        ASSERT_EQ(z, Of(static_cast<Wide>(static_cast<unsigned __int128>(a) << shift), n));
        z = x;
        mpishf(z.data(), n, -shift);
        ASSERT_EQ(z, Of(a >> shift, n));

        // Longer products don't fit Wide: 3 and 2 digits would already need up to 160 bits.
        if (n + m <= 4) {
            Digits product(n + m);
            mpimul(product.data(), x.data(), n, y.data(), m);
            ASSERT_EQ(ValueOf(product), a * b);
        }
    }
}

TEST(BigInteger, DividesTowardMinusInfinity)
{
    std::mt19937 random(8);
    for (int i = 0; i < 100000; ++i) {
        const int32_t n = 1 + random() % 3, m = 1 + random() % 3;
        const Wide a = Random(random, n), b = Random(random, m);
        const Digits x = Of(a, n), y = Of(b, m);
        // A quotient can need one digit more than the dividend. It starts at q[0], and only the
        // first `length` digits count.
        Digits q(n + 1), r(m);
        const int32_t length = mpidiv(q.data(), r.data(), x.data(), n, y.data(), m);
        if (b == 0) {
            ASSERT_EQ(length, 0);
            continue;
        }
        ASSERT_GT(length, 0);
        // C++ rounds toward zero, so the remainder is moved to the sign of the divisor. For -7 /
        // 2, % gives -1, which becomes 1, and the quotient is (-7 - 1) / 2 = -4.
        const Wide remainder = (a % b + b) % b;
        ASSERT_EQ(ValueOf(r), remainder);
        ASSERT_EQ(ValueOf(q.data(), length), (a - remainder) / b);
    }
}

TEST(BigInteger, CountsTheDigitsOfAQuotient)
{
    // In the last case the quotient is 2^63. In two digits its top bit would read as a sign, so it
    // takes three.
    const struct {
        Wide x;
        int32_t n;
        Wide y, q, r;
        int32_t length;
    } cases[] = {
        {-7, 1, 2, -4, 1, 1},
        {7, 1, -2, -4, -1, 1},
        {-7, 1, -2, 3, -1, 1},
        {7, 1, 2, 3, 1, 1},
        {-(Wide(1) << 63), 2, -1, Wide(1) << 63, 0, 3},
    };
    for (const auto& c : cases) {
        Digits q(c.n + 1), r(1);
        const Digits x = Of(c.x, c.n), y = Of(c.y, 1);
        ASSERT_EQ(mpidiv(q.data(), r.data(), x.data(), c.n, y.data(), 1), c.length);
        EXPECT_EQ(ValueOf(q.data(), c.length), c.q);
        EXPECT_EQ(ValueOf(r), c.r);
    }
}

TEST(BigInteger, TellsWhenDigitsAreLost)
{
    // A leading digit counts unless it only repeats the sign of the next. {0, 0x80000000} needs
    // both, as 0x80000000 alone is negative, but {0xFFFFFFFF, 0x80000000} is -2^31 and fits one.
    // The lowest digit is stored even when others are lost.
    const struct {
        Digits from;
        int32_t significant, lost;
    } cases[] = {
        {{1, 0}, 2, 1},          {{0xFFFFFFFF, 0x80000000}, 1, 0}, {{0, 0x80000000}, 2, 1},
        {{0, 0, 5}, 1, 0},       {{0xFFFFFFFF, 0xFFFFFFFF}, 1, 0}, {{0xFFFFFFFF, 0x7FFFFFFF}, 2, 1},
        {{7, 0, 0x12345}, 3, 1},
    };
    for (const auto& c : cases) {
        const int32_t n = static_cast<int32_t>(c.from.size());
        uint32_t to;
        EXPECT_EQ(mpilen(c.from.data(), n), c.significant);
        EXPECT_EQ(mpiset(&to, 1, c.from.data(), n), c.lost);
        EXPECT_EQ(to, c.from.back());
    }
}

TEST(BigInteger, FindsTheGreatestCommonDivisor)
{
    std::mt19937_64 random(9);
    for (int i = 0; i < 10000; ++i) {
        const int64_t common = 1 + random() % 100000;
        const int64_t a = random() % 10 ? common * (random() % (int64_t(1) << 40)) : 0;
        // In even rounds the factor is below 16, so b is now and then 0, as a is in about a tenth
        // of the rounds. The divisor is then the other number. Products stay below 2^57 and fit
        // two digits.
        const int64_t b = common * (random() % (int64_t(1) << (i % 2 ? 40 : 4)));
        Digits x = Of(a, 2), y = Of(b, 2), q(3), r(2);
        EXPECT_EQ(mpigcd(q.data(), r.data(), x.data(), y.data(), 2), 0);
        ASSERT_EQ(ValueOf(r), std::gcd(a, b)) << a << ' ' << b;
    }
}

TEST(BigInteger, TakesTheWholePartOfADouble)
{
    // Rounds toward zero, unlike the division: -1.9 gives -1. The largest value is still below
    // 2^63, where two digits end.
    const double values[] = {0, 1.9, -1.9, 4294967296.5, -123456789012345.75, 9e18};
    for (const double value : values) {
        Digits x(2);
        mpisetd(x.data(), 2, value);
        EXPECT_EQ(ValueOf(x), static_cast<int64_t>(value)) << value;
    }
    uint32_t x[3];
    // Three digits are refused whatever the value.
    EXPECT_STREQ(catch1([&] { mpisetd(x, 3, 1); }).message, "(\"mpisetd\", 0)");
}

TEST(BigInteger, ScalesWithHalvesRoundedUpward)
{
    // 5 / 2 = 2.5 becomes 3 and -2.5 becomes -2. The case of three equal large numbers has a
    // product far beyond 32 bits, though its result fits.
    const struct {
        int32_t a, b, d, result;
    } cases[] = {{5, 1, 2, 3},
                 {-5, 1, 2, -2},
                 {7, 3, 4, 5},
                 {2147483647, 2147483647, 2147483647, 2147483647},
                 {-2147483647, 3, 7, -920350134},
                 {9, 1, -3, -3}};
    for (const auto& c : cases)
        EXPECT_EQ(mpimuldiv1(c.a, c.b, c.d), c.result) << c.a << " * " << c.b << " / " << c.d;
}
