#pragma once

#include "App/PlanarMap/Engine/Records.h"

// Connecting lines run from the frame's lower edge through a point to its upper edge, leaning to the left
// by one unit on either side of the point. Their pieces keep the map in one part.
//
// An overlay makes do with the piece below a separate part. Whole lines cross every curve on their way, which
// is worth it only for a map that is then traced curve by curve.

iplpnt* ipmiptcaiplcre(iplpnt* p, const iplpnt* p0); // the three points of the line through p0

// Draws whole lines into a map that has no curves yet, through the start points of the records in `v`,
// which are sorted by them; the curves then know a half-edge at their start. `e` is the lower edge of the
// frame, on the inside. Curves that all continue others need no line.
vtr* ipmiptcre(vtr* v, iplbin* b, ipmedg* e, uint32_t t);
// The lines for the records i to j, whose start points have the same x. Answers where the next ones attach.
ipmedg* ipmiptcacre(vtr* v, iplbin* b, ipmedg* e, uint32_t t, int32_t i, int32_t j);
