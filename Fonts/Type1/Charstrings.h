#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

// The little programs that draw the glyphs of a Type 1 font, and the subroutines that they share.
class Charstrings {
public:
    explicit Charstrings(std::string_view privatePart); // raises

    uint32_t Find(std::string_view name) const; // 0, which is ".notdef", when there is none

    // These raise when there is none.
    std::string_view Glyph(uint32_t glyph) const;
    std::string_view Subroutine(int index) const;

private:
    std::vector<std::string> glyphs;
    std::unordered_map<int, std::string> subroutines;
    std::map<std::string, uint32_t, std::less<>> glyphsByName;
};
