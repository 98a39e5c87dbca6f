/*
 * Draws a picture from a function that gives the colour at a point, smoothing edges by averaging
 * 64 points in each pixel.
 */
#include "Platform/Gdi/Pictures/SmoothPicture.h"

static uint32_t MeanColor(PixelPoint pixel, const std::function<uint32_t(double, double)>& colorAt)
{
    constexpr uint32_t kSamples = 8; // each way
    uint32_t count = 0, red = 0, green = 0, blue = 0;
    for (uint32_t i = 0; i < kSamples * kSamples; ++i) {
        const uint32_t color =
            colorAt(pixel.x + (i % kSamples + 0.5) / kSamples, pixel.y + (i / kSamples + 0.5) / kSamples);
        // 0 means nothing is there, so opaque black needs some bit set above the colour.
        if (!color)
            continue;
        ++count;
        red += color >> 16 & 255;
        green += color >> 8 & 255;
        blue += color & 255;
    }
    if (!count)
        return 0;
    // Dividing by the hits alone keeps edges from darkening; coverage goes into the opacity: 32
    // hits give 8160 / 64 = 127.
    return count * 255 / (kSamples * kSamples) << 24 | red / count << 16 | green / count << 8 | blue / count;
}

IconPicture SmoothPicture(PixelSize size, PixelPoint hotSpot, const std::function<uint32_t(double, double)>& colorAt)
{
    IconPicture picture;
    picture.size = size;
    picture.hotSpot = hotSpot;
    for (int32_t y = 0; y < size.height; ++y)
        for (int32_t x = 0; x < size.width; ++x)
            picture.pixels.push_back(MeanColor({x, y}, colorAt));
    return picture;
}
