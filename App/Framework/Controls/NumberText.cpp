/*
 * Writes numbers as text, reads them back and judges what has been typed. FormatDecimal works in
 * whole 65536ths. The readers take the number at the front and answer 0 where there is none, while
 * the Check functions split the text with TypedNumber and also look at what follows the number.
 * NarrowNumericText turns two-byte characters into the plain ones that the others understand.
 */
#include "App/Framework/Controls/NumberText.h"

#include "App/Framework/Application/Units.h"
#include "App/Framework/Services/Keyboard.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

constexpr std::string_view kBlanks = " \t\n\v\f\r", kDigits = "0123456789";

// Takes those characters off the front, and answers whether there were any.
bool Skip(std::string_view& text, std::string_view characters)
{
    // find_first_not_of gives npos if all characters match; the minimum turns that into the whole
    // length.
    const size_t count = std::min(text.find_first_not_of(characters), text.size());
    text.remove_prefix(count);
    return count > 0;
}

bool Take(std::string_view& text, char character)
{
    const bool isThere = text.starts_with(character);
    text.remove_prefix(isThere);
    return isThere;
}

bool IsBlank(std::string_view text)
{
    return text.find_first_not_of(kBlanks) == std::string_view::npos;
}

// Takes the next word, and answers the unit that it names.
std::optional<int32_t> TakeUnit(std::string_view& text)
{
    Skip(text, kBlanks);
    const std::string word = UpperCase(text.substr(0, text.find_first_of(kBlanks)));
    // Relies on UpperCase keeping the length. The word is gone even if it names no unit.
    text.remove_prefix(word.size());
    for (int32_t unit = 0; unit < kUnitCount && !word.empty(); ++unit) {
        if (word == UpperCase(Units::GetName(unit)))
            return unit;
    }
    return std::nullopt;
}

// A text taken apart: blanks, the sign, digits, a fraction with the blanks behind it, and the tail.
struct TypedNumber {
    explicit TypedNumber(std::string_view text) : tail(text)
    {
        // With a point as the separator, "-1.5 x" leaves "x" as the tail but "12 x" leaves " x",
        // since blanks are skipped only behind a fraction. A plus sign is not taken and stays in
        // the tail.
        Skip(tail, kBlanks);
        isNegative = Take(tail, '-');
        hasDigit = Skip(tail, kDigits);
        hasFraction = Take(tail, DecimalSeparator);
        if (hasFraction) {
            hasDigit |= Skip(tail, kDigits);
            Skip(tail, kBlanks);
        }
    }

    std::string_view tail;
    bool isNegative, hasDigit, hasFraction;
};

template<class Number>
Number ReadNumber(std::string_view text)
{
    Skip(text, kBlanks);
    // from_chars accepts neither blanks nor a plus sign at the front. It stops at the first
    // character that does not fit, and leaves the 0 if it finds no number or one out of range.
    Take(text, '+');
    Number number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

} // namespace

std::string FormatDecimal(float value, int decimals)
{
    constexpr uint32_t kOne = 0x10000, kQuanta[] = {kOne, 6553, 655, 66, 6}; // the last decimal's, by their number
    const uint32_t quantum = decimals < std::ssize(kQuanta) ? kQuanta[std::max(decimals, 0)] : 0;
    const double scaled = std::isnan(value) ? 0 : std::trunc(std::abs(double{value}) * kOne);
    // Half a quantum is added to round: 1.25 with one decimal is 81920 + 3277 = 85197, so whole is
    // 1 and the fraction 19661, whose first digit is 3. Five or more decimals have a quantum of 0
    // and are cut off instead. The cap keeps the result just below 32768.
    const auto rounded = static_cast<uint32_t>(std::min<double>(scaled + (quantum + 1) / 2, INT32_MAX));
    const uint32_t whole = rounded / kOne;
    uint32_t fraction = rounded % kOne;

    std::string digits;
    if (fraction >= quantum) {
        for (int place = 0; place < decimals && fraction != 0; ++place) {
            digits += static_cast<char>('0' + fraction * 10 / kOne);
            fraction = fraction * 10 % kOne;
        }
    }
    // If all are zeros, npos + 1 wraps to 0 and the text becomes empty.
    digits.erase(digits.find_last_not_of('0') + 1);

    // Keeps -0.01 with one decimal from becoming "-0".
    const bool showsSign = value < 0 && (whole != 0 || !digits.empty());
    return (showsSign ? "-" : "") + std::to_string(whole) + (digits.empty() ? "" : DecimalSeparator + digits);
}

double ReadDecimal(std::string text)
{
    if (const size_t separator = text.find(DecimalSeparator); separator != std::string::npos)
        text[separator] = '.';
    const double number = ReadNumber<double>(text);
    return std::isfinite(number) ? number : 0; // "nan" and "inf" are words
}

int32_t ReadInteger(std::string_view text)
{
    // Cutting at the first other character turns "12.7" into 12 and "1e5" into 1. Reading a double
    // lets 3000000000 end at INT32_MAX, where an integer would fail to parse and give 0.
    const double number = ReadNumber<double>(text.substr(0, text.find_first_not_of(" \t+-0123456789")));
    return static_cast<int32_t>(std::clamp<double>(number, INT32_MIN, INT32_MAX));
}

std::optional<int32_t> ReadUnit(std::string_view text)
{
    Skip(text, std::string(" -.0123456789") + DecimalSeparator);
    return TakeUnit(text);
}

NumberForm CheckInteger(std::string_view text)
{
    return TypedNumber(text).hasFraction ? NumberForm::Invalid : CheckReal(text);
}

NumberForm CheckReal(std::string_view text)
{
    const TypedNumber number(text);
    if (!number.hasDigit || !IsBlank(number.tail))
        return NumberForm::Invalid;
    return number.hasFraction ? NumberForm::Unsettled : NumberForm::Settled;
}

NumberForm CheckLength(std::string_view text)
{
    TypedNumber number(text);
    if (number.tail.empty())
        return CheckReal(text);
    const bool tailFits = IsBlank(number.tail) || (TakeUnit(number.tail) && IsBlank(number.tail));
    // Only blanks or the whole name of one unit may follow the number. A unit without digits in
    // front passes, but not behind a lone minus.
    return tailFits && (number.hasDigit || !number.isNegative) ? NumberForm::Unsettled : NumberForm::Invalid;
}

// --- Japanese systems

static char Narrow(uint16_t character)
{
    constexpr uint16_t kZero = 0x824F;
    constexpr struct {
        uint16_t wide;
        char narrow;
    } kOthers[] = {{0x8140, ' '}, {0x8142, '.'}, {0x8144, '.'}, {0x817B, '+'},
                   {0x817C, '-'}, {0x8264, 'E'}, {0x8285, 'e'}};

    if (character >= kZero && character <= kZero + 9)
        return static_cast<char>('0' + character - kZero);
    const auto found = std::ranges::find(kOthers, character, [](const auto& other) { return other.wide; });
    return found != std::end(kOthers) ? found->narrow : '@';
}

void NarrowNumericText(std::string& text, int32_t& selectionStart, int32_t& selectionEnd)
{
    constexpr uint8_t kSignsLead = 0x81, kLettersLead = 0x82;
    for (int32_t place = 0; place + 1 < std::ssize(text); ++place) {
        const uint8_t lead = text[place], trail = text[place + 1];
        if (lead != kSignsLead && lead != kLettersLead)
            continue;
        // Two bytes become one, so an offset behind this place moves back by one. With two wide
        // digits and the selection's end at 4, it goes to 3 and then to 2.
        text.replace(place, 2, 1, Narrow(lead << 8 | trail));
        selectionStart -= place < selectionStart;
        selectionEnd -= place < selectionEnd;
    }
}
