/*
 * Builds lists of signed crossing counts for faces, keyed by the curves' nonzero g, and lists of
 * the keys found on edges. Face lists spread from the empty one at m->e: crossing an edge copies
 * the list of the known side and adjusts it by the edge's arcs. The half-edges of a face or edge
 * share one record by pointer, so replacing it means updating the whole cycle. Filters and erasers
 * read these records and therefore need them created first.
 */
#include "App/PlanarMap/Winding.h"

#include "App/PlanarMap/Arc.h"
#include "App/PlanarMap/Curve.h"
#include "App/PlanarMap/EngineMemory.h"
#include "App/PlanarMap/EngineVector.h"
#include "App/PlanarMap/HalfEdge.h"
#include "App/PlanarMap/Traversal.h"

#include <algorithm>

namespace {

// Worked out from n alone and needed again to free or reallocate, so n must stay the count the
// memory was taken for.
std::size_t RecordSize(int32_t n)
{
    return sizeof(WindingRecord) + (n + 1) * sizeof(WindingElement);
}

WindingRecord* NewRecord(int32_t n)
{
    WindingRecord* r = static_cast<WindingRecord*>(malloc1(RecordSize(n)));
    r->n = n;
    r->keep = 1;
    return r;
}

void FreeRecord(WindingRecord* r)
{
    if (r)
        free1(r, RecordSize(r->n));
}

// The same record with only its first n elements; it may move.
WindingRecord* Shorten(WindingRecord* r, int32_t n)
{
    if (n == r->n)
        return r;
    r = static_cast<WindingRecord*>(realloc1(r, RecordSize(r->n), RecordSize(n)));
    r->n = n;
    return r;
}

// Kept elements move forward in their old order, so a list sorted by g stays sorted. With w of 1,
// 0, 2 and a test for nonzero, 1 and 2 remain and n drops from 3 to 2.
template<class Keeps>
WindingRecord* Compact(WindingRecord* r, Keeps keeps)
{
    WindingElement* last = std::remove_if(r->begin(), r->end(), [&](const WindingElement& e) { return !keeps(e); });
    return Shorten(r, int32_t(last - r->begin()));
}

template<class Visit>
void AlongFace(ipmedg* e, Visit visit)
{
    ipmedg* x = e;
    do {
        visit(x);
        x = x->f;
    } while (x != e);
}

template<class Visit>
void AlongEdge(ipmedg* e, Visit visit)
{
    ipmedg* x = e;
    do {
        visit(x);
        x = ipmedgfv(x);
    } while (x != e);
}

void AttachToFace(ipmedg* e, WindingRecord* r)
{
    AlongFace(e, [r](ipmedg* x) { x->rf = r; });
}

void AttachToEdge(ipmedg* e, WindingRecord* r)
{
    AlongEdge(e, [r](ipmedg* x) { x->re = r; });
}

void ClearFace(ipm*, ipmedg* e, void*)
{
    AttachToFace(e, nullptr);
}

void ClearEdge(ipm*, ipmedg* e, void*)
{
    AttachToEdge(e, nullptr);
}

void ipmwndrfdes(ipm*, ipmedg* e, void*)
{
    ENGINE_CHECK("ipmwnd::ipmwndrfdes", e);
    FreeRecord(e->rf);
    AttachToFace(e, nullptr);
}

void ipmwndedgdes1(ipm*, ipmedg* e, void*)
{
    ENGINE_CHECK("ipmwnd::ipmwndedgdes1", e);
    FreeRecord(e->re);
    AttachToEdge(e, nullptr);
}

// The elements of a face while its edges are crossed, in a buffer that all faces share.
class FaceWinding {
public:
    FaceWinding() : elements(vtrcre(sizeof(WindingElement))) {}
    ~FaceWinding() { vtrdes(elements); }
    FaceWinding(const FaceWinding&) = delete;
    FaceWinding& operator=(const FaceWinding&) = delete;

    // The record behind the edge of p, whose own face has the record `from`.
    WindingRecord* Across(const WindingRecord* from, const ipmedg* p)
    {
        vtrlenset(elements, from->n);
        std::copy(from->begin(), from->end(), vtrv<WindingElement>(elements));
        for (const ipmarc* a = p->a; a; a = a->a)
            Cross(a);
        WindingRecord* r = NewRecord(vtrlen(elements));
        std::copy_n(vtrv<WindingElement>(elements), r->n, r->begin());
        return r;
    }

private:
    // Keeps the elements sorted by g and free of any w of 0. From {g 2, w 1}, an arc with g 5 and
    // d unset adds an element with w 1; one with g 2 and d set brings w to 0 and removes the
    // element.
    void Cross(const ipmarc* a)
    {
        const int32_t g = ipmcrvg(a->c);
        if (g == 0)
            return;
        const int32_t n = vtrlen(elements), change = a->d ? -1 : 1;
        WindingElement* begin = vtrv<WindingElement>(elements);
        WindingElement* at =
            std::lower_bound(begin, begin + n, g, [](const WindingElement& e, int32_t key) { return e.g < key; });
        if (at == begin + n || at->g != g) {
            const auto index = at - begin;
            vtrlenset(elements, n + 1);
            // Growing the vector may move its storage, hence the fresh begin and the position held
            // as an index.
            begin = vtrv<WindingElement>(elements);
            std::copy_backward(begin + index, begin + n, begin + n + 1);
            begin[index] = {g, ipmcrvgc(a->c), change};
        } else if ((at->w += change) == 0) {
            std::copy(at + 1, begin + n, at);
            vtrlenset(elements, n - 1);
        }
    }

    vtr* elements;
};

// Gives a record to every face next to that of e, which has its own.
void RecordNeighbours(ipm*, ipmedg* e, void* data)
{
    auto& winding = *static_cast<FaceWinding*>(data);
    AlongFace(e, [&](ipmedg* p) {
        ipmedg* behind = ipmedgfv(p);
        // A face that has a record already is left alone, so none is overwritten and lost.
        if (!behind->rf && ipmarcdir(behind->a) != ipmarcdir(p->a))
            AttachToFace(behind, winding.Across(e->rf, p));
    });
}

// Allocates for the arcs with a nonzero g, then sorts and drops repeats. Arcs with g of 3, 0, 1
// and 3 take three elements, sorted as 1, 3, 3 and cut to 1, 3.
WindingRecord* ipmwndedgcre1(ipmedg* e)
{
    ENGINE_CHECK("ipmwnd::ipmwndedgcre1", e);
    int32_t n = 0;
    for (const ipmarc* a = e->a; a; a = a->a)
        n += ipmcrvg(a->c) != 0;
    WindingRecord* r = NewRecord(n);
    WindingElement* element = r->begin();
    for (const ipmarc* a = e->a; a; a = a->a)
        if (ipmcrvg(a->c) != 0)
            *element++ = {ipmcrvg(a->c), ipmcrvgc(a->c), 0};
    const auto before = [](const WindingElement& a, const WindingElement& b) { return a.g < b.g; };
    const auto equal = [](const WindingElement& a, const WindingElement& b) { return a.g == b.g; };
    if (!std::is_sorted(r->begin(), r->end(), before))
        std::sort(r->begin(), r->end(), before);
    const auto groups = int32_t(std::unique(r->begin(), r->end(), equal) - r->begin());
    // n changes only after the reallocation has succeeded, so on failure FreeRecord still works
    // out the right size.
    return try1([&] { return Shorten(r, groups); }, [&] { FreeRecord(r); });
}

void RecordEdge(ipm*, ipmedg* e, void*)
{
    AttachToEdge(e, ipmwndedgcre1(e));
}

struct FacePass {
    ipmwndfacprd p;
    void* arg;
};

struct EdgePass {
    ipmwndedgprd p;
    void* arg;

    int32_t operator()(ipmedg* e) const { return p(e->rf, ipmedgrfl(e)->rf, e->re, arg); }
};

void FilterFace(ipm*, ipmedg* e, void* data)
{
    const auto& pass = *static_cast<FacePass*>(data);
    // Elements whose w is 0 once the predicate has answered true are dropped. Shortening may move
    // the record, so its new address goes to the whole face.
    if (e->rf->n > 0 && pass.p(e->rf, pass.arg))
        AttachToFace(e, Compact(e->rf, [](const WindingElement& element) { return element.w != 0; }));
}

void FilterEdge(ipm*, ipmedg* e, void* data)
{
    // The reverse of the test for faces: edge elements are created with w of 0, so those with
    // another value by now are dropped.
    if (e->re->n > 0 && (*static_cast<EdgePass*>(data))(e))
        AttachToEdge(e, Compact(e->re, [](const WindingElement& element) { return element.w == 0; }));
}

void KeepFace(ipm*, ipmedg* e, void* data)
{
    const auto& pass = *static_cast<FacePass*>(data);
    e->rf->keep = pass.p(e->rf, pass.arg);
}

void EraseEdge(ipmedg* e, bool erased)
{
    AlongEdge(e, [erased](ipmedg* x) { ipmedgersset(x, erased); });
}

// Equal keep on both sides, 1 and 1 or 0 and 0, erases the edge; 1 and 0 leaves it as a border.
void EraseBetweenEqualFaces(ipm*, ipmedg* e, void*)
{
    EraseEdge(e, e->rf->keep == ipmedgrfl(e)->rf->keep);
}

void EraseUnkeptEdge(ipm*, ipmedg* e, void* data)
{
    EraseEdge(e, !(*static_cast<EdgePass*>(data))(e));
}

} // namespace

void ipmwndfaccre(ipm* m)
{
    // Old pointers are set to null without freeing, so earlier records must be destroyed
    // beforehand. The nulls show RecordNeighbours which faces are still open, and let the cleanup
    // after a failure pass over them.
    ipmtvsfac(m, ClearFace, nullptr);
    try1(
        [&] {
            AttachToFace(m->e, NewRecord(0));
            FaceWinding winding;
            ipmtvsfac(m, RecordNeighbours, &winding);
        },
        [&] { ipmwndfacdes(m); });
}

void ipmwndfacdes(ipm* m)
{
    ipmtvsfac(m, ipmwndrfdes, nullptr);
}

void ipmwndedgcre(ipm* m)
{
    ipmtvsedg(m, ClearEdge, nullptr);
    try1([&] { ipmtvsedg(m, RecordEdge, nullptr); }, [&] { ipmwndedgdes(m); });
}

void ipmwndedgdes(ipm* m)
{
    ipmtvsedg(m, ipmwndedgdes1, nullptr);
}

bool ipmwndedgeq(const ipmedg* e0, const ipmedg* e1)
{
    ENGINE_CHECK("ipmwndedgeq", e0 && e1);
    const WindingRecord *r0 = e0->re, *r1 = e1->re;
    // A missing record counts as equal to anything; otherwise length and elements must agree in
    // order.
    return !r0 || !r1 || r0 == r1 || std::equal(r0->begin(), r0->end(), r1->begin(), r1->end());
}

void ipmwndfacflt(ipm* m, ipmwndfacprd fp, void* arg)
{
    ENGINE_CHECK("ipmwndfacflt", fp);
    FacePass pass{fp, arg};
    ipmtvsfac(m, FilterFace, &pass);
}

void ipmwndedgflt(ipm* m, ipmwndedgprd ep, void* arg)
{
    ENGINE_CHECK("ipmwndedgflt", ep);
    EdgePass pass{ep, arg};
    ipmtvsedg(m, FilterEdge, &pass);
}

void ipmwndfacers(ipm* m, ipmwndfacprd p, void* arg)
{
    ENGINE_CHECK("ipmwndfacers", p);
    FacePass pass{p, arg};
    ipmtvsfac(m, KeepFace, &pass);
    // Needs a second walk, because both sides of an edge must have their keep decided before they
    // are compared.
    ipmtvsedg(m, EraseBetweenEqualFaces, nullptr);
}

void ipmwndedgers(ipm* m, ipmwndedgprd p, void* arg)
{
    ENGINE_CHECK("ipmwndedgers", p);
    EdgePass pass{p, arg};
    ipmtvsedg(m, EraseUnkeptEdge, &pass);
}
