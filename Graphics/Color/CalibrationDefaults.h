#pragma once

#include "Graphics/Color/PVXColor.h"

// The white point of the library's own calibrations.
constexpr Fixed kDefaultWhite[3] = {62292, 65536, 71369};

// The device calibrations built last, which the next device with the same parameters copies.
void FreeDevCalibrationCaches();
