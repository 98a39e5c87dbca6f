#include "Fonts/Type1/Type1Font.h"

#include "Fonts/FontBytes.h"
#include "Fonts/Type1/Charstrings.h"
#include "Fonts/Type1/FontProgram.h"

#include <optional>

namespace {

constexpr size_t kLongestClearPart = 16 << 10, kLargestFile = 16 << 20;

// Behind the key; empty when the font has no such entry.
ProgramText EntryOf(std::string_view program, std::string_view key)
{
    ProgramText text(program);
    return text.SkipPast(key) ? text : ProgramText("");
}

class Type1Font final : public SBFont {
public:
    explicit Type1Font(const std::string& path) : SBFont(kType1Technology), path(path)
    {
        const std::string start = JoinSegments(ReadFontFile(path, 0, kLongestClearPart));
        const std::string_view clear = std::string_view(start).substr(0, start.find("currentfile eexec"));
        if (EntryOf(clear, "/FontType").Number() != 1 || clear.find("/BlendAxisTypes") != clear.npos)
            RaiseFontError();
        ReadNames(clear);
        ReadMeasures(clear);
        ReadEncoding(EntryOf(clear, "/Encoding"));
    }

    // A font of symbols lacks the names of letters, and says itself what its codes mean.
    uint32_t GlyphOf(uint8_t code, const SBEncoding& encoding) override
    {
        const bool hasSymbols = !ownNames.empty() && Glyphs().Find("a") == 0;
        return Glyphs().Find(hasSymbols ? ownNames[code] : encoding.names[code]);
    }

private:
    Outline ReadOutline(uint32_t glyph) override
    {
        Outline outline = Glyphs().Run(glyph);
        outline.advance *= toEms.a;
        for (OutlineSegment& segment : outline.segments) {
            for (FontPoint& point : segment.points)
                point = toEms.Map(point);
        }
        return outline;
    }

    const Charstrings& Glyphs()
    {
        return glyphs ? *glyphs : glyphs.emplace(DecryptPrivatePart(JoinSegments(ReadFontFile(path, 0, kLargestFile))));
    }

    // The style is what the full name has more than the family's.
    void ReadNames(std::string_view clear)
    {
        const std::string_view name = EntryOf(clear, "/FontName").Token();
        if (!name.starts_with('/'))
            RaiseFontError();
        postScriptName = name.substr(1);
        family = EntryOf(clear, "/FamilyName").String();
        if (family.empty())
            family = postScriptName;
        const std::string full = EntryOf(clear, "/FullName").String();
        if (full.starts_with(family))
            style = full.substr(std::min(full.find_first_not_of(" -", family.size()), full.size()));
        else
            style = EntryOf(clear, "/Weight").String() + (EntryOf(clear, "/ItalicAngle").Number() ? " Italic" : "");
    }

    void ReadMeasures(std::string_view clear)
    {
        ProgramText matrix = EntryOf(clear, "/FontMatrix"), box = EntryOf(clear, "/FontBBox");
        toEms = {matrix.Number(), matrix.Number(), matrix.Number(), matrix.Number()};
        if (toEms.a == 0 || toEms.d == 0)
            RaiseFontError();
        lowerLeft = toEms.Map({box.Number(), box.Number()});
        upperRight = toEms.Map({box.Number(), box.Number()});
    }

    // Either "StandardEncoding def", or entries like "dup 32 /space put" before that word.
    void ReadEncoding(ProgramText text)
    {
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
    std::optional<Charstrings> glyphs;
};

} // namespace

bool IsType1File(std::string_view start)
{
    return JoinSegments(start).starts_with("%!");
}

std::unique_ptr<SBFont> OpenType1Font(const std::string& path)
{
    return std::make_unique<Type1Font>(path);
}
