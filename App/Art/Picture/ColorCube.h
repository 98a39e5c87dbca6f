#pragma once

#include <array>
#include <cstdint>

struct CubeColor {
    uint8_t unused, red, green, blue;
};

using ColorCube = std::array<CubeColor, 256>;
constexpr uint8_t kCubeWhite = 255; // its index

// Six levels of each colour, then finer ramps of the pure colours and of gray, and the corners of the cube last.
constexpr ColorCube BuildColorCube()
{
    constexpr int kFull = 255;
    constexpr int kCubeStep = 51;
    constexpr int kRampStep = 17;
    ColorCube cube{};
    auto next = cube.begin();
    const auto add = [&next](int red, int green, int blue) {
        *next++ = {0, static_cast<uint8_t>(red), static_cast<uint8_t>(green), static_cast<uint8_t>(blue)};
    };
    const auto addLevels = [&add](int step, bool corners) {
        for (int red = 0; red <= kFull; red += step)
            for (int green = 0; green <= kFull; green += step)
                for (int blue = 0; blue <= kFull; blue += step)
                    if (corners || red % kFull || green % kFull || blue % kFull)
                        add(red, green, blue);
    };
    addLevels(kCubeStep, false);
    for (int level = kRampStep; level < kFull; level += kRampStep)
        if (level % kCubeStep != 0) {
            add(level, 0, 0);
            add(0, level, 0);
            add(0, 0, level);
            add(level, level, level);
        }
    addLevels(kFull, true);
    return cube;
}

// The colours of pictures with 8 bits to a pixel.
inline constexpr ColorCube kColorCube = BuildColorCube();
