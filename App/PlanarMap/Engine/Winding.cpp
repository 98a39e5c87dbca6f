#include "App/PlanarMap/Engine/Winding.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineArray.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "App/PlanarMap/Support/RecordMemory.h"

#include <algorithm>
#include <iterator>
#include <utility>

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
    ipmedg* x = e;
    do {
        x->rf = r;
        x = x->f;
    } while (x != e);
}

void AttachToEdge(ipmedg* e, WindingRecord* r)
{
    AlongEdge(e, [r](ipmedg* x) { x->re = r; });
}

// The record of the face in which a walk is. It grows and shrinks as the walk crosses edges.
class CurrentWinding {
public:
    CurrentWinding() { record->n = 0; }
    CurrentWinding(const CurrentWinding&) = delete;
    CurrentWinding& operator=(const CurrentWinding&) = delete;
    ~CurrentWinding() { GiveRecord(record, RecordSize(room)); }

    WindingRecord* Record() { return record; }

    // From the face of e to the one behind it; by the twin of e the walk comes back.
    void Cross(const ipmedg* e)
    {
        for (const ipmarc* a = e->a; a; a = a->a)
            if (ipmcrvg(a->c) != 0)
                Add({ipmcrvg(a->c), ipmcrvgc(a->c), a->d ? -1 : 1});
    }

private:
    void Add(const WindingElement& change)
    {
        const auto isBefore = [](const WindingElement& element, int32_t g) { return element.g < g; };
        WindingElement* const end = record->end();
        WindingElement* const at = std::lower_bound(record->begin(), end, change.g, isBefore);
        if (at == end || at->g != change.g) {
            std::copy_backward(at, end, end + 1); // every record has room for one more than it says
            *at = change;
            if (++record->n > room)
                MakeRoom();
        } else if ((at->w += change.w) == 0) {
            std::copy(at + 1, end, at);
            --record->n;
        }
    }

    void MakeRoom()
    {
        WindingRecord* const larger = NewRecord(2 * room);
        larger->n = record->n;
        std::copy(record->begin(), record->end(), larger->begin());
        GiveRecord(std::exchange(record, larger), RecordSize(std::exchange(room, 2 * room)));
    }

    int32_t room = 8; // elements
    WindingRecord* record = NewRecord(room);
};

// Gives every face the record that `recordOf` answers for the current one, and lists a half-edge of each face and of
// each edge. It goes from a face into one behind it that has no record yet, and later back over the same edge.
template<class RecordOf>
void WalkFaces(ipm* m, RecordOf recordOf)
{
    CurrentWinding winding;
    EngineArray<ipmedg*> entries; // into the faces that are not finished, the innermost last
    const auto enter = [&](ipmedg* e) {
        ipmcbkcal(m);
        vtrapp(m->facs, e);
        entries.Append(e);
        AttachToFace(e, recordOf(winding.Record()));
    };
    ipmedg* e = ipmstaedg(m);
    enter(e);
    for (;;) {
        ipmedg* const behind = ipmedgfv(e);
        if (e < behind)
            vtrapp(m->edgs, e);
        if (!behind->rf) {
            winding.Cross(e);
            enter(e = behind);
            continue;
        }
        while ((e = e->f) == entries[entries.Count() - 1]) {
            entries.Resize(entries.Count() - 1);
            if (entries.Count() == 0)
                return;
            winding.Cross(e);
            e = ipmedgfv(e);
        }
    }
}

template<class RecordOf>
void CreateFaceRecords(ipm* m, RecordOf recordOf)
{
    ipmwndfacdes(m);
    try1(
        [&] {
            m->facs = vtrcre(sizeof(ipmedg*));
            m->edgs = vtrcre(sizeof(ipmedg*));
            vtrexp(m->edgs, kUsualEdges);
            WalkFaces(m, recordOf);
        },
        [&] { ipmwndfacdes(m); });
}

// Boolean rules ask only whether a face is the outside and whether it is kept, so all faces that agree in that share a
// record: those of a thousand shapes that overlap would take gigabytes.
WindingRecord sharedRecords[] = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};

bool IsShared(const WindingRecord* r)
{
    return std::begin(sharedRecords) <= r && r < std::end(sharedRecords);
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
    CreateFaceRecords(m, [](const WindingRecord* current) {
        WindingRecord* const r = NewRecord(current->n);
        std::copy(current->begin(), current->end(), r->begin());
        return r;
    });
}

void ipmwndfacdes(ipm* m)
{
    ipmwndedgdes(m);
    ForEach(m->facs, [](ipmedg* e) {
        if (!IsShared(e->rf))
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
    if (m->facs && !IsShared(m->e->rf))
        ForEach(m->facs, [=](ipmedg* e) { e->rf->keep = p(e->rf, arg); });
    else
        CreateFaceRecords(m, [=](WindingRecord* r) { return &sharedRecords[2 * (r->n > 0) + (p(r, arg) != 0)]; });
    ForEach(m->edgs, [](ipmedg* e) { EraseEdge(e, e->rf->keep == ipmedgfv(e)->rf->keep); });
}

void ipmwndedgers(ipm* m, ipmwndedgprd p, void* arg)
{
    ENGINE_CHECK("ipmwndedgers", p);
    ForEach(m->edgs, [=](ipmedg* e) {
        ipmcbkcal(m);
        EraseEdge(e, !Ask(p, e, arg));
    });
}
