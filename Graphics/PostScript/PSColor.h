#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Raster/Memory.h"

class PSWriter;

// A colour as it is written: gray, RGB or CMYK at its tint, or a named ink with its tint beside it. It holds its name.
class PSColor {
public:
    // Without memory for its name an ink is the process colour that it looks like.
    PSColor(const PVXColor& color, const PVXLabCalibration* lab, const PVXMemRecord* memory);
    PSColor(const PSColor& other);
    PSColor& operator=(const PSColor&) = delete;
    ~PSColor() { PVXDeletePtr(memory, name); }

    bool operator==(const PSColor& other) const;
    void Write(PSWriter& writer) const;

private:
    const PVXMemRecord* memory;
    char* name = nullptr; // a block that copies share
    PVXColor values;
};
