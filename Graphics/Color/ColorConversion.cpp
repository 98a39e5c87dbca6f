// Chooses what turns a server's samples into device samples. Whatever a calibration has to do with it becomes tables
// in the device's work area, which stay until another calibration is used.

#include "Graphics/Color/ConvertRows.h"
#include "Graphics/Color/SpotColor.h"
#include "Graphics/Devices/DeviceProcs.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr Fixed kAlike = 656; // 0.01: closer values are the same

bool IsNear(Fixed value, Fixed to)
{
    // Widening first keeps the difference of two distant values from overflowing.
    return std::abs(int64_t(value) - to) < kAlike;
}

// A table's entry for a value of 0 to 1.0. The tables have 257 entries.
int IndexOf(Fixed value)
{
    // 0.5 gives 128 and 1.0 gives 256, the last entry. Values outside the range take the nearest
    // end.
    return std::clamp(value, 0, kFixedOne) >> 8;
}

// Three entries are added up for each sample; clamped like this the sum stays in range.
Fixed Entry(Fixed value)
{
    // The limit is 8192.0 in 16.16. Three times 0x20000000 is 0x60000000, which still fits into 32
    // signed bits.
    return std::clamp(value, -0x20000000, 0x20000000);
}

// Whether the device's tables are those of the source; from now on they are.
template<class Source, class Device>
bool AreCurrent(Source& source, Device& device, uint32_t model)
{
    // Both sides must agree: the record remembers the device it was last used with, and the device
    // the stamp of its last record for this model. A record that alternates between two devices
    // has its tables rebuilt at each change.
    const bool current = source.cacheKey == &device && device.stamp[model] == source.stamp;
    // The marks are set before the tables exist, so a caller that gets false must build them right
    // away.
    source.cacheKey = &device;
    device.stamp[model] = source.stamp;
    return current;
}

// ---- To gray

void BuildGrayToGrayMap(const PVXGrayCalibration& source, const PVXGrayDevCalibration& device, PVXConversionTables& out)
{
    // The curves cancel when the product of the gammas is about 1, as with 1.8 and 0.555.
    out.grayToGrayIsIdentity = IsNear(PVXFixMul(source.gamma, device.gamma), kFixedOne);
    for (int i = 0; i < 256; ++i)
        out.grayToGray[i] = device.outputTable[IndexOf(source.gammaTable[i])];
}

// A channel adds its Y, the middle one of its three matrix values, to the luminance. Its share is
// worked out beforehand for each sample value, so that a pixel takes three lookups and a sum. The
// device's output curve is not included, as it applies to the sum.
void BuildRGBToGrayTables(const PVXRGBCalibration& source, PVXConversionTables& out)
{
    for (int channel = 0; channel < 3; ++channel)
        for (int i = 0; i < 256; ++i)
            out.rgbToGray[channel][i] = Entry(PVXFixMul(source.gammaTable[channel][i], source.matrix[3 * channel + 1]));
}

void BuildLabToGrayMap(const PVXLabCalibration& source, const PVXGrayDevCalibration& device, PVXConversionTables& out)
{
    for (int i = 0; i < 255; ++i) {
        // Sample 128 stands for a lightness of 50; (50 + 16) / 116 is 0.569, which selects entry
        // 145 of the lightness table.
        const Fixed lightness = 100 * kFixedOne / 256 * i;
        const Fixed value = (lightness + 16 * kFixedOne) / 116;
        out.labToGray[i] = device.outputTable[IndexOf(source.lightnessTable[IndexOf(value)])];
    }
    // In steps of 100/256 sample 255 would stop short of 100, so white is set directly.
    out.labToGray[255] = 255;
}

// ---- To RGB

void BuildGrayToRGBTable(const PVXGrayCalibration& source, const PVXRGBDevCalibration& device, PVXConversionTables& out)
{
    for (int i = 0; i < 256; ++i) {
        const Fixed y = source.gammaTable[i];
        // Gray is the source's white scaled by y; the white's own Y counts as 1.0, so y is used as
        // it is.
        const XYZ xyz = {{PVXFixMul(source.white[0], y), y, PVXFixMul(source.white[2], y)}};
        const XYZ linear = ToLinearRGB(xyz, source.white, device);
        // The colors take bytes 1 to 3 of an entry, and the byte before them is zero.
        out.grayToRGB[i][0] = 0;
        for (int channel = 0; channel < 3; ++channel)
            out.grayToRGB[i][1 + channel] = ToDeviceByte(linear.value[channel], device.outputTable[channel]);
    }
}

bool IsIdentity(const Fixed (&coefficient)[3][3])
{
    for (int from = 0; from < 3; ++from)
        for (int to = 0; to < 3; ++to)
            if (!IsNear(coefficient[from][to], from == to ? kFixedOne : 0))
                return false;
    return true;
}

void BuildRGBToRGBTables(const PVXRGBCalibration& source, const PVXRGBDevCalibration& device, PVXConversionTables& out)
{
    Fixed coefficient[3][3];
    bool gammasCancel = true;
    for (int from = 0; from < 3; ++from) {
        const Fixed* const xyz = source.matrix + 3 * from;
        // Sending each source primary through the device's conversion yields a row of the matrix
        // from linear source RGB to linear device RGB.
        const XYZ linear = ToLinearRGB({{xyz[0], xyz[1], xyz[2]}}, source.white, device);
        std::ranges::copy(linear.value, coefficient[from]);
        gammasCancel = gammasCancel && IsNear(PVXFixMul(source.gamma[from], device.gamma[from]), kFixedOne);
    }
    // Three cases, from costly to free: differing primaries need the full matrix, equal primaries
    // with differing curves need one byte map per channel, and if the curves cancel as well the
    // samples can stay as they are.
    if (!IsIdentity(coefficient)) {
        out.rgbMode = PVXConversionTables::kCoefficients;
        for (int from = 0; from < 3; ++from)
            for (int to = 0; to < 3; ++to)
                for (int i = 0; i < 256; ++i)
                    out.rgbToRGB[from][to][i] = Entry(PVXFixMul(source.gammaTable[from][i], coefficient[from][to]));
        return;
    }
    out.rgbMode = gammasCancel ? PVXConversionTables::kIdentity : PVXConversionTables::kByteMaps;
    for (int channel = 0; channel < 3; ++channel)
        for (int i = 0; i < 256; ++i)
            out.rgbMap[channel][i] = device.outputTable[channel][IndexOf(source.gammaTable[channel][i])];
}

void BuildLabToRGBTables(const PVXLabCalibration& source, const PVXRGBDevCalibration& device, PVXConversionTables& out)
{
    const auto along = [](Fixed from, Fixed to, int i) {
        // Samples count in 256ths, except that 255 goes all the way to the end. In a range of -100
        // to 100, sample 128 gives 0 and sample 255 gives 100.
        const Fixed part = i == 255 ? kFixedOne : i * 256;
        return int64_t(from) + (int64_t(to) - from) * part / kFixedOne;
    };
    for (int i = 0; i < 256; ++i) {
        // These are the terms of the CIE formulas: (L + 16) / 116, to which a / 500 is added for X
        // and from which b / 200 is subtracted for Z.
        out.labLightness[i] = Fixed((along(0, 100 * kFixedOne, i) + 16 * kFixedOne) / 116);
        out.labA[i] = Fixed(along(source.range[0], source.range[1], i) / 500);
        out.labB[i] = Fixed(along(source.range[2], source.range[3], i) / 200);
        for (int channel = 0; channel < 3; ++channel)
            out.labY[channel][i] =
                Entry(PVXFixMul(source.lightnessTable[IndexOf(out.labLightness[i])], device.matrix[3 + channel]));
    }
    // Y depends on lightness alone and is indexed by the sample above. X and Z combine two
    // samples, so their tables are indexed by the combined value from 0 to 1.0 and need 257
    // entries. Scaling by the device's white instead of the source's makes Lab white come out as
    // device white.
    for (int channel = 0; channel < 3; ++channel) {
        for (int i = 0; i <= 256; ++i) {
            const Fixed value = source.lightnessTable[i];
            out.labX[channel][i] = Entry(PVXFixMul(PVXFixMul(value, device.white[0]), device.matrix[channel]));
            out.labZ[channel][i] = Entry(PVXFixMul(PVXFixMul(value, device.white[2]), device.matrix[6 + channel]));
        }
    }
}

void BuildCMYKToRGBTable(const PVXCMYKCalibration& source, const PVXRGBDevCalibration& device, PVXConversionTables& out)
{
    // The corners keep their index, and their linear values are stored without the clamping of
    // Entry and without the output curve.
    for (int corner = 0; corner < 16; ++corner) {
        const auto& [x, y, z] = source.corner[corner];
        std::ranges::copy(ToLinearRGB({{x, y, z}}, source.white, device).value, out.cmykToRGB[corner]);
    }
}

// ---- The choice

PVXRowConverter ConversionToGray(PVXRasterDevice* device, uint32_t model, void* calibration)
{
    // The cast relies on the caller having found that the device's image is gray.
    auto* const own = static_cast<PVXGrayDevCalibration*>(device->calibration);
    PVXConversionTables& tables = device->work->conversion;
    switch (model) {
    case kPVXGray: {
        // Uncalibrated gray already is what the device takes, so no converter is needed.
        if (!calibration)
            return nullptr;
        auto& source = *static_cast<PVXGrayCalibration*>(calibration);
        if (!AreCurrent(source, *own, 0))
            BuildGrayToGrayMap(source, *own, tables);
        return tables.grayToGrayIsIdentity ? nullptr : ConvertGrayRowToGray;
    }
    case kPVXRGB:
        // Without a calibration neither tables nor marks are touched, but the converter is the
        // same. The last argument is the stamp's slot: 0 for gray, 1 for RGB, 2 for Lab and, on
        // RGB devices, 3 for CMYK.
        if (auto* source = static_cast<PVXRGBCalibration*>(calibration); source && !AreCurrent(*source, *own, 1))
            BuildRGBToGrayTables(*source, tables);
        return ConvertRGBRowToGray;
    case kPVXCMYK:
        // A calibration has no influence on CMYK here, so it is neither read nor marked.
        return ConvertCMYKRowToGray;
    }
    // Whatever matches none of the cases is taken for Lab; GetColorConversionProc has turned away
    // larger values.
    if (auto* source = static_cast<PVXLabCalibration*>(calibration); source && !AreCurrent(*source, *own, 2))
        BuildLabToGrayMap(*source, *own, tables);
    return ConvertLabRowToGray;
}

PVXRowConverter ConversionToRGB(PVXRasterDevice* device, uint32_t model, void* calibration)
{
    auto* const own = static_cast<PVXRGBDevCalibration*>(device->calibration);
    PVXConversionTables& tables = device->work->conversion;
    switch (model) {
    case kPVXGray:
        if (auto* source = static_cast<PVXGrayCalibration*>(calibration); source && !AreCurrent(*source, *own, 0))
            BuildGrayToRGBTable(*source, *own, tables);
        return ConvertGrayRowToRGB;
    case kPVXRGB: {
        if (!calibration)
            return nullptr;
        auto& source = *static_cast<PVXRGBCalibration*>(calibration);
        if (!AreCurrent(source, *own, 1))
            BuildRGBToRGBTables(source, *own, tables);
        // The mode is read after the tables are brought up to date, and it remains valid from an
        // earlier call when they were current.
        return tables.rgbMode == PVXConversionTables::kIdentity ? nullptr : ConvertRGBRowToRGB;
    }
    case kPVXCMYK:
        if (auto* source = static_cast<PVXCMYKCalibration*>(calibration); source && !AreCurrent(*source, *own, 3))
            BuildCMYKToRGBTable(*source, *own, tables);
        return ConvertCMYKRowToRGB;
    }
    if (auto* source = static_cast<PVXLabCalibration*>(calibration); source && !AreCurrent(*source, *own, 2))
        BuildLabToRGBTables(*source, *own, tables);
    return ConvertLabRowToRGB;
}

PVXRowConverter ConversionToCMYK(uint32_t model)
{
    // Calibrations play no part for these devices. CMYK samples and Lab samples both get no
    // converter.
    return model == kPVXGray ? ConvertGrayRowToCMYK : model == kPVXRGB ? ConvertRGBRowToCMYK : nullptr;
}

} // namespace

PVXRowConverter GetColorConversionProc(PVXRasterDevice* device, uint32_t model, void* calibration)
{
    // The flags outside the mask would upset the comparisons below.
    model &= kPVXModelMask;
    if (model > kPVXLab)
        return nullptr;
    switch (device->image->colorSpace & kPVXModelMask) {
    case kPVXGray:
        return ConversionToGray(device, model, calibration);
    case kPVXRGB:
        return ConversionToRGB(device, model, calibration);
    }
    // An image that is neither gray nor RGB is treated as CMYK.
    return ConversionToCMYK(model);
}
