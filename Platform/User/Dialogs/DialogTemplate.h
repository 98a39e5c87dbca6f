#pragma once

#include "Platform/Kernel/PixelRect.h"

#include <string>
#include <vector>

// An RT_DIALOG resource, read. Places are in pixels.
struct DialogTemplate {
    struct Control {
        uint32_t style = 0, exStyle = 0;
        PixelRect place;
        int32_t id = 0;
        std::string className, text;
    };

    uint32_t style = 0, exStyle = 0;
    PixelRect place; // the client area
    std::string className, title;
    int32_t fontSize = 0; // in points
    std::string fontName;
    std::vector<Control> controls;

    bool Read(const void* data); // false for what is no dialog
};
