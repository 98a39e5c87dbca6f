#pragma once

#include "Fonts/GlyphImage.h"
#include "Fonts/Outline.h"
#include "Fonts/TrueType/Scaler/Scaler.h"

#include <optional>
#include <string>

// The glyphs of one TrueType face, as outlines and as images. It holds the file for its scalers.
class TrueTypeGlyphs {
public:
    TrueTypeGlyphs(std::string file, std::string_view directory); // raises
    TrueTypeGlyphs(const TrueTypeGlyphs&) = delete;

    uint32_t GlyphOf(char32_t character, uint8_t code) const; // raises
    Outline ReadOutline(uint32_t glyph);                      // raises
    bool DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image);

private:
    static const char* ReadBytes(void* self, uint64_t offset, uint32_t& length, const char* tag, uint32_t);

    void Open(ScalerState& scaler, std::string_view directory);
    bool Draw(Hinting hinting, GlyphImage& image);

    const std::string file;
    ScalerState forOutlines;             // stays at one large size
    ScalerState forImages;               // its hints are prepared anew for each size
    std::optional<FontMatrix> imageSize; // the one that it has now
};
