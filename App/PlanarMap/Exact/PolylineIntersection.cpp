#include "App/PlanarMap/Exact/PolylineIntersection.h"

#include "App/PlanarMap/Support/EngineMemory.h"

#include <algorithm>

namespace {

int32_t Sign(int64_t value)
{
    return (value > 0) - (value < 0);
}

iplpvl Position(int32_t s, int32_t o, int32_t i, int64_t num, int64_t den)
{
    return {static_cast<int8_t>(s), static_cast<uint8_t>(o), static_cast<uint16_t>(i), num, den};
}

// Two segments on one line, seen along the axis on which the line has an extent.
int32_t IntersectCollinear(const iplpnt* a0, const iplpnt* a1, int32_t i, const iplpnt* b0, const iplpnt* b1, int32_t j,
                           iplintpvl* out)
{
    if (iplpnteq(a0, a1) && iplpnteq(b0, b1) && !iplpnteq(a0, b0))
        return 0;
    const bool upright = a0->x == a1->x && b0->x == b1->x;
    const auto along = [upright](const iplpnt* from, const iplpnt* to) -> int64_t {
        return upright ? to->y - from->y : to->x - from->x;
    };
    // Positions run from a0 in the direction of a1.
    const int64_t direction = along(a0, a1) < 0 ? -1 : 1;
    const int64_t length = direction * along(a0, a1);
    const int64_t start = direction * along(a0, b0), end = direction * along(a0, b1);
    if (std::max(start, end) < 0 || std::min(start, end) > length)
        return 0;

    const int64_t from = std::clamp<int64_t>(std::min(start, end), 0, length);
    const int64_t to = std::clamp<int64_t>(std::max(start, end), 0, length);
    const int64_t extent = std::abs(end - start);
    const auto common = [&](int64_t at, int32_t closing) {
        return iplintpvl{Position(0, closing, i, at, length), Position(0, closing, j, std::abs(at - start), extent)};
    };
    out[0] = common(from, 0);
    if (from == to)
        return 1;
    out[1] = common(to, 1);
    return 2;
}

void MakeRoom(iplintlst* list, int32_t n)
{
    if (n <= list->capacity)
        return;
    const std::size_t before = list->capacity * sizeof(iplintpvl), after = 2 * n * sizeof(iplintpvl);
    list->v = static_cast<iplintpvl*>(realloc1(list->v, before, after));
    list->capacity = 2 * n;
}

void iplintpvlins(iplintlst* list, const iplintpvl* b, int32_t bn, int32_t position)
{
    std::copy_backward(list->v + position, list->v + list->n, list->v + list->n + bn);
    std::copy(b, b + bn, list->v + position);
    list->n += bn;
}

void iplintpvldel(iplintlst* list, int32_t bn, int32_t position)
{
    std::copy(list->v + position + bn, list->v + list->n, list->v + position);
    list->n -= bn;
}

// The last entry before b on the first polyline, or -1.
int32_t iplintpvlpre1(const iplintlst* list, const iplintpvl* b)
{
    const auto isBefore = [](const iplintpvl& entry, const iplpvl& q) { return iplpvlcmp(&entry.a, &q) < 0; };
    return static_cast<int32_t>(std::lower_bound(list->v, list->v + list->n, b->a, isBefore) - list->v) - 1;
}

// The first entry from `start` on that lies after b on the first polyline, or the count.
int32_t iplintpvlsuc(const iplintlst* list, const iplintpvl* b, int32_t start)
{
    while (start < list->n && iplpvlcmp(&list->v[start].a, &b->a) <= 0)
        ++start;
    return start;
}

void MergePoint(iplintlst* list, const iplintpvl* b)
{
    const int32_t next = iplintpvlpre1(list, b) + 1;
    const bool known = next < list->n && (list->v[next].a.o || iplpvlcmp(&list->v[next].a, &b->a) == 0);
    if (!known)
        iplintpvlins(list, b, 1, next);
}

// An end of the new overlap that falls into a recorded one gives way to that one's end.
void MergeOverlap(iplintlst* list, const iplintpvl* b)
{
    const int32_t first = iplintpvlpre1(list, b) + 1;
    const int32_t last = iplintpvlsuc(list, b + 1, first);
    const bool startsInside = first < list->n && list->v[first].a.o;
    const bool endsInside = last < list->n && list->v[last].a.o;
    iplintpvldel(list, last - first, first);
    iplintpvlins(list, b + startsInside, 2 - startsInside - endsInside, first);
}

void iplintpvlmrg(iplintlst* list, const iplintpvl* b, int32_t bn)
{
    MakeRoom(list, list->n + bn); // before anything changes, as it may fail
    if (bn == 1)
        MergePoint(list, b);
    else
        MergeOverlap(list, b);
}

// Some consecutive segments of a polyline; `i` is the index of the first.
struct Run {
    const iplpnt* p;
    int32_t n;
    int32_t i;

    Run FirstHalf() const { return {p, n / 2, i}; }
    Run SecondHalf() const { return {p + n / 2, n - n / 2, i + n / 2}; }
};

// Monotone runs lie in the boxes of their end points, which rules most pairs out.
void Intersect(Run a, Run b, iplintlst* list)
{
    while (a.n && b.n && !iplpntsep(a.p, a.p + a.n, b.p, b.p + b.n)) {
        if (a.n == 1 && b.n == 1) {
            iplintpvl found[2];
            if (const int32_t n = iplintseg(a.p, a.p + 1, a.i, b.p, b.p + 1, b.i, found))
                iplintpvlmrg(list, found, n);
            return;
        }
        if (a.n == 1) {
            Intersect(a, b.FirstHalf(), list);
            b = b.SecondHalf();
        } else if (b.n == 1) {
            Intersect(a.FirstHalf(), b, list);
            a = a.SecondHalf();
        } else {
            Intersect(a.FirstHalf(), b.FirstHalf(), list);
            Intersect(a.FirstHalf(), b.SecondHalf(), list);
            Intersect(a.SecondHalf(), b.FirstHalf(), list);
            a = a.SecondHalf();
            b = b.SecondHalf();
        }
    }
}

} // namespace

void iplintfre(iplintlst* list)
{
    if (list->v)
        destroy1(list->v, list->capacity);
    *list = {};
}

int32_t iplintseg(const iplpnt* a0, const iplpnt* a1, int32_t i, const iplpnt* b0, const iplpnt* b1, int32_t j,
                  iplintpvl* out)
{
    int64_t d = iplpntcrs(a0, a1, b0, b1);
    int64_t s = iplpntcrs(a0, b0, b0, b1); // the crossing lies at s / d on a and at t / d on b
    int64_t t = iplpntcrs(a0, a1, b0, a0);
    if (d == 0)
        return s == 0 && t == 0 ? IntersectCollinear(a0, a1, i, b0, b1, j, out) : 0;
    const int32_t side = Sign(d);
    if (d < 0)
        d = -d, s = -s, t = -t;
    if (s < 0 || s > d || t < 0 || t > d)
        return 0;
    out[0] = {Position(t == 0 ? 0 : -side, 0, i, s, d), Position(s == 0 ? 0 : side, 0, j, t, d)};
    return 1;
}

void iplint(const iplpnt* a, int32_t an, int32_t ai, const iplpnt* b, int32_t bn, int32_t bi, iplintlst* list)
{
    Intersect({a, an, ai}, {b, bn, bi}, list);
}
