#pragma once

#include <string>
#include <string_view>

// All text of the program is Windows-1252; the desktop speaks UTF-8. Conversion happens where they meet.
std::string ToUtf8(std::string_view text);
// Characters that Windows-1252 does not have become `unknown`; 0 leaves them out.
std::string FromUtf8(std::string_view text, char unknown = '?');
// For what people type and paste: such characters become what looks most like them, if anything does.
std::string NearestFromUtf8(std::string_view text);

// The character's code point, and back: 0 when Windows-1252 does not have it.
char32_t ToCodePoint(char character);
char FromCodePoint(char32_t codePoint);

void AppendUtf8(std::string& text, char32_t codePoint);
// Takes the next character off the front of `text`. Where that is no UTF-8, it takes one byte and answers 0xDC00 +
// byte.
char32_t TakeCodePoint(std::string_view& text);
constexpr char32_t kNoCodePoint = 0xDC00;

char UpperCase(char character);
std::string UpperCase(std::string_view text);
