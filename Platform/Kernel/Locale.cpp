/*
 * Answers questions about language, keyboard and number format with fixed values, except for the
 * decimal separator, which comes from the user's locale. A field of `settings` that isn't zero
 * replaces the usual answer. IsDBCSLeadByte builds on the system language, so a test that sets
 * Japanese changes both.
 */
#include "Platform/Kernel/Locale.h"

#include "Platform/Kernel/TextCode.h"

#include <cstring>
#include <langinfo.h>
#include <locale.h>
#include <string>

constexpr uint16_t kEnglish = 9, kJapanese = 17, kOtherKeyboard = 1;
constexpr int32_t kOrdinaryKeyboard = 4, kFunctionKeys = 12;

static LocaleSettings settings;

// The program's own locale stays the C library's, for its numbers in files.
static std::string UserDecimalSeparator()
{
    // The empty name means the locale of the environment variables; one that isn't installed gives
    // null, and so a point.
    const locale_t locale = newlocale(LC_NUMERIC_MASK | LC_CTYPE_MASK, "", nullptr);
    if (!locale)
        return ".";
    // Has to be copied before freelocale, which may take the text with it.
    const std::string separator = FromUtf8(nl_langinfo_l(RADIXCHAR, locale));
    freelocale(locale);
    return separator;
}

int32_t GetLocaleInfoA(uint32_t locale, uint32_t item, char* buffer, int32_t size)
{
    if (locale != LOCALE_USER_DEFAULT || item != LOCALE_SDECIMAL)
        return 0;
    const std::string text =
        settings.decimalSeparator ? std::string(1, settings.decimalSeparator) : UserDecimalSeparator();
    // For "," this is 2, the character and its NUL. A smaller buffer stays untouched, and size 0
    // doesn't ask for the length but fails too.
    const auto needed = static_cast<int32_t>(text.size()) + 1;
    if (size < needed)
        return 0;
    std::memcpy(buffer, text.c_str(), needed);
    return needed;
}

uint16_t GetSystemDefaultLangID()
{
    return settings.systemLanguage ? settings.systemLanguage : kEnglish;
}

uint32_t GetKeyboardLayout()
{
    return settings.keyboardLanguage ? settings.keyboardLanguage : kOtherKeyboard;
}

int32_t GetKeyboardType(int32_t item)
{
    switch (item) {
    case 0:
        return settings.keyboardType ? settings.keyboardType : kOrdinaryKeyboard;
    case 1:
        return settings.keyboardSubtype;
    case 2:
        return kFunctionKeys;
    default:
        return 0;
    }
}

bool IsDBCSLeadByte(uint8_t character)
{
    return GetSystemDefaultLangID() == kJapanese &&
           ((character >= 0x81 && character <= 0x9F) || (character >= 0xE0 && character <= 0xFC));
}

int32_t lstrcmpiA(const char* a, const char* b)
{
    return UpperCase(a).compare(UpperCase(b));
}

void SetLocaleSettings(const LocaleSettings& newSettings)
{
    settings = newSettings;
}
