#pragma once

#include "Platform/Gdi/GdiObjects.h"

// The pattern of an Ink in which as many pixels are set as the colour is light; null when that is none or all.
const uint8_t* DitherPatternOf(GdiColor color);
