/*
 * Builds at compile time a table that gives every byte value its classes as bits, so one lookup
 * sorts a character. Classes can overlap: '7' is a decimal, octal and hexadecimal digit, 0x2 + 0x4
 * + 0x8 = 0xE.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

enum CharClass : uint8_t {
    kWhiteSpace = 0x1,
    kDecimalDigit = 0x2,
    kOctalDigit = 0x4,
    kHexadecimalDigit = 0x8,
    kDelimiter = 0x10, // ends a number or a name
};

inline constexpr std::array<uint8_t, 256> CharClassTable = [] {
    std::array<uint8_t, 256> table{};
    const auto add = [&table](std::string_view characters, CharClass charClass) {
        // The characters added are all ASCII, so the index isn't negative even where char is
        // signed.
        for (const char character : characters)
            table[character] |= charClass;
    };
    add("\t\n\r ", kWhiteSpace);
    add("0123456789", kDecimalDigit);
    add("01234567", kOctalDigit);
    add("0123456789ABCDEFabcdef", kHexadecimalDigit);
    add("\t\n\r %()/<>[]{}", kDelimiter);
    return table;
}();

// The end of the input is of no class.
constexpr bool IsOfClass(int character, CharClass charClass)
{
    return CharClassTable[static_cast<uint8_t>(character)] & charClass;
}
