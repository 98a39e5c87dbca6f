#pragma once

#include "App/PlanarMap/Engine/Records.h"

// The winding records of a map's faces and edges, and the passes through which a rule acts on them. The map
// must not change while it has them.

void ipmwndfaccre(ipm* m);
void ipmwndfacdes(ipm* m); // those of the edges too
void ipmwndedgcre(ipm* m); // after those of the faces
void ipmwndedgdes(ipm* m);

// True when both edges belong to the same groups; an edge without a record equals every other.
bool ipmwndedgeq(const ipmedg* e0, const ipmedg* e1);

using ipmwndfacprd = int32_t (*)(WindingRecord* wf, void* arg);
using ipmwndedgprd = int32_t (*)(WindingRecord* wf0, WindingRecord* wf1, WindingRecord* we, void* arg);

void ipmwndfacflt(ipm* m, ipmwndfacprd fp, void* arg); // removes the elements that fp marks
void ipmwndedgflt(ipm* m, ipmwndedgprd ep, void* arg);
// Keeps faces by p and erases the edges between equal ones. When the faces have no records yet, they get some that hold
// no elements, only the answer.
void ipmwndfacers(ipm* m, ipmwndfacprd p, void* arg);
void ipmwndedgers(ipm* m, ipmwndedgprd p, void* arg); // erases the edges that p does not keep
