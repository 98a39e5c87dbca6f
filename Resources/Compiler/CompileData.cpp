/*
 * Turns the picture, cursor and data statements of a resource source into the bytes of their
 * resources. Pictures stay the PNG files they are, but have to pass a trial decoding first; a
 * cursor is such a picture behind its hot spot.
 */
#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Resources/Compiler/ResourceCompiler.h"

#include <png.h>

#include <vector>

// The program shows it without looking twice, so it is decoded here once.
static void CheckPicture(const SourceReader& source, const std::string& bytes)
{
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
        // The format has to be chosen before PNG_IMAGE_SIZE is used, which takes the bytes per
        // pixel from it.
        image.format = PNG_FORMAT_RGBA;
        std::vector<png_byte> pixels(PNG_IMAGE_SIZE(image));
        png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    }
    // Catches a failure of either call above; a mere warning lets the picture pass.
    if (image.warning_or_error & PNG_IMAGE_ERROR)
        source.Fail(std::string("no PNG that can be read: ") + image.message);
}

std::string CompilePicture(SourceReader& source)
{
    std::string bytes = source.ReadFile(source.Text());
    CheckPicture(source, bytes);
    return bytes;
}

std::string CompileCursor(SourceReader& source)
{
    const std::string picture = CompilePicture(source);
    RecordWriter hotSpot;
    for (int i = 0; i < 2; ++i) {
        source.Comma();
        hotSpot.Word(source.ShortNumber());
    }
    return hotSpot.Take() + picture;
}

std::string CompileData(SourceReader& source)
{
    std::string bytes;
    if (source.IsText()) {
        do
            bytes += source.ReadFile(source.Text());
        while (source.TakeSymbol(','));
        return bytes;
    }
    source.Begin();
    while (!source.TakeEnd()) {
        if (source.IsText())
            bytes += source.Text();
        else {
            const SourceNumber number = source.Number();
            if (!number.isLong && !number.IsShort())
                source.Fail("a number of more than 16 bits ends with L");
            // Copies the number as it lies in memory, low byte first on a little-endian machine:
            // 0x1234 becomes 34 12, and with an L two more bytes follow.
            bytes.append(reinterpret_cast<const char*>(&number.value), number.isLong ? 4 : 2);
        }
        source.TakeSymbol(',');
    }
    return bytes;
}
