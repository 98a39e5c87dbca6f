#pragma once

#include <cstdint>
#include <string_view>

// The glyph that the 'cmap' table has for a character, or in a font of symbols for its code; 0 without one. Raises.
uint32_t LookUpCharacter(std::string_view table, char32_t character, uint8_t code);
