#pragma once

#include "Fonts/GlyphImage.h"
#include "Fonts/Type1/Charstrings.h"
#include "Fonts/Type1/Hints/StemHinter.h"
#include "Fonts/Type1/Raster/Type1Rasterizer.h"

// The glyphs of one Type 1 font, as outlines and as images. Everything raises when the font is damaged.
class Type1Glyphs {
public:
    Type1Glyphs(std::string_view privatePart, const FontMatrix& toEms);
    Type1Glyphs(const Type1Glyphs&) = delete;

    uint32_t Find(std::string_view name) const { return charstrings.Find(name); }
    Outline ReadOutline(uint32_t glyph);
    bool DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image);

private:
    void ReadPart(uint32_t glyph); // of an accented letter
    void AddSegments(PVXPoint origin, Outline& outline) const;

    RasterResult Type1GlyphDriver(RunList& result);
    RasterResult FinishSeacAccent(GlyphDesign::AccentedLetter parts);
    void DrawPath();

    const Charstrings charstrings;
    const FontMatrix toEms;
    GlyphDesign design; // of the glyph at hand

    Fixed size = 0; // pixels to the em
    RasterTransform transform;
    StemHinter hinter;
    Type1Rasterizer rasterizer;
    std::vector<EdgeRecord> edgeBuffer; // grows with the glyphs that need it
    RunList runs, letterRuns, accentRuns;
};
