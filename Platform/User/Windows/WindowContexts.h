#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// The contexts in use that draw on windows.

// For WM_PAINT: draws only on what waits to be painted, in client coordinates.
DeviceContext OpenPaintContext(WindowHandle window, const PixelRegion& toPaint);
void RefreshContexts(); // after windows have moved, or others now cover them
void ForgetContextsOf(const WindowRecord& window);
