#pragma once

#include <algorithm>
#include <cstdint>

// Geometry on integer coordinates within +-IPLPNTMAXCD, where every cross product of differences fits
// 64 bits.

constexpr int32_t IPLPNTMAXCD = 536870911;
constexpr int32_t IPLMAX = 65535; // segments of a polyline

struct iplpnt {
    int32_t x;
    int32_t y;
};

// From the smallest to the largest x and y, closed on all sides. A diagonal box holds x - y and x + y
// in place of x and y.
struct iplbox {
    iplpnt p0;
    iplpnt p1;
};

inline bool iplpnteq(const iplpnt* p, const iplpnt* q)
{
    return p->x == q->x && p->y == q->y;
}

// (b - a) x (d - c)
inline int64_t iplpntcrs(const iplpnt* a, const iplpnt* b, const iplpnt* c, const iplpnt* d)
{
    return int64_t(b->x - a->x) * (d->y - c->y) - int64_t(b->y - a->y) * (d->x - c->x);
}

// The boxes spanned by a, b and by c, d have no point in common.
inline bool iplpntsep(const iplpnt* a, const iplpnt* b, const iplpnt* c, const iplpnt* d)
{
    return std::max(a->x, b->x) < std::min(c->x, d->x) || std::max(c->x, d->x) < std::min(a->x, b->x) ||
           std::max(a->y, b->y) < std::min(c->y, d->y) || std::max(c->y, d->y) < std::min(a->y, b->y);
}

iplpnt* iplpntdia(iplpnt* points, int32_t n);        // every (x, y) becomes (x - y, x + y)
int32_t iplpntdis(const iplpnt* p, const iplpnt* q); // the distance, within 6 percent

// Boxes spanned by two points, the second kind diagonal; those ending in ext hold further boxes too.
inline iplbox* iplpntbox(iplbox* box, const iplpnt* p, const iplpnt* q)
{
    *box = {{std::min(p->x, q->x), std::min(p->y, q->y)}, {std::max(p->x, q->x), std::max(p->y, q->y)}};
    return box;
}
iplbox* iplpntboxdia(iplbox* box, const iplpnt* p, const iplpnt* q);
iplbox* iplpntboxext(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b);
iplbox* iplpntboxext2(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b0, const iplbox* b1);
iplbox* iplpntboxdiaext(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b);
iplbox* iplpntboxdiaext2(iplbox* box, const iplpnt* p, const iplpnt* q, const iplbox* b0, const iplbox* b1);

iplbox* iplboxuni(iplbox* box, const iplbox* b); // box grows to hold b
inline bool iplboxovl(const iplbox* a, const iplbox* b)
{
    return a->p0.x <= b->p1.x && b->p0.x <= a->p1.x && a->p0.y <= b->p1.y && b->p0.y <= a->p1.y;
}
inline bool iplboxpnt(const iplbox* box, const iplpnt* p)
{
    return box->p0.x <= p->x && p->x <= box->p1.x && box->p0.y <= p->y && p->y <= box->p1.y;
}

// How many of the first segments are monotone in x, y, x - y and x + y together; such a run lies in
// both boxes of its end points.
int32_t iplmon(const iplpnt* points, int32_t an);
// Copies n + 1 points without immediate repetitions and answers the segments that remain. `map`, unless
// null, gets the index from which each point came.
int32_t ipldup(const iplpnt* points, int32_t n, iplpnt* out, uint16_t* map);

// Twice the area swept from (0, 0) along a segment and along a polyline.
int64_t iplare1chd(const iplpnt* a, const iplpnt* b);
int64_t iplare1ipl(const iplpnt* points, int32_t n);

// Distances of p: exact in the larger coordinate from a box; estimates, good for telling near from
// far, from a segment and from a polyline that is monotone in x and in y.
int32_t ipldis1box(const iplbox* b, const iplpnt* p);
int32_t ipldis1chd(const iplpnt* a, const iplpnt* b, const iplpnt* p);
int32_t ipldis1ipl(const iplpnt* a, int32_t n, const iplpnt* p);
