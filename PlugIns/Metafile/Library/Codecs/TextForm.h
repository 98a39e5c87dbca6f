#pragma once

#include <string_view>

// An object in text is `label: Type ( fields )`; `label>` names one, and # makes the rest of a line a comment.

constexpr std::size_t kMetafileLongestWord = 1023;
constexpr char kMetafileEndOfText = '\xFF'; // where an object could begin; in a string it is a letter

// In a string, the letter behind a backslash stands for the character at the same place.
constexpr std::string_view kMetafileEscapeLetters = "abtnvfr", kMetafileEscapedControls = "\a\b\t\n\v\f\r";

constexpr bool IsMetafileBlank(char c)
{
    return c == ' ' || (c >= '\t' && c <= '\r');
}

// Of a label, or of the type behind it.
constexpr bool IsInMetafileWord(char c)
{
    return !IsMetafileBlank(c) && c != '(' && c != ':';
}
