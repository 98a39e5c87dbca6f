#pragma once

#include <cstdint>
#include <string_view>

// The number at the front of a text, behind any white space; 0 when there is none. What is too large becomes the
// largest that there is. No locale has a say.

int32_t TextToInt(std::string_view text); // "0x" begins a hexadecimal one, "0" an octal one
int32_t TextToDecimal(std::string_view text);
float TextToFloat(std::string_view text); // digits, a point and an exponent, and nothing else
