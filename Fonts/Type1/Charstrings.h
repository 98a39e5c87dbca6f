#pragma once

#include "Fonts/Outline.h"

#include <map>
#include <string>

// The little programs that draw the glyphs of a Type 1 font, and the subroutines that they share.
class Charstrings {
public:
    explicit Charstrings(std::string_view privatePart); // raises

    uint32_t Find(std::string_view name) const; // 0, which is ".notdef", when there is none

    // In the font's units, without hints. Raises.
    Outline Run(uint32_t glyph) const;

private:
    class Interpreter;

    std::vector<std::string> glyphs;
    std::map<int, std::string> subroutines;
    std::map<std::string, uint32_t, std::less<>> glyphsByName;
};
