/*
 * Fills the caller's array of three points; p0 must not be p[0], which is written first.
 */
#include "App/PlanarMap/ConnectingLine.h"

#include "App/PlanarMap/EngineFailure.h"

iplpnt* ipmiptcaiplcre(iplpnt* p, const iplpnt* p0)
{
    ENGINE_CHECK("ipmiptcaiplcre", p && p0);
    p[0] = {p0->x + 1, -IPLPNTMAXCD};
    p[1] = *p0;
    p[2] = {p0->x - 1, IPLPNTMAXCD};
    return p;
}
