/*
 * Splits text into words within its own memory and compares names regardless of ASCII case.
 * Terminators replace the delimiter or closing quote behind each word, so the text must be
 * writable and outlive the words.
 */
#include "PlugIns/Raster/Library/Core/Words.h"

#include <algorithm>
#include <cstring>

// Or the end of the text.
static char* ClosingQuote(char* opening)
{
    return opening + 1 + std::strcspn(opening + 1, "\"");
}

static char* EndOfWord(char* text, const char* delimiters)
{
    while (*text && !std::strchr(delimiters, *text)) {
        if (*text == '"')
            text = ClosingQuote(text);
        // Passes an ordinary character or the closing quote, but stays on the terminator if a
        // quote was left open.
        text += *text != '\0';
    }
    return text;
}

NiWords NiSplitWords(char* text, const char* delimiters)
{
    NiWords found;
    for (text += std::strspn(text, delimiters); *text && found.count < kNiMaxWords;
         text += std::strspn(text, delimiters)) {
        const bool isQuoted = *text == '"';
        // The text a "b c" gives a and b c without quotes, while x="b c" stays one word with them.
        found.words[found.count++] = text + isQuoted;
        text = isQuoted ? ClosingQuote(text) : EndOfWord(text, delimiters);
        if (*text)
            *text++ = '\0';
    }
    return found;
}

int NiNameCompare(std::string_view a, std::string_view b)
{
    const auto folded = [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; };
    return std::ranges::equal(a, b, {}, folded, folded) ? 0 : 1;
}
