#pragma once

#include "App/PlanarMap/PlanarMapRuns.h"

// Two faces that pierce each other are cut along their common curve, each a little beside the truth. Where that curve
// turns round a silhouette, two parts of what they have in common ought to touch in a point, but may hang together by a
// neck. This cuts faces in two there; the pieces keep the ids. Runs inside a FailureTrap.
void CutNecks(PlanarMapFaces& faces, int32_t flatness);
