/*
 * Cuts a text into tokens by shortening rest from the front. Numbers are tried on a copy of the
 * scanner, so a failed one leaves rest as it was, and MoveBehind passes a good one together with
 * the blanks and comments after it. ScanQuoted and MetafileSkipObject throw where the text ends
 * too early.
 */
#include "PlugIns/Metafile/Library/Codecs/MetafileScanner.h"

#include "PlugIns/Metafile/Library/MetafileErrors.h"

#include <charconv>

std::string_view MetafileScanner::TakeFirst(std::size_t length)
{
    const std::string_view taken = rest.substr(0, length);
    rest.remove_prefix(length);
    return taken;
}

char MetafileScanner::MetafileReadChar()
{
    MetafileRequire(!rest.empty());
    return TakeFirst(1)[0];
}

bool MetafileScanner::Take(std::string_view prefix)
{
    return rest.starts_with(prefix) && !TakeFirst(prefix.size()).empty();
}

void MetafileScanner::SkipLine()
{
    TakeWhile([](char c) { return c != '\n' && c != '\r'; });
}

void MetafileScanner::MetafileSkipBlanks()
{
    for (TakeWhile(IsMetafileBlank); IsAt('#'); TakeWhile(IsMetafileBlank))
        SkipLine();
}

void MetafileScanner::MoveBehind(const char* tokenEnd)
{
    rest = {tokenEnd, rest.end()};
    MetafileSkipBlanks();
}

bool MetafileScanner::Scan(char mark)
{
    if (!IsAt(mark))
        return false;
    MoveBehind(rest.data() + 1);
    return true;
}

// --- Numbers

bool MetafileScanner::TakeSign()
{
    // A plus is taken as well, but answers false.
    return !Take("+") && Take("-");
}

bool MetafileScanner::TakeHexPrefix()
{
    return Take("0x") || Take("0X");
}

std::optional<uint32_t> MetafileScanner::ScanInteger(Base base)
{
    MetafileScanner digits = *this;
    const bool isNegative = digits.TakeSign();
    // By prefix, 010 is 8 and 0x10 is 16, while as a decimal 010 is 10.
    const int radix = base == kDecimal ? 10 : digits.TakeHexPrefix() ? 16 : digits.IsAt('0') ? 8 : 10;
    uint64_t magnitude = UINT64_MAX; // stays when there are too many digits
    const auto [end, error] = std::from_chars(digits.rest.begin(), rest.end(), magnitude, radix);
    if (error == std::errc::invalid_argument)
        return std::nullopt;
    MoveBehind(end);
    // The minus wraps around, so -1 gives 0xFFFFFFFF.
    return static_cast<uint32_t>(isNegative ? -magnitude : magnitude);
}

std::optional<float> MetafileScanner::ScanFloat()
{
    MetafileScanner digits = *this;
    const bool isNegative = digits.TakeSign();
    const auto format = digits.TakeHexPrefix() ? std::chars_format::hex : std::chars_format::general;
    float magnitude = 0;
    auto result = std::from_chars(digits.rest.begin(), rest.end(), magnitude, format);
    // The error does not tell too small from too large, so the number is read again in a wider
    // type: 1e-50 ends as 0 and 1e50 as infinity.
    if (result.ec == std::errc::result_out_of_range) { // rounds to nothing or to infinity
        long double wide = 0;
        result = std::from_chars(digits.rest.begin(), rest.end(), wide, format);
        magnitude = static_cast<float>(wide);
    }
    // For a float from_chars takes a minus of its own, which would let a second sign through.
    if (result.ec != std::errc() || digits.IsAt('-'))
        return std::nullopt;
    MoveBehind(result.ptr);
    return isNegative ? -magnitude : magnitude;
}

// --- What may hold anything

std::string MetafileScanner::ScanQuoted()
{
    MetafileRequire(Take("\""), kMetafileNoQuote);
    std::string text;
    while (!Scan('"')) {
        // An escaped quote is taken as a character here, before the loop could see it as the end.
        const bool isEscaped = Take("\\");
        const char c = MetafileReadChar();
        const std::size_t control = isEscaped ? kMetafileEscapeLetters.find(c) : std::string_view::npos;
        text += control == std::string_view::npos ? c : kMetafileEscapedControls[control];
    }
    return text;
}

std::string_view MetafileScanner::MetafileSkipObject()
{
    const char* const start = rest.data();
    // Parentheses in comments and quoted strings do not count. From 1 (2) 3) it answers 1 (2) 3
    // and stands before the last parenthesis.
    for (std::size_t depth = 0; depth > 0 || !IsAt(')');) {
        if (IsAt('#'))
            SkipLine();
        else if (IsAt('"'))
            ScanQuoted();
        else if (const char c = MetafileReadChar(); c == '(')
            ++depth;
        else if (c == ')')
            --depth;
    }
    return {start, rest.data()};
}
