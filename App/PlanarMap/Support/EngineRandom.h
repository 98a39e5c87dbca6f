#pragma once

#include <cstdint>

// The engine's own random numbers (the minimal standard generator), so that a run depends on nothing
// but the runs before it.
int32_t rannxt();             // 1 to 2147483646
int32_t ranset(int32_t seed); // answers the previous seed
