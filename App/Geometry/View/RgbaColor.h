#pragma once

#include <cstdint>

// A colour as the screen takes it.
struct RgbaColor {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 255;

    bool operator==(const RgbaColor&) const = default;
};
