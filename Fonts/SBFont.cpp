/*
 * Holds what fonts of either technology have in common: serial numbers, a cache of outlines, names
 * filled in from the PostScript name, and values looked up by key. OpenFontFile picks the reader
 * by the first bytes of a file and appends the faces to the caller's list. SBGetValDataLength and
 * SBGetVal both go through ValueOf, so the length that one reports is what the other copies.
 */
#include "Fonts/SBFont.h"

#include "Fonts/FontBytes.h"
#include "Fonts/TrueType/TrueTypeFont.h"
#include "Fonts/Type1/Type1Font.h"

#include <cstring>

static uint64_t fontsMade = 0;

SBFont::SBFont(FontTechnology technology) : technology(technology), serialNumber(++fontsMade)
{
}

const Outline& SBFont::OutlineOf(uint32_t glyph)
{
    constexpr size_t kMostCached = 512;
    if (const auto found = cache.find(glyph); found != cache.end())
        return found->second;
    // The whole cache goes at once when it is full, which is why a returned outline is good only
    // until the next call. If ReadOutline raises, nothing is stored for the glyph.
    if (cache.size() >= kMostCached)
        cache.clear();
    return cache.emplace(glyph, ReadOutline(glyph)).first->second;
}

void SBFont::CompleteNames()
{
    const auto isBetween = [](char c, char first, char last) { return c >= first && c <= last; };
    // "Sample-BoldItalicMT" gives the style "Bold Italic MT": a blank goes in only where a capital
    // follows a small letter, so "MT" stays whole. Without a dash the style stays empty.
    if (const size_t dash = postScriptName.find('-'); style.empty() && dash != std::string::npos)
        for (const char c : postScriptName.substr(dash + 1)) {
            if (!style.empty() && isBetween(style.back(), 'a', 'z') && isBetween(c, 'A', 'Z'))
                style += ' ';
            style += c;
        }
    if (family.empty())
        family = postScriptName;
}

void OpenFontFile(const std::string& path, FontFaces& faces)
{
    constexpr size_t kSignatureSize = 32;
    // A failure ends with this file, so a caller that goes through a list can carry on with the
    // next.
    Trapped([&] {
        const std::string start = ReadFontFile(path, 0, kSignatureSize);
        if (IsType1File(start))
            faces.push_back(OpenType1Font(path));
        else
            OpenTrueTypeFonts(path, start, faces);
    });
}

// The bytes of a text with its closing zero, or of numbers, which are put into `room`. Empty when the font has no such
// value: no font of ours has multiple masters or character maps.
static std::string_view ValueOf(const SBFont* font, std::string_view key, std::array<int32_t, 4>& room)
{
    // The closing zero is counted, so an empty name has one byte and is not mistaken for a missing
    // value.
    const auto text = [](const std::string& name) { return std::string_view(name.c_str(), name.size() + 1); };
    const auto numbers = [&](auto... each) {
        // The view points into `room`, which therefore has to outlive it. One number gives 4
        // bytes, the four of "fontbbox" 16.
        room = {each...};
        return std::string_view(reinterpret_cast<const char*>(room.data()), sizeof...(each) * sizeof(int32_t));
    };
    if (!font)
        return {};
    if (key == "fontname" || key == "familyname" || key == "stylename")
        return text(key == "fontname" ? font->postScriptName : key == "familyname" ? font->family : font->style);
    if (key == "technology")
        return numbers(font->technology);
    if (key == "writingscript" || key == "numdesignaxes")
        return numbers(0);
    if (key == "fontbbox")
        return numbers(FixedFromDouble(font->lowerLeft.x), FixedFromDouble(font->lowerLeft.y),
                       FixedFromDouble(font->upperRight.x), FixedFromDouble(font->upperRight.y));
    return {};
}

int32_t SBGetValDataLength(SBFont* font, const char* key)
{
    std::array<int32_t, 4> room;
    return ValueOf(font, key, room).size();
}

bool SBGetVal(SBFont* font, const char* key, void* buffer, int32_t size)
{
    std::array<int32_t, 4> room;
    const std::string_view value = ValueOf(font, key, room);
    // The comparison is signed, so a negative size is refused as well.
    if (value.empty() || std::ssize(value) > size)
        return false;
    std::memcpy(buffer, value.data(), value.size());
    return true;
}
