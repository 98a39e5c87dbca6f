/*
 * Keeps the pixel block of a picture that is shared by counting references. Width and height are
 * read back from the float bounds that AllocateRGB sets.
 */
#include "App/Art/RasterData.h"

#include "App/Geometry/Saturate.h"

#include <cstring>
#include <limits>

void RasterData::Release()
{
    // The last release deletes the object itself, so it has to live on the heap and the caller
    // must not touch it afterwards.
    if (--refCount == 0)
        delete this;
}

bool RasterData::AllocateRGB(int32_t width, int32_t height)
{
    constexpr int32_t kBytesPerPixel = 4;
    constexpr int32_t kLongestSide = 1 << 24; // a float still counts the pixels
    // Keeps the byte count within an int32_t: 30000 by 20000 is 600,000,000 pixels, above the
    // 536,870,911 allowed, and is refused.
    constexpr int64_t kMostPixels = std::numeric_limits<int32_t>::max() / kBytesPerPixel;
    if (width < 1 || height < 1 || width > kLongestSide || height > kLongestSide ||
        static_cast<int64_t>(width) * height > kMostPixels)
        return false;
    const std::size_t size = static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * kBytesPerPixel;
    auto* const block = static_cast<uint8_t*>(AllocateBlock(size));
    if (!block)
        return false;
    std::memset(block, 0, size);
    // The old block goes only once the new one exists, so a failed allocation leaves the picture
    // as it was.
    FreeBits();
    pixels = block;
    bounds = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    rowBytes = width * kBytesPerPixel;
    colourMode = kRasterRGB;
    bitsPerPixel = 8 * kBytesPerPixel;
    return true;
}

void RasterData::FreeBits()
{
    ReleaseBlock(pixels);
    pixels = nullptr;
}

int32_t RasterData::Width() const
{
    return SaturatingInt(static_cast<double>(bounds.x1) - bounds.x0);
}

int32_t RasterData::Height() const
{
    return SaturatingInt(static_cast<double>(bounds.y1) - bounds.y0);
}

int32_t RoundAwayFromZero(double value)
{
    // Tolerates small calculation errors: 2.0000005 stays 2, while 2.3 becomes 3 and -2.3 becomes
    // -3.
    constexpr double kNothing = 1e-6;
    const int32_t whole = SaturatingInt(value);
    if (value >= 0)
        return value - whole <= kNothing ? whole : SaturatingInt(value + 1);
    return whole - value <= kNothing ? whole : SaturatingInt(value - 1);
}
