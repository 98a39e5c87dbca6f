#include "App/System/Random.h"

namespace {

uint32_t state = 1;

} // namespace

void SeedRandom(uint32_t seed)
{
    state = seed;
}

int32_t NextRandom()
{
    state = state * 214013 + 2531011;
    return static_cast<int32_t>((state >> 16) & kRandomMax);
}
