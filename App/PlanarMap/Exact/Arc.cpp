/*
 * Keeps the arcs of a half-edge, which tie it to positions on curves, in a sorted linked list and
 * answers geometric questions about them. Creation and removal change the list and then tell the
 * curve. Functions that take two arcs treat them as the ends of one edge on the same curve and
 * turn them into a range of curve points, which is borrowed with ipmarcacq and given back with
 * ipmarcrel.
 */
#include "App/PlanarMap/Exact/Arc.h"

#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/RecordMemory.h"

namespace {

// With cls 0 the arc lies on point i, with 1 on point i + 1 and with 2 between them. For i = 4,
// Floor and Ceiling give 4 and 4, 5 and 5, or 4 and 5.
int32_t Floor(const ipmarc* a)
{
    return a->i + (a->cls == 1);
}

int32_t Ceiling(const ipmarc* a)
{
    return a->i + (a->cls != 0);
}

// The order of a half-edge's list.
int32_t ipmarccocmp(const ipmarc* a0, const ipmarc* a1)
{
    if (a0->c != a1->c)
        return a0->c->h < a1->c->h ? -1 : 1;
    const iplpvl q0 = PositionOf(a0), q1 = PositionOf(a1);
    if (const int32_t order = iplpvlcmp(&q0, &q1))
        return order;
    // Two arcs of one half-edge may share curve and position only if their directions differ.
    ENGINE_CHECK_TEXT("ipmarc::ipmarccocmp", "0", a0->d != a1->d);
    return a0->d < a1->d ? -1 : 1;
}

// The points of the curve between a0 and a1 as a run that is still to be acquired.
ipmmonipl Span(const ipmarc* a0, const ipmarc* a1)
{
    // A nonzero d means that a0 comes first along the curve. Rounding outwards takes in whole
    // segments: from inside segment 2 to point 5 the run is 2 to 5.
    return a0->d ? ipmmonipl{nullptr, Floor(a0), Ceiling(a1)} : ipmmonipl{nullptr, Floor(a1), Ceiling(a0)};
}

} // namespace

ipmarc* ipmarccre(ipmedg* e, ipmcrv* c, uint32_t type, uint32_t mec, uint32_t d, const iplpvl* q)
{
    ENGINE_CHECK("ipmarccre", q);
    return ipmarccre1(e, c, type, mec, d, q->i, iplpvltyp(q), q->num, q->den);
}

ipmarc* ipmarccre1(ipmedg* e, ipmcrv* c, uint32_t type, uint32_t mec, uint32_t d, uint32_t i, uint32_t cls, int64_t num,
                   int64_t den)
{
    ENGINE_CHECK_TEXT("ipmarccre1", "e && c ", e && c);
    ipmarc* a = TakeRecord<ipmarc>();
    *a = {};
    a->c = c;
    a->i = i;
    a->typ = type;
    a->mec = mec;
    a->d = d;
    a->cls = cls;
    a->num = num;
    a->den = den;
    ipmarc** link = &e->a;
    // The comparison fails when e already has an equal arc. The new record is not linked yet, so
    // giving it back leaves the list and the curve as they were.
    try1(
        [&] {
            while (*link && ipmarccocmp(*link, a) < 0)
                link = &(*link)->a;
        },
        [&] { GiveRecord(a); });
    a->a = *link;
    *link = a;
    ipmcrvarcins(c);
    return a;
}

void ipmarcdes(ipmarc* a, ipmedg* e)
{
    ENGINE_CHECK("ipmarcdes", a && e);
    ipmarc** link = &e->a;
    while (*link && *link != a)
        link = &(*link)->a;
    ENGINE_CHECK_TEXT("ipmarcdes", "a0", *link);
    *link = a->a;
    ipmcrvarcdel(a->c);
    a->c = nullptr;
    GiveRecord(a);
}

ipmarc* ipmarccpy(const ipmarc* a, ipmedg* e)
{
    ENGINE_CHECK("ipmarccpy", a && e);
    // The slope is not copied; it starts at (0, 0) and is worked out when first asked for.
    return ipmarccre1(e, a->c, a->typ, a->mec, a->d, a->i, a->cls, a->num, a->den);
}

iplpvl* ipmarcpvl(const ipmarc* a, const ipmedg* e, iplpvl* q)
{
    ENGINE_CHECK("ipmarcpvl", a && e && q);
    q->i = a->i;
    q->num = a->num;
    q->den = a->den;
    return q;
}

bool ipmarcend(const ipmarc* a, const ipmedg* e)
{
    ENGINE_CHECK("ipmarcend", a && e);
    if (a->cls == 2)
        return false;
    const int32_t point = Floor(a);
    return point == 0 || point == ipmcrvlen(a->c);
}

bool ipmarcpvlend(const ipmarc* a, const ipmedg* e)
{
    ENGINE_CHECK("ipmarcpvlend", a && e);
    return a->cls != 2;
}

bool ipmarcpvlin(const ipmarc* a0, const ipmedg* e0, const ipmarc* a1, const ipmedg* e1, const iplpvl* q)
{
    ENGINE_CHECK("ipmarcpvlin", a0 && e0 && a1 && e1 && q && a0->c == a1->c);
    const iplpvl q0 = PositionOf(a0), q1 = PositionOf(a1);
    const iplpvl* first = a0->d ? &q0 : &q1;
    const iplpvl* last = a0->d ? &q1 : &q0;
    ENGINE_CHECK_TEXT("ipmarcpvlin", "a0->d == 1 ? iplpvlcmp(&q0, &q1) < 0 : iplpvlcmp(&q1, &q0) < 0",
                      iplpvlcmp(first, last) < 0);
    return iplpvlcmp(first, q) < 0 && iplpvlcmp(q, last) < 0;
}

iplpnt* ipmarcslp(ipmarc* a0, const ipmarc* a1, iplpnt* s)
{
    ENGINE_CHECK("ipmarcslp", a0 && a1 && s);
    // A slope of (0, 0) stands for not yet known, as the search below accepts only two different
    // points. Later calls answer from a0 alone.
    if (a0->slp.x == 0 && a0->slp.y == 0) {
        int32_t f = Floor(a0), c = Ceiling(a0);
        ipmmonipl p;
        ipmarcacq(a0, a1, &p);
        const auto inside = [&] { return p.i <= f && c <= p.j; };
        // On a point, f and c start equal, so the first turn widens the pair in the arc's
        // direction: point 4 becomes 4 and 5 with d set, otherwise 3 and 4. Further turns pass
        // over points that coincide.
        while (inside() && iplpnteq(&p.p[c - p.i], &p.p[f - p.i])) {
            if (a0->d)
                ++c;
            else
                --f;
        }
        const bool found = inside() && f < c;
        if (found) {
            const iplpnt from = p.p[f - p.i], to = p.p[c - p.i];
            a0->slp = a0->d ? iplpnt{to.x - from.x, to.y - from.y} : iplpnt{from.x - to.x, from.y - to.y};
        }
        // Released before the check, whose failure would otherwise leave the run acquired.
        ipmarcrel(a0, a1, &p);
        ENGINE_CHECK_TEXT("ipmarcslp", "p.i <= f && f < c && c <= p.j", found);
    }
    *s = a0->slp;
    return s;
}

ipmmonipl* ipmarcacq(const ipmarc* a0, const ipmarc* a1, ipmmonipl* p)
{
    ENGINE_CHECK("ipmarcacq", a0 && a1 && a0->c == a1->c);
    *p = Span(a0, a1);
    return ipmcrvacq(a0->c, p);
}

void ipmarcrel(const ipmarc* a0, const ipmarc* a1, ipmmonipl* p)
{
    ENGINE_CHECK("ipmarcrel", a0 && a1 && a0->c == a1->c);
    ipmcrvrel(a0->c, p);
}

iplbox* ipmarcbox(const ipmarc* a0, const ipmarc* a1, iplbox* box)
{
    ENGINE_CHECK("ipmarcbox", a0 && a1 && a0->c == a1->c);
    const ipmmonipl span = Span(a0, a1);
    return ipmcrvbox(a0->c, box, span.i, span.j);
}

// d must have room for two points, the ends of the segment that starts at point i.
iplpnt* ipmarcpvlchd(const ipmarc* a, const ipmedg* e, iplpnt* d)
{
    ENGINE_CHECK("ipmarcpvlchd", d);
    ENGINE_CHECK("ipmarcpvlchd", a && e);
    ipmmonipl p;
    ipmcrvacq(a->c, ipmmoniplset(&p, nullptr, a->i, a->i + 1));
    if (p.j == 0) { // the position is the curve's end, spelled as the start of a segment behind it
        ipmcrvpnt(a->c, &d[0], 1);
        d[1] = d[0];
        return d;
    }
    d[0] = p.p[0];
    d[1] = p.p[1];
    ipmcrvrel(a->c, &p);
    return d;
}

iplpnt* ipmarcpnt(const ipmarc* a, const ipmedg* e, iplpnt* p)
{
    iplpnt chord[2];
    ipmarcpvlchd(a, e, chord);
    const iplpvl q = PositionOf(a);
    return iplpvlpnt(&q, &chord[0], &chord[1], p);
}
