/*
 * Does arithmetic on integers stored as runs of 32-bit digits, with operands of unequal length
 * matched by extending the sign of the shorter one. Addition and subtraction share one carry loop.
 * Multiplication and division first treat their operands as unsigned and set the signs right
 * afterwards, and the greatest common divisor repeats that division on ever shorter operands.
 * Nothing is kept between calls, and every result goes into digits that the caller provides.
 */
#include "App/PlanarMap/Support/BigInteger.h"

#include "App/PlanarMap/Support/EngineFailure.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

constexpr int32_t kDigitBits = 32;
constexpr double kDigitBase = 4294967296.0;

bool IsNegative(const uint32_t* x)
{
    return static_cast<int32_t>(x[0]) < 0;
}

uint32_t SignDigit(const uint32_t* x)
{
    return IsNegative(x) ? 0xFFFFFFFF : 0;
}

// The digit with that many digits below it; beyond the top one the sign goes on.
uint32_t DigitAt(const uint32_t* x, int32_t n, int32_t below)
{
    return below < n ? x[n - 1 - below] : SignDigit(x);
}

// x := x + (y ^ flip) + carry, with y sign-extended
void Accumulate(uint32_t* x, int32_t n, const uint32_t* y, int32_t m, uint32_t flip, uint64_t carry)
{
    // Subtraction is x + ~y + 1: mpisub passes a flip of all ones and a carry of 1.
    for (int32_t below = 0; below < n; ++below) {
        carry += uint64_t(x[n - 1 - below]) + (DigitAt(y, m, below) ^ flip);
        x[n - 1 - below] = static_cast<uint32_t>(carry);
        carry >>= kDigitBits;
    }
}

// The next quotient digit of the remainder u (k + 1 digits) by v (k digits, top bit set); u becomes
// what remains, its first digit 0.
uint32_t DivideStep(uint32_t* u, const uint32_t* v, int32_t k)
{
    // The first k digits of u must be less than v, or the quotient digit would not fit. The
    // estimate from the leading digits is never too small, and the second digit of v corrects
    // nearly all that are too large.
    const uint64_t top = uint64_t(u[0]) << kDigitBits | u[1];
    uint64_t digit = top / v[0], rest = top % v[0];
    while (digit >> kDigitBits || (k > 1 && digit * v[1] > (rest << kDigitBits | u[2]))) {
        --digit;
        rest += v[0];
        // From here on the test above could not hold any more, and shifting rest would lose its
        // top bit.
        if (rest >> kDigitBits)
            break;
    }

    // Subtracts digit * v from u in one pass. The carry brings the upper half of each product to
    // the next digit, and the borrow is 0 or -1 between digits.
    uint64_t carry = 0;
    int64_t borrow = 0;
    for (int32_t i = k; i >= 0; --i) {
        carry += i ? digit * v[i - 1] : 0;
        borrow += int64_t(u[i]) - static_cast<uint32_t>(carry);
        u[i] = static_cast<uint32_t>(borrow);
        borrow >>= kDigitBits;
        carry >>= kDigitBits;
    }
    if (borrow == 0)
        return static_cast<uint32_t>(digit);

    // One too many; it happens once in some billions.
    carry = 0;
    // Adds v back once; the carry out of the top digit cancels the borrow and is dropped.
    for (int32_t i = k; i >= 0; --i) {
        carry += uint64_t(u[i]) + (i ? v[i - 1] : 0);
        u[i] = static_cast<uint32_t>(carry);
        carry >>= kDigitBits;
    }
    return static_cast<uint32_t>(digit - 1);
}

// Divides the n + 1 digits in q by the m digits in r, both taken without sign, and leaves the quotient
// in q and the remainder in r. Answers the digits of the quotient, 0 for a divisor of 0.
int32_t DivideMagnitudes(uint32_t* q, int32_t n, uint32_t* r, int32_t m)
{
    uint32_t* const divisor = std::find_if(r, r + m, [](uint32_t digit) { return digit != 0; });
    const int32_t k = static_cast<int32_t>(r + m - divisor);
    if (k == 0)
        return 0;
    // Such a divisor is larger than the dividend, so the quotient is 0 and the dividend itself is
    // the remainder.
    if (k > n) {
        mpiset(r, m, q, n + 1);
        q[0] = 0;
        return 1;
    }

    // Shifting both numbers alike leaves the quotient as it is and sets the divisor's top bit,
    // which DivideStep relies on. The leading zero digit of q takes up the bits that are pushed
    // out.
    const int32_t shift = std::countl_zero(divisor[0]);
    mpishf(q, n + 1, shift);
    mpishf(divisor, k, shift);
    const int32_t length = n + 1 - k;
    // Each step leaves 0 in the first digit of its window, so the quotient digit can take that
    // place. The last k digits end up as the remainder.
    for (int32_t j = 0; j < length; ++j)
        q[j] = DivideStep(q + j, divisor, k);

    std::fill(r, divisor, 0);
    std::copy(q + length, q + n + 1, divisor);
    mpishf(r, m, -shift);
    // mpishf has filled in copies of the top bit, which is not a sign in a magnitude.
    r[0] &= 0xFFFFFFFF >> shift;
    return length;
}

} // namespace

// A leading digit can go only if the next one carries the same sign: {0, 5} has length 1, but {0,
// 0x80000000} keeps 2, as it would turn negative.
int32_t mpilen(const uint32_t* x, int32_t n)
{
    for (; n > 1 && x[0] == SignDigit(x + 1); ++x)
        --n;
    return n;
}

int32_t mpiseti(uint32_t* x, int32_t n, int32_t v)
{
    const uint32_t digit = static_cast<uint32_t>(v);
    return mpiset(x, n, &digit, 1);
}

int32_t mpiset(uint32_t* x, int32_t n, const uint32_t* y, int32_t m)
{
    for (int32_t below = 0; below < n; ++below)
        x[n - 1 - below] = DigitAt(y, m, below);
    // Digits cut off must all equal the sign of the result. Cutting {0, 0x80000000} to one digit
    // answers 1, because what is left reads as negative.
    const int32_t dropped = std::max(m - n, 0);
    return std::any_of(y, y + dropped, [sign = SignDigit(x)](uint32_t digit) { return digit != sign; });
}

int32_t mpisetd(uint32_t* x, int32_t n, double d)
{
    ENGINE_CHECK_TEXT("mpisetd", "0", n == 2);
    const auto lowDigit = [](double value) { return static_cast<uint32_t>(std::fmod(std::trunc(value), kDigitBase)); };
    // Fractions are dropped towards zero, so -1.5 becomes -1. Infinities and NaN give 0, and fmod
    // keeps the conversion to uint32_t in range for large values.
    const double magnitude = std::abs(d);
    x[0] = std::isfinite(d) ? lowDigit(magnitude / kDigitBase) : 0;
    x[1] = std::isfinite(d) ? lowDigit(magnitude) : 0;
    return d >= 0 ? 0 : mpineg(x, n);
}

int32_t mpisgn(const uint32_t* x, int32_t n)
{
    if (IsNegative(x))
        return -1;
    return std::any_of(x, x + n, [](uint32_t digit) { return digit != 0; });
}

int32_t mpicmp(const uint32_t* a, int32_t na, const uint32_t* b, int32_t nb)
{
    if (IsNegative(a) != IsNegative(b))
        return IsNegative(a) ? -1 : 1;
    // With equal signs, two's-complement digits order like unsigned ones, from the top down.
    for (int32_t below = std::max(na, nb) - 1; below >= 0; --below) {
        const uint32_t da = DigitAt(a, na, below), db = DigitAt(b, nb, below);
        if (da != db)
            return da < db ? -1 : 1;
    }
    return 0;
}

int32_t mpineg(uint32_t* x, int32_t n)
{
    uint64_t carry = 1;
    for (int32_t i = n - 1; i >= 0; --i) {
        carry += static_cast<uint32_t>(~x[i]);
        x[i] = static_cast<uint32_t>(carry);
        carry >>= kDigitBits;
    }
    return 0;
}

int32_t mpiadd(uint32_t* x, int32_t n, const uint32_t* y, int32_t m)
{
    Accumulate(x, n, y, m, 0, 0);
    return 0;
}

int32_t mpisub(uint32_t* x, int32_t n, const uint32_t* y, int32_t m)
{
    Accumulate(x, n, y, m, 0xFFFFFFFF, 1);
    return 0;
}

// z is cleared before the factors are read, so it must not share digits with them.
int32_t mpimul(uint32_t* z, const uint32_t* x, int32_t n, const uint32_t* y, int32_t m)
{
    std::fill(z, z + n + m, 0);
    for (int32_t i = n - 1; i >= 0; --i) {
        uint64_t carry = 0;
        for (int32_t j = m - 1; j >= 0; --j) {
            // The largest product plus two full digits is exactly 2^64 - 1, so this cannot
            // overflow.
            carry += uint64_t(x[i]) * y[j] + z[i + j + 1];
            z[i + j + 1] = static_cast<uint32_t>(carry);
            carry >>= kDigitBits;
        }
        z[i] = static_cast<uint32_t>(carry);
    }
    // So far a negative factor counted as itself plus 2 to the power of its bits.
    if (IsNegative(x))
        mpisub(z, m, y, m);
    // For 3 * -1 in single digits the loop gives {2, 0xFFFFFFFD}; taking 3 from the upper digit
    // leaves -3.
    if (IsNegative(y))
        mpisub(z, n, x, n);
    return 0;
}

int32_t mpishf(uint32_t* x, int32_t n, int32_t s)
{
    const uint32_t sign = SignDigit(x);
    const int32_t digits = std::abs(s) / kDigitBits, bits = std::abs(s) % kDigitBits;
    const auto pair = [&](int32_t i) { // digits i and i + 1, what lies outside included
        const auto digit = [&](int32_t k) { return k < 0 ? sign : k < n ? x[k] : 0; };
        return uint64_t(digit(i)) << kDigitBits | digit(i + 1);
    };
    // Works in place: a left shift reads only at or after the digit it writes, a right shift only
    // at or before it, hence the opposite directions.
    if (s > 0) {
        for (int32_t i = 0; i < n; ++i)
            x[i] = static_cast<uint32_t>(pair(i + digits) << bits >> kDigitBits);
    } else {
        for (int32_t i = n - 1; i >= 0; --i)
            x[i] = static_cast<uint32_t>(pair(i - digits - 1) >> bits);
    }
    return 0;
}

// y is read again after r has been written, so the two must not share digits.
int32_t mpidiv(uint32_t* q, uint32_t* r, const uint32_t* x, int32_t n, const uint32_t* y, int32_t m)
{
    const bool xNegative = IsNegative(x), yNegative = IsNegative(y);
    mpiset(q, n + 1, x, n);
    mpiset(r, m, y, m);
    if (xNegative)
        mpineg(q, n + 1);
    if (yNegative)
        mpineg(r, m);
    const int32_t length = DivideMagnitudes(q, n, r, m);
    if (length == 0)
        return 0;

    if (xNegative)
        mpineg(r, m);
    // Turns truncation into floor: -7 / 2 arrives as 3 and -1, becomes -3 and -1, and ends as -4
    // and 1.
    if (xNegative != yNegative) {
        mpineg(q, length);
        if (mpisgn(r, m) != 0) {
            const uint32_t one = 1;
            mpisub(q, length, &one, 1);
            mpiadd(r, m, y, m);
        }
    } else if (IsNegative(q)) {
        // A positive quotient with its top bit set needs a zero digit before it, as in -2^31 / -1
        // with single digits.
        std::copy_backward(q, q + length, q + length + 1);
        q[0] = 0;
        return length + 1;
    }
    return length;
}

// Euclid's method: the larger number is replaced by its remainder until one is 0. From 12 and 18
// the pairs go 18, 12, then 12, 6, then 6, 0. Only the pointers are swapped, and digits that
// neither number needs are skipped.
int32_t mpigcd(uint32_t* q, uint32_t* r, uint32_t* a, uint32_t* b, int32_t n)
{
    for (int32_t length = n;;) {
        const int32_t spare = length - std::max(mpilen(a, length), mpilen(b, length));
        a += spare;
        b += spare;
        length -= spare;
        if (mpicmp(a, length, b, length) < 0)
            std::swap(a, b);
        if (mpisgn(b, length) == 0)
            return mpiset(r, n, a, length);
        mpidiv(q, r, a, length, b, length);
        std::copy(r, r + length, a);
    }
}

int32_t mpimuldiv1(int32_t a, int32_t b, int32_t d)
{
    // Adding half of d and then taking the floor rounds halves upward: 7 / 2 gives 4 and -7 / 2
    // gives -3.
    const int64_t product = int64_t(a) * b + (d >> 1);
    return static_cast<int32_t>(product / d - (product % d != 0 && (product < 0) != (d < 0)));
}
