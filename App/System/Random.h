#pragma once

#include <cstdint>

// The one sequence of pseudo-random numbers of the program. Searches that seed it give the same answer
// every time; what follows a search may go on drawing from where it ended.
constexpr int32_t kRandomMax = 32767;

void SeedRandom(uint32_t seed);
int32_t NextRandom(); // 0 to kRandomMax
