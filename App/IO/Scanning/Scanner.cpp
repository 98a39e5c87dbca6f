/*
 * Cuts words from the input into one token buffer and decides what they are. TakeWord, SetToken
 * and AppendToToken keep the token within kLongestToken bytes and put a zero behind it;
 * ClassifyNumber needs that zero, as it walks on without checking a length. ClassifyWord tries
 * numbers before keywords, so a keyword that looks like a number is never found.
 */
#include "App/IO/Scanning/Scanner.h"

namespace {

// An integer may be only a sign, and an exponent may have a minus but no plus. `text` ends with a zero.
int ClassifyNumber(std::string_view text)
{
    const char* next = text.data();
    const auto skipDigits = [&next] {
        while (IsOfClass(*next, kDecimalDigit))
            ++next;
    };
    // Behind a sign no digit is asked for. Without a sign, 12. and .5 are reals, while 0e1 is a
    // name, and so is 1e+5, where the plus stops the walk early.
    if (*next == '+' || *next == '-')
        ++next;
    else if (!IsOfClass(next[*next == '.'], kDecimalDigit) || (*next == '0' && (next[1] == 'e' || next[1] == 'E')))
        return kTokenName;
    skipDigits();
    if (next == text.end())
        return kTokenInteger;
    next += *next == '.';
    skipDigits();
    if (*next == 'e' || *next == 'E') {
        next += next[1] == '-' ? 2 : 1;
        skipDigits();
    }
    return next == text.end() ? kTokenReal : kTokenName;
}

// Most words differ in their first byte.
bool CompareKeyword(std::string_view a, std::string_view b)
{
    // Has to agree with SortKeywords, which orders by unsigned bytes too, or the binary search
    // misses words.
    return a.front() != b.front() ? static_cast<uint8_t>(a.front()) < static_cast<uint8_t>(b.front()) : a < b;
}

} // namespace

void Scanner::TakeWord(int end)
{
    std::size_t count = 0;
    // Taken without a test, so that a lone delimiter still moves the input on.
    token[count++] = static_cast<char>(input.Get());
    input.TakeWhile([end](int byte) { return !IsOfClass(byte, kDelimiter) && byte != end; },
                    [this, &count](char byte) {
                        token[count] = byte;
                        // Stops at 255, where further bytes overwrite one another until the zero
                        // takes their place.
                        count += count < kLongestToken;
                    });
    token[count] = '\0';
    length = count;
}

void Scanner::SetToken(std::string_view text)
{
    length = text.copy(token, kLongestToken);
    token[length] = '\0';
}

void Scanner::AppendToToken(char byte)
{
    if (length < kLongestToken)
        token[length++] = byte;
    token[length] = '\0';
}

int Scanner::ClassifyWord(std::span<const Keyword> keywords) const
{
    if (const int kind = ClassifyNumber(Token()); kind != kTokenName)
        return kind;
    const auto found = std::ranges::lower_bound(keywords, Token(), CompareKeyword, &Keyword::word);
    return found != keywords.end() && found->word == Token() ? found->code : kTokenName;
}

int Scanner::BracketKind(int byte)
{
    switch (byte) {
    case '[':
        return kTokenOpenBracket;
    case ']':
        return kTokenCloseBracket;
    case '<':
        return kTokenOpenAngle;
    case '>':
        return kTokenCloseAngle;
    case '{':
        return kTokenOpenBrace;
    case '}':
        return kTokenCloseBrace;
    default:
        return 0;
    }
}
