/*
 * Paints discs and circles into a square pixel buffer and copies it to a device context. Both
 * shapes are rings to FillRing, which blends each pixel with what lies below it according to how
 * much of it the ring covers. Later shapes therefore go on top of earlier ones.
 */
#include "App/Dialog/Items/SmoothPicture.h"

#include "Platform/Gdi/Pictures/Bitmaps.h"

#include <algorithm>
#include <cmath>

constexpr float kHalfPixel = 0.5f;

SmoothPicture::SmoothPicture(int32_t side, const RgbaColor& background)
    : side(side),
      pixels(static_cast<std::size_t>(side * side), {background.b, background.g, background.r, 0})
{
}

SmoothPicture::Paint SmoothPicture::Plain(const RgbaColor& color)
{
    return [color](int32_t, int32_t) { return color; };
}

void SmoothPicture::FillDisc(const Point2D& centre, float radius, const Paint& paint)
{
    // An inner radius of -1 gives even the centre a value of 1.5 on the inner side, so no hole
    // appears.
    FillRing(centre, -1, radius, paint);
}

void SmoothPicture::StrokeCircle(const Point2D& centre, float radius, const Paint& paint)
{
    FillRing(centre, radius - kHalfPixel, radius + kHalfPixel, paint);
}

void SmoothPicture::FillRing(const Point2D& centre, float inner, float outer, const Paint& paint)
{
    // Both ends are cut to the picture, so shapes may reach beyond its sides without writing
    // outside the buffer.
    const auto first = [=](float middle) { return std::max(static_cast<int32_t>(middle - outer), 0); };
    const auto last = [=, this](float middle) { return std::min(static_cast<int32_t>(middle + outer) + 1, side - 1); };
    for (int32_t y = first(centre.y); y <= last(centre.y); ++y) {
        for (int32_t x = first(centre.x); x <= last(centre.x); ++x) {
            const float dx = static_cast<float>(x) - centre.x, dy = static_cast<float>(y) - centre.y;
            const float distance = std::sqrt(dx * dx + dy * dy);
            // Cover falls from 1 to 0 across one pixel at each rim. With an outer radius of 5, a
            // distance of 4.5 gives 1, 5 gives 0.5 and 5.5 gives 0.
            const float cover = std::min({outer - distance + kHalfPixel, distance - inner + kHalfPixel, 1.0f});
            if (cover <= 0)
                continue;
            const auto mix = [cover](uint8_t below, uint8_t above) {
                return static_cast<uint8_t>(below + static_cast<float>(above - below) * cover + 0.5f);
            };
            const RgbaColor color = paint(x, y);
            Pixel& pixel = pixels[y * side + x];
            pixel = {mix(pixel.blue, color.b), mix(pixel.green, color.g), mix(pixel.red, color.r), 0};
        }
    }
}

void SmoothPicture::Draw(DeviceContext dc, PixelPoint topLeft) const
{
    // The negative height tells GDI that the first row in memory is the top one. At four bytes a
    // pixel, rows need no padding.
    const BITMAPINFOHEADER header = {.width = side, .height = -side, .bitsPerPixel = 8 * sizeof(Pixel)};
    SetDIBitsToDevice(dc, topLeft.x, topLeft.y, side, side, 0, 0, 0, side, pixels.data(), &header, DIB_RGB_COLORS);
}
