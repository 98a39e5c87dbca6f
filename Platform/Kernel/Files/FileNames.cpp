#include "Platform/Kernel/Files/FileNames.h"

#include "Platform/Kernel/TextCode.h"

#include <cstdio>

namespace {

constexpr char kMark = '\xA4'; // "¤", which hardly any name has
constexpr size_t kCodeSize = 5;
// Code points from 0x10000 on are written as two codes.
constexpr char32_t kFirstHighSurrogate = 0xD800, kFirstLowSurrogate = 0xDC00, kPastSurrogates = 0xE000;

bool IsHighSurrogate(char32_t unit)
{
    return unit >= kFirstHighSurrogate && unit < kFirstLowSurrogate;
}

bool IsLowSurrogate(char32_t unit)
{
    return unit >= kFirstLowSurrogate && unit < kPastSurrogates;
}

bool IsLoneByte(char32_t unit)
{
    return unit >= kNoCodePoint + 0x80 && unit <= kNoCodePoint + 0xFF;
}

// Only codes that ProgramFileName writes count; anything else is what somebody typed.
bool IsCodeOfOurs(char32_t unit)
{
    if (IsHighSurrogate(unit) || IsLowSurrogate(unit))
        return false;
    return unit == '\\' || unit == ':' || unit == ToCodePoint(kMark) || (unit && !FromCodePoint(unit));
}

// The unit that "¤" and four digits at the start of `text` stand for; 0 when there is none.
char32_t ReadCode(std::string_view text)
{
    if (text.size() < kCodeSize || text[0] != kMark)
        return 0;
    char32_t unit = 0;
    for (const char digit : text.substr(1, kCodeSize - 1)) {
        const bool isLetter = digit >= 'A' && digit <= 'F';
        if (!isLetter && (digit < '0' || digit > '9'))
            return 0;
        unit = unit << 4 | static_cast<char32_t>(isLetter ? digit - 'A' + 10 : digit - '0');
    }
    return unit;
}

void AppendCode(std::string& name, char32_t unit)
{
    char digits[kCodeSize];
    std::snprintf(digits, sizeof digits, "%04X", static_cast<unsigned>(unit & 0xFFFF));
    name += kMark;
    name += digits;
}

// What is written as a code although Windows-1252 has it, because it would read as the start of a path or of a code.
bool IsMistakable(char character, const std::string& before)
{
    if (character == ':') // the command line is cut at a blank, a letter and a colon
        return before.size() == 1 || (before.size() > 1 && before[before.size() - 2] == ' ');
    return character == '\\' || character == kMark;
}

} // namespace

std::string ProgramFileName(std::string_view realName)
{
    std::string name;
    while (!realName.empty()) {
        const char32_t codePoint = TakeCodePoint(realName);
        const char character = FromCodePoint(codePoint);
        if (character && !IsMistakable(character, name))
            name += character;
        else if (codePoint < 0x10000)
            AppendCode(name, codePoint);
        else {
            AppendCode(name, kFirstHighSurrogate + ((codePoint - 0x10000) >> 10));
            AppendCode(name, kFirstLowSurrogate + (codePoint & 0x3FF));
        }
    }
    return name;
}

char32_t TakeNameCharacter(std::string_view& text)
{
    const char32_t unit = ReadCode(text);
    const char32_t second = IsHighSurrogate(unit) ? ReadCode(text.substr(kCodeSize)) : 0;
    if (IsLowSurrogate(second)) {
        text.remove_prefix(2 * kCodeSize);
        return 0x10000 + ((unit - kFirstHighSurrogate) << 10) + (second - kFirstLowSurrogate);
    }
    const bool isCode = IsLoneByte(unit) || IsCodeOfOurs(unit);
    const char32_t character = isCode ? unit : ToCodePoint(text[0]);
    text.remove_prefix(isCode ? kCodeSize : 1);
    return character;
}

std::string RealFileName(std::string_view programName)
{
    std::string name;
    while (!programName.empty()) {
        const char32_t character = TakeNameCharacter(programName);
        if (IsLoneByte(character))
            name += static_cast<char>(character - kNoCodePoint);
        else
            AppendUtf8(name, character);
    }
    return name;
}

std::string ShownAsUtf8(std::string_view text)
{
    std::string shown;
    while (!text.empty()) {
        const char32_t character = TakeNameCharacter(text);
        AppendUtf8(shown, IsLoneByte(character) ? U'\uFFFD' : character);
    }
    return shown;
}

bool MatchesPattern(std::string_view programName, std::string_view pattern)
{
    if (pattern == "*.*")
        return true;
    size_t at = 0, next = 0, star = std::string_view::npos, starEnd = 0;
    while (at < programName.size()) {
        if (next < pattern.size() && pattern[next] == '*') {
            star = next++;
            starEnd = at;
        } else if (next < pattern.size() &&
                   (pattern[next] == '?' || UpperCase(pattern[next]) == UpperCase(programName[at]))) {
            ++next;
            ++at;
        } else if (star != std::string_view::npos) { // the last star takes one more character
            next = star + 1;
            at = ++starEnd;
        } else
            return false;
    }
    return pattern.find_first_not_of('*', next) == std::string_view::npos;
}
