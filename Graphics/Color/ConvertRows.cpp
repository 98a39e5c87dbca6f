/*
 * Converts rows of gray, RGB, CMYK and Lab bytes to the colour model of a raster device.
 * Calibrated paths mostly add up table entries for each source component and send the linear sum
 * through the device's output table; the others use integer arithmetic on the bytes. The tables in
 * the device's work area are read here but not built, so they must be current before a row comes
 * in. Conversions to CMYK use no tables at all.
 */
#include "Graphics/Color/ConvertRows.h"

#include "Graphics/Color/InkCorners.h"
#include "Graphics/Devices/DeviceWork.h"

namespace {

const PVXConversionTables& TablesOf(const PVXRasterDevice* device)
{
    return device->work->conversion;
}

// The device must be a gray one with a calibration, as the pointer is cast and followed without a
// check.
const PVXGrayDevCalibration& GrayCalibrationOf(const PVXRasterDevice* device)
{
    return *static_cast<const PVXGrayDevCalibration*>(device->calibration);
}

const PVXRGBDevCalibration& RGBCalibrationOf(const PVXRasterDevice* device)
{
    return *static_cast<const PVXRGBDevCalibration*>(device->calibration);
}

// The weights add up to 256, so equal components keep their value: 200, 200, 200 gives 51200 >> 8
// = 200.
uint8_t Luminance(int red, int green, int blue)
{
    return uint8_t((77 * red + 151 * green + 28 * blue) >> 8);
}

uint8_t InksToGray(const uint8_t* inks, const PVXCMYKCalibration& calibration, const uint8_t (&output)[257])
{
    // Full black lets nothing through, so the mix of the other inks can be skipped.
    if (inks[3] == 255)
        return 0;
    // Coordinate 1 is the Y of XYZ, which is all that gray needs.
    const Fixed value =
        MixInkCorners(calibration.corner, 1, FixedOfByte(inks[0]), FixedOfByte(inks[1]), FixedOfByte(inks[2]));
    return ToDeviceByte(inks[3] == 0 ? value : PVXFixMul(value, kFixedOne - FixedOfByte(inks[3])), output);
}

uint8_t InksToGray(const uint8_t* inks)
{
    // Black is added to each ink before the limit: inks 100, 0, 0 with black 55 leave 100, 200,
    // 200.
    const auto left = [&](int ink) { return 255 - std::min(255, inks[ink] + inks[3]); };
    return Luminance(left(0), left(1), left(2));
}

} // namespace

// ---- To gray

void ConvertGrayRowToGray(PVXRasterDevice* device, const void*, const uint8_t* source, uint8_t* destination,
                          int32_t count)
{
    // The map is read whether or not a calibration is passed, so it needs valid entries in both
    // cases.
    const uint8_t* const map = TablesOf(device).grayToGray;
    for (int32_t i = 0; i < count; ++i)
        destination[i] = map[source[i]];
}

void ConvertRGBRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count)
{
    if (!calibration) {
        for (int32_t i = 0; i < count; ++i, source += 4)
            destination[i] = Luminance(source[1], source[2], source[3]);
        return;
    }
    // Each table holds what one source component adds to the linear gray. The sum may fall outside
    // 0 to 1.0; ToDeviceByte turns that into 0 or 255.
    const auto& part = TablesOf(device).rgbToGray;
    const auto& output = GrayCalibrationOf(device).outputTable;
    for (int32_t i = 0; i < count; ++i, source += 4)
        destination[i] = ToDeviceByte(part[0][source[1]] + part[1][source[2]] + part[2][source[3]], output);
}

void ConvertCMYKRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                          int32_t count)
{
    if (!calibration) {
        for (int32_t i = 0; i < count; ++i, source += 4)
            destination[i] = InksToGray(source);
        return;
    }
    // Here the source's own record is used directly instead of tables in the work area, so the
    // argument must point to a PVXCMYKCalibration.
    const auto& inks = *static_cast<const PVXCMYKCalibration*>(calibration);
    const auto& output = GrayCalibrationOf(device).outputTable;
    for (int32_t i = 0; i < count; ++i, source += 4)
        destination[i] = InksToGray(source, inks, output);
}

void ConvertLabRowToGray(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count)
{
    const uint8_t* const map = TablesOf(device).labToGray;
    for (int32_t i = 0; i < count; ++i, source += 4)
        destination[i] = calibration ? map[source[1]] : source[1];
}

// ---- To RGB

void ConvertGrayRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count)
{
    const auto& pixels = TablesOf(device).grayToRGB;
    for (int32_t i = 0; i < count; ++i, destination += 4) {
        const uint8_t gray = source[i];
        const uint8_t plain[4] = {0, gray, gray, gray};
        // All four bytes are copied, so the pad is overwritten too, with 0 on the plain path.
        std::copy_n(calibration ? pixels[gray] : plain, 4, destination);
    }
}

void ConvertRGBRowToRGB(PVXRasterDevice* device, const void*, const uint8_t* source, uint8_t* destination,
                        int32_t count)
{
    const PVXConversionTables& tables = TablesOf(device);
    // With byte maps each channel depends on itself alone, and the device's calibration is not
    // touched. The general path below needs it.
    if (tables.rgbMode == PVXConversionTables::kByteMaps) {
        for (; count > 0; --count, source += 4, destination += 4)
            for (int channel = 0; channel < 3; ++channel)
                destination[1 + channel] = tables.rgbMap[channel][source[1 + channel]];
        return;
    }
    const auto& part = tables.rgbToRGB;
    const auto& output = RGBCalibrationOf(device).outputTable;
    for (; count > 0; --count, source += 4, destination += 4) {
        // All three are read before anything is written, so the row can be converted in place.
        const uint8_t red = source[1], green = source[2], blue = source[3];
        for (int to = 0; to < 3; ++to)
            destination[1 + to] = ToDeviceByte(part[0][to][red] + part[1][to][green] + part[2][to][blue], output[to]);
    }
}

void ConvertLabRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                        int32_t count)
{
    if (!calibration) {
        for (; count > 0; --count, source += 4, destination += 4)
            std::fill_n(destination + 1, 3, source[1]);
        return;
    }
    const PVXConversionTables& tables = TablesOf(device);
    const auto& output = RGBCalibrationOf(device).outputTable;
    // The clamp keeps the index within 0 to 256; 1.0 is 65536 >> 8 = 256, so labX and labZ need
    // 257 entries per channel.
    const auto indexOf = [](Fixed value) { return std::clamp(value, 0, kFixedOne) >> 8; };
    for (; count > 0; --count, source += 4, destination += 4) {
        const uint8_t lightness = source[1];
        // As in CIE Lab, X follows lightness plus a share of a, and Z lightness minus a share of
        // b. Y depends on lightness alone, so labY is indexed by the byte itself.
        const int x = indexOf(tables.labLightness[lightness] + tables.labA[source[2]]);
        const int z = indexOf(tables.labLightness[lightness] - tables.labB[source[3]]);
        for (int channel = 0; channel < 3; ++channel)
            destination[1 + channel] = ToDeviceByte(
                tables.labX[channel][x] + tables.labY[channel][lightness] + tables.labZ[channel][z], output[channel]);
    }
}

// ---- To CMYK

void ConvertGrayRowToCMYK(PVXRasterDevice*, const void*, const uint8_t* source, uint8_t* destination, int32_t count)
{
    for (int32_t i = 0; i < count; ++i, destination += 4) {
        // Gray is printed with black alone: 200 becomes K 55.
        const uint8_t inks[4] = {0, 0, 0, uint8_t(255 - source[i])};
        std::copy_n(inks, 4, destination);
    }
}

void ConvertRGBRowToCMYK(PVXRasterDevice*, const void*, const uint8_t* source, uint8_t* destination, int32_t count)
{
    for (; count > 0; --count, source += 4, destination += 4) {
        const uint8_t white = std::max({source[1], source[2], source[3]}); // what black leaves
        // White is the largest component, so no difference is negative and at least one ink is 0.
        // R 200, G 150, B 100 gives C 0, M 50, Y 100, K 55.
        const uint8_t inks[4] = {uint8_t(white - source[1]), uint8_t(white - source[2]), uint8_t(white - source[3]),
                                 uint8_t(255 - white)};
        std::copy_n(inks, 4, destination);
    }
}
