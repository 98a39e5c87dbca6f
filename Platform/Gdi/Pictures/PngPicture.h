#pragma once

#include "Platform/Kernel/PixelRect.h"

#include <cstddef>
#include <cstdint>
#include <vector>

struct PngPicture {
    PixelSize size; // empty, and without pixels, when the data are no picture
    std::vector<uint32_t> pixels;
};

// 0xaarrggbb with straight alpha.
PngPicture ReadPng(const void* data, size_t size);
// 0x00rrggbb, what shines through is white.
PngPicture ReadPngOnWhite(const void* data, size_t size);
