/*
 * Takes a Type 1 font apart as text. JoinSegments yields the whole program, DecryptPrivatePart its
 * encrypted half, and EntryOf finds a key in either and hands back a ProgramText that stands right
 * behind it. A ProgramText is a view that shrinks from the front as it is read. The views that it
 * returns point into the caller's text, which must outlive them.
 */
#include "Fonts/Type1/FontProgram.h"

#include "Fonts/FontBytes.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>

// A slash or an opening parenthesis ends a token but is no separator, so it stays as the start of
// the next one.
static constexpr std::string_view kBlanks = " \t\r\n", kSeparators = " \t\r\n[]{}", kTokenEnds = " \t\r\n[]{}/(";

std::string JoinSegments(std::string_view file)
{
    constexpr size_t kHeadSize = 6; // the mark, the kind, and the length with its lowest byte first
    constexpr char kMark = '\x80';
    if (!file.starts_with(kMark))
        return std::string(file);
    std::string program;
    while (file.size() >= kHeadSize && file[0] == kMark) {
        size_t length = 0;
        // From the highest byte down: 00 10 00 00 gives 4096.
        for (size_t i = kHeadSize - 1; i >= 2; --i)
            length = length << 8 | static_cast<uint8_t>(file[i]);
        // This stops at the end of the file, so a segment that is cut off gives what is left of
        // it.
        const std::string_view segment = file.substr(kHeadSize, length);
        program += segment;
        file.remove_prefix(kHeadSize + segment.size());
    }
    return program;
}

static std::string Decrypt(std::string_view cipher, uint16_t key, size_t leadingBytes)
{
    std::string plain;
    plain.reserve(cipher.size());
    for (const uint8_t byte : cipher) {
        plain += static_cast<char>(byte ^ (key >> 8));
        // The next key depends on the cipher byte, not on the plain one, and keeps only the low 16
        // bits.
        key = (byte + key) * 52845u + 22719u;
    }
    return plain.erase(0, leadingBytes);
}

static bool IsHexDigit(unsigned char character)
{
    return std::isxdigit(character);
}

static std::string FromHex(std::string_view text)
{
    std::string digits, bytes;
    std::ranges::copy_if(text, std::back_inserter(digits), IsHexDigit);
    // A last digit without a partner is dropped.
    for (size_t i = 0; i + 1 < digits.size(); i += 2) {
        uint8_t byte = 0;
        std::from_chars(&digits[i], &digits[i] + 2, byte, 16);
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

std::string DecryptPrivatePart(std::string_view program)
{
    constexpr std::string_view kOperator = "currentfile eexec";
    constexpr uint16_t kKey = 55665;
    constexpr size_t kLeadingBytes = 4;
    const size_t found = program.find(kOperator);
    const size_t start = found == program.npos ? found : program.find_first_not_of(kBlanks, found + kOperator.size());
    if (start == program.npos)
        RaiseFontError();
    const std::string_view cipher = program.substr(start);
    // By the rules of the format, a binary cipher has a byte among its first four that is no hex
    // digit.
    const bool isHex = std::ranges::all_of(cipher.substr(0, kLeadingBytes), IsHexDigit);
    return Decrypt(isHex ? FromHex(cipher) : cipher, kKey, kLeadingBytes);
}

std::string DecryptCharstring(std::string_view cipher, int leadingBytes)
{
    constexpr uint16_t kKey = 4330;
    return leadingBytes < 0 ? std::string(cipher) : Decrypt(cipher, kKey, leadingBytes);
}

bool ProgramText::SkipPast(std::string_view token)
{
    const size_t found = rest.find(token);
    if (found != rest.npos)
        rest.remove_prefix(found + token.size());
    return found != rest.npos;
}

std::string_view ProgramText::Token()
{
    rest.remove_prefix(std::min(rest.find_first_not_of(kSeparators), rest.size()));
    // The search starts at 1, so the slash that begins a name does not end it: "/lenIV 4" gives
    // "/lenIV", then "4".
    const std::string_view token = rest.substr(0, rest.find_first_of(kTokenEnds, 1));
    rest.remove_prefix(token.size());
    return token;
}

double ProgramText::Number()
{
    constexpr double kLargest = 1e6; // more than any number of a font, and an int holds it
    constexpr int kLargestRadix = 36;
    const std::string_view token = Token();
    const char* const end = token.data() + token.size();
    double number = 0;
    const char* const behind = std::from_chars(token.data(), end, number).ptr;
    // For 8#40 the first reading stops at the mark with 8, and 40 to the base 8 is 32.
    if (behind != end && *behind == '#' && number >= 2 && number <= kLargestRadix) {
        int whole = 0;
        std::from_chars(behind + 1, end, whole, static_cast<int>(number));
        number = whole;
    }
    // The comparison also fails for NaN, which becomes 0 like infinity.
    return std::abs(number) <= kLargest ? number : 0;
}

std::vector<double> ProgramText::Numbers()
{
    constexpr size_t kMost = 16; // more than any list of hints may have
    std::vector<double> numbers;
    ProgramText list(rest.substr(0, rest.find_first_of("]}/")));
    // Looks for more text first, because at the end Number would go on answering 0.
    while (numbers.size() < kMost && list.rest.find_first_not_of(kSeparators) != list.rest.npos)
        numbers.push_back(list.Number());
    return numbers;
}

std::string ProgramText::String()
{
    if (!SkipPast("("))
        return {};
    return std::string(rest.substr(0, rest.find_first_of(")\r\n")));
}

std::string_view ProgramText::Binary()
{
    const int length = static_cast<int>(Number());
    Token();
    const std::string_view bytes = FontBytes(rest, 1).Take(length);
    // Exactly one blank goes, since the bytes may themselves begin with one.
    rest.remove_prefix(1 + bytes.size());
    return bytes;
}

ProgramText EntryOf(std::string_view program, std::string_view key)
{
    for (size_t found = 0; (found = program.find(key, found)) != program.npos; found += key.size()) {
        ProgramText entry(program.substr(found));
        // The key may be only the start of a longer name.
        if (entry.Token() != key)
            continue;
        // Peeks with a copy, so that the entry still stands right behind the key.
        if (const std::string_view next = ProgramText(entry).Token(); next != "get" && next != "known")
            return entry;
    }
    return ProgramText("");
}
