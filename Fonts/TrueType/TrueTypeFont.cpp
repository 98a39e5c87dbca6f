/*
 * Opens TrueType files and collections as fonts. The first bytes decide whether there is one face
 * or a list of them, and a face with TrueType outlines becomes a font whose metrics and names are
 * read at once. The glyph data waits until something first asks for a glyph, an outline or an
 * image; from then on one TrueTypeGlyphs answers those calls.
 */
#include "Fonts/TrueType/TrueTypeFont.h"

#include "Fonts/FontBytes.h"
#include "Fonts/TrueType/FontHeader.h"
#include "Fonts/TrueType/SfntDirectory.h"
#include "Fonts/TrueType/TrueTypeGlyphs.h"
#include "Platform/Kernel/TextCode.h"

namespace {

enum NameId { kFamilyName = 1, kStyleName = 2, kPostScriptName = 6, kWholeFamilyName = 16, kStyleInWholeFamily = 17 };

// In English where the font has that; empty when it has none in our letters.
std::string ReadName(std::string_view table, NameId wanted)
{
    constexpr uint16_t kMacintosh = 1, kEnglish = 0x409;
    FontBytes records(table, 2);
    const uint16_t count = records.U16(), storage = records.U16();
    std::string name;
    int bestRank = 0;
    for (int i = 0; i < count; ++i) {
        const uint16_t platform = records.U16(), language = records.Skip(2).U16(), id = records.U16();
        const uint16_t length = records.U16(), offset = records.U16();
        // An English name beats one of language 0, and that beats the rest. Between equals the
        // first stays, because a later one has to rank higher to be read.
        const int rank = language == kEnglish ? 3 : language == 0 ? 2 : 1;
        if (id != wanted || rank <= bestRank)
            continue;
        std::string read;
        bool isInOurLetters = true;
        for (FontBytes text(FontBytes(table, storage + offset).Take(length)); !text.AtEnd();) {
            // Macintosh text has one byte to a character, that of other platforms two. A character
            // without a code of ours comes back as 0.
            read += FromCodePoint(platform == kMacintosh ? text.U8() : text.U16());
            isInOurLetters &= read.back() != 0;
        }
        // Leaves bestRank as it was, so a name of lower rank further on can still be taken.
        if (!isInOurLetters)
            continue;
        bestRank = rank;
        name = read;
    }
    return name;
}

class TrueTypeFont final : public SBFont {
public:
    explicit TrueTypeFont(SfntDirectory tables) : SBFont(kTrueTypeTechnology), directory(std::move(tables))
    {
        const FontHeader header(directory.Read("head"), directory.Read("hhea"));
        lowerLeft = header.lowerLeft;
        upperRight = header.upperRight;
        ReadNames();
    }

    uint32_t GlyphOf(uint8_t code, const SBEncoding& encoding) override
    {
        return Glyphs().GlyphOf(encoding.characters[code], code);
    }

    Outline ReadOutline(uint32_t glyph) override { return Glyphs().ReadOutline(glyph); }

    bool DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image) override
    {
        return Glyphs().DrawGlyph(glyph, toPixels, image);
    }

private:
    TrueTypeGlyphs& Glyphs()
    {
        // Reads the whole file, which the metrics and names can do without.
        if (!glyphs)
            glyphs =
                std::make_unique<TrueTypeGlyphs>(ReadFontFile(directory.Path(), 0, UINT32_MAX), directory.Entries());
        return *glyphs;
    }

    // Families of more than four styles have a second pair of names.
    void ReadNames()
    {
        const std::string table = directory.Read("name");
        const auto either = [&](NameId first, NameId second) {
            const std::string name = ReadName(table, first);
            return name.empty() ? ReadName(table, second) : name;
        };
        postScriptName = ReadName(table, kPostScriptName);
        family = either(kWholeFamilyName, kFamilyName);
        style = either(kStyleInWholeFamily, kStyleName);
        CompleteNames();
    }

    const SfntDirectory directory;
    std::unique_ptr<TrueTypeGlyphs> glyphs;
};

// Faces with other outlines than TrueType's are passed over.
void AddFace(const std::string& path, uint32_t offset, FontFaces& faces)
{
    SfntDirectory directory(path, offset);
    if (directory.Has("glyf"))
        faces.push_back(std::make_unique<TrueTypeFont>(std::move(directory)));
}

} // namespace

void OpenTrueTypeFonts(const std::string& path, std::string_view start, FontFaces& faces)
{
    using namespace std::string_view_literals;
    // The suffix matters: as a plain literal the text would end at its leading zero byte, and
    // every file starts with an empty string.
    if (start.starts_with("\0\1\0\0"sv) || start.starts_with("true"))
        return AddFace(path, 0, faces);
    if (!start.starts_with("ttcf"))
        return;
    constexpr uint32_t kMostFaces = 256, kHeaderSize = 12;
    // However large the count claims to be, no more than 256 offsets, or 1024 bytes, are asked
    // for.
    const uint32_t count = std::min(FontBytes(start, 8).U32(), kMostFaces);
    const std::string offsets = ReadFontFile(path, kHeaderSize, count * sizeof(uint32_t));
    // The offset is taken while the closure is made, before Trapped runs it, so the loop moves on
    // even when a face fails.
    for (FontBytes each(offsets); !each.AtEnd();)
        Trapped([&, offset = each.U32()] { AddFace(path, offset, faces); }); // one damaged face costs no other
}
