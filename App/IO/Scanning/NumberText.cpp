/*
 * Turns the front of a text into a number and never fails: text that holds none gives 0, and an
 * amount out of range gives the nearest limit. Each entry point first lets TakeSign cut off white
 * space and one sign. The parsers behind it see only the amount, and the sign is put back last.
 */
#include "App/IO/Scanning/NumberText.h"

#include "App/IO/Scanning/CharClassTable.h"

#include <algorithm>
#include <charconv>

// Takes white space and a sign off the front; answers whether that was a minus.
static bool TakeSign(std::string_view& text)
{
    while (!text.empty() && IsOfClass(text.front(), kWhiteSpace))
        text.remove_prefix(1);
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+'))
        text.remove_prefix(1);
    return isNegative;
}

static int32_t DigitsToInt(std::string_view digits, int base, bool isNegative)
{
    // Stays 0 when no digit is found. The negation comes before the clamp, so -2147483648 is
    // reached, while 4294967295 becomes 2147483647.
    uint32_t amount = 0;
    if (std::from_chars(digits.begin(), digits.end(), amount, base).ec == std::errc::result_out_of_range)
        amount = UINT32_MAX;
    return static_cast<int32_t>(std::clamp<int64_t>(isNegative ? -int64_t{amount} : amount, INT32_MIN, INT32_MAX));
}

int32_t TextToInt(std::string_view text)
{
    const bool isNegative = TakeSign(text);
    if (text.starts_with("0x") || text.starts_with("0X"))
        return DigitsToInt(text.substr(2), 16, isNegative);
    // Octal 010 gives 8, and 089 gives 0, since reading stops at the 8.
    return DigitsToInt(text, text.starts_with('0') ? 8 : 10, isNegative);
}

int32_t TextToDecimal(std::string_view text)
{
    const bool isNegative = TakeSign(text);
    return DigitsToInt(text, 10, isNegative);
}

// Of a number that no float holds: the farthest or 0.
static float BeyondRange(std::string_view number)
{
    // A double still tells the two directions apart: 1e39 is above 1, 1e-50 is below.
    double amount = 0;
    if (std::from_chars(number.begin(), number.end(), amount).ec == std::errc::result_out_of_range)
        amount = number.find('-') == std::string_view::npos; // of the exponent
    return amount >= 1 ? kFarthestNumber : 0;
}

float TextToFloat(std::string_view text)
{
    const bool isNegative = TakeSign(text);
    // Keeps out inf, nan and a second minus, which from_chars would take.
    if (text.empty() || !(IsOfClass(text.front(), kDecimalDigit) || text.front() == '.'))
        return 0;
    float amount = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), amount);
    if (error == std::errc::result_out_of_range)
        amount = BeyondRange({text.begin(), end});
    amount = std::min(amount, kFarthestNumber);
    return isNegative ? -amount : amount;
}
