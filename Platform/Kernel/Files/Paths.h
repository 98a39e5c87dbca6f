#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The program knows drives and cuts paths at the last backslash. The root folder is C:\ to it: "C:\home\ann\a.vsc" is
// /home/ann/a.vsc. Names are Windows-1252; characters that this does not have are escaped and come back as they were.

constexpr int kLongestPath = 5 * 4096; // the system's limit, with every character escaped

// The name in the file system. A path without a drive starts at the current folder; slashes count as backslashes.
std::string RealPath(const char* path);
// For what the program looks for by itself: where there is no entry of exactly a name, one that differs in case only is
// taken. Never for files of the user's.
std::string FindPath(const char* path);

// The program's name for a real one, made absolute.
std::string ProgramPath(const std::string& realPath);

// The real path of the file itself, behind all links.
std::string FinalPath(const char* path);

// For people: "/home/ann/a.vsc", with the escapes that drawn text shows as their characters.
std::string ShownPath(const char* path);

// The two sides of the last backslash, which stays with the folder. Without one, all is name.
std::string FolderPart(std::string_view path);
std::string NamePart(std::string_view path);

// Absolute, without "." and "..". Answers the length, 0 when `size` does not hold it; `namePart` may be null.
uint32_t GetFullPathNameA(const char* path, uint32_t size, char* buffer, char** namePart);
