#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// What the 256 character codes stand for, both as Type 1 fonts and as TrueType fonts know it.
struct SBEncoding {
    std::array<std::string, 256> names;        // empty for a code without a glyph
    std::array<char32_t, 256> characters = {}; // 0 for a name that we know no character for
};

// The name that the standard encoding of Type 1 fonts gives a code.
std::string_view StandardGlyphName(uint8_t code);
