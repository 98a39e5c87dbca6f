#pragma once

#include <cstdint>

constexpr uint32_t LOCALE_USER_DEFAULT = 0x400;
constexpr uint32_t LOCALE_SDECIMAL = 14;
// The characters written, the NUL included; 0 when it fails.
int32_t GetLocaleInfoA(uint32_t locale, uint32_t item, char* buffer, int32_t size);

// The low 10 bits are the primary language: 4 Chinese, 9 English, 17 Japanese, 18 Korean. Where the system's or the
// keyboard's is one of these, the program expects texts of its character set, or a keyboard without AltGr and accents.
// Here every text is Windows-1252 and every keyboard can compose characters: the system counts as English and the
// keyboard as none of them, whatever the user speaks.
uint16_t GetSystemDefaultLangID();
uint32_t GetKeyboardLayout();
// Item 0 the type, 1 the subtype, 2 the number of function keys.
int32_t GetKeyboardType(int32_t item);
bool IsDBCSLeadByte(uint8_t character); // only on Japanese systems

// By their characters in capitals: below 0, 0 or above 0.
int32_t lstrcmpiA(const char* a, const char* b);

// Tests speak other languages: languages in the form above, the decimal separator; all zero gives the system's own
// back.
struct LocaleSettings {
    uint16_t systemLanguage = 0;
    uint16_t keyboardLanguage = 0;
    int32_t keyboardType = 0, keyboardSubtype = 0;
    char decimalSeparator = 0;
};
void SetLocaleSettings(const LocaleSettings& settings);
