#pragma once

#include "Graphics/PVX.h"

// The program's side of the 2D graphics library. From the start on, NewGfxPort and its like open LibraryPorts.
void StartGraphicsLibrary();
void StopGraphicsLibrary();

// For every port and device: they take their memory from the program's allocator.
extern const PVXMemRecord graphicsMemory;
// How often it has had none for them. Their painting then leaves things out, and does not say so.
uint32_t GraphicsMemoryRefusals();
