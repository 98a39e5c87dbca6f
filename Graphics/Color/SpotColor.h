#pragma once

#include "Graphics/Color/PVXColor.h"

// The colour at its tint as plain gray, RGB or CMYK, without a name. Lab becomes the RGB that a device would show.
PVXColor ProcessColorOf(const PVXColor& color, const PVXLabCalibration* lab);

// A colour of CIE, or what it becomes on the way to the components of a device.
struct XYZ {
    Fixed value[3];
};

// Linear device R, G, B; the source's white becomes that of the device.
XYZ ToLinearRGB(XYZ xyz, const Fixed (&white)[3], const PVXRGBDevCalibration& device);
