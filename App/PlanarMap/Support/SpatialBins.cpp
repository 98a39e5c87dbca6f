/*
 * Sorts client items into grid cells by their points, with a linked list for each cell and one
 * more, the overflow, for items outside the box or while there is no grid. iplbinbld first
 * collects everything in the overflow, then measures the box over that list and deals the items
 * out again. Inserting and deleting leave the grid as it is, so the client calls iplbinrebld as
 * the count shifts. A search answers the first item of the point's cell or of an occupied one
 * close by, which need not be the nearest item.
 */
#include "App/PlanarMap/Support/SpatialBins.h"

#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <cmath>
#include <cstdlib>
#include <utility>

namespace {

iplpnt PointOf(const iplbin* b, void* item)
{
    iplpnt point;
    b->rp(item, &point);
    return point;
}

// Points outside the grid belong to a cell on its border.
int32_t iplbincel(const iplbin* b, const iplpnt* p)
{
    // The far edge needs the clamp too: with m 5, a span of 10 and w 2, an offset of 10 gives 5,
    // one past the last cell.
    const int32_t cx = std::clamp((p->x - b->box.p0.x) / b->w, 0, b->m - 1);
    const int32_t cy = std::clamp((p->y - b->box.p0.y) / b->h, 0, b->m - 1);
    return b->m * cx + cy;
}

void** ListOf(iplbin* b, void* item)
{
    const iplpnt point = PointOf(b, item);
    return b->m && iplboxpnt(&b->box, &point) ? &b->cells[iplbincel(b, &point)] : &b->overflow;
}

void Push(const iplbin* b, void** list, void* item)
{
    b->rs(item, *list);
    *list = item;
}

void* Pop(const iplbin* b, void** list)
{
    void* const item = *list;
    *list = b->rg(item);
    return item;
}

void iplbincol(iplbin* b)
{
    for (int32_t k = b->m * b->m - 1; k >= 0; --k)
        while (b->cells[k])
            Push(b, &b->overflow, Pop(b, &b->cells[k]));
    if (b->m)
        destroy1(b->cells, b->m * b->m);
    b->cells = nullptr;
    b->m = 0;
}

// The cells on a side of the grid, about as many cells as items; sets the box and the size of a cell.
int32_t iplbinsiz(iplbin* b)
{
    const int32_t m = static_cast<int32_t>(std::floor(std::sqrt(static_cast<double>(b->count))));
    if (m == 0)
        return 0;
    const iplpnt first = PointOf(b, b->overflow);
    b->box = {first, first};
    for (void* item = b->overflow; item; item = b->rg(item)) {
        const iplpnt point = PointOf(b, item);
        const iplbox at = {point, point};
        iplboxuni(&b->box, &at);
    }
    // Rounded up so that m cells cover the span, 4 for a span of 10 and m 3, and at least 1 so
    // that items with equal x cause no division by zero.
    b->w = std::max(1, (b->box.p1.x - b->box.p0.x + m - 1) / m);
    b->h = std::max(1, (b->box.p1.y - b->box.p0.y + m - 1) / m);
    return m;
}

void iplbindst(iplbin* b, int32_t m)
{
    if (m == 0)
        return;
    b->cells = create1<void*>(m * m); // when this fails the items stay where they are
    b->m = m;
    std::fill(b->cells, b->cells + m * m, nullptr);
    for (void* rest = std::exchange(b->overflow, nullptr); rest;) {
        void* const item = Pop(b, &rest);
        Push(b, ListOf(b, item), item);
    }
}

// The occupied cell before or after k in the order of the cells that lies closer to it on the grid.
int32_t NearestOccupied(const iplbin* b, int32_t k)
{
    // Each scan stops at the first occupied cell. For m 4 and k 5 with cells 3 and 9 occupied, the
    // distances are 2 + 1 and 0 + 1, so 9 is taken; a tie goes to i1. With no cell occupied the
    // answer is m * m, which iplbinfin tests for.
    const int32_t m = b->m, end = m * m;
    int32_t i0 = k - 1, i1 = k + 1;
    while (i0 >= 0 && !b->cells[i0])
        --i0;
    while (i1 < end && !b->cells[i1])
        ++i1;
    if (i0 < 0 || i1 == end)
        return i0 < 0 ? i1 : i0;
    const auto distance = [k, m](int32_t i) { return std::abs(k % m - i % m) + std::abs(k / m - i / m); };
    return distance(i1) > distance(i0) ? i0 : i1;
}

} // namespace

iplbin* iplbincre(void* item, void (*rp)(void* item, iplpnt* point), void* (*rg)(void* item),
                  void (*rs)(void* item, void* next))
{
    ENGINE_CHECK("iplbincre", rp && rg && rs);
    return new (create1<iplbin>()) iplbin{item, rp, rg, rs, nullptr, nullptr, 0, 0, {}, 1, 1};
}

void iplbindes(iplbin* b)
{
    ENGINE_CHECK("iplbindes", b);
    if (b->m)
        destroy1(b->cells, b->m * b->m);
    destroy1(b);
}

iplbin* iplbinins(iplbin* b, void* r)
{
    ENGINE_CHECK("iplbinins", b && r);
    Push(b, ListOf(b, r), r);
    ++b->count;
    return b;
}

iplbin* iplbindel(iplbin* b, void* r)
{
    ENGINE_CHECK("iplbindel", b && r);
    // The list is found again from the item's point. This works because only a build changes the
    // box, and a build deals all items out anew.
    void** const list = ListOf(b, r);
    if (*list == r) {
        Pop(b, list);
    } else {
        void* r0 = *list;
        while (r0 && b->rg(r0) != r)
            r0 = b->rg(r0);
        ENGINE_CHECK("iplbindel", r0);
        b->rs(r0, b->rg(r));
    }
    --b->count;
    return b;
}

iplbin* iplbinbld(iplbin* b)
{
    ENGINE_CHECK("iplbinbld", b);
    iplbincol(b);
    iplbindst(b, iplbinsiz(b));
    return b;
}

iplbin* iplbinrebld(iplbin* b)
{
    ENGINE_CHECK("iplbinrebld", b);
    const int64_t cells = int64_t(b->m) * b->m;
    // A grid of 9 cells stays for 5 to 18 items. Without a grid, a single item is enough to have
    // one built.
    const bool fits = 2 * cells >= b->count && cells <= 2 * int64_t(b->count);
    return fits ? b : iplbinbld(b);
}

void* iplbinfin(const iplbin* b, const iplpnt* p)
{
    ENGINE_CHECK("iplbinfin", b && p);
    if (b->m == 0)
        return b->item;
    const int32_t k = iplbincel(b, p);
    if (b->cells[k])
        return b->cells[k];
    const int32_t nearest = NearestOccupied(b, k);
    if (nearest < b->m * b->m)
        return b->cells[nearest];
    // Everything in the grid was removed, and what came since lies outside it.
    ENGINE_CHECK_TEXT("iplbinfin", "i0 >= 0 || i1 <= b->m * b->m - 1", b->overflow);
    return b->overflow;
}
