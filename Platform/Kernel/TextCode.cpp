/*
 * Translates between Windows-1252 bytes and UTF-8, with code points as the step between them.
 * ToUtf8 joins ToCodePoint and AppendUtf8; the way back is the loop in Convert, which joins
 * TakeCodePoint and FromCodePoint and passes whatever has no byte to a callback. FromUtf8 and
 * NearestFromUtf8 differ only in that callback. UpperCase works on the bytes directly, and nothing
 * here keeps state between calls.
 */
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <iterator>

// What the characters 0x80 to 0x9F stand for. The five that are free stand for themselves, so that every text can make
// its way back.
constexpr char16_t kFrom80[] = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
                                0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
                                0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};
static_assert(std::size(kFrom80) == 32);

char32_t ToCodePoint(char character)
{
    // Where char is signed, 0x80 would be negative and miss the range, hence the cast.
    const auto byte = static_cast<unsigned char>(character);
    return byte >= 0x80 && byte < 0xA0 ? kFrom80[byte - 0x80] : byte;
}

char FromCodePoint(char32_t codePoint)
{
    if (codePoint < 0x80 || (codePoint >= 0xA0 && codePoint < 0x100))
        return static_cast<char>(codePoint);
    const auto found = std::find(std::begin(kFrom80), std::end(kFrom80), codePoint);
    // The place in the table gives the byte: 0x20AC is at 0 and becomes 0x80, 0x0178 is at 31 and
    // becomes 0x9F. As 0 is also the proper result for code point 0, callers have to tell the two
    // apart, as Convert does.
    return found == std::end(kFrom80) ? 0 : static_cast<char>(0x80 + (found - std::begin(kFrom80)));
}

void AppendUtf8(std::string& text, char32_t codePoint)
{
    // U+20AC, for example, takes the branch of three bytes: 0xE0 | 2, 0x80 | 0x02, 0x80 | 0x2C,
    // which is E2 82 AC.
    const auto append = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (codePoint < 0x80)
        return append(codePoint);
    if (codePoint < 0x800)
        append(0xC0 | codePoint >> 6);
    else if (codePoint < 0x10000) {
        append(0xE0 | codePoint >> 12);
        append(0x80 | (codePoint >> 6 & 0x3F));
    } else {
        append(0xF0 | codePoint >> 18);
        append(0x80 | (codePoint >> 12 & 0x3F));
        append(0x80 | (codePoint >> 6 & 0x3F));
    }
    append(0x80 | (codePoint & 0x3F));
}

// `text` must not be empty, because its first byte is read unasked.
char32_t TakeCodePoint(std::string_view& text)
{
    const auto first = static_cast<unsigned char>(text[0]);
    // A stray continuation byte such as 0x85 counts as size 2 here; the test of `first` below
    // turns it down.
    const size_t size = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    char32_t codePoint = size == 1 ? first : first & (0x7F >> size);
    // 0xC0 and 0xC1 could only start needlessly long forms, and from 0xF5 on the result would
    // exceed 0x10FFFF. The length is tested before the loop, which therefore stays within the
    // text.
    bool isGood = (first < 0x80 || first >= 0xC2) && first < 0xF5 && text.size() >= size;
    for (size_t i = 1; i < size && isGood; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        isGood = (next & 0xC0) == 0x80;
        codePoint = codePoint << 6 | (next & 0x3F);
    }
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    // Forms longer than needed are refused, such as E0 80 80 for 0, and so are surrogates. That
    // keeps 0xDC00 + byte free as a mark that no decoded character can equal. Only one byte goes,
    // so a good character right after a broken one is still found.
    if (!isGood || codePoint < kSmallest[size] || codePoint > 0x10FFFF || (codePoint >= 0xD800 && codePoint < 0xE000)) {
        text.remove_prefix(1);
        return kNoCodePoint + first;
    }
    text.remove_prefix(size);
    return codePoint;
}

std::string ToUtf8(std::string_view text)
{
    std::string utf8;
    for (const char character : text)
        AppendUtf8(utf8, ToCodePoint(character));
    return utf8;
}

// `replace` puts something in place of each character that Windows-1252 does not have.
template<class Replace>
static std::string Convert(std::string_view utf8, Replace replace)
{
    std::string converted;
    while (!utf8.empty()) {
        const char32_t codePoint = TakeCodePoint(utf8);
        const char character = FromCodePoint(codePoint);
        // A zero byte in the text is a character of its own, not a failure.
        if (character || codePoint == 0)
            converted += character;
        else
            replace(converted, codePoint);
    }
    return converted;
}

std::string FromUtf8(std::string_view text, char unknown)
{
    return Convert(text, [unknown](std::string& converted, char32_t) {
        if (unknown)
            converted += unknown;
    });
}

// --- The nearest characters

namespace {

// From U+0100 to U+017F, without their accents.
constexpr char32_t kFirstPlainLetter = 0x100;
// Indexed by the code point less 0x100: U+0101 is at 1 and gives \"a\". Letters that Windows-1252
// has, such as U+0160, are converted before anybody looks here.
constexpr std::string_view kPlainLetters = "AaAaAaCcCcCcCcDdDdEeEeEeEeEeGgGgGgGgHhHhIiIiIiIiIiJjJjKkkLlLlLlLlLl"
                                           "NnNnNnnNnOoOoOoOoRrRrRrSsSsSsSsTtTtTtUuUuUuUuUuUuWwYyYZzZzZzs";
static_assert(kPlainLetters.size() == 0x80);

// Both ends of a range belong to it. The texts are Windows-1252 already, and an empty one drops
// the character.
constexpr struct {
    char32_t first, last;
    const char* text;
} kLookalikes[] = {
    {0x218, 0x218, "S"},      {0x219, 0x219, "s"},      {0x21A, 0x21A, "T"},     {0x21B, 0x21B, "t"},
    {0x1E9E, 0x1E9E, "\xDF"}, {0x2000, 0x200A, " "},    {0x200B, 0x200F, ""},    {0x2010, 0x2011, "-"},
    {0x2012, 0x2012, "\x96"}, {0x2015, 0x2015, "\x97"}, {0x2028, 0x2029, "\n"},  {0x202A, 0x202E, ""},
    {0x202F, 0x202F, " "},    {0x2032, 0x2032, "'"},    {0x2033, 0x2033, "\""},  {0x2044, 0x2044, "/"},
    {0x2060, 0x206F, ""},     {0x2212, 0x2212, "-"},    {0xFB00, 0xFB00, "ff"},  {0xFB01, 0xFB01, "fi"},
    {0xFB02, 0xFB02, "fl"},   {0xFB03, 0xFB03, "ffi"},  {0xFB04, 0xFB04, "ffl"}, {0xFE00, 0xFE0F, ""},
    {0xFEFF, 0xFEFF, ""},
};

// Accents that follow their letters as characters of their own.
constexpr char32_t kFirstAccent = 0x300, kLastAccent = 0x36F;
// `letters` and `accented` run in parallel and must stay equally long: \"e\" before U+0301 is at
// 7, where `accented` has 0xE9.
constexpr struct {
    char32_t accent;
    std::string_view letters, accented;
} kAccents[] = {
    {0x300, "AEIOUaeiou", "\xC0\xC8\xCC\xD2\xD9\xE0\xE8\xEC\xF2\xF9"},
    {0x301, "AEIOUYaeiouy", "\xC1\xC9\xCD\xD3\xDA\xDD\xE1\xE9\xED\xF3\xFA\xFD"},
    {0x302, "AEIOUaeiou", "\xC2\xCA\xCE\xD4\xDB\xE2\xEA\xEE\xF4\xFB"},
    {0x303, "ANOano", "\xC3\xD1\xD5\xE3\xF1\xF5"},
    {0x308, "AEIOUYaeiouy", "\xC4\xCB\xCF\xD6\xDC\x9F\xE4\xEB\xEF\xF6\xFC\xFF"},
    {0x30A, "Aa", "\xC5\xE5"},
    {0x30C, "SZsz", "\x8A\x8E\x9A\x9E"},
    {0x327, "Cc", "\xC7\xE7"},
};

std::string NearestTo(char32_t codePoint)
{
    if (codePoint >= kFirstPlainLetter && codePoint < kFirstPlainLetter + kPlainLetters.size())
        return {kPlainLetters[codePoint - kFirstPlainLetter]};
    for (const auto& [first, last, text] : kLookalikes)
        if (codePoint >= first && codePoint <= last)
            return text;
    // Bytes that were no UTF-8 end here too, as their marks from 0xDC80 up are in neither table.
    return "?";
}

// A letter that never has the accent stays without.
void PutAccentOn(char& letter, char32_t accent)
{
    for (const auto& [mark, letters, accented] : kAccents)
        if (const size_t place = letters.find(letter); mark == accent && place != letters.npos) {
            letter = accented[place];
            return;
        }
}

} // namespace

std::string NearestFromUtf8(std::string_view text)
{
    return Convert(text, [](std::string& converted, char32_t codePoint) {
        // A combining accent changes the last character already written; at the very start there
        // is none, and the accent is dropped.
        if (codePoint < kFirstAccent || codePoint > kLastAccent)
            converted += NearestTo(codePoint);
        else if (!converted.empty())
            PutAccentOn(converted.back(), codePoint);
    });
}

char UpperCase(char character)
{
    const auto byte = static_cast<unsigned char>(character);
    // Small letters lie 0x20 above their capitals, except that 0xF7 is the division sign and 0xFF
    // has its capital at 0x9F. 0xDF has no capital in this code page and stays.
    if ((byte >= 'a' && byte <= 'z') || (byte >= 0xE0 && byte != 0xF7 && byte != 0xFF))
        return static_cast<char>(byte - 0x20);
    switch (byte) {
    case 0x9A:
    case 0x9C:
    case 0x9E:
        return static_cast<char>(byte - 0x10);
    case 0xFF:
        return '\x9F';
    default:
        return character;
    }
}

std::string UpperCase(std::string_view text)
{
    std::string upper(text);
    std::transform(upper.begin(), upper.end(), upper.begin(), [](char character) { return UpperCase(character); });
    return upper;
}
