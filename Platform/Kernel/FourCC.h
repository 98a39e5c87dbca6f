#pragma once

#include <cstdint>

// Four characters as a number, the first in its highest byte: types of files, kinds, errors.
using FourCharCode = uint32_t;

// Signed, as plug-ins pass their codes; no character has its highest bit set.
consteval int32_t FourCC(const char (&text)[5])
{
    return text[0] << 24 | text[1] << 16 | text[2] << 8 | text[3];
}
