#pragma once

#include "Graphics/PVX.h"

#include <array>

// The program's side of the 2D graphics library. From the start on, NewGfxPort and its like open LibraryPorts.
void StartGraphicsLibrary();
void StopGraphicsLibrary();

// For every port and device: they take their memory from the program's allocator.
extern const PVXMemRecord graphicsMemory;

// The colours of pixels of 8 bits: a cube of six levels, ramps between them, and last the cube's corners.
struct CubeColor {
    uint8_t unused, red, green, blue;
};
using ColorCube = std::array<CubeColor, 256>;
const ColorCube& BuildColorCube();
