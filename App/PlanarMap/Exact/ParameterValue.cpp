/*
 * Orders exact positions along a polyline and turns them into integer points. Comparisons use
 * integers alone, so rounding enters only when a point is made, and both point functions leave
 * that to PointBetween.
 */
#include "App/PlanarMap/Exact/ParameterValue.h"

#include "App/PlanarMap/Support/EngineFailure.h"

namespace {

using Wide = __int128; // holds the product of two numerators, and of a scaled one with a coordinate

template<class Number>
int32_t Order(Number a, Number b)
{
    return (a > b) - (a < b);
}

int32_t CompareFractions(const iplpvl* q0, const iplpvl* q1)
{
    // This also settles 0 / 0, a position on a segment without length, which cross-multiplying
    // would make equal to every fraction.
    if (q0->num == 0 || q1->num == 0)
        return Order(q0->num, q1->num);
    if (q0->den == q1->den)
        return Order(q0->num, q1->num);
    return Order(Wide(q0->num) * q1->den, Wide(q1->num) * q0->den);
}

// a + (b - a) * num / den, rounded to the nearest integer, halves upward.
int32_t Between(int32_t a, int32_t b, Wide num, Wide den)
{
    // From 0 to -5 at 1 / 3 this is -5 + 1 = -4. Division truncates to -1, the negative remainder
    // takes off one more, and -2 is nearest to -1.67.
    const Wide product = num * (b - a) + den / 2;
    // Mostly both fit a machine word, which is much faster to divide.
    if (const int64_t p = static_cast<int64_t>(product), d = static_cast<int64_t>(den); p == product && d == den)
        return a + static_cast<int32_t>(p / d - (p % d < 0));
    return a + static_cast<int32_t>(product / den - (product % den < 0));
}

iplpnt* PointBetween(const iplpnt* a, const iplpnt* b, Wide num, Wide den, iplpnt* out)
{
    if (num == 0)
        *out = *a;
    else if (num == den)
        *out = *b;
    else
        *out = {Between(a->x, b->x, num, den), Between(a->y, b->y, num, den)};
    return out;
}

} // namespace

iplpvl* iplpvlset(iplpvl* q, int32_t i, int32_t t)
{
    ENGINE_CHECK("iplpvlset", 0 <= t && t <= 1);
    *q = {0, 0, static_cast<uint16_t>(i), t, 1};
    return q;
}

int32_t iplpvlcmp(const iplpvl* q0, const iplpvl* q1)
{
    if (q0->i == q1->i)
        return CompareFractions(q0, q1);
    if (q0->i > q1->i)
        return -iplpvlcmp(q1, q0);
    // Segment 3 at 5 / 5 equals segment 4 at 0 / 7, but at 4 / 5 it comes before.
    const bool same = q1->i == q0->i + 1 && q0->num == q0->den && q1->num == 0;
    return same ? 0 : -1;
}

iplpnt* iplpvlpnt(const iplpvl* q, const iplpnt* a, const iplpnt* b, iplpnt* out)
{
    return PointBetween(a, b, q->num, q->den, out);
}

iplpnt* iplpvlpnt1(const iplpvl* q, const iplpnt* a, const iplpnt* b, int32_t k, iplpnt* out)
{
    // Segment 2 at 1 / 4 with k = 5 gives 9 / 20, the same as 2.25 / 5.
    const Wide n = Wide(q->den) * q->i + q->num;
    const Wide d = Wide(q->den) * k;
    ENGINE_CHECK_TEXT("iplpvlpnt1", "mpicmp(n, IPLCINTS + 1, d, IPLCINTS + 1) <= 0", n <= d);
    return PointBetween(a, b, n, d, out);
}
