#pragma once

#include "App/PlanarMap/Records.h"

// Walks over the whole map, without memory of their own: marks and queue live in the half-edges. One
// walk at a time. A callback's failure is passed on after the walk has ended; until then no callback
// is called.

using ipmtvscbk = void (*)(ipm* m, ipmedg* e, void* data);

ipmedg* ipmtvsquecre(ipmedg* e, int32_t side);
ipmedg* ipmtvsqueins(ipmedg* head, int32_t side, uint32_t t, ipmedg* e);
ipmedg* ipmtvsquedel(ipmedg* head, int32_t side);

enum ipmtvsstp : int32_t {
    ipmtvsv = 0,  // around the vertex
    ipmtvsf = 1,  // along the face
    ipmtvsfv = 2, // to the twin
};

// Handles every cycle of the outer step that can be reached from q: `start` once, `outer` for each
// element, `inner` for each step of the inner cycle through that element, `end` once.
ipm* ipmtvsbas(ipm* m, ipmtvscbk start, ipmtvscbk inner, ipmtvscbk end, ipmtvscbk outer, void* data, ipmedg* q,
               uint32_t t, int32_t innerStep, int32_t outerStep);

ipm* ipmtvsfac(ipm* m, ipmtvscbk callback, void* data); // once for each face
ipm* ipmtvsvtx(ipm* m, ipmtvscbk callback, void* data); // once for each vertex
ipm* ipmtvsedg(ipm* m, ipmtvscbk callback, void* data); // once for each edge

ipm* ipmtvsbasdes(ipm* m); // frees every half-edge with its arcs, and the curves that loses their last one
