/*
 * Presents a Type 1 font file as an SBFont. Opening it reads the clear text before the encrypted
 * part, which yields the names, the measures and the encoding. The first request for a glyph reads
 * the file again, decrypts the private part and builds the Type1Glyphs that serve this and later
 * requests. These take the matrix that ReadMeasures found, so the constructor has to finish first.
 */
#include "Fonts/Type1/Type1Font.h"

#include "Fonts/FontBytes.h"
#include "Fonts/Type1/FontProgram.h"
#include "Fonts/Type1/Type1Glyphs.h"

#include <cstdio>

namespace {

constexpr size_t kLongestClearPart = 16 << 10, kLargestFile = 16 << 20;

class Type1Font final : public SBFont {
public:
    explicit Type1Font(const std::string& path) : SBFont(kType1Technology), path(path)
    {
        const std::string start = JoinSegments(ReadFontFile(path, 0, kLongestClearPart));
        // Without the marker, find returns npos and the whole start counts as clear text.
        const std::string_view clear = std::string_view(start).substr(0, start.find("currentfile eexec"));
        // Multiple master fonts, which declare blend axes, are refused like fonts of another type.
        if (EntryOf(clear, "/FontType").Number() != 1 || clear.find("/BlendAxisTypes") != clear.npos)
            RaiseFontError();
        ReadNames(clear);
        CompleteNames();
        ReadMeasures(clear);
        ReadEncoding(EntryOf(clear, "/Encoding"));
    }

    // A font of symbols lacks the names of letters, and says itself what its codes mean.
    uint32_t GlyphOf(uint8_t code, const SBEncoding& encoding) override
    {
        const bool hasSymbols = !ownNames.empty() && Find("a", U'a') == 0;
        return hasSymbols ? Glyphs().Find(ownNames[code]) : Find(encoding.names[code], encoding.characters[code]);
    }

    Outline ReadOutline(uint32_t glyph) override { return Glyphs().ReadOutline(glyph); }

    bool DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image) override
    {
        return Glyphs().DrawGlyph(glyph, toPixels, image);
    }

private:
    // Fonts call a character by its name or by its number.
    uint32_t Find(std::string_view name, char32_t character)
    {
        // Glyph 0 means not found. The second attempt turns U+0041 into "uni0041"; characters
        // above U+FFFF get more digits, and the buffer has room for eight.
        if (const uint32_t glyph = Glyphs().Find(name); glyph || !character)
            return glyph;
        char number[sizeof "uniFFFFFFFF"];
        std::snprintf(number, sizeof number, "uni%04X", static_cast<unsigned>(character));
        return Glyphs().Find(number);
    }

    Type1Glyphs& Glyphs()
    {
        if (!glyphs)
            glyphs = std::make_unique<Type1Glyphs>(
                DecryptPrivatePart(JoinSegments(ReadFontFile(path, 0, kLargestFile))), toEms);
        return *glyphs;
    }

    // The style is what the full name has more than the family's.
    void ReadNames(std::string_view clear)
    {
        const std::string_view name = EntryOf(clear, "/FontName").Token();
        if (!name.starts_with('/'))
            RaiseFontError();
        postScriptName = name.substr(1);
        family = EntryOf(clear, "/FamilyName").String();
        const std::string full = EntryOf(clear, "/FullName").String();
        if (!family.empty() && full.starts_with(family)) {
            // Family "Foo Sans" and full name "Foo Sans-Bold" give "Bold". When both names are
            // equal the search returns npos, and the limit to full.size() makes the style empty
            // instead of raising an exception.
            style = full.substr(std::min(full.find_first_not_of(" -", family.size()), full.size()));
            return;
        }
        style = EntryOf(clear, "/Weight").String() + (EntryOf(clear, "/ItalicAngle").Number() ? " Italic" : "");
        // A full name of one word is the code of a design, and a family may have dozens of them in one weight.
        if (!full.empty() && full.find_first_of(" -") == std::string::npos)
            style += style.empty() ? full : ' ' + full;
    }

    void ReadMeasures(std::string_view clear)
    {
        ProgramText matrix = EntryOf(clear, "/FontMatrix"), box = EntryOf(clear, "/FontBBox");
        // Braces guarantee evaluation from left to right, so the numbers are taken in the order of
        // the text. The two that shift the origin are left unread.
        toEms = {matrix.Number(), matrix.Number(), matrix.Number(), matrix.Number()};
        if (toEms.a == 0 || toEms.d == 0)
            RaiseFontError();
        // The box is in glyph units, so toEms must be set by now: with a matrix of 0.001, 1000
        // units become 1 em.
        lowerLeft = toEms.Map({box.Number(), box.Number()});
        upperRight = toEms.Map({box.Number(), box.Number()});
    }

    // Either "StandardEncoding def", or entries like "dup 32 /space put" before that word.
    void ReadEncoding(ProgramText text)
    {
        // With StandardEncoding no "dup" turns up, and ownNames stays empty, which GlyphOf takes
        // as a font of letters. Otherwise "dup 32 /space put" stores "space" under 32; codes
        // beyond a byte and names without a slash are passed over.
        for (std::string_view token = text.Token(); !token.empty() && token != "def"; token = text.Token()) {
            if (token != "dup")
                continue;
            const int code = static_cast<int>(text.Number());
            const std::string_view name = text.Token();
            if (code >= 0 && code <= 0xFF && name.starts_with('/'))
                ownNames[code] = name.substr(1);
        }
    }

    const std::string path;
    FontMatrix toEms;
    std::map<uint8_t, std::string> ownNames;
    std::unique_ptr<Type1Glyphs> glyphs;
};

} // namespace

bool IsType1File(std::string_view start)
{
    // A PFB file has a binary segment header before the text, which must go before the comparison.
    return JoinSegments(start).starts_with("%!");
}

std::unique_ptr<SBFont> OpenType1Font(const std::string& path)
{
    return std::make_unique<Type1Font>(path);
}
