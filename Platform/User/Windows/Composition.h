#pragma once

#include "Platform/Gdi/Pixels/PixelRegion.h"
#include "Platform/Screen/PlatformScreen.h"

// The picture that the screen shows, put together from the surfaces of the top-level windows.

void UncoverScreen(const PixelRegion& area); // what lies there now must be shown anew
bool HasNewPixels();                         // whether anything was drawn since the last frame
void ComposeScreen(const ScreenPicture& picture, bool all, std::vector<PixelRect>& painted);
