#pragma once

#include <algorithm>
#include <string>
#include <string_view>

// Names in a file are the same in either case, whatever the locale.

constexpr char LowerCase(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

inline std::string InLowerCase(std::string_view name)
{
    std::string lower(name);
    std::ranges::transform(lower, lower.begin(), LowerCase);
    return lower;
}

constexpr bool IsSameName(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, LowerCase, LowerCase);
}
