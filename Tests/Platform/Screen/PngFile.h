/*
 * Saves a screen's picture as a PNG file, for a look at it.
 */
#pragma once

#include "Platform/Screen/PlatformScreen.h"

/* False when the file could not be written. */
bool WritePng(const ScreenPicture& picture, const std::string& path);
