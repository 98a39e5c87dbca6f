#pragma once

#include "Platform/Gdi/DeviceContexts.h"

class IntRect;

// Makes a bar along the top of a window stand out from the view below it.
void PaintBarEdges(DeviceContext dc, const IntRect& bar);
