/*
 * Keeps icon pictures behind handles and draws them. A picture is constant once it is in the
 * table, so it can be shared and handed out by reference.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/HandleTable.h"
#include "Platform/Gdi/Pixels/Blend.h"
#include "Platform/Gdi/Pixels/Painting.h"

namespace {

using IconTable = HandleTable<IconHandle, const IconPicture>;

IconTable& Icons()
{
    static IconTable& table = *new IconTable;
    return table;
}

} // namespace

const IconPicture& PictureOf(IconHandle icon)
{
    // Stands in for an unknown handle, so callers get a valid reference without a null check.
    static const IconPicture none;
    const IconPicture* picture = Icons().Get(icon);
    return picture ? *picture : none;
}

IconHandle CreateIconFrom(IconPicture picture)
{
    return Icons().Add(std::make_shared<const IconPicture>(std::move(picture)));
}

bool DrawIcon(DeviceContext dc, int32_t x, int32_t y, IconHandle icon)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    const IconPicture* picture = Icons().Get(icon);
    if (!context || !picture)
        return false;
    // The position follows the context's units, but the size stays that of the picture in pixels.
    const PixelRect box = RectAt(context->ToPixels(PixelPoint{x, y}), picture->size);
    context->AddChanged(box);
    context->Clip().ForEach([&](const PixelRect& allowed) {
        // Cutting each clip rectangle to the box keeps the indices below within the picture.
        const PixelRect part = Intersection(allowed, box);
        for (int32_t row = part.top; row < part.bottom; ++row) {
            const uint32_t* colors = &picture->pixels[size_t(row - box.top) * picture->size.width];
            for (int32_t column = part.left; column < part.right; ++column) {
                const uint32_t color = colors[column - box.left];
                // The top byte is the opacity, the rest the colour.
                BlendPixel(context->Pixels(), column, row, color & kColorBits, color >> 24);
            }
        }
    });
    return true;
}
