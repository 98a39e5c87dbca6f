/*
 * Splits the private part of a Type 1 font into decrypted charstrings, subroutines by number and
 * glyphs by name, and hands them out as views into its own strings. The subroutines, where there
 * are any, are read first, up to the key of the glyphs.
 */
#include "Fonts/Type1/Charstrings.h"

#include "Fonts/FontTrap.h"
#include "Fonts/Type1/FontProgram.h"

#include <utility>

Charstrings::Charstrings(std::string_view privatePart) : glyphs(1)
{
    // The second reader searches on its own, so that looking for /lenIV does not move the first.
    ProgramText text(privatePart), setting(privatePart);
    const int leadingBytes = setting.SkipPast("/lenIV") ? static_cast<int>(setting.Number()) : 4;

    constexpr std::string_view kGlyphsKey = "/CharStrings";
    if (text.SkipPast("/Subrs")) {
        for (std::string_view token = text.Token(); !token.empty() && token != kGlyphsKey; token = text.Token()) {
            // A copy looks one token ahead, so a `dup` in front of a name is passed over without
            // taking the name for a number.
            ProgramText entry = text;
            const std::string_view number = entry.Token();
            if (token == "dup" && !number.empty() && number[0] != '/') {
                const int index = static_cast<int>(text.Number());
                subroutines.try_emplace(index, DecryptCharstring(text.Binary(), leadingBytes));
            }
        }
    } else if (!text.SkipPast(kGlyphsKey)) {
        RaiseFontError();
    }

    for (std::string_view token = text.Token(); !token.empty() && token != "end"; token = text.Token()) {
        if (token[0] != '/')
            continue;
        std::string code = DecryptCharstring(text.Binary(), leadingBytes);
        // Slot 0 exists from the start and is kept for this glyph, so Find can answer 0 for a name
        // it does not know.
        if (token == "/.notdef")
            glyphs[0] = std::move(code);
        else if (glyphsByName.try_emplace(std::string(token.substr(1)), glyphs.size()).second)
            glyphs.push_back(std::move(code));
    }
}

uint32_t Charstrings::Find(std::string_view name) const
{
    const auto found = glyphsByName.find(name);
    return found == glyphsByName.end() ? 0 : found->second;
}

std::string_view Charstrings::Glyph(uint32_t glyph) const
{
    if (glyph >= glyphs.size())
        RaiseFontError(kNoSuchGlyph);
    return glyphs[glyph];
}

std::string_view Charstrings::Subroutine(int index) const
{
    const auto found = subroutines.find(index);
    if (found == subroutines.end())
        RaiseFontError();
    return found->second;
}
