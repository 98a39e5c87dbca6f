#pragma once

#include "Graphics/Color/PVXColor.h"

// The colour at its tint as plain gray, RGB or CMYK, without a name. Lab becomes the RGB that a device would show.
PVXColor ProcessColorOf(const PVXColor& color, const PVXLabCalibration* lab);
