#pragma once

#include "Platform/Gdi/DeviceContexts.h"

class IntRect;

// They make a bar stand out from the view beside it.
void PaintBarEdges(DeviceContext dc, const IntRect& bar);       // one along the top of a window
void PaintBottomBarEdges(DeviceContext dc, const IntRect& bar); // one along its bottom
