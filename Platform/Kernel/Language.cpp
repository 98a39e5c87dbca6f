#include "Platform/Kernel/Language.h"

#include <cstdlib>

// The first of these that is set counts, as for every program here.
static const char* Locale()
{
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* locale = std::getenv(variable); locale && *locale)
            return locale;
    return "C";
}

std::string SystemLanguage()
{
    const std::string locale = Locale();
    const std::string language = locale.substr(0, locale.find_first_of("_.@"));
    return language == "C" || language == "POSIX" ? "en" : language;
}
