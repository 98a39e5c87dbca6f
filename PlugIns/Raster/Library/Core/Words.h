#pragma once

#include <span>
#include <string_view>

constexpr int kNiMaxWords = 32;
constexpr const char* kNiBlanks = " \t";

struct NiWords {
    std::span<char* const> All() const { return {words, size_t(count)}; }

    char* words[kNiMaxWords + 1] = {}; // null behind the last
    int count = 0;
};

// Splits in place; what follows the last word that fits is ignored. Delimiters between double quotes stay in their
// word, and so do the quotes unless the word begins with one.
NiWords NiSplitWords(char* text, const char* delimiters = kNiBlanks);

// 0 when equal but for the case of A to Z, else 1.
int NiNameCompare(std::string_view a, std::string_view b);
