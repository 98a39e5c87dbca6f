/*
 * Turns rows of C, M, Y, K bytes into pad, R, G, B pixels, by mixing the device's ink corner
 * colours when there is a calibration and by plain subtraction otherwise. Runs of equal inks are
 * worked out once.
 */
#include "Graphics/Color/InkCorners.h"
#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PixelFill.h"

#include <algorithm>

namespace {

uint32_t PixelOfBytes(const uint8_t (&rgb)[3])
{
    const uint8_t pixel[4] = {0, rgb[0], rgb[1], rgb[2]};
    return LoadWord<uint32_t>(pixel);
}

uint32_t Uncalibrated(const uint8_t* inks)
{
    uint8_t rgb[3];
    // Ink and black add up to at most 255: C 200 with K 100 gives red 0, not a wrapped byte.
    for (int i = 0; i < 3; ++i)
        rgb[i] = uint8_t(255 - std::min(255, inks[i] + inks[3]));
    return PixelOfBytes(rgb);
}

uint32_t Calibrated(const PVXConversionTables& tables, const uint8_t* inks)
{
    const Fixed paper = kFixedOne - FixedOfByte(inks[3]);
    uint8_t rgb[3];
    for (int channel = 0; channel < 3; ++channel) {
        const Fixed value =
            MixInkCorners(tables.cmykToRGB, channel, FixedOfByte(inks[0]), FixedOfByte(inks[1]), FixedOfByte(inks[2]));
        // Full value on bare paper is 65536 >> 8 = 256, which the clamp brings to 255.
        rgb[channel] = uint8_t(std::clamp(PVXFixMul(value, paper) >> 8, 0, 255));
    }
    return PixelOfBytes(rgb);
}

} // namespace

void ConvertCMYKRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count)
{
    uint32_t lastInks = 0, lastPixel = 0;
    for (int32_t i = 0; i < count; ++i, source += 4, destination += 4) {
        const auto inks = LoadWord<uint32_t>(source);
        // The first pixel can't use the memory: lastInks starts as 0, a valid pixel without ink,
        // while lastPixel 0 would be black.
        if (i == 0 || inks != lastInks) {
            lastInks = inks;
            lastPixel = calibration ? Calibrated(device->work->conversion, source) : Uncalibrated(source);
        }
        StoreWord(destination, lastPixel);
    }
}
