#pragma once

#include "Fonts/Type1/GlyphDesign.h"
#include "Fonts/Type1/Hints/FontHints.h"
#include "Fonts/Type1/Hints/RasterTransform.h"

// Finds the pixels for the stems of a glyph.
class StemHinter {
public:
    explicit StemHinter(FontHints font) : font(std::move(font)) {}

    void PlaceStems(const GlyphDesign& glyph, const RasterTransform& transform);

    // Makes those of the stems the transform's hints.
    void Apply(const StemSet& set, RasterTransform& transform) const;

private:
    StemRecord MeasureStem(const StemHint& hint) const;
    bool AlignToZone(StemRecord& stem) const;
    void ReadCounterGroups(const GlyphDesign& glyph);
    void PlaceCounterHints(const GlyphDesign& glyph);

    const FontHints font;
    StemScales scales = {};
    std::vector<StemRecord> stems; // as many as the glyph has, in its order
    StemSet aligned;               // those that a zone holds
};
