#pragma once

#include <cstdint>
#include <string_view>

// The number at the front of a text, behind any white space; 0 when there is none. What is too large becomes the
// largest that is taken. No locale has a say.

int32_t TextToInt(std::string_view text); // "0x" begins a hexadecimal one, "0" an octal one
int32_t TextToDecimal(std::string_view text);

// Nobody works so far out, and whoever reckons with such numbers needs no care: their squares are still numbers.
constexpr float kFarthestNumber = 1e9f;
float TextToFloat(std::string_view text); // digits, a point and an exponent, and nothing else
