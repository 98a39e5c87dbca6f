/*
 * Reads values of a font through the library by key, as bytes, texts or a number, and gives an
 * empty or zero result when there is no font or the library fails.
 */
#include "App/Art/Text/FontValue.h"

constexpr int32_t kLongestValue = 1 << 20; // longer ones are taken for damaged

std::string ReadFontValue(SBFont* font, const char* key)
{
    const int32_t length = font ? SBGetValDataLength(font, key) : 0;
    if (length < 1 || length > kLongestValue)
        return {};
    std::string value(static_cast<std::size_t>(length), '\0');
    return SBGetVal(font, key, value.data(), length) ? value : std::string();
}

std::string ReadFontText(SBFont* font, const char* key)
{
    return ReadFontValue(font, key).c_str(); // up to the closing zero
}

std::vector<std::string> ReadFontTexts(SBFont* font, const char* key)
{
    const std::string value = ReadFontValue(font, key);
    std::vector<std::string> texts;
    // Texts follow one another, each closed by a zero: "a", zero, "b", zero is read at 0 and 2 and
    // ends at 4.
    for (std::size_t at = 0; at < value.size(); at += texts.back().size() + 1)
        texts.emplace_back(value.c_str() + at);
    return texts;
}

int32_t ReadFontNumber(SBFont* font, const char* key)
{
    int32_t number = 0;
    return font && SBGetVal(font, key, &number, sizeof number) ? number : 0;
}
