#pragma once

#include "Platform/Screen/PlatformScreen.h"

// The part of the picture that a dense display shows there, each pixel as a square of `scale` by `scale`. `rect` and
// `to` are in pixels of the display; `to` begins with the corner of `rect`.
void CopyScaled(const ScreenPicture& picture, int32_t scale, const PixelRect& rect, uint32_t* to, size_t rowPixels);
