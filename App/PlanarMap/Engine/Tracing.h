#pragma once

#include "App/PlanarMap/Engine/Records.h"

// Curves come into the map and leave it, and points are found in it. The map stays connected: where no
// curve holds its parts together, connecting lines do.

// Inserts all of the curves or, when it fails, none. A curve without an extent ends without an arc.
void ipmtrcins(ipm* m, ipmcrv* const* curves, int32_t n);

// Takes a curve out of the map and frees it, unless it is still needed as a connecting line. Cannot run
// out of memory halfway.
void ipmtrcdel(ipm* m, ipmcrv* c);

// From a half-edge that starts at a point of its curve to the point p: a half-edge that starts there, else
// one that passes through p, else one along the face around p.
ipmedg* ipmtrcloc(ipmedg* e, const iplpnt* p);
