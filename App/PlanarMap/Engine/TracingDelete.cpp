#include "App/PlanarMap/Engine/Tracing.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Engine/Traversal.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineArray.h"
#include "App/PlanarMap/Support/SpatialBins.h"

#include <algorithm>

namespace {

// Takes one curve out of a map. What could fail comes first: afterwards nothing is allocated any more.
class Deletion {
public:
    Deletion(ipm* m, ipmcrv* c) : map(m), curve(c) {}

    void Run();

private:
    bool IsOwn(const ipmedg* e) const;
    void GatherEdges();
    void GatherVertices();
    void RemoveArcs(ipmedg* e);
    bool HoldsMapTogether(ipmedg* e) const;
    void RemoveEdges();
    void RemoveEdge(ipmedg* e);
    void Tidy(ipmedg* e);
    void Forget(ipmedg* e);

    ipm* map;
    ipmcrv* curve;
    EngineArray<ipmedg*> edges;    // the curve's, one half of each
    EngineArray<ipmedg*> vertices; // for each one on the curve a half-edge that stays; null once that is gone
};

void Deletion::Run()
{
    GatherEdges();
    GatherVertices();

    for (ipmedg* e : edges)
        if (!IsOwn(e)) {
            RemoveArcs(ipmedgfv(e));
            RemoveArcs(e);
        }
    RemoveEdges();
    for (int32_t i = 0; i < vertices.Count(); ++i)
        if (vertices[i])
            Tidy(vertices[i]);
    // What is left of the curve is a connecting line now.
    curve->g = curve->gc = 0;
    if (ipmcrvarcs(curve) == 0)
        ipmcrvdes(curve);
}

// No other curve runs along the edge.
bool Deletion::IsOwn(const ipmedg* e) const
{
    for (const ipmarc* a = e->a; a; a = a->a)
        if (a->c != curve)
            return false;
    return true;
}

void Deletion::GatherEdges()
{
    ipmtvsedg(
        map,
        [](ipm*, ipmedg* e, void* data) {
            auto& self = *static_cast<Deletion*>(data);
            for (const ipmarc* a = e->a; a; a = a->a)
                if (a->c == self.curve) {
                    self.edges.Append(e);
                    return;
                }
        },
        this);
}

void Deletion::GatherVertices()
{
    vertices.Reserve(2 * edges.Count());
    for (ipmedg* e : edges)
        for (ipmedg* start : {e, ipmedgfv(e)}) {
            ipmedg* stays = nullptr;
            ipmedg* x = start;
            do {
                if (!IsOwn(x) && (!stays || x < stays))
                    stays = x;
                x = x->v;
            } while (x != start);
            if (stays)
                vertices.Append(stays);
        }
    std::sort(vertices.begin(), vertices.end());
    vertices.Resize(static_cast<int32_t>(std::unique(vertices.begin(), vertices.end()) - vertices.begin()));
}

void Deletion::RemoveArcs(ipmedg* e)
{
    for (ipmarc* a = e->a; a;) {
        ipmarc* const next = a->a;
        if (a->c == curve)
            ipmarcdes(a, e);
        a = next;
    }
}

// Both sides of the edge are one face, and neither end is loose.
bool Deletion::HoldsMapTogether(ipmedg* e) const
{
    ipmedg* const twin = ipmedgfv(e);
    if (e->v == e || twin->v == twin)
        return false;
    ipmedg* x = e->f;
    while (x != e && x != twin)
        x = x->f;
    return x == twin;
}

void Deletion::RemoveEdges()
{
    int32_t count = 0;
    for (ipmedg* e : edges)
        if (IsOwn(e))
            edges[count++] = e;
    edges.Resize(count);
    // An edge can come loose when its neighbours go.
    for (int32_t before = count + 1; count < before;) {
        before = count;
        count = 0;
        for (ipmedg* e : edges)
            if (HoldsMapTogether(e))
                edges[count++] = e;
            else
                RemoveEdge(e);
        edges.Resize(count);
    }
    for (ipmedg* e : edges)
        for (ipmedg* half : {e, ipmedgfv(e)})
            for (ipmarc* a = half->a; a; a = a->a)
                a->typ = ipmuprcaarctyp;
}

void Deletion::RemoveEdge(ipmedg* e)
{
    for (ipmedg* half : {e, ipmedgfv(e)})
        if (half->v != half)
            ipmedgsplfv(ipmedgfv(half), ipmedgfv(half->v));
    ipmcpxedgdes(e, ipmedgarc(e)->c != curve);
}

// Removes connecting lines that end loosely at e's origin, and the vertex when nothing needs it any more.
void Deletion::Tidy(ipmedg* e)
{
    while (e->v == e && ipmarctypca(e->a)) {
        ipmedg* const twin = ipmedgfv(e);
        ipmedg* const next = twin->v;
        for (ipmedg* half : {e, twin}) {
            Forget(half);
            if (half->a->typ == ipminccaarctyp && half->a->cls == 1) // it starts at the point of its line
                iplbindel(map->bin, half);
        }
        RemoveEdge(e);
        e = next;
    }
    Forget(e);
    Forget(e->v);
    ipmcpxjoivtx(ipmedgfv(e));
}

void Deletion::Forget(ipmedg* e)
{
    std::replace(vertices.begin(), vertices.end(), e, static_cast<ipmedg*>(nullptr));
}

} // namespace

void ipmtrcdel(ipm* m, ipmcrv* c)
{
    ENGINE_CHECK("ipmtrcdel", ipmcrvarcs(c) > 0);
    Deletion(m, c).Run();
}
