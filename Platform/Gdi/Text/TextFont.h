#pragma once

#include "Platform/Gdi/Text/TextDrawing.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A face at one size, ready to draw. Characters are code points; texts are Windows-1252, with the codes of file names
// for other characters, which another face may have to show. Positions along a line are 64ths of a pixel.
class TextFont {
public:
    // One for each size, weight and face, kept for the next who asks. The height is that of CreateFontA.
    static std::shared_ptr<TextFont> Find(int32_t height, int32_t weight, const std::string& face);

    ~TextFont();

    const TextMetrics& Metrics() const { return metrics; }
    int32_t AdvanceOf(char32_t character);
    int32_t WidthOf(std::string_view text); // in whole pixels

    struct Glyph {
        PixelPoint corner; // of its top left pixel, seen from the start of the character on the baseline
        PixelSize size;
        std::vector<uint8_t> coverage; // a byte for each pixel
    };
    static constexpr int32_t kPhases = 4; // places within a pixel where a character can begin
    const Glyph& GlyphOf(char32_t character, int32_t phase);

private:
    struct Face;
    struct Character {
        std::optional<int32_t> advance;
        std::array<std::optional<Glyph>, kPhases> glyphs;
    };

    TextFont(int32_t height, int32_t weight, const std::string& face);
    const Face* Load(char32_t character); // the face that has it in its slot now, or null
    Character& Entry(char32_t character)
    {
        return character < characters.size() ? characters[character] : others[character];
    }

    std::unique_ptr<Face> face;
    TextMetrics metrics;
    std::array<Character, 256> characters;
    std::map<char32_t, Character> others;
    std::map<std::string, std::unique_ptr<Face>> standIns; // by their files
};
