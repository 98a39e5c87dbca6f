#pragma once

#include "App/IO/Scanning/CharClassTable.h"
#include "App/IO/Scanning/CheckedInput.h"
#include "App/IO/Scanning/NumberText.h"

#include <algorithm>
#include <span>

// What a token is when it is none of its format's keywords.
enum TokenKind : int {
    kTokenEnd = 100,
    kTokenInteger = 101,
    kTokenReal = 102,
    kTokenName = 103,
    kTokenString = 104,
    kTokenOpenBracket = 105,
    kTokenCloseBracket = 106,
    kTokenOpenAngle = 107,
    kTokenCloseAngle = 108,
    kTokenOpenBrace = 109,
    kTokenCloseBrace = 110,
};

constexpr bool IsNumber(int token)
{
    return token == kTokenInteger || token == kTokenReal;
}

constexpr bool IsLineEnd(int byte)
{
    return byte == '\n' || byte == '\r';
}

struct Keyword {
    std::string_view word;
    int code;
};

// What the scanners of documents and of artwork files have in common. Neither knows an error: whatever is there
// becomes a token, and behind the end every token is kTokenEnd.
class Scanner {
public:
    static constexpr std::size_t kLongestToken = 255; // the rest of a longer one is passed over

    // Of the last number, name or string. A zero follows it.
    std::string_view Token() const { return {token, length}; }
    int32_t TokenToInt() const { return TextToInt(Token()); }
    float TokenToFloat() const { return TextToFloat(Token()); }

    CheckedInput input;

protected:
    explicit Scanner(std::istream& stream) : input(stream) {}

    // These two answer the byte that they stop before.
    int SkipWhiteSpace()
    {
        return input.SkipWhile([](int byte) { return IsOfClass(byte, kWhiteSpace); });
    }
    int SkipLine()
    {
        return input.SkipWhile([](int byte) { return !IsLineEnd(byte); });
    }

    // The next byte, whatever it is, and those behind it up to a delimiter or `end` become the token.
    void TakeWord(int end = kEndOfInput);
    void SetToken(std::string_view text);
    void AppendToToken(char byte);

    // Hands on what stands in the next parentheses, with those inside that have a partner; false when they don't end.
    template<class Take>
    bool TakeParentheses(Take take)
    {
        input.Get();
        for (int64_t depth = 1;;) {
            const int byte = input.Get();
            depth += (byte == '(') - (byte == ')');
            if (depth == 0 || byte == kEndOfInput)
                return depth == 0;
            take(byte);
        }
    }

    // The token as a number, a keyword or a name. The keywords are in the order of their bytes.
    int ClassifyWord(std::span<const Keyword> keywords) const;
    static int BracketKind(int byte); // 0 for any other byte

private:
    char token[kLongestToken + 1] = "";
    std::size_t length = 0;
};

// A table of keywords in the order that the search needs.
template<std::size_t count>
constexpr std::array<Keyword, count> SortKeywords(const Keyword (&keywords)[count])
{
    std::array<Keyword, count> sorted = std::to_array(keywords);
    std::ranges::sort(sorted, {}, &Keyword::word);
    return sorted;
}
