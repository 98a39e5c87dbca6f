#pragma once

#include "Graphics/Images/PVXImageRecord.h"

// Where the bytes of a 32- or 40-bit pixel stand in memory.
struct PVXPixelLayout {
    uint8_t component[4]; // R, G, B or C, M, Y, K
    uint8_t alpha;        // the byte of the alpha, or the one without a meaning; CMYK without alpha has none
};

inline PVXPixelLayout LayoutOfPixel(uint16_t colorSpace)
{
    const bool alphaLast = (colorSpace & kPVXHasAlpha) && (colorSpace & kPVXAlphaLast);
    if ((colorSpace & kPVXModelMask) == kPVXCMYK) {
        if (colorSpace & kPVXLittleEndian)
            return {{3, 2, 1, 0}, 4};
        if ((colorSpace & kPVXHasAlpha) && !alphaLast)
            return {{1, 2, 3, 4}, 0};
        return {{0, 1, 2, 3}, 4};
    }
    if (colorSpace & kPVXLittleEndian)
        return {{2, 1, 0}, 3};
    if (alphaLast)
        return {{0, 1, 2}, 3};
    return {{1, 2, 3}, 0};
}
