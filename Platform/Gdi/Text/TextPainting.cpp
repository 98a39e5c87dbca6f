/*
 * Draws one line of text into a context's pixels, within the allowed region. PaintText lays the
 * background if it is opaque, notes the changed area, then walks along the text in 64ths of a
 * pixel and blends in each glyph through PaintGlyph. It adds up the same advances as
 * TextFont::WidthOf, so the drawn line agrees with its measure.
 */
#include "Platform/Gdi/Text/TextPainting.h"

#include "Platform/Gdi/Pixels/Blend.h"
#include "Platform/Gdi/Pixels/Painting.h"
#include "Platform/Gdi/Text/TextFont.h"
#include "Platform/Kernel/Files/FileNames.h"

namespace {

constexpr int32_t kUnit = 64; // of positions in a font
constexpr int32_t kPhaseUnit = kUnit / TextFont::kPhases;

void PaintGlyph(const PixelBlock& pixels, const TextFont::Glyph& glyph, PixelPoint corner, const PixelRegion& allowed,
                uint32_t color)
{
    const PixelRect box = RectAt(corner, glyph.size);
    // Spares a glyph that is wholly outside the walk over the region's pieces.
    if (!allowed.Bounds().Meets(box))
        return;
    allowed.ForEach([&](const PixelRect& piece) {
        const PixelRect part = Intersection(piece, box);
        for (int32_t y = part.top; y < part.bottom; ++y) {
            const uint8_t* coverage = &glyph.coverage[size_t(y - box.top) * glyph.size.width] - box.left;
            for (int32_t x = part.left; x < part.right; ++x)
                BlendPixel(pixels, x, y, color, coverage[x]);
        }
    });
}

} // namespace

void PaintText(ContextRecord& context, PixelPoint corner, std::string_view text, const PixelRegion& allowed,
               int32_t underlined)
{
    TextFont& font = *context.state.font->font;
    const TextMetrics& metrics = font.Metrics();
    const PixelRect box = RectAt(corner, {font.WidthOf(text), metrics.height});
    if (context.state.backMode == OPAQUE)
        PaintRect(context, box, allowed, {.color = PixelOf(context.state.backColor)});
    // Some characters reach beyond their line.
    const PixelRect reach = box.Inset(-metrics.height, -metrics.height);
    if (!allowed.Bounds().Meets(reach))
        return;
    // Notes the wider reach, not the box, or parts of glyphs beyond the line would be missing from
    // what is shown.
    context.AddChanged(reach);

    const uint32_t color = PixelOf(context.state.textColor);
    const int32_t baseline = corner.y + metrics.ascent;
    // Half a phase ahead, so that cutting down to a phase picks the nearest one: after an advance
    // of 30 the position is 38, which is phase 2 and begins at 32.
    int32_t position = kPhaseUnit / 2;
    for (std::string_view rest = text; !rest.empty();) {
        // Worked out before the character is taken off; it counts bytes of the text, as DrawTextA
        // does.
        const bool isUnderlined = static_cast<int32_t>(text.size() - rest.size()) == underlined;
        const char32_t character = TakeNameCharacter(rest);
        const int32_t x = corner.x + position / kUnit;
        // Positions do not go back, so once a character begins more than a line's height right of
        // the region, the rest is left out.
        if (x > allowed.Bounds().right + metrics.height)
            break;
        const TextFont::Glyph& glyph = font.GlyphOf(character, position % kUnit / kPhaseUnit);
        PaintGlyph(context.Pixels(), glyph, PixelPoint{x, baseline} + glyph.corner, allowed, color);
        const int32_t advance = font.AdvanceOf(character);
        if (isUnderlined)
            PaintRect(context, {x, baseline + 1, corner.x + (position + advance) / kUnit, baseline + 2}, allowed,
                      {.color = color});
        position += advance;
    }
}
