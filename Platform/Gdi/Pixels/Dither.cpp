#include "Platform/Gdi/Pixels/Dither.h"

#include <array>

namespace {

constexpr int kSide = 8, kLevels = 16;
using Pattern = std::array<uint8_t, kSide>;

// The order in which the pixels of a square turn white: each as far as can be from those before it.
constexpr int kTurns[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};

constexpr auto kPatterns = [] {
    std::array<Pattern, kLevels> patterns{};
    for (int level = 0; level < kLevels; ++level)
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                patterns[level][y] |= (kTurns[y % 4][x % 4] < level) << (kSide - 1 - x);
    return patterns;
}();

} // namespace

const uint8_t* DitherPatternOf(GdiColor color)
{
    constexpr int kWhite = 3 * 255;
    const int level = ((RedOf(color) + GreenOf(color) + BlueOf(color)) * kLevels + kWhite / 2) / kWhite;
    return level > 0 && level < kLevels ? kPatterns[level].data() : nullptr;
}
