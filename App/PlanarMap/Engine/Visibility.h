#pragma once

#include "App/PlanarMap/Engine/Records.h"

// Walks over the map as if its invisible half-edges were not there. A callback's failure is passed on
// when the walk is over.

// `ring` is 0 for the ring through which a face is reached and 1 for its others, which follow directly.
using ipmviscbk = void (*)(ipm* m, ipmedg* e, int32_t ring, void* data);
using ipmvisbascbk = void (*)(ipm* m, ipmedg* e, void* data);

// Every ring of the map, or those of the face of e: then the outer ring comes first, from its vertex with
// the largest x.
ipm* ipmtvsvisfac(ipm* m, ipmedg* e, ipmviscbk app, void* data);
ipm* ipmtvsvisedg(ipm* m, ipmedg* e, ipmviscbk app, void* data); // every chain, or the one of e

// One half-edge of each base face that the visible face of e consists of.
ipm* ipmtvsvisfacbasfac(ipm* m, ipmedg* e, ipmvisbascbk app, void* data);
[[noreturn]] void ipmtvsvisedgbasedg(ipm* m, ipmedg* e, ipmvisbascbk app); // not provided: always fails

// The visible half-edge nearest to p on the boundary of the visible face of e; null when all are too far.
ipmedg* ipmtvsloc(ipm* m, ipmedg* e, const iplpnt* p);
