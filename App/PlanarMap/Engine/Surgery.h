#pragma once

#include "App/PlanarMap/Engine/Records.h"
#include "App/PlanarMap/Exact/ParameterValue.h"

// Changes to the topology of the map. After each of them every edge has the same curves on both of its
// halves, in the same order, and the arcs of a curve meet end to end.

// A polyline of n segments whose last point is its first, as a ring with one edge for each segment.
// The first and the last edge get arc types of their own. Answers the outer half of the first edge.
ipmedg* ipmcpxringcre(uint32_t stamp, int32_t g, int32_t gc, uint32_t middleType, uint32_t firstType, uint32_t lastType,
                      const iplpnt* points, int32_t n);
void ipmcpxringdes(ipmedg* e);

// Takes every arc off a half-edge; with `curves` set, a curve that loses its last arc goes too.
void ipmcpxarccrvdes(ipmedg* e, bool curves);
void ipmcpxedgdes(ipmedg* e, bool curves); // an isolated edge and its arcs

// Cuts e's edge where another curve crosses it, at `at` on the points of `crossing`. For arcs of c the
// position q is taken, unless it is null. Answers the new half-edge that continues e.
ipmedg* ipmcpxcut(ipmedg* e, const ipmcrv* c, const iplpvl* q, const ipmmonipl* crossing, const iplpvl* at,
                  uint32_t stamp);

// Whether e0 and the half-edge e1 that follows it can become one: no other edge needs the vertex between
// them, and the same curves go on through it. A strict answer minds erased edges too and keeps the ends
// of curves; the other kind tells where a run of output ends. Answers e0, or null when they can't.
ipmedg* ipmcpxjoi(ipmedg* e0, ipmedg* e1, bool strict);
// Does so where the strict answer allows it and both edges lie inside one segment; answers e.
ipmedg* ipmcpxjoivtx(ipmedg* e);
