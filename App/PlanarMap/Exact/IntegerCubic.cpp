/*
 * Steps, cuts and halves cubic Bezier curves in integer arithmetic. iplbc3dph picks the depth k,
 * iplbc3set turns the control points into forward differences for 2^k steps, and iplbc3pnts then
 * yields the points by additions alone. Its state carries on from call to call, so it must be set
 * first and read in order. Pieces between two parameters come from CutOut, which iplbc3sub feeds
 * with polyline positions and iplbc3rep1 with fractions.
 */
#include "App/PlanarMap/Exact/IntegerCubic.h"

#include "App/PlanarMap/Support/BigInteger.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <cstdlib>

namespace {

constexpr int64_t kCloseBound = 536870911; // up to here the step count takes the bend's exact share

// How far the control polygon turns at its two inner points, in the larger coordinate.
int64_t LargestBend(const iplpnt* c)
{
    int64_t largest = 0;
    for (int32_t i = 0; i < 2; ++i) {
        const int64_t x = int64_t(c[i + 2].x) - 2 * int64_t(c[i + 1].x) + c[i].x;
        const int64_t y = int64_t(c[i + 2].y) - 2 * int64_t(c[i + 1].y) + c[i].y;
        largest = std::max({largest, std::abs(x), std::abs(y)});
    }
    return largest;
}

void SetCoordinate(iplbc3fd* state, int32_t axis, int32_t k, int64_t c0, int64_t c1, int64_t c2, int64_t c3)
{
    // The coordinate is c0 + a*t + b*t^2 + c*t^3, and f[1] to f[3] are its differences for a step
    // of 1 / 2^k. For 0, 0, 0, 8 and k = 1, a and b are 0 and c is 8; the differences are 1, 6 and
    // 6, which step through 0, 1, 8. The shift 32 - 3 * k is 2 at k = 10 and would be negative at
    // 11, hence IPLBC3DEPTH1. The half added to f[0] makes dropping the fraction round to nearest.
    const uint64_t a = 3 * (c1 - c0);
    const uint64_t b = 3 * (c0 - 2 * c1 + c2);
    const uint64_t c = c3 - 3 * c2 + 3 * c1 - c0;
    // The differences may wrap; the values they add up to fit and come out exact.
    state->f[0][axis] = (static_cast<uint64_t>(c0) << 32) + (uint64_t(1) << 31);
    state->f[1][axis] = ((((a << k) + b) << k) + c) << (32 - 3 * k);
    state->f[2][axis] = ((b << k) + 3 * c) << (33 - 3 * k);
    state->f[3][axis] = 6 * c << (32 - 3 * k);
}

// The four points of the piece of a cubic from one parameter to another: at0 and at1 answer the point
// at that parameter between two points.
template<class At0, class At1>
void CutOut(const iplpnt* c, At0&& at0, At1&& at1, iplpnt* out)
{
    // Two rounds of de Casteljau at one parameter leave two points. A third round at the same
    // parameter gives the piece's end, and one at the other parameter gives the control point
    // beside it.
    const auto inner = [c](auto&& at, iplpnt& left, iplpnt& right) {
        const iplpnt middle = at(c[1], c[2]);
        left = at(at(c[0], c[1]), middle);
        right = at(middle, at(c[2], c[3]));
    };
    iplpnt left, right;
    inner(at0, left, right);
    out[0] = at0(left, right);
    out[1] = at1(left, right);
    inner(at1, left, right);
    out[2] = at0(left, right);
    out[3] = at1(left, right);
}

bool IsAt(const iplpvl* q, int32_t i, int32_t type)
{
    return q->i == i && iplpvltyp(q) == type;
}

// Halves round up, also below zero: 3 and 4 give 4, -3 and -4 give -3.
iplpnt Middle(const iplpnt& a, const iplpnt& b)
{
    return {(a.x + b.x + 1) >> 1, (a.y + b.y + 1) >> 1};
}

} // namespace

int32_t iplbc3dph(const iplpnt* cubic, int32_t eps)
{
    ENGINE_CHECK("iplbc3dph", 1 <= eps && eps <= IPLPNTMAXCD);
    // With both inner points on the ends the curve is a straight line, so one chord will do.
    if (iplpnteq(&cubic[0], &cubic[1]) && iplpnteq(&cubic[2], &cubic[3]))
        return 0;
    const int64_t bend = LargestBend(cubic), tolerance = 4 * int64_t(eps);
    int64_t steps; // the square of the number of chords
    // A chord count n leaves an error of at most 3/4 * bend / n^2, so this is the smallest n^2
    // that keeps to eps, rounded up. The other branches use the whole bend and so ask for more
    // steps.
    if (bend <= kCloseBound && tolerance <= kCloseBound)
        steps = (3 * bend + tolerance - 1) / tolerance;
    else if (bend <= 2147483647 - eps)
        steps = (eps + bend - 1) / eps;
    else
        steps = bend / eps + 1;
    int32_t k = 0;
    // Finds the smallest k with 4^k >= steps. A bend of 100 with eps 1 gives 75 steps; 74 shrinks
    // to 18, 4, 1 and 0, so k is 4 and the curve gets 16 chords.
    for (int64_t rest = steps - 1; rest > 0; rest >>= 2)
        ++k;
    return k;
}

iplbc3fd* iplbc3set(iplbc3fd* state, int32_t k, const iplpnt* cubic)
{
    ENGINE_CHECK("iplbc3set", 0 <= k && k <= IPLBC3DEPTH1);
    SetCoordinate(state, 0, k, cubic[0].x, cubic[1].x, cubic[2].x, cubic[3].x);
    SetCoordinate(state, 1, k, cubic[0].y, cubic[1].y, cubic[2].y, cubic[3].y);
    return state;
}

iplbc3fd* iplbc3pnts(iplbc3fd* state, int32_t n, iplpnt* out)
{
    for (int32_t i = 0; i < n; ++i) {
        out[i] = {static_cast<int32_t>(state->f[0][0] >> 32), static_cast<int32_t>(state->f[0][1] >> 32)};
        // Lowest order first, so that each sum uses the next difference as it was before this
        // step.
        for (int32_t order = 0; order < 3; ++order) {
            state->f[order][0] += state->f[order + 1][0];
            state->f[order][1] += state->f[order + 1][1];
        }
    }
    return state;
}

void iplbc3sub(const iplpnt* cubic, int32_t k, const iplpvl* q0, const iplpvl* q1, iplpnt* out)
{
    const int32_t steps = 1 << k;
    // The whole cubic is copied, forwards or reversed, so that no rounding touches its control
    // points.
    if (IsAt(q0, 0, 0) && IsAt(q1, steps - 1, 1)) {
        std::copy(cubic, cubic + 4, out);
        return;
    }
    if (IsAt(q1, 0, 0) && IsAt(q0, steps - 1, 1)) {
        std::reverse_copy(cubic, cubic + 4, out);
        return;
    }
    const auto at = [steps](const iplpvl* q) {
        return [steps, q](const iplpnt& a, const iplpnt& b) {
            iplpnt point;
            return *iplpvlpnt1(q, &a, &b, steps, &point);
        };
    };
    CutOut(cubic, at(q0), at(q1), out);
}

// Neighbouring pieces that share a parameter also share that point exactly: out[3] of one and
// out[0] of the next go through the same roundings.
void iplbc3rep1(const iplpnt* cubic, int32_t n0, int32_t d0, int32_t n1, int32_t d1, iplpnt* out)
{
    ENGINE_CHECK("iplbc3rep1", 0 <= n0 && n0 <= d0 && 0 < d0 && 0 <= n1 && n1 <= d1 && 0 < d1);
    const auto at = [](int32_t n, int32_t d) {
        return [n, d](const iplpnt& a, const iplpnt& b) {
            return iplpnt{a.x + mpimuldiv1(b.x - a.x, n, d), a.y + mpimuldiv1(b.y - a.y, n, d)};
        };
    };
    CutOut(cubic, at(n0, d0), at(n1, d1), out);
}

void iplbc3hlv(const iplpnt* cubic, iplpnt* left, iplpnt* right)
{
    const iplpnt m01 = Middle(cubic[0], cubic[1]);
    const iplpnt m12 = Middle(cubic[1], cubic[2]);
    const iplpnt m23 = Middle(cubic[2], cubic[3]);
    const iplpnt m012 = Middle(m01, m12), m123 = Middle(m12, m23);
    const iplpnt middle = Middle(m012, m123);
    // The ends are saved before anything is written, so left or right may be the cubic itself.
    const iplpnt first = cubic[0], last = cubic[3];
    left[0] = first, left[1] = m01, left[2] = m012, left[3] = middle;
    right[0] = middle, right[1] = m123, right[2] = m23, right[3] = last;
}
