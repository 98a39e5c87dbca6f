#pragma once

#include "Graphics/Raster/RunArray.h"

// How the graphics library reaches the pixels that device contexts draw on. Contexts and windows are handles that only
// the platform understands; it hands these procs to the library with PVXSetPixelAccess.

// The pixels of a device context, in the context's own coordinates: its window origin is applied.
struct PixelAccess {
    uint8_t* base; // the top row, from the pixel at bounds.x0 on
    uint32_t rowBytes;
    int32_t depth; // 32: blue, green, red and an unused byte; 1: eight pixels a byte, the first one on top, 1 is white
    PVXRect16 bounds;
    const PVXRunArray* clip; // what may be painted, or null: everything; stays until the pixels are given back
};

struct PixelAccessProcs {
    // False for a context without pixels. They stay where they are until they are given back.
    bool (*lock)(void* context, PixelAccess* pixels);
    // `painted` holds everything that may have changed; it can be empty.
    void (*unlock)(void* context, const PVXRect16* painted);
    // A window's own context, null when there is none, and its return.
    void* (*getWindowContext)(void* window);
    void (*releaseWindowContext)(void* window, void* context);
};
