#pragma once

#include "App/PlanarMap/Engine/Records.h"

// Counts over a built map. Euler's relation holds for the whole map and for what is visible of it.

int32_t ipmbascmps(ipm* m); // components, faces, edges and vertices of the whole map
int32_t ipmbasfacs(ipm* m);
int32_t ipmbasedgs(ipm* m);
int32_t ipmbasvtxs(ipm* m);

int32_t ipmviscmps(ipm* m); // the same of the visible map, without the frame
int32_t ipmvisfacs(ipm* m);
int32_t ipmvisedgs(ipm* m);
int32_t ipmvisvtxs(ipm* m);

int32_t ipmints(ipm* m); // intersections between curves
