#include "App/PlanarMap/Support/EngineRandom.h"

#include <algorithm>

namespace {

constexpr int32_t kModulus = 2147483647;
constexpr int64_t kMultiplier = 16807;

int32_t current = 0; // 0 until first used

} // namespace

int32_t rannxt()
{
    current = static_cast<int32_t>(kMultiplier * std::max(current, 1) % kModulus);
    return current;
}

int32_t ranset(int32_t seed)
{
    const int32_t previous = current;
    current = std::clamp(seed, 1, kModulus - 1); // the modulus itself would repeat for ever
    return previous;
}
