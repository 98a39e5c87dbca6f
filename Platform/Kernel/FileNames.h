#pragma once

#include <string>
#include <string_view>

// One name of a file or folder, as the file system has it and as the program has it. Characters that Windows-1252 or
// the program's paths have no room for become "¤" and four digits: RealFileName(ProgramFileName(name)) is always
// `name`.
std::string ProgramFileName(std::string_view realName);
std::string RealFileName(std::string_view programName);

// "*" and "?" stand for any characters and for one; "*.*" is every name. Case doesn't matter.
bool MatchesPattern(std::string_view programName, std::string_view pattern);
