/*
 * The program's calls to make a font, draw a line and measure it. Each call that takes a context
 * checks it and the other arguments first, then leaves the work to the context's TextFont or to
 * PaintText.
 */
#include "Platform/Gdi/Text/TextDrawing.h"

#include "Platform/Gdi/Text/TextFont.h"
#include "Platform/Gdi/Text/TextPainting.h"

#include <cstring>

namespace {

std::string_view TextOf(const char* text, int32_t length)
{
    return !text ? std::string_view() : std::string_view(text, length < 0 ? std::strlen(text) : size_t(length));
}

} // namespace

FontHandle CreateFontA(int32_t height, int32_t weight, const char* face)
{
    // Find shares its fonts, so equal requests get records of their own over one TextFont.
    return AddObject(std::make_shared<FontRecord>(TextFont::Find(height, weight, face ? face : "")));
}

bool TextOutA(DeviceContext dc, int32_t x, int32_t y, const char* text, int32_t length)
{
    // Drawing needs a drawable context; the two questions below are content with what Of finds.
    ContextRecord* context = ContextRecord::Drawable(dc);
    if (!context || !text || length < -1)
        return false;
    PaintText(*context, context->ToPixels(PixelPoint{x, y}), TextOf(text, length), context->Clip());
    return true;
}

bool GetTextExtentPoint32A(DeviceContext dc, const char* text, int32_t length, PixelSize* size)
{
    const ContextRecord* context = ContextRecord::Of(dc);
    if (!context || !text || !size || length < -1)
        return false;
    // The text is measured as one line, so the height is the font's even when the text is empty.
    TextFont& font = *context->state.font->font;
    *size = {font.WidthOf(TextOf(text, length)), font.Metrics().height};
    return true;
}

bool GetTextMetricsA(DeviceContext dc, TextMetrics* metrics)
{
    const ContextRecord* context = ContextRecord::Of(dc);
    if (!context || !metrics)
        return false;
    *metrics = context->state.font->font->Metrics();
    return true;
}
