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
    if (cache.size() >= kMostCached)
        cache.clear();
    return cache.emplace(glyph, ReadOutline(glyph)).first->second;
}

void OpenFontFile(const std::string& path, FontFaces& faces)
{
    constexpr size_t kSignatureSize = 32;
    const std::string start = ReadFontFile(path, 0, kSignatureSize);
    Trapped([&] {
        if (IsType1File(start))
            faces.push_back(OpenType1Font(path));
        else
            OpenTrueTypeFonts(path, start, faces);
    });
}

template<class... Numbers>
static std::string BytesOf(Numbers... numbers)
{
    const int32_t words[] = {numbers...};
    return {reinterpret_cast<const char*>(words), sizeof words};
}

// Empty when the font has none: no font of ours has multiple masters or character maps.
static std::string ValueOf(const SBFont* font, std::string_view key)
{
    if (!font)
        return {};
    if (key == "fontname" || key == "familyname" || key == "stylename")
        return (key == "fontname" ? font->postScriptName : key == "familyname" ? font->family : font->style) + '\0';
    if (key == "technology")
        return BytesOf(font->technology);
    if (key == "writingscript" || key == "numdesignaxes")
        return BytesOf(0);
    if (key == "fontbbox")
        return BytesOf(FixedFromDouble(font->lowerLeft.x), FixedFromDouble(font->lowerLeft.y),
                       FixedFromDouble(font->upperRight.x), FixedFromDouble(font->upperRight.y));
    return {};
}

int32_t SBGetValDataLength(SBFont* font, const char* key)
{
    return ValueOf(font, key).size();
}

bool SBGetVal(SBFont* font, const char* key, void* buffer, int32_t size)
{
    const std::string value = ValueOf(font, key);
    if (value.empty() || std::ssize(value) > size)
        return false;
    std::memcpy(buffer, value.data(), value.size());
    return true;
}
