/*
 * Writes a picture as an RGB file through libpng's simple interface, after packing its pixels into
 * bytes.
 */
#include "Tests/Platform/Screen/PngFile.h"

#include <png.h>

bool WritePng(const ScreenPicture& picture, const std::string& path)
{
    std::vector<uint8_t> rows;
    rows.reserve(static_cast<size_t>(picture.size.width) * picture.size.height * 3);
    // A pixel 0x112233 becomes the bytes 11, 22, 33; its top byte is dropped. Row is asked for
    // each line, so lines need not follow each other directly in memory.
    for (int32_t y = 0; y < picture.size.height; ++y)
        for (const uint32_t* pixel = picture.Row(y); pixel < picture.Row(y) + picture.size.width; ++pixel)
            for (int shift : {16, 8, 0})
                rows.push_back(static_cast<uint8_t>(*pixel >> shift));

    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = picture.size.width;
    image.height = picture.size.height;
    image.format = PNG_FORMAT_RGB;
    // A row stride of 0 means rows without gaps, as they were packed above.
    return png_image_write_to_file(&image, path.c_str(), 0, rows.data(), 0, nullptr) != 0;
}
