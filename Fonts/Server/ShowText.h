#pragma once

#include "Fonts/Glyphs.h"
#include "Fonts/SBFont.h"

// The text of a show record. What gives glyphs raises when the font is damaged.
class ShowText {
public:
    explicit ShowText(const PVXShowRecord& record);

    size_t Length() const { return length; } // 0 without a font or an encoding
    SBFont& Font() const { return *static_cast<SBFont*>(record.font); }
    uint32_t GlyphAt(size_t index) const;

    FontPoint Offset() const { return ToFontPoint({record.fontOffset[0], record.fontOffset[1]}); } // user space

    // The outlines of the text from the pen, which moves to its end; `toResult` takes vectors of user space there.
    std::vector<OutlineSegment> Outlines(const FontMatrix& toResult, FontPoint& pen) const;

private:
    const PVXShowRecord& record;
    const size_t codeSize, length;
};

inline FontMatrix ToFontMatrix(const PVXMatrix& matrix)
{
    return {matrix.A(), matrix.B(), matrix.C(), matrix.D()};
}
