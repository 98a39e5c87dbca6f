/*
 * Reads the few fields of 'head' and 'hhea' that scaling and glyph lookup need, at their fixed
 * offsets, and raises when the magic number is wrong or a count that must not be 0 is.
 */
#include "Fonts/TrueType/FontHeader.h"

#include "Fonts/FontBytes.h"

namespace {

enum HeadOffset : size_t { kMagicAt = 12, kFlagsAt = 16, kUnitsPerEmAt = 18, kBoxAt = 36, kOffsetFormatAt = 50 };
constexpr size_t kNumberOfHMetricsAt = 34;
constexpr uint32_t kMagic = 0x5F0F3CF5;
constexpr uint16_t kWholeSizesFlag = 8;

} // namespace

FontHeader::FontHeader(std::string_view head, std::string_view horizontalHeader)
    : unitsPerEm(FontBytes(head, kUnitsPerEmAt).U16()),
      numberOfHMetrics(FontBytes(horizontalHeader, kNumberOfHMetricsAt).U16()),
      hasLongOffsets(FontBytes(head, kOffsetFormatAt).U16()),
      wantsWholeSizes(FontBytes(head, kFlagsAt).U16() & kWholeSizesFlag)
{
    if (FontBytes(head, kMagicAt).U32() != kMagic)
        RaiseFontError(kBadMagicNumber);
    // The box is divided by the units per em below, so 0 can't be let through.
    if (unitsPerEm == 0 || numberOfHMetrics == 0)
        RaiseFontError();
    FontBytes box(head, kBoxAt);
    // Braces evaluate from left to right, so the four words are read as x and y of the lower left
    // corner, then of the upper right.
    for (FontPoint* const corner : {&lowerLeft, &upperRight})
        *corner = FontPoint{double(box.S16()), double(box.S16())} * (1.0 / unitsPerEm);
}
