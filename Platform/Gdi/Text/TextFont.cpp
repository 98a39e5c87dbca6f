#include "Platform/Gdi/Text/TextFont.h"

#include "Platform/Gdi/Text/FontFiles.h"
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/TextCode.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include <cmath>
#include <map>
#include <tuple>

namespace {

constexpr int32_t kUnit = 64; // of positions
constexpr int32_t kDefaultHeight = -12;
constexpr int32_t kLargestHeight = 4096;

FT_Library FontLibrary()
{
    static const FT_Library library = [] {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        return opened;
    }();
    return library;
}

int32_t ToPixels(double units)
{
    return static_cast<int32_t>(std::lround(units));
}

// Above and below the baseline, in ems.
struct LineRoom {
    double ascent = 0.8, descent = 0.2;
};

// Some fonts leave no room for accents in their general line; what they tell this platform's kind holds them.
LineRoom RoomOf(FT_Face face)
{
    if (!face)
        return {};
    const double em = face->units_per_EM;
    const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
    if (table && table->usWinAscent)
        return {table->usWinAscent / em, table->usWinDescent / em};
    // FreeType counts the descender as negative below the baseline, while the metrics want it
    // positive.
    return {face->ascender / em, -face->descender / em};
}

} // namespace

struct TextFont::Face {
    ~Face() { FT_Done_Face(handle); }

    FT_Face handle = nullptr; // null when the desktop has no fonts: text then takes its room and shows nothing
    double emHeight = 0;      // in pixels
};

std::shared_ptr<TextFont> TextFont::Find(int32_t height, int32_t weight, const std::string& face)
{
    using Key = std::tuple<int32_t, int32_t, std::string>;
    static auto& fonts = *new std::map<Key, std::shared_ptr<TextFont>>;
    // The key is the request as it came, so "System" and "system" become two fonts.
    std::shared_ptr<TextFont>& font = fonts[{height, weight, face}];
    if (!font)
        font.reset(new TextFont(height, weight, face));
    return font;
}

TextFont::TextFont(int32_t height, int32_t weight, const std::string& name) : face(std::make_unique<Face>())
{
    height = std::clamp(height == 0 ? kDefaultHeight : height, -kLargestHeight, kLargestHeight);
    const FontFile file = FindFontFile(name, weight);
    if (FT_New_Face(FontLibrary(), file.path.c_str(), file.index, &face->handle) != 0)
        face->handle = nullptr;
    const double unitsPerEm = face->handle ? face->handle->units_per_EM : 1000;
    const auto [ascent, descent] = RoomOf(face->handle);
    // A negative height gives the em itself, a positive one is shared out over the line: 24 with
    // an ascent of 0.95 and a descent of 0.25 makes an em of 20.
    const double em = face->emHeight = height < 0 ? -height : height / (ascent + descent);
    // FreeType takes 64ths of a point, and at 72 dpi a point is a pixel. Only the width is
    // condensed. The size must be set before the widths below are measured.
    if (face->handle)
        FT_Set_Char_Size(face->handle, ToPixels(em * file.width * kUnit), ToPixels(em * kUnit), 72, 72);

    metrics.ascent = ToPixels(ascent * em);
    metrics.descent = ToPixels(descent * em);
    // Added up after rounding, so that the parts fill the height exactly: 9.5 and 2.5 become 10 +
    // 3 = 13.
    metrics.height = metrics.ascent + metrics.descent;
    metrics.internalLeading = std::max(metrics.height - ToPixels(em), 0);
    metrics.externalLeading =
        face->handle ? std::max(ToPixels(face->handle->height / unitsPerEm * em) - metrics.height, 0) : 0;
    metrics.weight = weight;
    constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    // Doubling before the division rounds to the nearest pixel: 52 letters of 345 pixels give 690
    // / 52 = 13, and (13 + 1) / 2 = 7, where 345 / 52 would give 6.
    metrics.averageCharWidth = (2 * WidthOf(kLetters) / static_cast<int32_t>(kLetters.size()) + 1) / 2;
    for (int character = ' '; character < 256; ++character)
        metrics.maximumCharWidth = std::max(
            metrics.maximumCharWidth, ToPixels(AdvanceOf(ToCodePoint(static_cast<char>(character))) / double(kUnit)));
}

TextFont::~TextFont() = default;

const TextFont::Face* TextFont::Load(char32_t character)
{
    // With a face open, control characters such as line breaks therefore advance by 0.
    if (!face->handle || character < ' ')
        return nullptr;
    const Face* source = face.get();
    if (!FromCodePoint(character) && !FT_Get_Char_Index(face->handle, character)) {
        const FontFile file = FindFontFile("", metrics.weight, character);
        // Kept by file, so further characters from the same file use the open face. A file that
        // fails to open stays here with a null handle and is not tried again; the font's own face
        // then serves.
        std::unique_ptr<Face>& standIn = standIns[file.path];
        if (!standIn) {
            standIn = std::make_unique<Face>();
            if (FT_New_Face(FontLibrary(), file.path.c_str(), file.index, &standIn->handle) == 0)
                FT_Set_Char_Size(standIn->handle, 0, ToPixels(face->emHeight * kUnit), 72, 72);
        }
        source = standIn->handle ? standIn.get() : source;
    }
    // Embedded bitmaps are refused because GlyphOf needs an outline that it can shift.
    return FT_Load_Char(source->handle, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) == 0 ? source : nullptr;
}

int32_t TextFont::AdvanceOf(char32_t character)
{
    std::optional<int32_t>& advance = Entry(character).advance;
    if (!advance) {
        const Face* const source = Load(character);
        // The linear advance is in 65536ths of a pixel, and this rounds it to 64ths: 7.5 pixels
        // are 491520, which becomes 480. A character that cannot be loaded takes no room, but
        // without any face each takes half an em.
        advance = source         ? static_cast<int32_t>((source->handle->glyph->linearHoriAdvance + 512) >> 10)
                  : face->handle ? 0
                                 : ToPixels(face->emHeight * kUnit / 2);
    }
    return *advance;
}

int32_t TextFont::WidthOf(std::string_view text)
{
    int32_t width = 0;
    while (!text.empty())
        width += AdvanceOf(TakeNameCharacter(text));
    // Only the sum is rounded up, not each character: three advances of 480 make 1440, which is 23
    // pixels.
    return (width + kUnit - 1) / kUnit;
}

const TextFont::Glyph& TextFont::GlyphOf(char32_t character, int32_t phase)
{
    // The reference stays good while others are added, since a map does not move its entries.
    std::optional<Glyph>& glyph = Entry(character).glyphs[phase];
    if (glyph)
        return *glyph;
    // Filled in before anything can fail, so a character that cannot be drawn stays an empty glyph
    // and is not tried again.
    glyph.emplace();
    const Face* const source = Load(character);
    if (!source)
        return *glyph;
    const FT_GlyphSlot slot = source->handle->glyph;
    // Phase 3 moves the outline by 48 units, three quarters of a pixel. This has to happen before
    // rendering, and does not add up over calls, as Load fetches the outline anew.
    FT_Outline_Translate(&slot->outline, phase * kUnit / kPhases, 0);
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0)
        return *glyph;
    // FreeType measures the top upwards from the baseline, while pixel rows count downwards.
    glyph->corner = {slot->bitmap_left, -slot->bitmap_top};
    glyph->size = {static_cast<int32_t>(slot->bitmap.width), static_cast<int32_t>(slot->bitmap.rows)};
    for (int32_t y = 0; y < glyph->size.height; ++y) {
        // Rows of the bitmap lie `pitch` bytes apart, which may be more than the width; the
        // coverage is packed without gaps.
        const uint8_t* row = slot->bitmap.buffer + y * slot->bitmap.pitch;
        glyph->coverage.insert(glyph->coverage.end(), row, row + glyph->size.width);
    }
    return *glyph;
}
