/*
 * Turns the character codes of a show record into glyph indices, and those into one list of
 * outline segments. The record is held by reference and must outlive this object. Each glyph's
 * advance moves the pen for the next one, so codes are taken in text order.
 */
#include "Fonts/Server/ShowText.h"

ShowText::ShowText(const PVXShowRecord& record)
    : record(record),
      codeSize(record.flags & kPVXShowTwoByteCodes ? 2 : 1),
      length(record.font && record.encoding ? record.byteLength / codeSize : 0)
{
}

// No encoding of ours has codes beyond one byte.
uint32_t ShowText::GlyphAt(size_t index) const
{
    const uint8_t* const code = static_cast<const uint8_t*>(record.glyphs) + index * codeSize;
    if (codeSize == 2 && code[0] != 0)
        return 0;
    return Font().GlyphOf(code[codeSize - 1], *static_cast<const SBEncoding*>(record.encoding));
}

std::vector<OutlineSegment> ShowText::Outlines(const FontMatrix& toResult, FontPoint& pen) const
{
    const FontMatrix fromEms = toResult.After(FromEms(record.fontMatrix));
    std::vector<OutlineSegment> segments;
    for (size_t i = 0; i < length; ++i) {
        const Outline& outline = Font().OutlineOf(GlyphAt(i));
        // The offset shifts each glyph but is not added to the pen, so the end position leaves it
        // out.
        AppendOutline(outline, fromEms, pen + toResult.Map(Offset()), segments);
        pen = pen + fromEms.Map({outline.advance, 0});
    }
    return segments;
}
