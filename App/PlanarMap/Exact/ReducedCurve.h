#pragma once

#include "App/PlanarMap/Engine/Records.h"

// The curves that wait for the map to be built. Curves that continue each other form a chain.
struct ipmrdc {
    ipmcrv* c;
    int32_t chn; // number of the chain; numbers keep growing across maps
    int32_t key; // random, one for the whole chain
    int32_t pos; // in the chain, from 0
};

vtr* ipmrdcins(vtr* v, ipmcrv* c); // appends a record for c
ipmrdc* ipmrdcini(ipmrdc* d0, ipmcrv* c0, const ipmrdc* previous);
ipmrdc* ipmrdcndx(const vtr* v, int32_t i);
ipmcrv* ipmrdccrv(const ipmrdc* d);
void ipmrdccrvset(ipmrdc* d, ipmcrv* c);
bool ipmrdcchn(const ipmrdc* d); // continues the curve before it

vtr* ipmrdcsrt(vtr* r); // by start point, x before y
vtr* ipmrdcran(vtr* r); // the chains in random order, each one's curves in sequence
