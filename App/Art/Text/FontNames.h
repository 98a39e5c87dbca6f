#pragma once

#include <cstdint>
#include <string>

constexpr int16_t kRegularKey = 55;

// The names of a font on their way to what users see.
struct FontNames {
    std::string family;
    std::string style; // of an instance of a multiple-master font, its name
    bool isMultipleMaster = false;
    int16_t sortKey = kRegularKey; // of the style; lighter ones have less, and italic ones a little more
    bool isItalic = false;
    bool isCondensed = false;
    bool hasUnknownWord = false; // in its style, whose key may then say too little
};

constexpr std::size_t kLongestFontName = 63;

// Makes the names readable, moves what names a family of its own from the style to the family, and reads
// the style. False when the family or the style is empty then: such a font can't be offered.
bool ParseFontNames(FontNames& names);
