#pragma once

#include <cstdint>

// Four characters as a number, the first in its highest byte: types of files, kinds, errors.
using FourCharCode = uint32_t;

constexpr FourCharCode CodeOf(const char (&text)[5])
{
    FourCharCode code = 0;
    for (int i = 0; i < 4; ++i)
        code = code << 8 | static_cast<uint8_t>(text[i]);
    return code;
}
