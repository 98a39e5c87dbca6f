#pragma once

#include "Graphics/Devices/PVXRasterDevice.h"

#include <algorithm>

// Rows of samples in one colour model to those of another: gray 1 byte; RGB pad, R, G, B; CMYK C, M, Y, K; Lab pad,
// L, a, b. With a calibration they go through the tables in the device's work area.

void ConvertGrayRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                          int32_t count);
void ConvertRGBRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count);
void ConvertCMYKRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                          int32_t count);
void ConvertLabRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count);

void ConvertGrayRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count);
// These two leave the pad bytes alone.
void ConvertRGBRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                        int32_t count);
void ConvertLabRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                        int32_t count);

void ConvertGrayRowToCMYK(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                          int32_t count);
void ConvertRGBRowToCMYK(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count);

// A linear value through an output table of a device.
inline uint8_t ToDeviceByte(Fixed value, const uint8_t (&table)[257])
{
    return value < 1 ? 0 : value < kFixedOne ? table[value >> 8] : 255;
}
