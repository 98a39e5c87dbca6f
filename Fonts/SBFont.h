#pragma once

#include "Fonts/Encoding.h"
#include "Fonts/GlyphImage.h"
#include "Fonts/Outline.h"

#include <memory>
#include <string>
#include <unordered_map>

enum FontTechnology : int32_t { kType1Technology = 0, kTrueTypeTechnology = 1 };

// One face of a font file. Until a glyph is asked for, the file has been read only as far as its names need.
struct SBFont {
    explicit SBFont(FontTechnology technology);
    virtual ~SBFont() = default;

    // Glyph 0 stands in for what the font lacks. These raise when the font is damaged.
    virtual uint32_t GlyphOf(uint8_t code, const SBEncoding& encoding) = 0;
    virtual Outline ReadOutline(uint32_t glyph) = 0;
    const Outline& OutlineOf(uint32_t glyph); // from a cache; valid until the next call
    // Hinted, if that works. `toPixels` maps ems, y upwards on both sides. False when only the outline will do.
    virtual bool DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image) = 0;

    void CompleteNames(); // from the PostScript name, where the file tells no family or style

    const FontTechnology technology;
    const uint64_t serialNumber;               // unlike its address, no later font has the same
    std::string postScriptName, family, style; // in Windows-1252
    FontPoint lowerLeft, upperRight;           // around all glyphs, in ems
    const SBFontContext* context = nullptr;    // the only one that sees it, if any

private:
    std::unordered_map<uint32_t, Outline> cache;
};

using FontFaces = std::vector<std::unique_ptr<SBFont>>;

// Adds the faces of the file, whatever its name. One that is damaged or of another kind has none.
void OpenFontFile(const std::string& path, FontFaces& faces);
