#pragma once

#include "App/PlanarMap/Engine/Emission.h"
#include "App/PlanarMap/Engine/Records.h"

// The planar map: every curve given to it, cut where curves meet, and the faces between them. It starts
// out collecting curves; ipminc builds the map, and from then on whoever looks at it finds every curve.

ipm* ipmcre(int32_t cch, int32_t flt, void (*callback)(void*), void* data);
void ipmdes(ipm* m);
void ipminc(ipm* m);

ipmedg* ipmstaedg(ipm* m); // on the outside of the frame, where walks over the map start
uint32_t ipmtsflp(ipm* m); // the new stamp that each of them needs

// A polyline of n segments or a cubic. Group 0 divides the map but belongs to no path.
ipmcrv* ipminsipl(ipm* m, const iplpnt* points, int32_t n, int32_t g, int32_t gc);
ipmcrv* ipminsbc3(ipm* m, const iplpnt* points, int32_t g, int32_t gc);

// These need the built map.
void ipmdelcrv(ipm* m, ipmcrv* c);
void ipmers(ipm* m, ipmedg* e, uint32_t flag); // the erased mark of the whole chain through e
ipmedg* ipmloc(ipm* m, const iplpnt* p);       // the visible half-edge nearest to p around the face that holds p

// Output through the client's writers; `start` restricts it to one face or chain.
void ipmfacgeo(ipm* m, ipmedg* start, ipmgeoipl ipl, ipmgeobc3 bc3, void* client, ipmgeocmp sort, void* sortData);
void ipmedggeo(ipm* m, ipmedg* start, ipmgeoipl ipl, ipmgeobc3 bc3, void* client, ipmgeocmp sort, void* sortData);
void ipmfacedggeo(ipm* m, ipmgeoipl ipl, ipmgeobc3 bc3, void* client, ipmgeocmp sort, void* sortData);
void ipmvtxgeo(ipm* m, ipmgeovtx pnt, void* client);
void ipmcrvgeo(ipm* m, ipmcrv* crv, int32_t identity, int32_t ring, int32_t closed, int32_t face, ipmgeoipl ipl,
               ipmgeobc3 bc3, void* client);

inline int32_t ipmcrvs(const ipm* m) // curves
{
    return m->crvs;
}
inline int32_t ipmchds(const ipm* m) // segments of all curves
{
    return m->chds;
}
inline int32_t ipmmod(const ipm* m)
{
    return m->mod;
}
inline void ipmcbkcal(const ipm* m) // lets the client show progress, or end the work by a failure
{
    if (m->cbk)
        m->cbk(m->cbkdat);
}
