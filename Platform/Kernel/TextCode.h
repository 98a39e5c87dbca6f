#pragma once

#include <string>
#include <string_view>

// All text of the program is Windows-1252; the desktop speaks UTF-8. Conversion happens where they meet.
std::string ToUtf8(std::string_view text);
// Characters that Windows-1252 does not have become `unknown`; 0 leaves them out.
std::string FromUtf8(std::string_view text, char unknown = '?');

// The character's code point, and back: 0 when Windows-1252 does not have it.
char32_t ToCodePoint(char character);
char FromCodePoint(char32_t codePoint);
