#pragma once

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/User/Windows/Windows.h"

// The ridges in the lower right corner of a window, by which it is sized.

constexpr int32_t kRidgeSpacing = 4; // pixels

void DrawSizeGrip(DeviceContext dc, const PixelRect& area, int32_t ridges);
LRESULT SizeByGrip(WindowHandle sized, WindowHandle grip, LPARAM press); // at that point of the grip
