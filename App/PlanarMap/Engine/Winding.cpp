#include "App/PlanarMap/Engine/Winding.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineArray.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "App/PlanarMap/Support/RecordMemory.h"

#include <algorithm>

namespace {

constexpr int32_t kUsualEdges = 50; // of the maps that rendering asks for

std::size_t RecordSize(int32_t n)
{
    return sizeof(WindingRecord) + (n + 1) * sizeof(WindingElement);
}

WindingRecord* NewRecord(int32_t n)
{
    WindingRecord* r = static_cast<WindingRecord*>(TakeRecord(RecordSize(n)));
    r->n = n;
    r->keep = 1;
    return r;
}

void FreeRecord(WindingRecord* r)
{
    if (r)
        GiveRecord(r, RecordSize(r->n));
}

// The same record with only its first n elements; it may move.
WindingRecord* Shorten(WindingRecord* r, int32_t n)
{
    if (n == r->n)
        return r;
    r = static_cast<WindingRecord*>(ShrinkRecord(r, RecordSize(r->n), RecordSize(n)));
    r->n = n;
    return r;
}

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

// The elements of a face while its edges are crossed, in a buffer that all faces share.
class FaceWinding {
public:
    // The record behind the edge of p, whose own face has the record `from`.
    WindingRecord* Across(const WindingRecord* from, const ipmedg* p)
    {
        elements.Resize(from->n);
        std::copy(from->begin(), from->end(), elements.begin());
        for (const ipmarc* a = p->a; a; a = a->a)
            Cross(a);
        WindingRecord* r = NewRecord(elements.Count());
        std::copy(elements.begin(), elements.end(), r->begin());
        return r;
    }

private:
    void Cross(const ipmarc* a)
    {
        const int32_t g = ipmcrvg(a->c);
        if (g == 0)
            return;
        const int32_t change = a->d ? -1 : 1;
        const auto isBefore = [](const WindingElement& e, int32_t key) { return e.g < key; };
        WindingElement* const at = std::lower_bound(elements.begin(), elements.end(), g, isBefore);
        if (at == elements.end() || at->g != g)
            elements.Insert(static_cast<int32_t>(at - elements.begin()), {g, ipmcrvgc(a->c), change});
        else if ((at->w += change) == 0)
            elements.Remove(static_cast<int32_t>(at - elements.begin()));
    }

    EngineArray<WindingElement> elements;
};

// Gives a record to every face next to that of e, which has its own, and lists what it meets for the first
// time. An edge is met from both of its sides and listed by one.
void RecordNeighbours(ipm* m, ipmedg* e, FaceWinding& winding)
{
    AlongFace(e, [&](ipmedg* p) {
        ipmedg* behind = ipmedgfv(p);
        if (p < behind)
            vtrapp(m->edgs, p);
        if (behind->rf)
            return;
        vtrapp(m->facs, behind);
        AttachToFace(behind, winding.Across(e->rf, p));
    });
}

template<class Visit>
void ForEach(const vtr* list, Visit visit)
{
    for (int32_t i = 0; list && i < vtrlen(list); ++i)
        visit(vtrv<ipmedg*>(list)[i]);
}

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
    return try1([&] { return Shorten(r, groups); }, [&] { FreeRecord(r); });
}

// A predicate's answer for an edge, from the records on both of its sides and its own.
int32_t Ask(ipmwndedgprd p, ipmedg* e, void* arg)
{
    return p(e->rf, ipmedgfv(e)->rf, e->re, arg);
}

void EraseEdge(ipmedg* e, bool erased)
{
    AlongEdge(e, [erased](ipmedg* x) { ipmedgersset(x, erased); });
}

} // namespace

void ipmwndfaccre(ipm* m)
{
    ipmwndfacdes(m);
    try1(
        [&] {
            m->facs = vtrcre(sizeof(ipmedg*));
            m->edgs = vtrcre(sizeof(ipmedg*));
            vtrexp(m->edgs, kUsualEdges);
            vtrapp(m->facs, ipmstaedg(m));
            AttachToFace(m->e, NewRecord(0));
            FaceWinding winding;
            for (int32_t i = 0; i < vtrlen(m->facs); ++i)
                RecordNeighbours(m, vtrv<ipmedg*>(m->facs)[i], winding);
        },
        [&] { ipmwndfacdes(m); });
}

void ipmwndfacdes(ipm* m)
{
    ipmwndedgdes(m);
    ForEach(m->facs, [](ipmedg* e) {
        FreeRecord(e->rf);
        AttachToFace(e, nullptr);
    });
    for (vtr** list : {&m->facs, &m->edgs}) {
        if (*list)
            vtrdes(*list);
        *list = nullptr;
    }
}

void ipmwndedgcre(ipm* m)
{
    ENGINE_CHECK("ipmwndedgcre", m->edgs);
    ipmwndedgdes(m);
    try1([&] { ForEach(m->edgs, [](ipmedg* e) { AttachToEdge(e, ipmwndedgcre1(e)); }); }, [&] { ipmwndedgdes(m); });
}

void ipmwndedgdes(ipm* m)
{
    ForEach(m->edgs, [](ipmedg* e) {
        FreeRecord(e->re);
        AttachToEdge(e, nullptr);
    });
}

bool ipmwndedgeq(const ipmedg* e0, const ipmedg* e1)
{
    ENGINE_CHECK("ipmwndedgeq", e0 && e1);
    const WindingRecord *r0 = e0->re, *r1 = e1->re;
    return !r0 || !r1 || r0 == r1 || std::equal(r0->begin(), r0->end(), r1->begin(), r1->end());
}

void ipmwndfacflt(ipm* m, ipmwndfacprd fp, void* arg)
{
    ENGINE_CHECK("ipmwndfacflt", fp);
    ForEach(m->facs, [=](ipmedg* e) {
        if (e->rf->n > 0 && fp(e->rf, arg))
            AttachToFace(e, Compact(e->rf, [](const WindingElement& element) { return element.w != 0; }));
    });
}

void ipmwndedgflt(ipm* m, ipmwndedgprd ep, void* arg)
{
    ENGINE_CHECK("ipmwndedgflt", ep);
    ForEach(m->edgs, [=](ipmedg* e) {
        if (e->re->n > 0 && Ask(ep, e, arg))
            AttachToEdge(e, Compact(e->re, [](const WindingElement& element) { return element.w == 0; }));
    });
}

void ipmwndfacers(ipm* m, ipmwndfacprd p, void* arg)
{
    ENGINE_CHECK("ipmwndfacers", p);
    ForEach(m->facs, [=](ipmedg* e) { e->rf->keep = p(e->rf, arg); });
    ForEach(m->edgs, [](ipmedg* e) { EraseEdge(e, e->rf->keep == ipmedgfv(e)->rf->keep); });
}

void ipmwndedgers(ipm* m, ipmwndedgprd p, void* arg)
{
    ENGINE_CHECK("ipmwndedgers", p);
    ForEach(m->edgs, [=](ipmedg* e) { EraseEdge(e, !Ask(p, e, arg)); });
}
