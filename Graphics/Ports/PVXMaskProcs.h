#pragma once

#include "Graphics/Raster/Fixed.h"
#include "Graphics/Raster/Matrix.h"

#include <cstdint>

class PVXPort;

// Flags of a mask: the first two are the client's, the port adds the rest.
enum PVXMaskFlags : uint32_t {
    kPVXMaskClip = 1,  // the mask becomes the clip
    kPVXMaskPaint = 2, // the current paint is painted through it
    kPVXMaskAntiAlias = 0x20000000,
    kPVXMaskRectangleClip = 0x40000000, // the clip is one rectangle
    kPVXMaskDarkPaint = 0x80000000,     // the paint's gray, or all of its RGB values, are below 256 on the device
};

// How a client's mask is measured and rendered.
struct PVXMaskProcs {
    // True when the proc drew the mask by itself.
    bool (*drawDirectly)(PVXMaskProcs* procs, void* data, uint32_t flags, PVXPort* port, const PVXRect16* clip,
                         const PVXFixedMatrix* matrix, int32_t antiAliasLevel, int32_t originX, int32_t originY);
    // The kind is 0 for a 1-bit mask, anything else for 8 bits of alpha.
    void (*measure)(PVXMaskProcs* procs, void* data, uint32_t flags, const PVXFixedMatrix* matrix,
                    const PVXRect16* clip, PVXRect16* bounds, uint32_t* kind);
    // Writes the mask into pixels that are all zero.
    void (*render)(PVXMaskProcs* procs, void* data, const PVXFixedMatrix* matrix, uint32_t kind, uint8_t* pixels,
                   const PVXRect16* bounds, int32_t rowBytes, int32_t antiAliasLevel, int32_t originX, int32_t originY);
};
