#pragma once

#include "App/PlanarMap/Records.h"

// Walks over the map as if its invisible half-edges were not there.

// `ring` is 0 for the ring through which a face is reached and 1 for the others, which follow directly.
using ipmviscbk = void (*)(ipm* m, ipmedg* e, int32_t ring, void* data);
using ipmvisbascbk = void (*)(ipm* m, ipmedg* e, void* data);

ipm* ipmtvsvisfac(ipm* m, ipmedg* e, ipmviscbk app, void* data); // every face, or the one of e
ipm* ipmtvsvisedg(ipm* m, ipmedg* e, ipmviscbk app, void* data); // every chain, or the one of e

// The visible half-edge nearest to p on the boundary of e's face, null for none.
ipmedg* ipmtvsloc(ipm* m, ipmedg* e, const iplpnt* p);
