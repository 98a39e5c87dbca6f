#pragma once

#include "App/PlanarMap/Records.h"

// Connecting lines run from the frame's lower edge through a point to its upper edge, leaning to the left
// by one unit on either side of the point. Their pieces keep the map in one part.

iplpnt* ipmiptcaiplcre(iplpnt* p, const iplpnt* p0); // the three points of the line through p0
