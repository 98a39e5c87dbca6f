// Paint colours as components of a device.

#include "Graphics/Color/SpotColor.h"

#include "Graphics/Color/InkCorners.h"
#include "Graphics/Devices/DeviceProcs.h"

#include <algorithm>

namespace {

constexpr Fixed kFullLightness = 100 * kFixedOne;

// Takes 64 bits so that a sum beyond the range of Fixed is limited before it is narrowed.
Fixed Clamp(int64_t value)
{
    return Fixed(std::clamp<int64_t>(value, 0, kFixedOne));
}

// The components at the colour's tint, within the range that the tables have entries for. The colour itself may
// hold anything.
struct Components {
    // Ink colours fade by scaling each ink toward 0, the others by moving toward 1.0. At tint 0.5
    // a component of 0.2 becomes 0.1 as ink, but 0.1 - 0.5 + 1.0 = 0.6 as gray or RGB. Lab paths
    // read the colour itself, since L goes to 100 and a and b can be negative.
    explicit Components(const PVXColor& color)
    {
        const Fixed tint = color.tint;
        for (int i = 0; i < 4; ++i) {
            int64_t value = color.component[i];
            if (tint != kFixedOne && color.model == kPVXCMYK)
                value = PVXFixMul(color.component[i], tint);
            else if (tint != kFixedOne)
                value = int64_t(PVXFixMul(color.component[i], tint)) - tint + kFixedOne; // toward white
            c[i] = Clamp(value);
        }
    }

    // Each is within 0 to 1.0, so a shift by 8 gives a valid index into a table of 257 entries.
    Fixed c[4];
};

Fixed LightnessOf(const PVXColor& color)
{
    return std::clamp(color.component[0], 0, kFullLightness);
}

// The value must lie in 0 to 1.0. It picks the entry at or below it, without interpolation.
Fixed LookUp(const Fixed (&table)[257], Fixed value)
{
    return table[value >> 8];
}

// A linear device value through the table of the device's gamma.
Fixed ThroughOutputTable(const uint8_t (&table)[257], Fixed value)
{
    if (value < 1)
        return 0;
    // A byte shifted up reaches at most 255 << 8 = 65280, so full strength is returned separately
    // as exactly 1.0.
    return value < kFixedOne ? table[value >> 8] << 8 : kFixedOne;
}

// a x + b y + c z for the column of a 3 by 3 matrix.
Fixed Combine(const Fixed (&matrix)[9], int column, const Fixed (&v)[3])
{
    // The products are added in 64 bits, as three large ones could overflow a Fixed. Negative sums
    // are kept for the caller to limit.
    return SaturateToFixed(int64_t(PVXFixMul(v[0], matrix[column])) + PVXFixMul(v[1], matrix[3 + column]) +
                           PVXFixMul(v[2], matrix[6 + column]));
}

// ---- To CIE XYZ

XYZ XYZOfGray(const Components& in, const PVXGrayCalibration& calibration)
{
    // A gray has the hue of the white point, so y scales the white's X and Z. Y is taken as y
    // itself, which counts the white's Y as 1.0.
    const Fixed y = LookUp(calibration.gammaTable, in.c[0]);
    return {{PVXFixMul(calibration.white[0], y), y, PVXFixMul(calibration.white[2], y)}};
}

XYZ XYZOfRGB(const Components& in, const PVXRGBCalibration& calibration)
{
    // Gamma is undone per channel first, because the matrix adds light and needs linear values.
    const Fixed linear[3] = {LookUp(calibration.gammaTable[0], in.c[0]), LookUp(calibration.gammaTable[1], in.c[1]),
                             LookUp(calibration.gammaTable[2], in.c[2])};
    return {{Combine(calibration.matrix, 0, linear), Combine(calibration.matrix, 1, linear),
             Combine(calibration.matrix, 2, linear)}};
}

// The CIE function of L*: 100 gives 1.0, and 0 gives 16 / 116, about 0.138. The lightness must
// already be limited to 0 to 100 for the result to serve as an index.
Fixed LightnessFunction(Fixed lightness)
{
    return PVXFixDiv(lightness + 16 * kFixedOne, 116 * kFixedOne);
}

XYZ XYZOfLab(const PVXColor& color, const PVXLabCalibration& calibration)
{
    // a and b are not limited, so f can leave the table at either end: nothing at or below 0, the
    // full white from 1.0 on.
    const auto fromFunction = [&](int64_t f, Fixed white) {
        if (f <= 0)
            return 0;
        return f >= kFixedOne ? white : PVXFixMul(calibration.lightnessTable[f >> 8], white);
    };
    const Fixed fy = LightnessFunction(LightnessOf(color));
    // L 50, a 50 and b 40 give fy 0.569, fx 0.569 + 0.1 = 0.669 and fz 0.569 - 0.2 = 0.369. The
    // sums are 64 bits wide because a and b may be large.
    const int64_t fx = int64_t(fy) + PVXFixDiv(color.component[1], 500 * kFixedOne);
    const int64_t fz = int64_t(fy) - PVXFixDiv(color.component[2], 200 * kFixedOne);
    return {{fromFunction(fx, calibration.white[0]), calibration.lightnessTable[fy >> 8],
             fromFunction(fz, calibration.white[2])}};
}

// Black takes away from what the other inks leave.
Fixed MixInks(const Components& in, const PVXCMYKCalibration& calibration, int coordinate)
{
    // MixInkCorners reads the corners without black; black then scales the result, so K 0.25
    // leaves three quarters of it.
    return PVXFixMul(MixInkCorners(calibration.corner, coordinate, in.c[0], in.c[1], in.c[2]), kFixedOne - in.c[3]);
}

// ---- To the device

void ToDeviceRGB(const XYZ& xyz, const Fixed (&white)[3], const PVXRGBDevCalibration& device, Fixed* out)
{
    // The output table expects linear device values, so the change of white and the matrix come
    // first.
    const XYZ linear = ToLinearRGB(xyz, white, device);
    for (int channel = 0; channel < 3; ++channel)
        out[channel] = ThroughOutputTable(device.outputTable[channel], linear.value[channel]);
}

void CMYKToDeviceRGB(const Components& in, const PVXCMYKCalibration& calibration, const PVXRGBDevCalibration& device,
                     Fixed* out)
{
    const XYZ xyz = {{MixInks(in, calibration, 0), MixInks(in, calibration, 1), MixInks(in, calibration, 2)}};
    const XYZ linear = ToLinearRGB(xyz, calibration.white, device);
    for (int channel = 0; channel < 3; ++channel)
        out[channel] = Clamp(linear.value[channel]);
}

// Gray needs just the Y of the colour, sent through the device's gamma table. The calibration
// pointer is cast by color.model, so it must be the record of that same model. An unknown model
// gives 0, black.
Fixed CalibratedToGray(const PVXColor& color, const void* calibration, const PVXGrayDevCalibration& device)
{
    const Components in(color);
    switch (color.model) {
    case kPVXGray: {
        const Fixed value = LookUp(static_cast<const PVXGrayCalibration*>(calibration)->gammaTable, in.c[0]);
        // White is caught before the lookup, since the largest byte shifted up would stop short of
        // 1.0.
        return value >= kFixedOne ? kFixedOne : device.outputTable[value >> 8] << 8;
    }
    case kPVXRGB:
        return ThroughOutputTable(device.outputTable,
                                  XYZOfRGB(in, *static_cast<const PVXRGBCalibration*>(calibration)).value[1]);
    case kPVXCMYK:
        return ThroughOutputTable(device.outputTable,
                                  MixInks(in, *static_cast<const PVXCMYKCalibration*>(calibration), 1));
    case kPVXLab: {
        const Fixed lightness = LightnessOf(color);
        if (lightness == kFullLightness)
            return kFixedOne;
        const auto& table = static_cast<const PVXLabCalibration*>(calibration)->lightnessTable;
        // Two lookups: from the function of L to linear Y, then from Y to the device byte. The
        // test above returns exact white for L 100.
        return device.outputTable[table[LightnessFunction(lightness) >> 8] >> 8] << 8;
    }
    }
    return 0;
}

Fixed UncalibratedToGray(const PVXColor& color)
{
    // The weights add up to 65535, so the gray of an RGB colour can't exceed 1.0.
    constexpr Fixed kRedWeight = 19660, kGreenWeight = 38666, kBlueWeight = 7209; // 0.3, 0.59, 0.11
    const Components in(color);
    switch (color.model) {
    case kPVXGray:
        return in.c[0];
    case kPVXRGB:
        return PVXFixMul(kRedWeight, in.c[0]) + PVXFixMul(kGreenWeight, in.c[1]) + PVXFixMul(kBlueWeight, in.c[2]);
    case kPVXCMYK:
        // Inks and black together can take away more than there is: full cyan with black 0.8 would
        // leave 1.0 - 0.3 - 0.8 = -0.1, which becomes 0.
        return std::max(0, kFixedOne - PVXFixMul(kGreenWeight, in.c[1]) - PVXFixMul(kBlueWeight, in.c[2]) -
                               PVXFixMul(kRedWeight, in.c[0]) - in.c[3]);
    case kPVXLab:
        return LightnessOf(color) / 100;
    }
    return 0;
}

// Gray, RGB and Lab go by way of XYZ, and each passes its own white so that it can be matched to
// the device's. The fill at the end is reached for an unknown model alone.
void CalibratedToRGB(const PVXColor& color, const void* calibration, const PVXRGBDevCalibration& device, Fixed* out)
{
    const Components in(color);
    switch (color.model) {
    case kPVXGray: {
        const auto& gray = *static_cast<const PVXGrayCalibration*>(calibration);
        return ToDeviceRGB(XYZOfGray(in, gray), gray.white, device, out);
    }
    case kPVXRGB: {
        const auto& rgb = *static_cast<const PVXRGBCalibration*>(calibration);
        return ToDeviceRGB(XYZOfRGB(in, rgb), rgb.white, device, out);
    }
    case kPVXCMYK:
        return CMYKToDeviceRGB(in, *static_cast<const PVXCMYKCalibration*>(calibration), device, out);
    case kPVXLab: {
        const auto& lab = *static_cast<const PVXLabCalibration*>(calibration);
        return ToDeviceRGB(XYZOfLab(color, lab), lab.white, device, out);
    }
    }
    std::fill_n(out, 3, 0);
}

void UncalibratedToRGB(const PVXColor& color, Fixed* out)
{
    // At full tint Components would do no more than clamp, so this gives the same result without
    // the extra copy.
    if (color.model == kPVXRGB && color.tint == kFixedOne) { // nearly always
        std::transform(color.component, color.component + 3, out, Clamp);
        return;
    }
    const Components in(color);
    switch (color.model) {
    case kPVXGray:
        std::fill_n(out, 3, in.c[0]);
        return;
    case kPVXRGB:
        std::copy_n(in.c, 3, out);
        return;
    case kPVXCMYK:
        // Cyan 0.7 with black 0.6 is 1.3, limited to 1.0, so red is 0.
        for (int i = 0; i < 3; ++i)
            out[i] = kFixedOne - std::min(kFixedOne, in.c[i] + in.c[3]);
        return;
    case kPVXLab:
        std::fill_n(out, 3, LightnessOf(color) / 100);
        return;
    }
    std::fill_n(out, 3, 0);
}

void ConvertSpotColorToGray(PVXRasterDevice* device, const PVXColor* color, const void* calibration, Fixed* out)
{
    const auto* deviceCalibration = static_cast<const PVXGrayDevCalibration*>(device->calibration);
    // The calibrated path needs both records and a colour that asks for it; if one is missing,
    // plain arithmetic is used.
    if (color->calibrated && calibration && deviceCalibration)
        *out = CalibratedToGray(*color, calibration, *deviceCalibration);
    else
        *out = UncalibratedToGray(*color);
}

void ConvertSpotColorToRGB(PVXRasterDevice* device, const PVXColor* color, const void* calibration, Fixed* out)
{
    const auto* deviceCalibration = static_cast<const PVXRGBDevCalibration*>(device->calibration);
    if (color->calibrated && calibration && deviceCalibration)
        CalibratedToRGB(*color, calibration, *deviceCalibration, out);
    else
        UncalibratedToRGB(*color, out);
}

void ConvertSpotColorToCMYK(PVXRasterDevice*, const PVXColor* color, const void*, Fixed* out)
{
    const Components in(*color);
    Fixed white = 0; // how much of the paper's white is left by black alone
    // Gray and Lab leave these at 0, so they print in black alone.
    std::fill_n(out, 3, 0);
    switch (color->model) {
    case kPVXGray:
        white = in.c[0];
        break;
    case kPVXRGB:
        // The part that all three components lack goes to black. R 0.8, G 0.6, B 0.4 gives C 0, M
        // 0.2, Y 0.4, K 0.2.
        white = std::max({in.c[0], in.c[1], in.c[2]});
        for (int i = 0; i < 3; ++i)
            out[i] = white - in.c[i];
        break;
    case kPVXCMYK:
        std::copy_n(in.c, 4, out);
        // Returns early because the colour brings its own black, which the last line would
        // overwrite.
        return;
    case kPVXLab:
        white = LightnessOf(*color) / 100;
        break;
    }
    // An unknown model leaves white at 0 and so comes out as full black.
    out[3] = kFixedOne - white;
}

} // namespace

XYZ ToLinearRGB(XYZ xyz, const Fixed (&white)[3], const PVXRGBDevCalibration& device)
{
    // Y needs no scaling, since MakeDevCalibration refuses a device white whose Y is not 1.0. X
    // and Z are scaled by device white over source white: X 0.48 with whites 0.96 and 0.90 becomes
    // 0.45. A source white of 0 is skipped to avoid dividing by it. The result can lie outside 0
    // to 1.0.
    for (const int i : {0, 2}) {
        if (white[i] != device.white[i] && white[i] != 0)
            xyz.value[i] = PVXFixMul(xyz.value[i], PVXFixDiv(device.white[i], white[i]));
    }
    return {{Combine(device.matrix, 0, xyz.value), Combine(device.matrix, 1, xyz.value),
             Combine(device.matrix, 2, xyz.value)}};
}

PVXColor ProcessColorOf(const PVXColor& color, const PVXLabCalibration* lab)
{
    // Tint 1.0 and no calibration mean that converting the result again doesn't apply either a
    // second time.
    PVXColor process = {"", kFixedOne, color.model, false, {}, color.alpha};
    // Relies on gray, RGB and CMYK being numbered below Lab. These keep their model and have just
    // their tint applied.
    if (color.model < kPVXLab) {
        std::copy_n(Components(color).c, ComponentsOf(color.model), process.component);
        return process;
    }
    process.model = kPVXRGB;
    PVXRGBDevCalibration device;
    // No device is given, so a null head takes the RGB parameters built last, or the defaults. The
    // result for calibrated Lab can therefore change after another RGB device is calibrated. If no
    // record can be made, lightness alone is used.
    if (color.model == kPVXLab && color.calibrated && lab && MakeRGBDevCalibration(nullptr, &device))
        CalibratedToRGB(color, lab, device, process.component);
    else
        UncalibratedToRGB(color, process.component);
    return process;
}

// The model is that of the device, not of the colour. Each procedure writes as many components as
// its model has, and a model without one, such as Lab, gives null.
decltype(PVXRasterDevice::spotColorProc) PickSpotColorProc(uint32_t model)
{
    switch (model) {
    case kPVXGray:
        return ConvertSpotColorToGray;
    case kPVXRGB:
        return ConvertSpotColorToRGB;
    case kPVXCMYK:
        return ConvertSpotColorToCMYK;
    }
    return nullptr;
}
