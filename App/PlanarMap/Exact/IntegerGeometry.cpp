/*
 * Measures points, segments, boxes and polylines with integers. Distances to boxes and segments
 * are taken along the axes, in the larger coordinate. iplmon finds runs that never turn back, for
 * which the box of the two end points covers everything between; DistanceBelow builds on this to
 * skip whole halves of a polyline. The diagonal variants do the same box work on coordinates
 * turned by 45 degrees.
 */
#include "App/PlanarMap/Exact/IntegerGeometry.h"

#include "App/PlanarMap/Support/BigInteger.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <cstdlib>

namespace {

constexpr int32_t kFarAway = 2147483647;

// Lines of slope 1 and -1 become parallel to the axes: (3, 1) maps to (2, 4). Lengths grow by the
// square root of 2.
iplpnt Diagonal(const iplpnt* p)
{
    return {p->x - p->y, p->x + p->y};
}

// The larger of the two coordinate distances.
int32_t Reach(const iplpnt* p, const iplpnt* q)
{
    return std::max(std::abs(p->x - q->x), std::abs(p->y - q->y));
}

bool IsBetween(int32_t value, int32_t a, int32_t b)
{
    return std::min(a, b) <= value && value <= std::max(a, b);
}

// What a segment that turns neither back nor forth adds to `trend`; false when it runs against it.
bool Follows(int32_t step, int32_t& trend)
{
    // A trend of 0 means no direction yet, so the first step that moves sets it; steps of 0 fit
    // either way and leave it alone.
    const int32_t direction = (step > 0) - (step < 0);
    if (direction * trend < 0)
        return false;
    if (direction)
        trend = direction;
    return true;
}

int32_t DistanceBelow(int32_t best, const iplpnt* a, int32_t n, const iplpnt* p)
{
    // Recurses into the first half and loops on with the rest: 5 segments split into 2 and 3. The
    // box of the two ends bounds the part only if x and y are monotone along it, so other
    // polylines must be split into runs beforehand.
    for (; n > 1; a += n / 2, n -= n / 2) {
        iplbox box;
        if (ipldis1box(iplpntbox(&box, a, a + n), p) > best)
            return best;
        best = DistanceBelow(best, a, n / 2, p);
    }
    return std::min(best, ipldis1chd(a, a + 1, p));
}

} // namespace

iplpnt* iplpntdia(iplpnt* points, int32_t n)
{
    ENGINE_CHECK("iplpntdia", n >= 0);
    std::transform(points, points + n, points, [](const iplpnt& p) { return Diagonal(&p); });
    return points;
}

// Approximates the Euclidean length without a root: offsets 3 and 4 give 4 + 1 = 5, while 10 and
// 10 give 13 instead of about 14.1.
int32_t iplpntdis(const iplpnt* p, const iplpnt* q)
{
    const int32_t dx = std::abs(p->x - q->x), dy = std::abs(p->y - q->y);
    return std::max(dx, dy) + std::min(dx, dy) / 3;
}

iplbox* iplpntboxdia(iplbox* box, const iplpnt* p, const iplpnt* q)
{
    const iplpnt dp = Diagonal(p), dq = Diagonal(q);
    return iplpntbox(box, &dp, &dq);
}

iplbox* iplpntboxext(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b)
{
    // The union is built in a local box and copied at the end, so box and b may be the same.
    iplbox spanned;
    *box = *iplboxuni(iplpntbox(&spanned, p, q), b);
    return box;
}

iplbox* iplpntboxext2(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b0, const iplbox* b1)
{
    iplbox spanned;
    *box = *iplboxuni(iplpntboxext(&spanned, p, q, b0), b1);
    return box;
}

iplbox* iplpntboxdiaext(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b)
{
    const iplpnt dp = Diagonal(p), dq = Diagonal(q);
    return iplpntboxext(box, &dp, &dq, b);
}

iplbox* iplpntboxdiaext2(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b0, const iplbox* b1)
{
    const iplpnt dp = Diagonal(p), dq = Diagonal(q);
    return iplpntboxext2(box, &dp, &dq, b0, b1);
}

iplbox* iplboxuni(iplbox* box, const iplbox* b)
{
    *box = {{std::min(box->p0.x, b->p0.x), std::min(box->p0.y, b->p0.y)},
            {std::max(box->p1.x, b->p1.x), std::max(box->p1.y, b->p1.y)}};
    return box;
}

int32_t iplmon(const iplpnt* points, int32_t an)
{
    ENGINE_CHECK("iplmon", an > 0);
    int32_t x = 0, y = 0, u = 0, v = 0;
    for (int32_t i = 0; i < an; ++i) {
        const int32_t dx = points[i + 1].x - points[i].x, dy = points[i + 1].y - points[i].y;
        // Holding the signs of dx, dy, dx - dy and dx + dy keeps a run within one eighth of the
        // circle. For (0,0), (2,1), (4,1), (5,4) the third segment turns dx - dy from 2 to -2, so
        // the answer is 2. The first segment always passes, so the result is at least 1.
        if (!Follows(dx, x) || !Follows(dy, y) || !Follows(dx - dy, u) || !Follows(dx + dy, v))
            return i;
    }
    return an;
}

int32_t ipldup(const iplpnt* points, int32_t n, iplpnt* out, uint16_t* map)
{
    ENGINE_CHECK("ipldup", n > 0);
    int32_t last = 0;
    out[0] = points[0];
    if (map)
        map[0] = 0;
    for (int32_t i = 1; i <= n; ++i) {
        // Compares with the last point kept, so map names the first step of each group of equals.
        // Points A, A, B, B, C give A, B, C with map 0, 2, 4 and the answer 2, the number of
        // segments left.
        if (iplpnteq(&points[i], &out[last]))
            continue;
        out[++last] = points[i];
        if (map)
            map[last] = static_cast<uint16_t>(i);
    }
    return last;
}

// Twice the signed area of the triangle with the origin, positive when b lies counter-clockwise
// from a: (1, 0) and (0, 1) give 1. Summed around a closed polyline, these give twice its area.
int64_t iplare1chd(const iplpnt* a, const iplpnt* b)
{
    ENGINE_CHECK_TEXT("iplare1chd", "d && a && b", a && b);
    return int64_t(a->x) * b->y - int64_t(a->y) * b->x;
}

int64_t iplare1ipl(const iplpnt* points, int32_t n)
{
    ENGINE_CHECK_TEXT("iplare1ipl", "d && a && n > 0", points && n > 0);
    uint64_t area = 0; // a curve that winds often enough wraps
    for (int32_t i = 0; i < n; ++i)
        area += static_cast<uint64_t>(iplare1chd(&points[i], &points[i + 1]));
    return static_cast<int64_t>(area);
}

int32_t ipldis1box(const iplbox* b, const iplpnt* p)
{
    ENGINE_CHECK("ipldis1box", b && b->p0.x <= b->p1.x && b->p0.y <= b->p1.y && p);
    // The 0 answers for points inside or on the edge. For a box from (0, 0) to (10, 10), the point
    // (13, 12) is 3 away.
    return std::max({b->p0.x - p->x, p->x - b->p1.x, b->p0.y - p->y, p->y - b->p1.y, 0});
}

int32_t ipldis1chd(const iplpnt* a, const iplpnt* b, const iplpnt* p)
{
    ENGINE_CHECK("ipldis1chd", a && b && p);
    // Takes the nearest of both ends and of the segment's points level with p in x or in y. From
    // (0, 0) to (10, 4) with p = (5, 5), the ends are 5 away and the segment passes x = 5 at y =
    // 2, so the answer is 3. The tests for unequal coordinates also keep the divisor from being
    // zero.
    int32_t distance = std::min(Reach(p, a), Reach(p, b));
    if (a->x != b->x && IsBetween(p->x, a->x, b->x)) {
        const int32_t y = b->y + mpimuldiv1(a->y - b->y, p->x - b->x, a->x - b->x);
        distance = std::min(distance, std::abs(y - p->y));
    }
    if (a->y != b->y && IsBetween(p->y, a->y, b->y)) {
        const int32_t x = b->x + mpimuldiv1(a->x - b->x, p->y - b->y, a->y - b->y);
        distance = std::min(distance, std::abs(x - p->x));
    }
    return distance;
}

int32_t ipldis1ipl(const iplpnt* a, int32_t n, const iplpnt* p)
{
    ENGINE_CHECK("ipldis1ipl", a && n > 0 && p);
    // Starting at the largest value keeps the first box from being skipped, so at least one
    // segment is measured.
    return DistanceBelow(kFarAway, a, n, p);
}
