/*
 * Turns character codes into glyph ids, ids into places along a run, and placed glyphs into a list
 * of outline segments. The stages share the SBGlyph array: SBGetGlyphIDs fills it,
 * SBGetGlyphLocations sets where each glyph stands, and SBCreateOutlineIter reads both. A glyph
 * set in a column carries the top bit in its id, which must not reach the font. The iterator holds
 * finished segments, so walking it needs neither the font nor the lock.
 */
#include "Fonts/Glyphs.h"

#include "Fonts/FontLibraryLock.h"
#include "Fonts/FontTrap.h"
#include "Fonts/SBFont.h"

#include <span>

// In the id of a glyph that is set in a column: it advances by one em downwards.
static constexpr uint32_t kVerticalGlyph = 0x80000000;

void AppendOutline(const Outline& outline, const FontMatrix& matrix, const FontPoint& origin,
                   std::vector<OutlineSegment>& segments)
{
    // Copied, since the outline may be the font's cached one, which has to stay in ems.
    for (OutlineSegment segment : outline.segments) {
        for (FontPoint& point : segment.points)
            point = matrix.Map(point) + origin;
        segments.push_back(segment);
    }
}

int32_t SBGetGlyphIDs(SBFont* font, const uint8_t* codes, int32_t byteLength, SBEncoding* encoding, bool vertical,
                      SBGlyph* glyphs, int32_t* count)
{
    const FontLibraryLock lock;
    if (!font || !encoding || byteLength < 0 || byteLength > *count)
        return 1;
    *count = byteLength;
    return kScalerOk != Trapped([&] {
               for (int32_t i = 0; i < byteLength; ++i)
                   glyphs[i] = {font->GlyphOf(codes[i], *encoding) | (vertical ? kVerticalGlyph : 0), {}, {}};
           });
}

int32_t SBGetGlyphLocations(SBFont* font, SBGlyph* glyphs, int32_t count, const Fixed* matrix, const SBDesignVector*)
{
    const FontLibraryLock lock;
    return !font || Trapped([&] {
        FontPoint pen;
        for (SBGlyph& glyph : std::span(glyphs, count)) {
            const bool isVertical = glyph.id & kVerticalGlyph;
            // With the matrix (12, 0, 0, 12) FromEms makes d = -12, so (0, -1) maps to (0, 12),
            // one em down the device.
            const FontPoint advance =
                FromEms(matrix).Map(isVertical ? FontPoint{0, -1} : FontPoint{font->OutlineOf(glyph.id).advance, 0});
            // The pen itself stays in doubles, so the rounding to 16.16 does not add up along the
            // run.
            glyph.location = ToFixedPoint(pen);
            glyph.advance = ToFixedPoint(advance);
            pen = pen + advance;
        }
    });
}

SBOutlineIter* SBCreateOutlineIter(SBFont* font, const Fixed* matrix, const SBDesignVector*, const SBGlyph* glyphs,
                                   int32_t count, uint32_t)
{
    const FontLibraryLock lock;
    std::unique_ptr<SBOutlineIter> iterator;
    const auto collect = [&] {
        iterator = std::make_unique<SBOutlineIter>();
        for (const SBGlyph& glyph : std::span(glyphs, count))
            AppendOutline(font->OutlineOf(glyph.id & ~kVerticalGlyph), FromEms(matrix), ToFontPoint(glyph.location),
                          iterator->segments);
    };
    return font && Trapped(collect) == kScalerOk ? iterator.release() : nullptr;
}

int32_t SBNextOutlineSegment(SBOutlineIter* iterator, PVXPoint* points)
{
    // `next` stays where it is at the end, so further calls answer kSBEnd again.
    if (iterator->next == iterator->segments.size())
        return kSBEnd;
    const OutlineSegment& segment = iterator->segments[iterator->next++];
    std::ranges::transform(segment.Points(), points, ToFixedPoint);
    return segment.kind;
}

void SBDeleteOutlineIter(SBOutlineIter* iterator)
{
    delete iterator;
}
