#pragma once

#include <cstdint>

// A pixel of a window; y grows downwards.
struct IntPoint {
    int32_t x = 0;
    int32_t y = 0;

    bool operator==(const IntPoint&) const = default;
};
