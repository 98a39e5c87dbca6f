#include "App/Art/ObjectNames.h"

#include "App/Art/UserInterface.h"
#include "Resources/StringIds.h"

#include <algorithm>

constexpr std::size_t kMostDigits = 18; // of a number that is counted on

// Names count from 1.
static std::string FormatInt(long long number)
{
    return std::to_string(std::max(number, 1LL));
}

// Puts the number at the place in the name; where there is no room for it, before that place.
static void AppendNumber(std::string& name, std::size_t place, long long number)
{
    const std::string digits = FormatInt(number);
    name.resize(std::min(place, kLongestObjectName - digits.size()));
    name += digits;
}

std::string LoadObjectName(int text)
{
    return userInterface->LoadUIString(kStringsObjectNames, text);
}

std::string DefaultObjectName(int text, int number)
{
    std::string name = LoadObjectName(text);
    AppendNumber(name, name.size(), number);
    return name;
}

std::string DefaultNameFromString(int text)
{
    static int serialNumber = 0;
    return DefaultObjectName(text, ++serialNumber);
}

void AppendNumberToName(std::string& name)
{
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    std::size_t place = name.size();
    while (place > 1 && name.size() - place < kMostDigits && isDigit(name[place - 1])) // the first character stays
        --place;
    AppendNumber(name, place, place < name.size() ? std::stoll(name.substr(place)) + 1 : 1);
}
