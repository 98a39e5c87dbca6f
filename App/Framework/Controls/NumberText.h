#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Numbers as fields show them and as people type them, with the user's decimal separator.

// Rounded to that many decimals, without the zeros at the end. It counts in 16.16 fixed point.
std::string FormatDecimal(float value, int decimals);

// The number that the text begins with, or 0.
double ReadDecimal(std::string text);
int32_t ReadInteger(std::string_view text);
std::optional<int32_t> ReadUnit(std::string_view text); // the one that is named behind the number

enum class NumberForm {
    Invalid,
    Settled,   // it can't be on its way to another number: a field goes back to it after a slip
    Unsettled, // it ends in a fraction or a unit
};
NumberForm CheckInteger(std::string_view text);
NumberForm CheckReal(std::string_view text);
NumberForm CheckLength(std::string_view text); // a unit's name may follow

// Turns the full-width characters of Shift-JIS into single bytes; the two places in the text follow.
void NarrowNumericText(std::string& text, int32_t& selectionStart, int32_t& selectionEnd);
