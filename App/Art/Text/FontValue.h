#pragma once

#include "Fonts/SB.h"

#include <string>
#include <vector>

// The values of a font as the library has them: whole, whatever their length. Without a font there are none.
std::string ReadFontValue(SBFont* font, const char* key); // its bytes; empty without one
std::string ReadFontText(SBFont* font, const char* key);  // the same, for a single text
std::vector<std::string> ReadFontTexts(SBFont* font, const char* key);
int32_t ReadFontNumber(SBFont* font, const char* key); // 0 without one
