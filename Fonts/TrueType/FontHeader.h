#pragma once

#include "Fonts/Outline.h"

#include <string_view>

// What the tables 'head' and 'hhea' say of a face.
struct FontHeader {
    FontHeader(std::string_view head, std::string_view horizontalHeader); // raises for one that can't be scaled

    uint16_t unitsPerEm;
    uint16_t numberOfHMetrics;
    bool hasLongOffsets;
    bool wantsWholeSizes;            // its hints are made for whole numbers of pixels to the em
    FontPoint lowerLeft, upperRight; // around all glyphs, in ems
};
