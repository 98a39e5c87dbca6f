#include "Fonts/Glyphs.h"

#include "Fonts/FontBytes.h"
#include "Fonts/SBFont.h"

#include <span>

// In the id of a glyph that is set in a column: it advances by one em downwards.
static constexpr uint32_t kVerticalGlyph = 0x80000000;

// 0, or 1 when the font is damaged or memory runs out.
template<class Work>
static int32_t Trapped(Work work)
{
    try {
        work();
        return 0;
    } catch (const FontTrap&) {
    } catch (const std::bad_alloc&) {
    }
    return 1;
}

// The client's matrix takes ems whose y grows downwards; that of outlines grows upwards.
static FontMatrix FromEms(const Fixed* matrix)
{
    return {FixedToDouble(matrix[0]), FixedToDouble(matrix[1]), -FixedToDouble(matrix[2]), -FixedToDouble(matrix[3])};
}

int32_t SBGetGlyphIDs(SBFont* font, const uint8_t* codes, int32_t byteLength, SBEncoding* encoding, bool vertical,
                      SBGlyph* glyphs, int32_t* count)
{
    if (!font || !encoding || byteLength < 0 || byteLength > *count)
        return 1;
    *count = byteLength;
    return Trapped([&] {
        for (int32_t i = 0; i < byteLength; ++i)
            glyphs[i] = {font->GlyphOf(codes[i], *encoding) | (vertical ? kVerticalGlyph : 0), {}, {}};
    });
}

int32_t SBGetGlyphLocations(SBFont* font, SBGlyph* glyphs, int32_t count, const Fixed* matrix, const SBDesignVector*)
{
    return !font || Trapped([&] {
        FontPoint pen;
        for (SBGlyph& glyph : std::span(glyphs, count)) {
            const bool isVertical = glyph.id & kVerticalGlyph;
            const FontPoint advance =
                FromEms(matrix).Map(isVertical ? FontPoint{0, -1} : FontPoint{font->OutlineOf(glyph.id).advance, 0});
            glyph.location = ToFixedPoint(pen);
            glyph.advance = ToFixedPoint(advance);
            pen = pen + advance;
        }
    });
}

SBOutlineIter* SBCreateOutlineIter(SBFont* font, const Fixed* matrix, const SBDesignVector*, const SBGlyph* glyphs,
                                   int32_t count, uint32_t)
{
    std::unique_ptr<SBOutlineIter> iterator;
    const auto collect = [&] {
        iterator = std::make_unique<SBOutlineIter>();
        const FontMatrix fromEms = FromEms(matrix);
        for (const SBGlyph& glyph : std::span(glyphs, count)) {
            for (OutlineSegment segment : font->OutlineOf(glyph.id & ~kVerticalGlyph).segments) {
                for (FontPoint& point : segment.points)
                    point = fromEms.Map(point) + ToFontPoint(glyph.location);
                iterator->segments.push_back(segment);
            }
        }
    };
    return font && Trapped(collect) == 0 ? iterator.release() : nullptr;
}

int32_t SBNextOutlineSegment(SBOutlineIter* iterator, PVXPoint* points)
{
    if (iterator->next == iterator->segments.size())
        return kSBEnd;
    const OutlineSegment& segment = iterator->segments[iterator->next++];
    const int count = segment.kind == kSBCurveTo ? 3 : segment.kind == kSBClosePath ? 0 : 1;
    for (int i = 0; i < count; ++i)
        points[i] = ToFixedPoint(segment.points[i]);
    return segment.kind;
}

void SBDeleteOutlineIter(SBOutlineIter* iterator)
{
    delete iterator;
}
