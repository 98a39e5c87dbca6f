#pragma once

#include <cstdint>

// A four-character code: the first character is the most significant byte.
consteval int32_t FourCC(const char (&text)[5])
{
    return text[0] << 24 | text[1] << 16 | text[2] << 8 | text[3];
}
