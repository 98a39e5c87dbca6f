/*
 * Holds a picture's sides as fractional pixels together with a resolution, and derives lengths
 * from them on request. Since whole numbers are made only in Rounded, changing units back and
 * forth loses nothing. The setters may leave a side or the whole too large, so HasPossibleSides
 * and FitsPicture must be asked before the result is used.
 */
#include "App/Dialog/Export/RasterSize.h"

#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <cmath>

static constexpr double kFewestPixels = 1, kMostPixels = 30000;
static constexpr double kMostInAll = kMostBytesOfPicture / 4; // whatever it is for, it is drawn with 32 bits a pixel
static constexpr double kCentimetresPerInch = 2.54;

RasterSize::RasterSize(const PictureSize& proposal) : pixelsPerInch(proposal.resolution)
{
    const double width = std::max<double>(proposal.width, kFewestPixels);
    const double height = std::max<double>(proposal.height, kFewestPixels);
    // Both sides shrink by the share, so the area shrinks by its square; hence the root. Where the
    // longer side decides, 60000 by 100 gets a share of 0.5 and becomes 30000 by 50.
    const double share = std::min({1.0, kMostPixels / std::max(width, height), std::sqrt(kMostInAll / width / height)});
    const auto fitted = [share](double side) {
        return share < 1 ? std::max(std::floor(side * share), kFewestPixels) : side;
    };
    pixels[kWidth] = proposed[kWidth] = fitted(width);
    pixels[kHeight] = proposed[kHeight] = fitted(height);
}

double RasterSize::PixelsPer(SizeUnit unit) const
{
    return unit == kPixels ? 1 : unit == kInches ? pixelsPerInch : pixelsPerInch / kCentimetresPerInch;
}

void RasterSize::SetLength(Side side, double value, SizeUnit unit)
{
    if (!(value > 0))
        return;
    pixels[side] = value * PixelsPer(unit);
    const Side other = side == kWidth ? kHeight : kWidth;
    // Uses the proposed ratio, not the current one, so earlier clamping doesn't distort it: with
    // 400 by 300 proposed, a width of 800 gives a height of 600.
    if (keepsProportions)
        pixels[other] = std::clamp(pixels[side] * proposed[other] / proposed[side], kFewestPixels, kMostPixels);
}

RasterSize::Limits RasterSize::LengthLimits(SizeUnit unit) const
{
    // Cut, not rounded, so the high limit stays possible: at 72 pixels per inch, 30000 pixels are
    // 416.666 inches and the limit is 416.66.
    const auto inHundredths = [&](double count) { return std::trunc(100 * count / PixelsPer(unit)) / 100; };
    return {inHundredths(kFewestPixels), inHundredths(kMostPixels)};
}

void RasterSize::SetResolution(double value, ResolutionUnit unit)
{
    if (!(value > 0))
        return;
    // Going from 72 to 144 per inch gives a factor of 2: 720 pixels become 1440 and remain 10
    // inches.
    const double factor = value / Resolution(unit);
    pixelsPerInch *= factor;
    pixels[kWidth] *= factor;
    pixels[kHeight] *= factor;
}

RasterSize::Limits RasterSize::ResolutionLimits(ResolutionUnit unit)
{
    // The second pair is the first divided by 2.54 and cut to two decimals.
    return unit == kPerInch ? Limits{1, 1200} : Limits{0.39, 472.44};
}

bool RasterSize::HasPossibleSides() const
{
    return std::ranges::all_of(
        pixels, [](double count) { return std::round(count) >= kFewestPixels && std::round(count) <= kMostPixels; });
}

bool RasterSize::FitsPicture() const
{
    return std::round(pixels[kWidth]) * std::round(pixels[kHeight]) <= kMostInAll;
}

std::string RasterSize::MemoryText(int32_t bytesPerPixel) const
{
    const double bytes = bytesPerPixel * pixels[kWidth] * pixels[kHeight];
    // Units are powers of ten: 4 bytes for each of 1000 by 500 pixels make 2000000, shown as "2
    // M".
    if (bytes >= 1e6)
        return bytes / 1e6 > INT32_MAX ? "--" : std::to_string(SaturatingInt(bytes / 1e6)) + " M";
    return bytes >= 1e3 ? std::to_string(SaturatingInt(bytes / 1e3)) + " K" : std::to_string(SaturatingInt(bytes));
}

PictureSize RasterSize::Rounded() const
{
    const auto whole = [](double value) { return std::max(SaturatingInt(value + 0.5), 1); };
    return {whole(pixels[kWidth]), whole(pixels[kHeight]), whole(pixelsPerInch)};
}
