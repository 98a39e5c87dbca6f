#pragma once

#include "Fonts/SB.h"

#include <initializer_list>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

struct SBFont {
    std::map<std::string, std::string> values;
    bool hasOutlines = true;
    bool isGone = false; // the library answers null in its place
};

struct SBEncoding {
    std::string map; // of characters, or "Type1"
};

struct SBFontGroup {
    std::string family;
    std::vector<SBFont*> fonts;
};

// Stands behind the calls of the font library while it exists.
//
// All its fonts have the same glyphs, with the character code as their number. 'A', 'I', 'L', 'O' and 'T' look like
// letters; the blank shows nothing; all others are boxes. Each is half an em wide, the blank a quarter and characters
// of two bytes a whole one; downwards all take an em.
class FakeFontLibrary {
public:
    FakeFontLibrary();
    ~FakeFontLibrary();
    FakeFontLibrary(const FakeFontLibrary&) = delete;
    FakeFontLibrary& operator=(const FakeFontLibrary&) = delete;

    // The PostScript name is made of both. An empty style is none.
    SBFont* Add(const std::string& family, const std::string& style = "");
    // A multiple-master font with the axes Weight and Width.
    SBFont* AddMultipleMaster(const std::string& family, std::initializer_list<int32_t> values,
                              std::initializer_list<const char*> names);
    static void SetNumber(SBFont* font, const std::string& key, int32_t number);
    static void SetText(SBFont* font, const std::string& key, const std::string& text);
    static void SetTexts(SBFont* font, const std::string& key, std::initializer_list<const char*> texts);

    std::vector<std::unique_ptr<SBFont>> fonts;
    std::vector<std::unique_ptr<SBFontGroup>> groups;
    std::set<std::string> atoms;

    bool canStart = true;
    int atomsLeft = -1;               // then there is no memory for more; -1: no end
    std::set<uint32_t> missingGlyphs; // the fonts lack them
    std::set<uint32_t> damagedGlyphs; // their outlines break off
    std::string addedFolder;          // the last one
    std::vector<int32_t> lastDesign;  // that glyphs were asked for with; empty: the base design

    int starts = 0;    // not ended yet
    int contexts = 0;  // these are not deleted yet
    int encodings = 0; //
    int iterators = 0; //
    int instances = 0; // deleted
    int locations = 0; // asked for
};
