/*
 * Visits the cycles of half-edges that can be reached from a start, marking what it has handled
 * and stacking what it still has to look at. ipmtvsbas does the walking; the three functions at
 * the end only choose its steps, and the outer step decides what counts as one element. The stack
 * needs no memory of its own, because an entry's stamp holds the address of the entry below it.
 */
#include "App/PlanarMap/Engine/Traversal.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"

namespace {

ipmedg* Step(ipmedg* e, int32_t kind)
{
    return kind == ipmtvsv ? e->v : kind == ipmtvsf ? e->f : e->f->v;
}

} // namespace

ipmedg* ipmtvsquecre(ipmedg* e, int32_t side)
{
    if (e)
        ipmedgtsset(e, side, reinterpret_cast<uintptr_t>(e));
    return e;
}

ipmedg* ipmtvsqueins(ipmedg* head, int32_t side, uint32_t t, ipmedg* e)
{
    ENGINE_CHECK("ipmtvsqueins", e);
    if (ipmedgtm(e, side) == t || ipmedgts(e, side) != 0)
        return head;
    // The bottom entry points to itself, since a stamp of 0 means not queued. After pushing a and
    // then b, popping b returns a, and popping a finds its own address and returns null.
    ipmedgtsset(e, side, reinterpret_cast<uintptr_t>(head ? head : e));
    return e;
}

ipmedg* ipmtvsquedel(ipmedg* q, int32_t side)
{
    ENGINE_CHECK("ipmtvsquedel", q);
    ipmedg* next = reinterpret_cast<ipmedg*>(ipmedgts(q, side));
    ipmedgtsset(q, side, 0);
    return next == q ? nullptr : next;
}

ipm* ipmtvsbas(ipm* m, ipmtvscbk start, ipmtvscbk inner, ipmtvscbk end, ipmtvscbk outer, void* data, ipmedg* q,
               uint32_t t, int32_t innerStep, int32_t outerStep)
{
    ENGINE_CHECK("ipmtvsbas", m && q);
    ENGINE_CHECK_TEXT("ipmtvsbas", "0", ipmtvsv <= innerStep && innerStep <= ipmtvsfv);
    ENGINE_CHECK_TEXT("ipmtvsbas", "0", ipmtvsv <= outerStep && outerStep <= ipmtvsfv);
    WalkFailure failure;
    const auto call = [&](ipmtvscbk callback, ipmedg* e) {
        if (callback)
            failure.Try([&] { callback(m, e, data); });
    };
    q = ipmtvsquecre(q, 0);
    while (q) {
        ipmedg* const first = q;
        q = ipmtvsquedel(q, 0);
        if (m->cbk)
            failure.Try([&] { ipmcbkcal(m); });
        // A half-edge can be queued before the walk around its own cycle reaches and marks it.
        if (ipmedgtm(first, 0) == t)
            continue;
        call(start, first);
        ipmedg* cur = first;
        do {
            call(outer, cur);
            ipmedgtmset(cur, 0, t);
            // Without a callback one step is enough, for the neighbour will queue its own in its turn; to
            // walk around a large vertex once for each of its edges would take the square of their number.
            ipmedg* x = cur;
            do {
                call(inner, x);
                x = Step(x, innerStep);
                q = ipmtvsqueins(q, 0, t, x);
            } while (inner && x != cur);
            cur = Step(cur, outerStep);
        } while (cur != first);
        call(end, cur);
    }
    // Stamps are back at 0 only once the stack is empty; raised earlier, the failure would leave
    // half-edges that ipmtvsqueins refuses in the next walk.
    failure.Raise();
    return m;
}

ipm* ipmtvsfac(ipm* m, ipmtvscbk callback, void* data)
{
    return ipmtvsbas(m, callback, nullptr, nullptr, nullptr, data, ipmstaedg(m), ipmtsflp(m), ipmtvsv, ipmtvsf);
}

ipm* ipmtvsvtx(ipm* m, ipmtvscbk callback, void* data)
{
    return ipmtvsbas(m, callback, nullptr, nullptr, nullptr, data, ipmstaedg(m), ipmtsflp(m), ipmtvsf, ipmtvsv);
}

ipm* ipmtvsedg(ipm* m, ipmtvscbk callback, void* data)
{
    // The outer cycle is a half-edge and its twin; the inner step leads on to other edges.
    return ipmtvsbas(m, callback, nullptr, nullptr, nullptr, data, ipmstaedg(m), ipmtsflp(m), ipmtvsv, ipmtvsfv);
}
