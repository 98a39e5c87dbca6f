#pragma once

#include "Platform/Gdi/Surface.h"

#include <functional>

// A picture from a description: `colorAt` answers 0xaarrggbb for a point, either opaque or 0 for nothing. Each pixel is
// the mean of what lies on it, so that edges are smooth.
IconPicture SmoothPicture(PixelSize size, PixelPoint hotSpot,
                          const std::function<uint32_t(double x, double y)>& colorAt);
