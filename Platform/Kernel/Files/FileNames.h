#pragma once

#include <string>
#include <string_view>

// One name of a file or folder, as the file system has it and as the program has it. Characters that Windows-1252 or
// the program's paths have no room for become "¤" and four digits: RealFileName(ProgramFileName(name)) is always
// `name`.
std::string ProgramFileName(std::string_view realName);
std::string RealFileName(std::string_view programName);

// Text that is shown may hold such names. Takes the next character, or the code for one, off its front; a byte that was
// no UTF-8 answers as for TakeCodePoint.
char32_t TakeNameCharacter(std::string_view& text);
std::string ShownAsUtf8(std::string_view text); // for the desktop

// "*" and "?" stand for any characters and for one; "*.*" is every name. Case doesn't matter.
bool MatchesPattern(std::string_view programName, std::string_view pattern);
