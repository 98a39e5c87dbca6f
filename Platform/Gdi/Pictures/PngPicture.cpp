/*
 * Reads PNG data into 32-bit pixels with libpng, with opacity or mixed with white.
 */
#include "Platform/Gdi/Pictures/PngPicture.h"

#include <png.h>

namespace {

constexpr uint32_t kLargestSide = 1 << 14;

} // namespace

PngPicture ReadPng(const void* data, size_t size)
{
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    if (!data || png_image_begin_read_from_memory(&image, data, size) == 0)
        return {};
    PngPicture picture = {{static_cast<int32_t>(image.width), static_cast<int32_t>(image.height)}, {}};
    // Blue first in memory is 0xaarrggbb as a little-endian number.
    image.format = PNG_FORMAT_BGRA;
    bool isRead = false;
    // Checked before allocating, as the size comes from the data.
    if (image.width <= kLargestSide && image.height <= kLargestSide) {
        picture.pixels.resize(size_t(image.width) * image.height);
        isRead = png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr) != 0;
    }
    // Needed when the read was never finished.
    png_image_free(&image);
    if (!isRead)
        return {};
    return picture;
}

PngPicture ReadPngOnWhite(const void* data, size_t size)
{
    PngPicture picture = ReadPng(data, size);
    for (uint32_t& pixel : picture.pixels) {
        const uint32_t alpha = pixel >> 24;
        uint32_t mixed = 0;
        for (int shift : {16, 8, 0})
            mixed |= ((pixel >> shift & 255) * alpha + 255 * (255 - alpha) + 127) / 255 << shift;
        pixel = mixed;
    }
    return picture;
}
