#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// Where windows lie on the surface of their top-level window, and what of them shows. All in surface pixels.

enum class WindowPart { kClient, kFrame };
PixelRect PartOnSurface(const WindowRecord& window, WindowPart part);
PixelPoint ParentOrigin(const WindowRecord& window); // what its frame is measured from
PixelRegion VisiblePart(const WindowRecord& window, WindowPart part);
