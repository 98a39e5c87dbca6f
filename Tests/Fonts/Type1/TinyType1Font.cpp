/*
 * Builds the private part of a small Type 1 font from glyphs written as words. The assembler turns
 * words into charstring bytes; the second function runs it on each subroutine and glyph and sets
 * the results into the dictionary text, each behind its length.
 */
#include "Tests/Fonts/Type1/TinyType1Font.h"

#include <sstream>

std::string AssembleCharstring(const std::string& text)
{
    static const std::map<std::string, std::string> kOperators = {{"hstem", {1}},      {"vstem", {3}},
                                                                  {"rlineto", {5}},    {"hlineto", {6}},
                                                                  {"vlineto", {7}},    {"rrcurveto", {8}},
                                                                  {"closepath", {9}},  {"callsubr", {10}},
                                                                  {"return", {11}},    {"hsbw", {13}},
                                                                  {"endchar", {14}},   {"rmoveto", {21}},
                                                                  {"vstem3", {12, 1}}, {"seac", {12, 6}},
                                                                  {"div", {12, 12}},   {"callothersubr", {12, 16}},
                                                                  {"pop", {12, 17}},   {"setcurrentpoint", {12, 33}}};
    std::istringstream words(text);
    std::string code;
    for (std::string word; words >> word;) {
        // A number from -107 to 107 takes one byte, 100 becoming 239. Others take 255 and four
        // bytes, highest first: 500 gives 255, 0, 0, 1, 244. A word that is neither operator nor
        // number makes stoi throw.
        if (kOperators.contains(word))
            code += kOperators.at(word);
        else if (const int n = std::stoi(word); std::abs(n) <= 107)
            code += char(n + 139);
        else
            code += {'\xFF', char(n >> 24), char(n >> 16), char(n >> 8), char(n)};
    }
    return code;
}

std::string PrivatePartOf(const std::map<std::string, std::string>& glyphs, const std::string& hints,
                          const std::vector<std::string>& subroutines)
{
    const auto binary = [](const std::string& text) {
        const std::string code = AssembleCharstring(text);
        // The length must be exact, as the code may itself contain bytes that look like spaces or
        // letters.
        return ' ' + std::to_string(code.size()) + " RD " + code + " ND\n";
    };
    std::vector<std::string> all = {"3 0 callothersubr pop pop setcurrentpoint return", "0 1 callothersubr return",
                                    "0 2 callothersubr return", "return"};
    all.insert(all.end(), subroutines.begin(), subroutines.end());
    // A lenIV of -1 says that the charstrings are not encrypted. Nine slots leave five for the
    // caller's subroutines, which are numbered from 4.
    std::string part = "/lenIV -1 def " + hints + " /Subrs 9 array\n";
    for (size_t i = 0; i < all.size(); ++i)
        part += "dup " + std::to_string(i) + binary(all[i]);
    part += "/CharStrings 9 dict dup begin\n";
    for (const auto& [name, text] : glyphs)
        part += '/' + name + binary(text);
    return part + "end";
}
