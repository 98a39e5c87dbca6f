#pragma once

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Text/TextDrawing.h"

#include <string_view>

// For the items that draw their texts by themselves. Measures are in pixels.

void UseDialogFont(DeviceContext dc); // on whatever is there
void DrawTextAt(DeviceContext dc, std::string_view text, PixelPoint topLeft);

TextMetrics DialogFontMetrics();
int32_t DialogTextWidth(std::string_view text);
