#pragma once

#include <cstdint>
#include <span>
#include <string>

// Appends one row, compressed as TIFF's scheme 32773 has it.
void PackBitsEncode(std::span<const uint8_t> row, std::string& packed);
