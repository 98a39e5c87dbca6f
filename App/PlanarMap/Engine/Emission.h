#pragma once

#include "App/PlanarMap/Engine/Records.h"

// Turns the map into geometry again: the rings of faces and the chains of edges, each cut into runs that
// lie on one curve.

// What a writer learns about a run besides its points.
struct ipmgeorun {
    int32_t identity;       // one for each ring or chain, from 1
    int32_t ring;           // 0 for the first ring of a face and for chains
    int32_t closed;         // 0 for a chain that is no loop
    int32_t face;           // 1 for a face's ring, 0 for a chain
    const WindingRecord* a; // face on the run's side at its start
    const WindingRecord* b; // face on the far side at its end
    const WindingRecord* c; // edge at its start
    ipmedg* e0;             // the first half-edge
    ipmedg* e1;             // the twin of the last one
};

// Writers answer 0 to end the ring or chain there.
using ipmgeoipl = int32_t (*)(const iplpnt* points, int32_t segments, const ipmgeorun* run, void* x);
using ipmgeobc3 = int32_t (*)(const iplpnt* control, const ipmgeorun* run, void* x);
using ipmgeovtx = void (*)(const iplpnt* point, WindingRecord* const* records, ipmedg* const* edges, int32_t count,
                           void* x);

// An element as the client's order sees it.
struct ipmgeoelm {
    int32_t kind; // 1: face, 0: edge
    const WindingRecord* face;
    const WindingRecord* across;
    const WindingRecord* edge;
};
using ipmgeocmp = int32_t (*)(const ipmgeoelm* a, const ipmgeoelm* b, void* data);

// Faces or chains, all or only that of e; in the order of `cmp` unless it is null.
void ipmtvsgeofac(ipm* m, ipmedg* e, ipmgeoipl ipl, ipmgeobc3 bc3, void* x, ipmgeocmp cmp, void* data);
void ipmtvsgeoedg(ipm* m, ipmedg* e, ipmgeoipl ipl, ipmgeobc3 bc3, void* x, ipmgeocmp cmp, void* data);
void ipmtvsgeofacedg(ipm* m, ipmgeoipl ipl, ipmgeobc3 bc3, void* x, ipmgeocmp cmp, void* data);
// One curve along the map, from its start to its end; the four numbers go to the writers.
void ipmtvsgeocrv(ipm* m, ipmcrv* c, int32_t identity, int32_t ring, int32_t closed, int32_t face, ipmgeoipl ipl,
                  ipmgeobc3 bc3, void* x);

// Corners, junctions and free ends; of a closed ring without any, one vertex.
void ipmtvsgeovtx(ipm* m, ipmgeovtx vtx, void* x);
// A visible half-edge of the vertex of e when that is significant, else null. `count` gets the number of
// visible half-edges around it.
ipmedg* ipmtvsgeovtx1(ipmedg* e, int32_t* count);
bool ipmtvsgeovtxfac(ipmedg* e); // the ring of e has a significant vertex
