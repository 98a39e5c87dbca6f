#pragma once

#include "Platform/Gdi/ContextRecord.h"

#include <string_view>

// Draws a line of text in the context's font and colour, with its background when that is opaque. `corner` is the pixel
// at the line's top left. The character with the number `underlined` gets a line below; -1 is none.
void PaintText(ContextRecord& context, PixelPoint corner, std::string_view text, const PixelRegion& allowed,
               int32_t underlined = -1);
